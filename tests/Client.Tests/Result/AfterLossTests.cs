/*
 * Plays a 1v1 game to its end, takes the result's offer of coins, and checks that the player's
 * account and their seat at the table hold the same sums before and after.
 */
namespace Duzu.Tests;

public sealed class AfterLossTests : SlowTable
{
    private void Wait(double seconds)
    {
        var end = Clock.Time + seconds;
        Pass(() =>
        {
            // Time counts only once no network call is open, so a slow answer lengthens the wait.
            LoopbackServer.Await(stage, () => NetworkController.Instance.OpenCalls == 0);
            return Clock.Time > end;
        });
    }

    /// <summary>The next game at this table is paid from the seat's purse.</summary>
    [Theory]
    [InlineData(100, "RecoverTooltip")]
    [InlineData(5000, "btn")]
    public void What_comes_back_of_the_stake_is_at_the_seat_once(long bet, string offer)
    {
        Await(() => RecoverCoinController.Instance.isEligible);
        Join(RuleType.RUSH, GameType.TYPE_1v1, bet: bet);
        // A friend's present, or a level that a reward has brought.
        backend.Database.Change(() => Service<Purses>().Add(Player.Pid, "test", coins: 250));
        PlayOn(() => Game.IsGameOver);
        Pass(() => play.Find(offer) != null);
        Wait(6);
        var before = Player.Coins;
        Assert.Equal(before, Game.GetMyPlayer()!.Coins);
        play.Tap(offer);
        Wait(6);
        // The small bet's popup is confirmed by "CollectButton", the large bet's by
        // "PrimaryButton".
        play.Tap(PopupController.Instance.Foremost!.FindDeep(bet == 100 ? "CollectButton" : "PrimaryButton")!);
        Wait(6);
        Assert.True(Player.Coins > before);
        Assert.Equal((Player.Coins, Player.Cash), (Game.GetMyPlayer()!.Coins, Game.GetMyPlayer()!.Cash));
    }
}
