/*
 * Brings players back to the voice rooms, with reminders on the device and a notice in the lobby.
 * At login VoiceRoomNotificationFeature plans one reminder for the evening; a separate method
 * plans four for players who stay away. On entering the lobby it starts a routine that looks for a
 * friend who is there, or else a made-up person, until one notice is queued. The time of that
 * notice is kept in DuzuCache, so the pause between notices outlasts the visit.
 */
using System.Collections;

namespace Duzu;

public static partial class LOCAL_NOTIFS
{
    public const string VCR_NOTIF_DAILY = "vcr_daily_ln_notif";
    /// <summary>
    /// Each of these is the id of its own reminder. They must differ, or planning one would replace
    /// another.
    /// </summary>
    public const string VCR_NOTIF_LAPSER_ONE_DAY = "vcr_daily_ln_notif_1_day", VCR_NOTIF_LAPSER_THREE_DAY = "vcr_daily_ln_notif_3_day";
    public const string VCR_NOTIF_LAPSER_FIVE_DAY = "vcr_daily_ln_notif_5_day", VCR_NOTIF_LAPSER_SEVEN_DAY = "vcr_daily_ln_notif_7_day";
}

// Tells players of the rooms where friends talk: in the evening, some days after they were there last, and when a friend is around.
public sealed partial class VoiceRoomController
{
    /// <summary>
    /// Evening is an hour on the player's own clock. The count must match the numbered texts, which
    /// run from 1 to 5.
    /// </summary>
    private const int Evening = 22, LocalNotificationsCount = 5;
    private const float FirstLook = .5f, NextLook = 5;
    private static readonly (string Name, int Days)[] lapsers_ =
        [
            (LOCAL_NOTIFS.VCR_NOTIF_LAPSER_ONE_DAY, 1), (LOCAL_NOTIFS.VCR_NOTIF_LAPSER_THREE_DAY, 3),
            (LOCAL_NOTIFS.VCR_NOTIF_LAPSER_FIVE_DAY, 5), (LOCAL_NOTIFS.VCR_NOTIF_LAPSER_SEVEN_DAY, 7),
        ];

    /// <summary>
    /// The search now running, kept so that the next lobby can stop it; otherwise two would look
    /// side by side.
    /// </summary>
    private Routine? looking_;

    /// <param name="delay">Milliseconds.</param>
    /// <param name="title">Already in the player's language, as is the description.</param>
    /// <param name="description">What it says.</param>
    /// <param name="id">The reminder's name: a new one of that name takes its place.</param>
    private static void QueueVoiceRoomNotifcation(long delay, string title, string description, string id)
    {
        _TWSDK.TWSDKController.Instance.SetLocalNotification(new(id, title, description)
        {
            DeltaTime = delay, CustomData = new() { ["link"] = $"tokkara://open?{VC_LINK_KEY}={VC_REC_ROOM_KEY}{VC_SEPERATOR}" },
            metaData = new(new("local_notif_display", 1, "display", id, "local", "", ""), id),
        });
        TW.StatsController.CountV2("local_notif_queue", 1, "queue", id);
    }

    /// <summary>
    /// Expects local time. At 21:00 it gives 3,600,000; at exactly 22:00 it gives 0; at 22:30 it
    /// counts to the next evening, 23.5 hours or 84,600,000.
    /// </summary>
    public static long TimeDifferenceTo10PMLocalTime(DateTime now)
    {
        var evening = now.Date.AddHours(Evening);
        return (long)((now > evening ? evening.AddDays(1) : evening) - now).TotalMilliseconds;
    }

    /// <summary>Plans a reminder for the evening, with each login.</summary>
    public static void ScheduleVCR10pmNotification()
    {
        if (!IsVoiceRoomPresent()) return;
        // Drawn once for both texts, so that title and description belong together.
        var text = Utils.GetRandomNumber(1, LocalNotificationsCount + 1);
        QueueVoiceRoomNotifcation(TimeDifferenceTo10PMLocalTime(Clock.UtcNow.ToLocalTime()),
            LanguageManager.Instance.GetText($"VCR_LOCAL_4HOUR_NOTIF_TITLE_{text}"),
            LanguageManager.Instance.GetText($"VCR_LOCAL_4HOUR_NOTIF_DESC_{text}"), LOCAL_NOTIFS.VCR_NOTIF_DAILY);
    }

    /// <summary>Plans reminders for who stays away. Each visit puts them off: who keeps coming never hears them.</summary>
    public static void ScheduleVCRLapsersNotification()
    {
        // All four are counted from now under fixed names. A call two days later moves the
        // three-day reminder to the fifth day after the first call.
        foreach (var (name, days) in lapsers_)
            QueueVoiceRoomNotifcation((long)TimeSpan.FromDays(days).TotalMilliseconds, LanguageManager.Instance.GetText("TOKKARA_ON_FIRE"),
                LanguageManager.Instance.GetText("CHECK_ELP"), name);
    }

    public void ScheduleInGameNotifier(LobbyComponent lobby)
    {
        looking_?.Stop();
        looking_ = lobby.StartRoutine(Look());
    }

    /// <summary>
    /// Waits until the popups that open by themselves are done, then looks every five seconds. It
    /// ends with the first notice, so one lobby visit brings at most one.
    /// </summary>
    private IEnumerator Look()
    {
        yield return Wait.Until(static () => PopupController.Instance.AutoQueueShowDone);
        yield return Wait.Seconds(FirstLook);
        while (!CheckAndShowInGameNotifer()) yield return Wait.Seconds(NextLook);
    }

    /// <summary>Tells the player of somebody to talk to, only when the player could enter a voice room at once.</summary>
    private bool CheckAndShowInGameNotifer()
    {
        if (PopupController.Instance.StackCount > 0 || !SceneController.Instance.IsInLobby() || !IsVoiceRoomPresent() || IsVoiceRoomDown()) return false;
        // A cooldown below 1 turns the notices off. With 3600, a notice shown exactly 3600 seconds
        // ago still blocks the next; after 3601 it no longer does.
        if (notificationCooldownTimer < 1 || Utils.SecondsNow() - DuzuCache.VCRNotifierLastShown <= notificationCooldownTimer) return false;
        if (FriendController.People.GetAllFriends().FirstOrDefault(person =>
            StatusController.Instance.StatusOf(person.Pid).status == PlayerStatus.STAUS_LOBBY) is { } friend)
            ShowFriend(friend.Pid);
        else if (showsFakeProfiles_ && UserController.GetCurrentUser() is { Snid: 1 } user)
            ShowVoiceRoomNotification(VCRFakeProfiles.GetFakeProfileBasedonRegion(user.Country));
        else return false;
        // Reached only when a notice was queued, so a search in vain doesn't start the cooldown.
        DuzuCache.VCRNotifierLastShown = Utils.SecondsNow();
        return true;
    }

    /// <summary>
    /// Accepting opens the player's own room, not the friend's. The lobby is checked again through
    /// CanStillShow, as the player may have left it while the notice waited in the queue.
    /// </summary>
    private void ShowFriend(string pid) => SliderNotificationController.Instance.Enqueue(new FriendNotificationInfo
    {
        popupName = "voice_room_tip", pid = pid, Token = "VOICE_ROOM_FRIEND_HERE", AcceptToken = "VOICE_ROOM_OPEN", DeclineToken = "VOICE_NOT_NOW",
        primaryCallback = () => OpenRoom(DuzuCache.Pid), CanStillShow = () => SceneController.Instance.IsInLobby(),
    });

    private void ShowVoiceRoomNotification(VCRFakeProfileInfo profile)
    {
        var info = new VoiceRoomNotifInfo(profile) { CanStillShow = () => SceneController.Instance.IsInLobby() };
        void Count(string counter, string what) => TW.StatsController.CountV2(counter, 1, info.popupName, what, info.area, info.name);
        // Set after the object is made, because the callbacks count with the info's own name and
        // area.
        info.primaryCallback = () =>
        {
            Count("button", "join");
            OpenRecommendedRoom();
        };
        info.secondaryCallback = () => Count("button", "reject");
        SliderNotificationController.Instance.Enqueue(info);
        Count("popup", "displayed");
    }
}

/// <summary>
/// Ties the notices to the game's events: the evening reminder is planned anew with each extended
/// login, and the search starts over with each lobby.
/// </summary>
public sealed class VoiceRoomNotificationFeature : Feature
{
    public override void OnExtendedLogin(UserGetExtendedResponse answer) => VoiceRoomController.ScheduleVCR10pmNotification();

    public override void OnLobby(LobbyComponent lobby) => VoiceRoomController.Instance.ScheduleInGameNotifier(lobby);
}
