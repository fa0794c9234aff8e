/*
 * Plays a rush game until its result shows, then checks that a friend's call made behind it
 * reaches the desktop and a passing toast, and that pressing the desktop message leads to the
 * banner in the lobby.
 */
namespace Duzu.Tests;

public sealed class CalledFromResultTests : SlowTable
{
    [Fact]
    public void Who_is_called_behind_a_result_comes_to_the_banner_in_the_lobby()
    {
        var (desktop, other) = (new BannerTests.Desktop(), Service<Backend.Players.PlayerStore>().Create("DE", 1).Player);
        TW.TWSDK.LNInstance.Service = desktop;
        Join(RuleType.RUSH, GameType.TYPE_1v1);
        PlayOn(() => ResultPopups.IsShown);
        SliderNotificationController.Instance.Enqueue(new FriendNotificationInfo
        {
            popupName = "test", pid = other.Pid, name = other.Name, Token = "COPY_TOKEN", Seconds = 0, CallsPlayer = true,
        });
        Pass(() => desktop.Shown == "Copy");
        Assert.True(ResultPopups.IsShown);
        // Once, and it goes by itself.
        bool IsMentioned() => IsShown(POPUPS.TOAST) && play.Texts.Contains("Copy");
        Assert.True(IsMentioned());
        Pass(4);
        // Looks every half second for 4 more seconds, so that a mention that comes back is caught.
        for (var end = Clock.Time + 4; Clock.Time < end; Pass(.5)) Assert.False(IsMentioned());
        desktop.Press!();
        Pass(() => SceneController.Instance.IsInLobby() && IsShown(POPUPS.INGAME_NOTIFICATION));
    }
}
