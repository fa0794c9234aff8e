/*
 * Cuts a player's connection in the middle of a dice roll at an online table and checks that the
 * roll is neither lost nor paid twice. The machine is set up so that each roll wins, which makes
 * the purse alone tell how many rolls were paid. After the line is mended the player is back at
 * the table and rolls again only if the server hasn't paid yet.
 */
using Microsoft.Extensions.DependencyInjection;

namespace Duzu.Tests;

/// <summary>Two players, and the line of one is cut while the dice machine rolls.</summary>
public sealed class CutRollTests : SlowTable
{
    private const int Prize = 40, Price = 3;

    protected override void Replace(IServiceCollection services)
    {
        base.Replace(services);
        SetContent("diceMachine",
            $$"""{ "free": 1, "cost": {{Price}}, "prize": {{Prize}}, "sides": 1, "hintHours": 24, "games": [{ "ruleType": 1, "allowedGameTypes": [1] }] }""");
    }

    /// <summary>
    /// What the server holds, as opposed to the cash that the table shows.
    /// </summary>
    private int Owned => (int)backend.Players.Find(Player.Pid)!.Cash;

    /// <summary>
    /// With a delay of 100 each way, the request arrives after .1 and the answer after .2 seconds:
    /// a cut at .05 stops the request, one at .15 only the answer. The text just names the case.
    /// </summary>
    [Theory]
    [InlineData(.05, "before the server has heard of it")]
    [InlineData(.15, "before its answer is here")]
    public void A_roll_that_was_cut_off_is_paid_once(double after, string _)
    {
        wire.Delay = 100;
        NewPlayer().Join(RuleType.CLASSIC, GameType.TYPE_1v1, 100);
        Join(RuleType.CLASSIC, GameType.TYPE_1v1);
        var machine = InGameDiceJackPotController.Instance;
        Pass(() => play.Find("EntryButton") != null && machine.IsIngameDiceJackpotEligibleToShow());
        var cash = Owned;
        play.Tap("EntryButton");
        play.Tap("RollButton");
        var (before, cut) = (Game, Engine.Clock.RealTime + after);
        Pass(() => Engine.Clock.RealTime >= cut);
        wire.Cut();
        Pass(() => Engine.Clock.RealTime >= cut + 3);
        wire.Mend();
        // A new Game object shows that the table has been joined afresh and isn't the one from
        // before the cut.
        Pass(() => Game != before && Match.IsActive() && !machine.HasBlockedGameScene && play.Find("EntryButton") != null);
        if (play.Find("RollButton") == null) play.Tap("EntryButton");
        if (Owned == cash) play.Tap("RollButton");
        Pass(() => Owned == cash + Prize && !machine.HasBlockedGameScene);
        // Leaves time for a second payment to turn up, which the check at once after the first
        // would miss.
        Pass(() => Engine.Clock.RealTime >= cut + 20);
        Assert.Equal((cash + Prize, cash + Prize), (Owned, Game.GetMyPlayer()!.Cash));

        // The next roll is another one, at its own price.
        if (play.Find("RollButton") == null) play.Tap("EntryButton");
        play.Tap("RollButton");
        Pass(() => !machine.HasBlockedGameScene);
        // The first roll was free and brought 40; the second brings 40 - 3 = 37, so 77 in all.
        Assert.Equal((cash + 2 * Prize - Price, cash + 2 * Prize - Price), (Owned, Game.GetMyPlayer()!.Cash));
        // The table knows what its own machine has paid.
        Assert.DoesNotContain(wire.Said, text => text.Contains("\"PT\":51", StringComparison.Ordinal));
    }
}
