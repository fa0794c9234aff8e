using System.Globalization;
using Engine;

namespace Duzu;

/// <summary>How often offers have shown themselves, as this device remembers it.</summary>
public static class OfferFrequency
{
    private const string Key = "tw:t:offer_popup_freq", Today = Key + "_bundlePopup", LastShown = "lastShownTime";
    private const long Day = 86_400;

    /// <summary>Since the player came.</summary>
    private static readonly PerSession<HashSet<string>> now_ = new(() => []);

    private static DuzuCacheReaderWriter Cache => DuzuCacheReaderWriter.Instance;
    private static long DayOf(long seconds) => seconds / Day;

    private static JSONNode Shown
    {
        get
        {
            var shown = JSONNode.ParseOrNone(Cache.GetStringFromCache(Today));
            if (shown.IsObject && DayOf(shown[LastShown].Long) == DayOf(Utils.SecondsNow())) return shown;
            shown = JSONNode.Object();
            shown[LastShown] = Utils.SecondsNow();
            return shown;
        }
    }

    public static int CountToday(string id) => Shown[id].Int;
    public static bool IsNew(string id) => CountToday(id) == 0;
    public static bool IsNewSinceLogin(string id) => !now_.Value.Contains(id);

    public static void Mark(string id)
    {
        var shown = Shown;
        shown[id] = shown[id].Int + 1;
        Cache.SaveStringToCache(Today, shown.ToString());
        now_.Value.Add(id);
    }
}

public static partial class DuzuCache
{
    /// <summary>The offer that came last, on whatever day: the next time it's another one's turn.</summary>
    public static string LastShownIapPopup { get => lastShownIapPopup_.Value; set => lastShownIapPopup_.Value = value; }
    private static readonly CacheValue<string> lastShownIapPopup_ = Text(PerPlayer("tw:t:iap_last_popup_"));

    /// <summary>The bundle to choose from that the player has had before their eyes.</summary>
    public static string CustomBundleInteractedId { get => customBundleInteractedId_.Value; set => customBundleInteractedId_.Value = value; }
    private static readonly CacheValue<string> customBundleInteractedId_ = Text(PerPlayer("tw:t:custom_bundle_interacted_id"));
}
