/*
 * Copies figures from the player's record into the login answer: games, wins by mode, earnings,
 * captures and profile. Receipts carry the profile again under the same key as at login, so the
 * two must keep the same form.
 */
namespace Duzu.Backend.PlayedGames;

/// <summary>Tells players how many games they have played and won, and other figures of their profile.</summary>
public sealed class PlayedGamesFeature(Features features) : Feature
{
    public override void Map(Routes routes) => routes.Change("/user/tryResultShare", call =>
    {
        // A share is only passed on to the features as a deed; nothing is stored here.
        features.Tell(feature => feature.OnDeed(call.Pid, QuestDeed.Share));
        return new OnlyTaskProgress();
    });

    public override void OnLogin(ApiCall call, JSONNode user)
    {
        var player = call.Player;
        user["games_played"] = player.GamesPlayed;
        user["games_won"] = player.GamesWon;
        user["games_played_per_mode"] = Records.ToNode(player.Games.rules);
        user["gamesWonPerMode"] = Records.ToNode(player.Games.won);
        user["totalEarnings"] = player.Earnings;
        user["pawnsCaptured"] = player.Captures;
        user["profileMeta"] = player.Profile;
    }

    public override void OnReceipt(ApiCall call, JSONNode receipt) => receipt["profileMeta"] = call.Player.Profile;
}
