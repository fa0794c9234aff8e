using _TWSDK;

namespace Duzu;

public sealed class RemindersFeature : Feature
{
    private const int OfServer = 2;
    private static string? notifSetPID;

    /// <summary>Once for a player whom the server knows, and with each start without it.</summary>
    public override void OnLogin(UserGetResponse answer)
    {
        var isNew = notifSetPID != answer.user.pid && answer.user.experiments.Count >= OfServer;
        if (!isNew && !SessionController.Instance.OfflineLoad) return;
        notifSetPID = answer.user.pid;
        ApplicationController.Instance.StartRoutine(NotificationHelper.QueueRetentionLocalNotifs());
    }

    /// <summary>Whoever plays here next isn't reminded of what waits for the player.</summary>
    public static void OnLogout()
    {
        notifSetPID = null;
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
