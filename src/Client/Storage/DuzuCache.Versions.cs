/*
 * Stores versions as a quest version tied to one player, a JSON map of asset versions, and a
 * socket switch with the time it was set. The quest version and the socket switch each span two
 * keys that their setters keep in step. The asset map is parsed anew on each read, so a change
 * lasts only when the whole map is written back.
 */
using System.Text.Json;

namespace Duzu;

/// <summary>Versions that aren't a single value: bundles, assets loaded ahead, quests, sockets.</summary>
public static partial class DuzuCache
{
    /// <summary>Kept for one player at a time: another one on this device starts without.</summary>
    public static string QuestConfigVersion
    {
        get => Store.GetStringFromCache(QuestVersionKey + Pid);
        set
        {
            // An empty value is ignored, so this setter can't clear a stored version.
            if (string.IsNullOrEmpty(value)) return;
            // The previous owner's version is blanked before the new one is written. When the
            // owner is the present player both keys are the same, and the reverse order would wipe
            // the value just saved.
            if (Store.GetStringFromCache(QuestOwnerKey) is { Length: > 0 } owner) Store.SaveStringToCache(QuestVersionKey + owner, "");
            Store.SaveStringToCache(QuestVersionKey + Pid, value);
            Store.SaveStringToCache(QuestOwnerKey, Pid);
        }
    }
    private const string QuestVersionKey = "tw:t:questConfigVersion", QuestOwnerKey = "tw:t:questConfigVersionPid";

    /// <summary>Versions of the assets loaded ahead, by their kind.</summary>
    public static Dictionary<string, int> AssetPreDownloadVersions => ReadMap<int>(CacheKeys.ASSET_PRE_DOWNLOAD_VERSIONS, "versions");
    public static string AssetPreDownloadVersionsJson => Records.WriteTyped(AssetPreDownloadVersions);

    public static void UpdateAssetPreDownloadVersions(Dictionary<string, int>? versions)
    {
        if (versions is not { Count: > 0 }) return;
        // Works on one parsed copy, since reading the property again would give a fresh map
        // without the changes. Kinds not passed in keep their version: stored a=1, b=2 updated
        // with b=3 becomes a=1, b=3.
        var all = AssetPreDownloadVersions;
        foreach (var (kind, version) in versions) all[kind] = version;
        Store.SaveStringToCache(CacheKeys.ASSET_PRE_DOWNLOAD_VERSIONS, Records.WriteTyped(all));
    }

    private static Dictionary<string, T> ReadMap<T>(string key, string what)
    {
        var text = Store.GetStringFromCache(key);
        if (text == "") return [];
        // JSON `null` and text that can't be parsed both give an empty map, so callers needn't
        // check for null; the next update then overwrites the unreadable text.
        try { return Records.ReadTyped<Dictionary<string, T>>(text) ?? []; }
        catch (JsonException exception)
        {
            TWLogger.Log($"DuzuCache: failed to parse cached asset pre-download {what}. {exception.Message}");
            return [];
        }
    }

    /// <summary>The game's socket isn't to use port 443; remembers since when.</summary>
    public static bool IsSocketOver443Disabled
    {
        get => socketOver443Disabled_.Value;
        set
        {
            // Setting true again restarts the time, while setting false leaves the old time
            // stored.
            if (value) SocketOver443DisabledTime = LocalNow;
            socketOver443Disabled_.Value = value;
        }
    }
    private static readonly CacheValue<bool> socketOver443Disabled_ = Flag("tw:t:isSocketOver443Disabled");

    /// <summary>Local time.</summary>
    public static DateTime SocketOver443DisabledTime
    {
        get => Store.GetDateTimeFromCache(SocketTimeKey, LocalNow);
        set => Store.SaveDateTime(SocketTimeKey, value);
    }
    private const string SocketTimeKey = "tw:t:socketOver443DisabledTime";
}
