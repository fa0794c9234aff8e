/*
 * Records what ads earn, in millionths of a dollar per format. Values come in through
 * PersistAdWatchRevenue when an ad loads and through ImpressionSuccessEvent when it pays, and both
 * end in PersistRevenueMicros. That writes a pending value at once and leaves the update of the
 * cache to the main thread.
 */
namespace Duzu;

/// <summary>What ads earn. The highest sum of each kind is kept for the server, also when the game ends at that moment.</summary>
public partial class MaxAdsController
{
    private const double Micros = 1_000_000;

    private static string NormalizeAdFormatKey(string adFormat) => adFormat.ToUpperInvariant() switch
    {
        RewardedFormat => Rewarded,
        InterstitialFormat or "INTERSTITIAL" => Interstitial,
        _ => adFormat.ToLowerInvariant(),
    };

    /// <summary>Counts what an ad has earned by being seen. It may be called on the service's thread.</summary>
    private static void ImpressionSuccessEvent(AdUnit unit, AdInfo ad)
    {
        if (ad.Revenue > 0)
        {
            if (BuildAdSignalEvent(ad) is { } signal) AdSignalsController.RecordRevenuePaidFromAnyThread(signal);
            TWLogger.LogAnalyticsEvent("custom_ad_impression", new TWLogger.Parameter("ad_platform", MediationName), new("ad_source", ad.NetworkName),
                new("ad_unit_name", unit.Id), new("ad_format", ad.AdFormat), new("value", FormatRevenue(ad.Revenue)), new("currency", "USD"));
            if (ad.AdFormat == BannerFormat) return;
            // The player's totals change inside the callback, which is queued for the main thread,
            // because this method may run on another one.
            PersistRevenueMicros(ad, "revenue_converted", () =>
            {
                if (ad.AdFormat != RewardedFormat) return;
                DuzuCache.RewardedAdsWatched++;
                DuzuCache.AdsRevenue += (float)ad.Revenue;
            });
        }
        CountMetrics("revenue", OrNone(ad.RevenuePrecision), unit.LoadedUniqueId, "revenue_callback", count: ConvertRevenueToStatInt(ad.Revenue));
    }

    private static void PersistAdWatchRevenue(AdInfo ad)
    {
        if (ad.Revenue > 0) PersistRevenueMicros(ad, "revenue_converted_load");
    }

    /// <summary>
    /// Writes small sums without an exponent and with a point in every culture: 0.00001234, not
    /// 1.234E-05.
    /// </summary>
    private static string FormatRevenue(double revenue) => revenue.ToString("0." + new string('#', 339), System.Globalization.CultureInfo.InvariantCulture);

    private static void PersistRevenueMicros(AdInfo ad, string eventName, Action? onMainThread = null)
    {
        // 0.0123456 dollars become 12346 micros.
        var (format, micros) = (NormalizeAdFormatKey(ad.AdFormat), (long)Math.Round(ad.Revenue * Micros, MidpointRounding.AwayFromZero));
        // Done on the calling thread before anything is queued, so the value is written even if
        // the main thread never gets to its part.
        DuzuCache.AdWatchRevenueCache.SavePendingFileValue(format, micros, AppFolder.Path);
        TW.TWSDK.Instance.EnqueueOnMainThread(() =>
        {
            onMainThread?.Invoke();
            TW.StatsController.CountV2("debug", 1, ad.AdFormat, FormatRevenue(ad.Revenue), eventName, $"{micros}");
            DuzuCache.AdWatchRevenueCache.Set(DuzuCache.AdWatchRevenueCache.ApplyRevenueValue(DuzuCache.AdWatchRevenueCache.Get(), format, micros));
        });
    }
}
