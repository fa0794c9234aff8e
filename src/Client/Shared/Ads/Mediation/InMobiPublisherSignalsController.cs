/*
 * Keeps lifetime counts and revenue of each ad format as JSON text in the cache, and turns them,
 * with what the player has paid, into one set of signals for the network. Each recorded
 * impression, click or revenue reads the stored counts, changes one format and writes everything
 * back. The session's impressions, the last paying bid and the text last sent live only in this
 * object. Sending builds the whole set anew, and hands it over only if its text differs from the
 * last one accepted.
 */
namespace Duzu;

/// <summary>An ad network's own library on this device.</summary>
public interface IPublisherSignalsSdk
{
    bool IsInitialized { get; }
    /// <summary>Hands signals to the network; false when that has failed.</summary>
    bool PutPublisherSignals(JSONNode signals);
}

/// <summary>
/// Tells a network what it may know of the player: how much they pay, and how its ads do with them. Only what is new is told, and only after the network
/// has been asked for an ad.
/// </summary>
public sealed class InMobiPublisherSignalsController : AbstractController<InMobiPublisherSignalsController>
{
    private const string InMobiNetworkName = "inmobi";
    private const int AbpWindowSize = 10;
    /// <summary>
    /// Rows must stay in ascending order, as the first whose limit isn't exceeded wins. Limits are
    /// inclusive: 5 ads make a minnow, 6 a dolphin and 26 a whale, whose open limits catch the
    /// rest.
    /// </summary>
    private static readonly (float IapMaxUsd, int IaaMaxAds, string Name)[] cohorts_ = [(5, 5, "minnow"), (10, 10, "dolphin"), (50, 25, "shark"),
        (float.MaxValue, int.MaxValue, "whale")];
    private static readonly (string Format, string Suffix)[] formatKeyToSignalSuffix_ = [(MaxAdsController.Rewarded, "rew"),
        (MaxAdsController.Interstitial, "int"), (MaxAdsController.Banner, "ban")];

    /// <summary>What is counted of one format, for the player's whole life here.</summary>
    private sealed class Metrics
    {
        [Key("imp")] public int Impressions;
        [Key("clk")] public int Clicks;
        /// <summary>What the last ads have earned, the oldest first.</summary>
        [Key("rev")] public List<double> Revenues = [];
        /// <summary>
        /// Sum and count cover every ad with revenue, while the list above is cut to the last ten.
        /// </summary>
        [Key("revSum")] public double RevenueSum;
        [Key("revCnt")] public int RevenueCount;
    }

    private readonly Dictionary<string, int> sessionImpressionsByFormat_ = [];
    private AdSignalEvent? lastBid_;
    private string lastSentSignals_ = "";
    private bool inMobiSeenInWaterfall_;

    protected override bool BelongsToDevice => true;

    /// <summary>The network's program; null on a desktop.</summary>
    internal IPublisherSignalsSdk? Sdk { get; set; }

    public void RecordWaterfallNetworks(IEnumerable<string> networkNames) =>
        inMobiSeenInWaterfall_ |= networkNames.Any(name => name.Contains(InMobiNetworkName, StringComparison.OrdinalIgnoreCase));

    public void RecordImpression(AdSignalEvent adEvent)
    {
        sessionImpressionsByFormat_[adEvent.FormatKey] = sessionImpressionsByFormat_.GetValueOrDefault(adEvent.FormatKey) + 1;
        Change(adEvent.FormatKey, metrics =>
        {
            metrics.Impressions++;
            ApplyRevenue(metrics, adEvent.Revenue);
        });
        RecordBid(adEvent);
    }

    public void RecordClick(string formatKey) => Change(formatKey, metrics => metrics.Clicks++);
    public void RecordRevenue(string formatKey, double revenue) => Change(formatKey, metrics => ApplyRevenue(metrics, revenue));
    /// <summary>
    /// A bid without revenue leaves the previous one in place.
    /// </summary>
    public void RecordBid(AdSignalEvent adEvent) => lastBid_ = adEvent.Revenue > 0 ? adEvent : lastBid_;
    public void ResetSendState() => lastSentSignals_ = "";

    private static Dictionary<string, Metrics> Load() => Records.Read<Dictionary<string, Metrics>>(JSONNode.ParseOrNone(DuzuCache.AdSignalMetrics));

    /// <summary>
    /// The change is made to the entry held in the dictionary, so writing the dictionary back saves
    /// it. A format met for the first time starts from zero.
    /// </summary>
    private static void Change(string formatKey, Action<Metrics> change)
    {
        var all = Load();
        if (!all.TryGetValue(formatKey, out var metrics)) all[formatKey] = metrics = new();
        change(metrics);
        DuzuCache.AdSignalMetrics = Records.Write(all);
    }

    private static void ApplyRevenue(Metrics metrics, double revenue)
    {
        // Ads that earned nothing stay out of the averages: 0.02, 0 and 0.04 give a sum of 0.06
        // over a count of 2.
        if (revenue <= 0) return;
        metrics.Revenues = [.. metrics.Revenues.Append(revenue).TakeLast(AbpWindowSize)];
        metrics.RevenueSum += revenue;
        metrics.RevenueCount++;
    }

    /// <summary>Tells the network what is new; false when that has to be tried again.</summary>
    public bool TrySendSignals()
    {
        // True although nothing is sent, so the caller stops retrying. The counts stay stored, and
        // go out with a later send once a waterfall has named the network.
        if (!inMobiSeenInWaterfall_) return true;
        if (Sdk is not { IsInitialized: true } sdk) return false;
        var signals = BuildSignals();
        if (signals.ToString() == lastSentSignals_) return true;
        if (!sdk.PutPublisherSignals(signals)) return false;
        // Remembered only after the network has accepted the signals, so that a failed try isn't
        // mistaken for old news next time.
        lastSentSignals_ = signals.ToString();
        return true;
    }

    private JSONNode BuildSignals()
    {
        var (signals, all) = (JSONNode.Object(), Load());
        // Rewarded clips are also counted elsewhere in the cache, and the larger number wins: 3
        // here and 12 there give 12.
        int Impressions(string format) =>
            Math.Max(all.GetValueOrDefault(format)?.Impressions ?? 0, format == MaxAdsController.Rewarded ? DuzuCache.RewardedAdsWatched : 0);
        if (UserController.GetCurrentUser() is { } user)
        {
            signals["iap"] = user.IsPayer;
            signals["iap_type"] = cohorts_.First(cohort => user.TotalPaidAmount <= cohort.IapMaxUsd).Name;
        }
        // Banners don't count towards this cohort.
        var watched = Impressions(MaxAdsController.Rewarded) + Impressions(MaxAdsController.Interstitial);
        signals["iaa_type"] = cohorts_.First(cohort => watched <= cohort.IaaMaxAds).Name;
        if (DuzuCache.UaType.Length > 0) signals["ua_type"] = DuzuCache.UaType;
        foreach (var (format, suffix) in formatKeyToSignalSuffix_)
        {
            var (impressions, metrics) = (Impressions(format), all.GetValueOrDefault(format) ?? new());
            signals["i_dep_" + suffix] = impressions;
            signals["s_dep_" + suffix] = sessionImpressionsByFormat_.GetValueOrDefault(format);
            // 3 clicks on 40 impressions give 7.5. Without impressions the rate is left out, as it
            // would divide by zero.
            if (impressions > 0) signals["ctr_" + suffix] = Math.Round(Math.Min(100, 100.0 * metrics.Clicks / impressions), 2);
            if (metrics.RevenueCount > 0) signals["abp_" + suffix] = metrics.RevenueSum / metrics.RevenueCount;
            // Average throws on an empty list, so a format without revenue ends here.
            if (metrics.Revenues.Count == 0) continue;
            // With seven revenues kept, this averages the last five, and the next line all seven.
            signals["abp_5_" + suffix] = metrics.Revenues.TakeLast(5).Average();
            signals["abp_10_" + suffix] = metrics.Revenues.Average();
        }
        // Until an ad with revenue has been seen, the three fields about the last bid are left
        // out.
        if (lastBid_ is not { } bid) return signals;
        signals["dir_r"] = bid.Revenue;
        if (bid.NetworkName.Length > 0) signals["dir_nn"] = bid.NetworkName;
        if (bid.AdFormat.Length > 0) signals["dir_type"] = bid.AdFormat.ToUpperInvariant();
        return signals;
    }
}
