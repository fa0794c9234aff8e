using System.Text.Json;
using Duzu;

namespace TW;

/// <summary>A notification that is to be shown.</summary>
public sealed class LNStatus
{
    public int id;
    /// <summary>Milliseconds until the notification is shown.</summary>
    public long delayTime;
    /// <summary>When the notification is shown, in epoch milliseconds.</summary>
    public long scheduledTime;
    public string title = "", message = "";
    /// <summary>How often the notification was scheduled, and how often the player came by it.</summary>
    public int triggerCount = 1, interactCount;
    /// <summary>Milliseconds from one showing to the next; 0 for a single one.</summary>
    public long repeat;
    /// <summary>Data for whoever hears that the notification was pressed: a JSON object of texts.</summary>
    public string data = "{}";
}

/// <summary>The notifications that wait, as they survive a restart.</summary>
public static class TWNotificationUtils
{
    private const string Section = "Notification", Entry = "LocalNotifInformation";

    public static Dictionary<int, LNStatus> GetCacheLNInfo()
    {
        try { return Records.ReadTyped<Dictionary<int, LNStatus>>(DiskCacheHandler.getInstance().Value(Section, Entry, "{}")) ?? []; }
        catch (JsonException exception)
        {
            TWLogger.error(Section, $"Error while fetching info on LN {exception}");
            return [];
        }
    }

    /// <summary>Changes the list of notifications and stores it. Those that are over are left out, those that repeat get their next time.</summary>
    public static Dictionary<int, LNStatus> UpdateCacheLNInfo(Action<Dictionary<int, LNStatus>>? change = null)
    {
        var all = GetCacheLNInfo();
        change?.Invoke(all);
        var now = Utils.MillisecondsNow();
        foreach (var (id, entry) in all)
        {
            if (entry.repeat > 0 && entry.scheduledTime <= now) entry.scheduledTime += ((now - entry.scheduledTime) / entry.repeat + 1) * entry.repeat;
            entry.delayTime = entry.scheduledTime - now;
            if (entry.delayTime <= 0) all.Remove(id);
        }
        DiskCacheHandler.getInstance().UpdateData(Section, Entry, Records.WriteTyped(all));
        return all;
    }

    /// <summary>Adds a notification; one that is there already counts as scheduled once more.</summary>
    public static void AddLnDataToCache(LNStatus entry) => UpdateCacheLNInfo(all =>
    {
        if (all.Remove(entry.id, out var before)) (entry.triggerCount, entry.interactCount) = (before.triggerCount + 1, before.interactCount);
        all[entry.id] = entry;
    });

    public static void ClearLnDataToCache(int id) => UpdateCacheLNInfo(all => all.Remove(id));

    public static void updateTriggerCountForLnId(int id) => UpdateCacheLNInfo(all =>
    {
        if (all.TryGetValue(id, out var entry)) entry.interactCount++;
    });
}
