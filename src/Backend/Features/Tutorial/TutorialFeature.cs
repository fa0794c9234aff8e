/*
 * Adds the configured first games to the login answer of a player without games played: the first
 * alone, and the whole list.
 */
namespace Duzu.Backend.Tutorial;

/// <summary>Offers a first game to players who have never finished one.</summary>
public sealed class TutorialFeature(ContentFiles content) : Feature
{
    private sealed record FirstGames(FirstGame[] Games);

    private readonly Content<FirstGames> first_ = content.Open<FirstGames>("firstGames");

    public override void OnLogin(ApiCall call, JSONNode user)
    {
        // An empty list fails the pattern too, and neither key is written.
        if (call.Player.GamesPlayed > 0 || first_.Always.Games is not [var first, ..] games) return;
        user["firstGameData"] = Records.ToNode(first);
        user["firstGameDataV2"] = Records.ToNode(games);
    }
}
