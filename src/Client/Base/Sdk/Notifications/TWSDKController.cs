/*
 * Keeps the scheduler's id for each feature's notification name, so that features can replace or
 * cancel a message by name alone. The ids live in one dictionary, which is read from
 * DuzuCache.LnInfo at the start and written back after a message is set or deleted. Metadata for
 * counting travels inside the message's own data and comes back through OnNotification, which
 * counts what is shown and follows up what is pressed.
 */
using System.Text.Json;
using Duzu;
using TW;

namespace _TWSDK;

/// <summary>What is counted of a notification.</summary>
public sealed record NotifStat(string counter, int count, string kingdom, string phylum, string clazz, string family, string genus);

/// <summary>Data that comes back when the notification is pressed.</summary>
public sealed record NotifMetaData(NotifStat? statDisplay = null, string? notifId = null);

/// <summary>A message for later, under a name of its feature's: a new one of that name takes its place.</summary>
public sealed record Notification(string notificationName, string Title, string ActionMessage)
{
    /// <summary>Milliseconds until the message comes.</summary>
    public long DeltaTime { get; init; }
    /// <summary>Data for whoever hears that the message was pressed; its "link" is followed then.</summary>
    public Dictionary<string, string> CustomData { get; init; } = [];
    public NotifMetaData metaData { get; init; } = new();
}

/// <summary>The notifications of features, by their names.</summary>
public sealed class TWSDKController : AbstractController<TWSDKController>
{
    protected override bool BelongsToDevice => true;

    private const string MetaDataKey = "notifMetaData";

    private Dictionary<string, int> uniqueNotifications = [];

    protected override void Initialize()
    {
        LoadLNDataFromCache();
        TWSDK.LNInstance.AddListener(OnNotification);
    }

    protected override void OnDestroyed()
    {
        TWObservable.Instance.UnregisterListener(OnNotification, TWObservableType.LocalNotif);
        base.OnDestroyed();
    }

    private void LoadLNDataFromCache()
    {
        if (DuzuCache.LnInfo == "") return;
        // Text that can't be parsed is logged and leaves the dictionary empty: messages scheduled
        // earlier can then no longer be deleted by name, only by DeleteAllLocalNotifications.
        try { uniqueNotifications = Records.ReadTyped<Dictionary<string, int>>(DuzuCache.LnInfo) ?? []; }
        catch (JsonException exception) { TWLogger.LogException(exception); }
    }

    private void SaveNotificationToCache() => DuzuCache.LnInfo = Records.WriteTyped(uniqueNotifications);

    public void SetLocalNotification(Notification notification)
    {
        var name = notification.notificationName;
        var metaData = notification.metaData with
        {
            statDisplay = notification.metaData.statDisplay ?? new("local_notif_display", 1, "display", name, "local", "", ""),
        };
        // Works on a copy, so the feature's dictionary stays unchanged. The metadata is JSON
        // inside a JSON string, which is why MetaDataOf parses a second time.
        var data = new Dictionary<string, string>(notification.CustomData) { [MetaDataKey] = Records.WriteTyped(metaData) };
        // Passes the id that the name already has, or -1 for a new name, and keeps the id that
        // comes back for the next call.
        uniqueNotifications[name] = TWSDK.LNInstance.SendNotification(
            notification.DeltaTime, notification.Title, notification.ActionMessage, uniqueNotifications.GetValueOrDefault(name, -1), Records.WriteTyped(data));
        SaveNotificationToCache();
    }

    public void DeleteLocalNotification(string name)
    {
        // An unknown name ends here without a write, so features may delete what they never
        // scheduled.
        if (!uniqueNotifications.Remove(name, out var id)) return;
        TWSDK.LNInstance.CancelNotification(id);
        SaveNotificationToCache();
    }

    public void DeleteAllLocalNotifications()
    {
        // Takes the ids from the scheduler, not from the dictionary, and copies them first because
        // cancelling may change the list under the loop.
        foreach (var id in TWSDK.LNInstance.GetScheduledLocalNotifID().ToArray()) TWSDK.LNInstance.CancelNotification(id);
        uniqueNotifications.Clear();
        SaveNotificationToCache();
    }

    /// <summary>Shows all that waits now, one after the other, to be looked at.</summary>
    public void TriggerAllLocalNotifs()
    {
        const long between = 10_000;
        var (all, wait) = (TWSDK.LNInstance, between);
        foreach (var planned in all.GetScheduledLocalNotifID().Select(id => all.GetLNInfoById(id)!).ToArray())
        {
            // Sends each under its present id, after 10, 20, 30 seconds and so on.
            all.SendNotification(wait, planned.title, planned.message, planned.id, planned.data);
            wait += between;
        }
    }

    private void OnNotification(object? message)
    {
        if (message is LNForegroundMsgCls shown && MetaDataOf(JSONNode.ParseOrNone(shown.data)) is { statDisplay: { } stat })
            TW.StatsController.CountV2(stat.counter, stat.count, stat.kingdom, stat.phylum, stat.clazz, stat.family, stat.genus);
        // Only a press goes on from here; a message that was merely shown has been counted above.
        if (message is not LNBackgroundMsgCls pressed) return;
        DeviceInfoController.Instance.SetDauSource("local_notif", "1");
        var data = JSONNode.ParseOrNone(pressed.data);
        if (MetaDataOf(data) is { } metaData) NotificationHelper.HandleLNOnClick(metaData);
        // The link doesn't depend on the metadata; a message queued without a place has none and
        // leads nowhere.
        if (data["link"].Text is { Length: > 0 } link) ApplicationController.Instance.setAppLaunchURI(link);
    }

    private static NotifMetaData? MetaDataOf(JSONNode data) => data[MetaDataKey].Text is { Length: > 0 } text ? Records.ReadTyped<NotifMetaData>(text) : null;
}
