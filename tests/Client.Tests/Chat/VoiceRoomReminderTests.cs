/*
 * Checks what calls a player back to the voice rooms: the reminders planned on the device after a
 * visit, and the banner about a friend who is there. The first test pins down the clock arithmetic
 * for ten in the evening. The others visit a room or make a friend, then press what appears and
 * wait for the room to open.
 */
namespace Duzu.Tests;

public sealed class VoiceRoomReminderTests : OnlineLobby
{
    /// <summary>
    /// The friendship is made in the backend's database, so the client has to refresh its list. The
    /// id is returned once the client knows the friend.
    /// </summary>
    private string NewFriend()
    {
        var friend = Service<PlayerStore>().Create("IN", 0).Player.Pid;
        backend.Database.Change(() => Service<Friendships>().Befriend(friend, Player.Pid));
        Log.Watch(FriendController.Instance.Refresh());
        Await(() => FriendController.People.IsFriend(friend));
        return friend;
    }

    /// <summary>
    /// The last number is in minutes. At 22:00 it is 0, not a whole day; a minute later it is 24 *
    /// 60 - 1 = 1439; at 0:30 it is 21.5 * 60 = 1290.
    /// </summary>
    [Theory, InlineData(21, 59, 1), InlineData(22, 0, 0), InlineData(22, 1, 1439), InlineData(0, 30, 1290)]
    public void The_evening_begins_at_ten(int hour, int minute, int left) =>
        Assert.Equal(left, VoiceRoomController.TimeDifferenceTo10PMLocalTime(new(2026, 5, 4, hour, minute, 0)) / 60_000);

    [Fact]
    public void Who_was_in_a_room_is_told_of_it_some_days_later_and_comes_back_by_a_press()
    {
        // Clears what was planned earlier, so that the reminders found below come from this visit.
        TW.LocalNotif.Forget();
        ActionShowPopup.Create(POPUPS.VOICE_ROOM_POPUP).RunAction();
        stage.Advance(1);
        PopupController.Instance.HideAllActivePopups();
        var notifications = TW.TWSDK.LNInstance;
        // Other notifications may be planned as well, so these are picked out by their text.
        var reminders = notifications.GetScheduledLocalNotifID().Select(id => notifications.GetLNInfoById(id)!)
            .Where(planned => planned.message == LanguageManager.Instance.GetText("CHECK_ELP")).ToArray();
        // delayTime is in milliseconds and 86_400_000 of them are a day: the reminders come after
        // 1, 3, 5 and 7 days.
        Assert.Equal([1, 3, 5, 7], reminders.Select(planned => planned.delayTime / 86_400_000).Order());
        TW.TWSDK.Instance.OnNotificationPressed(reminders[0]);
        Await(() => IsShown(POPUPS.VOICE_ROOM_POPUP));
    }

    [Fact]
    public void A_friend_who_is_there_is_a_reason_to_talk_once_in_three_hours()
    {
        // The player has no friend yet, so 20 seconds in the lobby bring no banner.
        stage.Advance(20);
        Assert.False(IsShown(POPUPS.INGAME_NOTIFICATION));
        var friend = NewFriend();
        // On a slow machine it has come and gone by now.
        DuzuCache.VCRNotifierLastShown = 0;
        // The lobby is loaded again, now with a friend and with no earlier banner on record, so
        // that the banner is due.
        SceneController.Instance.loadLobbyScene(true);
        // What the server knows of the friend comes in between.
        var looks = 0;
        Await(() =>
        {
            // Sent at the first look and at every twentieth after it, so that the friend's status
            // is told again if the banner hasn't come yet.
            if (looks++ % 20 == 0)
                Service<Routers>().Tell(Player.Pid, new StatusUpdatePacket { FriendStatusCache = { [friend] = new(PlayerStatus.STAUS_LOBBY) } });
            return play.Texts.Any(text => text.Contains("is here, too"));
        });
        // Another banner may be on its way in or out.
        var banner = stage.Scenes.FindComponents<Label>(false).Last(label => label.Text.Contains("is here, too")).Object.GetComponentInParent<PopupComponent>()!;
        banner.Object.FindDeep("acceptButton")!.GetComponentInParent<Button>()!.Click();
        Await(() => IsShown(POPUPS.VOICE_ROOM_POPUP) && OnGameAVManager.Instance.IsTalking);
        // The talk went on behind another window: who comes back at its end was never away.
        var reloads = ApplicationController.Instance.ReloadCount;
        stage.Pause(true);
        // One second more than it takes for a return to reload the program. The talk ends only
        // after that, so the time away counts from its end and no reload follows.
        stage.Step(ApplicationController.AppReloadDuration + 1);
        PopupController.Instance.HideAllActivePopups();
        Assert.False(OnGameAVManager.Instance.IsTalking);
        stage.Pause(false);
        Assert.Equal(reloads, ApplicationController.Instance.ReloadCount);
        SceneController.Instance.loadLobbyScene(true);
        // The lobby is fresh and the friend still there, but the banner was shown a short while
        // ago, so it has to stay away.
        stage.Advance(15);
        Assert.DoesNotContain(play.Texts, text => text.Contains("is here, too"));
    }
}
