
/*
 * Adds a betSelectionUI node to the extended login answer, with the look of the cards only when
 * the client's version differs from the current one.
 */
namespace Duzu.Backend.GameStart;

/// <summary>Says who sees the bets as cards, and how each of them looks: Content/betCards.json.</summary>
public sealed class BetCardsFeature(ContentFiles content) : Feature
{
    private sealed record BetCards(int FromGames, int FourPlayerNudges, JSONNode Look);

    private readonly Content<BetCards> cards_ = content.Open<BetCards>("betCards");

    public override void OnExtendedLogin(ApiCall call, JSONNode answer)
    {
        var (cards, selection) = (cards_.Always, answer["betSelectionUI"] = JSONNode.Object());
        (selection["featureActive"], selection["NudgeCountLimit4p"]) = (call.Player.GamesPlayed >= cards.FromGames, cards.FourPlayerNudges);
        var version = DocumentVersion.Of(cards.Look);
        if (call["betSelectionUI"] == version) return;
        var look = selection["data"] = cards.Look.Copy();
        // The version goes into the copy, so cards.Look, from which it is computed, stays without
        // it.
        look["version"] = version;
    }
}
