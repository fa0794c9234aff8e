/*
 * Checks the lucky charms from the explanation in a player's first week, through the button beside
 * the board, to the payment for a refill. The first two tests watch the game after it has fetched
 * its data, while the last one asks the table's features on the server directly.
 */
using Duzu.Backend;
using Duzu.Backend.LuckyCharm;

namespace Duzu.Tests;

public sealed class LuckyCharmTests : OnlineLobby
{
    [Fact]
    public void Charms_are_explained_in_the_first_week_also_to_who_has_used_some()
    {
        Service<Database>().Change(() =>
        {
            var state = Service<PlayerStates>().Read<CharmState>(Player.Pid);
            state.isKnown = true;
            Service<PlayerStates>().Save(state);
        });
        FetchExtended();
        Assert.True(LuckyCharmController.Instance.CanShowFtueTooltip());
        // Eight days are enough to leave the first week. The data is fetched again because the
        // game learns of it from the server.
        ServerTime.Ahead += TimeSpan.FromDays(8);
        FetchExtended();
        Assert.False(LuckyCharmController.Instance.CanShowFtueTooltip());
    }

    [Fact]
    public void A_charm_in_the_look_of_the_season_is_beside_the_board_in_every_game()
    {
        ConstantsDuzu.AssetBundleBaseUrl = backend.Address + "/content/assets/bundles/";
        SetContent("luckyCharm", $$"""
            { "present": 3, "cash": 8, "factor": 2, "looks": [{ "bundle": "charm-frost", "version": 1, "when": {{Calendar.When(1, 24, 365)}} }] }
            """);
        FetchExtended();
        for (var game = 1; game <= 2; game++)
        {
            JoinTable();
            Await(() => GameController.Instance.IsActive() && play.Find("CharmButton") is { IsActive: true });
            // What the first game's charm had loaded goes with it.
            GameController.Instance.ManualUserLeaveGame();
            Await(() => InLobby);
        }
    }

    [Fact]
    public void Charms_that_are_asked_for_twice_are_paid_for_once()
    {
        var cash = Service<Purses>().BalancesOf(Player.Pid)!.cash;
        var table = Service<Features>().JoinTable(new(RuleType.CLASSIC, GameType.TYPE_1v1, GameType.TYPE_1v1, 100));
        // Every feature of the table is asked, and OfType drops the null of those that don't
        // answer. ToArray makes both requests run before the balance is read.
        var answers = Enumerable.Range(0, 2).SelectMany(_ => table.Select(feature => feature.Answer(Player.Pid, LuckyCharmState.FeatureKey, JSONNode.None)).OfType<JSONNode>())
            .Select(answer => Records.Read<LuckyCharmRefill>(answer)).ToArray();
        // Both answers show 5 charms, but only the first costs 8 cash. The second costs 0, so the
        // balance falls by 8 and not by 16.
        Assert.Equal([(5, 8), (5, 0)], answers.Select(answer => (answer.luckCounter, answer.cash)));
        Assert.Equal(cash - 8, Service<Purses>().BalancesOf(Player.Pid)!.cash);
    }
}
