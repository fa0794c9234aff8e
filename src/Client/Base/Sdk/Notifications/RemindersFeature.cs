using _TWSDK;

namespace Duzu;

public sealed class RemindersFeature : Feature
{
    private const int OfServer = 2;
    /// <summary>For whom the reminders were written, and in which language.</summary>
    private static (string Pid, Languages Language)? notifSet_;

    /// <summary>Schedules the reminders: once for each player and language when the server has answered, and at every start without the server.</summary>
    public override void OnLogin(UserGetResponse answer)
    {
        var now = (answer.user.pid, DuzuCache.Language);
        var isNew = notifSet_ != now && answer.user.experiments.Count >= OfServer;
        if (!isNew && !SessionController.Instance.OfflineLoad) return;
        // The reminder of a chest would keep the old language for a day.
        if (notifSet_ is { } before && before.Language != now.Language) DuzuCache.LastChestWaitingNotification = DateTime.MinValue;
        notifSet_ = now;
        ApplicationController.Instance.StartRoutine(NotificationHelper.QueueRetentionLocalNotifs());
    }

    /// <summary>Drops the reminders: whoever plays here next isn't reminded of what waits for the player.</summary>
    public static void OnLogout()
    {
        notifSet_ = null;
        DuzuCache.LastChestWaitingNotification = DateTime.MinValue;
        TWSDKController.Instance.DeleteAllLocalNotifications();
    }
}

public static partial class DuzuCache
{
    public static DateTime LastChestWaitingNotification { get => lastChestWaitingNotification_.Value; set => lastChestWaitingNotification_.Value = value; }
    private static readonly CacheValue<DateTime> lastChestWaitingNotification_ =
        Minute(PerPlayer("tw:t:last_chest_waiting_notification_time", wasShared: true));
}
