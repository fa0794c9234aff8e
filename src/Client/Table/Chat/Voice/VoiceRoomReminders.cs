/*
 * Draws players to the voice rooms in two ways: local notifications handed over ahead of time, and
 * a slider shown in the lobby while a friend is there too. The feature at the end plans the
 * evening on the extended login and starts the search on entering the lobby. The search is one
 * routine in a static field, which polls until it has shown one slider. The time of that showing
 * goes into DuzuCache and spaces out later ones.
 */
using System.Collections;

namespace Duzu;

/// <summary>Tells players of the rooms where friends talk: in the evening, some days after they were there last, and when a friend is around.</summary>
public static class VoiceRoomReminders
{
    private const int Evening = 22, EveningTexts = 5;
    private const float FirstLook = .5f, NextLook = 5;
    private static readonly int[] daysAway_ = [1, 3, 5, 7];

    private static Routine? looking_;

    private static void Plan(string name, string title, string text, TimeSpan after)
    {
        _TWSDK.TWSDKController.Instance.SetLocalNotification(new(name, LanguageManager.Instance.GetText(title), LanguageManager.Instance.GetText(text))
        {
            DeltaTime = (long)after.TotalMilliseconds, CustomData = new() { ["link"] = "tokkara://open?promo=/voice_room" },
            metaData = new(new("local_notif_display", 1, "display", name, "local", "", ""), name),
        });
        TW.StatsController.CountV2("local_notif_queue", 1, "queue", name);
    }

    /// <summary>
    /// Up to and including 22:00 this runs to today's 22:00, after that to tomorrow's: 21:30 gives
    /// 30 minutes, 22:00 gives zero, 23:00 gives 23 hours.
    /// </summary>
    public static TimeSpan TimeDifferenceTo10PMLocalTime(DateTime now) => now.Date.AddHours(Evening) is var evening && now > evening ? evening.AddDays(1) - now : evening - now;

    /// <summary>With each login, for its evening.</summary>
    public static void PlanEvening()
    {
        if (!VoiceRoomController.IsVoiceRoomPresent() || FriendController.People.GetAllFriends().Count == 0) return;
        var text = Utils.GetRandomNumber(1, EveningTexts + 1);
        Plan("vcr_daily_ln_notif", $"VCR_LOCAL_4HOUR_NOTIF_TITLE_{text}", $"VCR_LOCAL_4HOUR_NOTIF_DESC_{text}", TimeDifferenceTo10PMLocalTime(Clock.UtcNow.ToLocalTime()));
    }

    /// <summary>Each visit puts them off: who keeps coming never hears them.</summary>
    public static void PlanReturn()
    {
        foreach (var days in daysAway_) Plan($"vcr_daily_ln_notif_{days}_day", "VOICE_ROOMS", "CHECK_ELP", TimeSpan.FromDays(days));
    }

    public static void LookForFriends(LobbyComponent lobby)
    {
        // Entering the lobby again replaces the earlier search, so that two never poll side by
        // side.
        looking_?.Stop();
        looking_ = lobby.StartRoutine(Look());
    }

    private static IEnumerator Look()
    {
        yield return Wait.Until(static () => PopupController.Instance.AutoQueueShowDone);
        yield return Wait.Seconds(FirstLook);
        while (!TellOfFriend()) yield return Wait.Seconds(NextLook);
    }

    /// <summary>Only of somebody who could come in at once.</summary>
    private static bool TellOfFriend()
    {
        // The cooldown has to be exceeded, not just reached: with 60 seconds and a last showing at
        // 1000, the search still waits at 1060 and goes on at 1061.
        if (!VoiceRoomController.IsVoiceRoomPresent() || VoiceRoomController.IsVoiceRoomDown() || PopupController.Instance.StackCount > 0 || Utils.SecondsNow() - DuzuCache.VCRNotifierLastShown <= VoiceRoomController.Instance.notificationCooldownTimer) return false;
        if (FriendController.People.GetAllFriends().FirstOrDefault(person => StatusController.Instance.StatusOf(person.Pid).Status == PlayerStatus.STAUS_LOBBY) is not { } friend) return false;
        DuzuCache.VCRNotifierLastShown = Utils.SecondsNow();
        // Accepting opens the player's own room; the friend only gives the reason and the pid to
        // show.
        SliderNotificationController.Instance.Show(new FriendNotificationInfo
        {
            Name = "voice_room_tip", Pid = friend.Pid, Token = "VOICE_ROOM_FRIEND_HERE", AcceptToken = "VOICE_ROOM_OPEN", DeclineToken = "VOICE_NOT_NOW",
            Accept = () => VoiceRoomController.Instance.OpenRoom(DuzuCache.Pid),
        });
        return true;
    }
}

public sealed class VoiceRoomReminderFeature : Feature
{
    public override void OnExtendedLogin(UserGetExtendedResponse answer) => VoiceRoomReminders.PlanEvening();

    public override void OnLobby(LobbyComponent lobby) => VoiceRoomReminders.LookForFriends(lobby);
}
