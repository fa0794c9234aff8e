using static Duzu.DuzuCache;

namespace Duzu;

/// <summary>The highest revenue of an ad format, kept for the player.</summary>
public static partial class Utils
{
    private static bool IsBanner(string adformat) => adformat.Equals("BANNER", StringComparison.OrdinalIgnoreCase);

    public static void SaveAdWatchRevenueToCache(string adformat, long revenue)
    {
        if (!IsBanner(adformat)) AdWatchRevenueCache.Set(AdWatchRevenueCache.ApplyRevenueValue(AdWatchRevenueCache.Get(), adformat, revenue));
    }

    /// <summary>What the server knows, at login.</summary>
    public static void SaveAdWatchRevenueMetaToCache(JSONNode? adRevenueMeta)
    {
        if (adRevenueMeta is not { Exists: true }) return;
        var data = AdWatchRevenueCache.Get();
        foreach (var format in new[] { "rewarded", "interstitial" })
            if (adRevenueMeta[format].Exists) data = AdWatchRevenueCache.ApplyRevenueValue(data, format, adRevenueMeta[format].Long);
        AdWatchRevenueCache.Set(data);
    }

    /// <summary>From the ads service's own thread.</summary>
    /// <param name="adformat">"rewarded" or "interstitial".</param>
    /// <param name="revenue">In millionths.</param>
    /// <param name="persistentDataPath">Asked for on the main thread before.</param>
    public static void SaveAdWatchRevenueToFile(string adformat, long revenue, string persistentDataPath)
    {
        if (!IsBanner(adformat)) AdWatchRevenueCache.SavePendingFileValue(adformat, revenue, persistentDataPath);
    }

    /// <summary>Whether the revenue of that format isn't told to those who brought the player. The feature that knows sets it.</summary>
    public static Func<bool> BlockInterstitalAdsEventFromMediaSource { get; set; } = () => false;
    public static bool BlockAdEvents(string adformat) => adformat == "INTER" && BlockInterstitalAdsEventFromMediaSource();
}
