using Duzu.Tests.BoardViews;

namespace Duzu.Tests;

public sealed class AfterLossTests : SlowTable
{
    private void Wait(double seconds)
    {
        var end = Clock.Time + seconds;
        Pass(() =>
        {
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
        PlayOn(() => Game.IsGameOver);
        Pass(() => play.Find(offer) != null);
        Wait(6);
        var before = Player.Coins;
        play.Tap(offer);
        Wait(6);
        play.Tap(PopupController.Instance.Foremost!.FindDeep(bet == 100 ? "CollectButton" : "PrimaryButton")!);
        Wait(6);
        Assert.True(Player.Coins > before);
        Assert.Equal((Player.Coins, Player.Cash), (Game.GetMyPlayer()!.Coins, Game.GetMyPlayer()!.Cash));
    }
}

public sealed class SharedDeviceTests : BoardWorld
{
    [Fact]
    public void Who_is_left_alone_at_a_device_has_nobody_to_play_again_with()
    {
        Start(RuleType.CLASSIC, 2, people: 2);
        GameController.Instance.SendPlayerKickPacket("Local_player_2");
        screen.Until(() => ResultPopups.IsShown);
        Assert.Equal((true, false), (screen.Find("LobbyBtn") != null, screen.Find("NextBtn") != null));
    }
}
