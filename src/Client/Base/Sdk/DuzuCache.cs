/*
 * Keeps the switch for notifications; while it is off, LocalNotif.ShowDue takes due messages off
 * without showing them.
 */
namespace Duzu;

public static partial class DuzuCache
{
    /// <summary>Whether notifications are on.</summary>
    public static bool NotificationEnabled { get => notificationEnabled_.Value; set => notificationEnabled_.Value = value; }
    private static readonly CacheValue<bool> notificationEnabled_ = Flag("tw:t:user_notifications", true, When.Changed);
}
