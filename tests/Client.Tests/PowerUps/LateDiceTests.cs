/*
 * Plays a purchase of two dice against the computer's automatic roll and checks that the cash on
 * screen and in the store agree. Each test calls BeginTurn first, then times its steps from the
 * moment returned.
 */
namespace Duzu.Tests;

public sealed class LateDiceTests : SlowTable
{
    private string ShownCash => play.Text("CashLabel");
    private long Cash => Service<PlayerStore>().Find(Player.Pid)!.Cash;

    /// <summary>Waits for the player's turn, and returns the time at which it began. The computer rolls for them 13.5 seconds later.</summary>
    private double BeginTurn()
    {
        Levels.Reach(backend, 2);
        FetchReceipt();
        wire.Delay = 1000;
        Join(RuleType.CLASSIC, GameType.TYPE_1v1);
        PlayOn(() => Table is { boardComponent.IsInitialized: true } && Match.IsMyTurn());
        return Clock.RealTime;
    }

    private void Wait(double until) => Pass(() => Clock.RealTime >= until);
    private static void AskForTwoDice() => Match.InputDispatcher.OnDiceClick(Match.MyIndex, Powers.MULTIROLL1.Id());

    [Fact]
    public void Who_asks_for_two_dice_as_the_computer_rolls_for_them_has_their_cash_back_with_that_roll()
    {
        var begin = BeginTurn();
        Wait(begin + 12);
        AskForTwoDice();
        // Seeing 49 first proves that the price of 1 was taken, so the final 50 is a refund and
        // not a purchase that never happened.
        Pass(() => ShownCash == "49");
        Pass(() => Game.GetMyPlayer()!.AutoPlay);
        Wait(Clock.RealTime + 1);
        Assert.Equal(("50", 50), (ShownCash, Cash));
    }

    [Fact]
    public void Who_chooses_a_die_as_the_computer_rolls_it_for_them_buys_no_others()
    {
        var begin = BeginTurn();
        AskForTwoDice();
        var dice = Table!.PowerupLayer.Object.GetComponentInChildren<MultiRollLayer>(true)!;
        // At 13.3 the tap comes 0.2 seconds before the computer's roll at 13.5; the check at 15
        // falls after it.
        Wait(begin + 13.3);
        play.Tap(dice.Object.GetComponentsInChildren<Dice>().First().Object);
        Assert.False(Game.GetMyPlayer()!.AutoPlay);
        Wait(begin + 15);
        Assert.Equal(("49", 49), (ShownCash, Cash));
    }
}
