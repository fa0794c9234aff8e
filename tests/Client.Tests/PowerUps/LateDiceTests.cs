namespace Duzu.Tests;

public sealed class LateDiceTests : SlowTable
{
    [Fact]
    public void Who_asks_for_two_dice_as_the_computer_rolls_for_them_has_their_cash_back_with_that_roll()
    {
        Levels.Reach(backend, 2);
        FetchReceipt();
        wire.Delay = 1000;
        Join(RuleType.CLASSIC, GameType.TYPE_1v1);
        PlayOn(() => Table is { boardComponent.IsInitialized: true } && Match.IsMyTurn());
        var (me, late) = (Game.GetMyPlayer()!, Clock.RealTime + 12);
        Pass(() => Clock.RealTime > late);
        Match.InputDispatcher.OnDiceClick(me.Index, Powers.MULTIROLL1.Id());
        Pass(() => play.Text("CashLabel") == "49");
        Pass(() => me.AutoPlay);
        var rolled = Clock.RealTime;
        Pass(() => Clock.RealTime > rolled + 1);
        Assert.Equal(("50", 50), (play.Text("CashLabel"), Service<PlayerStore>().Find(Player.Pid)!.Cash));
    }
}
