/*
 * Turns the course of an ad into counts that can be joined by id. A flow's AdLoadAttemptKey marks
 * the attempt to load; RegisterLoadedAd hands it to the unit as LoadedUniqueId, under which
 * display, click, reward and revenue are counted later. The order in OnLoaded matters: the load
 * time is read before TrackAdLoadLatency closes the request, and RegisterLoadedAd runs before the
 * flow's key is emptied and before SendLoadedStats reads the unit's id.
 */
namespace Duzu;

/// <summary>Follows each ad from the request to its end, by short ids.</summary>
public partial class MaxAdsController
{
    private const int KeyLength = 7;
    /// <summary>How many counts make a dollar.</summary>
    private const double StatUnits = 10_000_000;

    private static string CreateKey() => $"{Guid.NewGuid():N}"[..KeyLength];
    private static string OrNone(string text) => text.Length > 0 ? text : "na";
    private static long SecondsSince(long moment) => (Utils.MillisecondsNow() - moment) / 1000;

    protected static void Count(string kingdom, long count, string phylum = "", string class_ = "", string family = "", string genus = "") =>
        TW.StatsController.CountV2("ads", (int)count, kingdom, phylum, class_, family, genus);
    /// <summary>
    /// Asks for immediate dispatch, and drops the count when there is no statistics instance.
    /// </summary>
    private static void CountAtOnce(string kingdom, long count, string phylum, string class_, string family, string genus) =>
        TW.StatsController.GetInstance()?.Count("ads", (int)count, kingdom, phylum, class_, family, genus, dispatchImmediate: true);
    /// <summary>
    /// The id comes third here but is sent last, in the place of genus.
    /// </summary>
    private static void CountMetrics(string kingdom, string phylum, string uniqueId, string class_ = "", string family = "", int count = 1) =>
        TW.StatsController.CountV2("ad_metrics", count, kingdom, phylum, class_, family, uniqueId);

    /// <summary>
    /// The first call of an attempt creates the key and stores it; later calls return the same one
    /// until it is emptied.
    /// </summary>
    protected static string EnsureAdLoadAttemptKey(AdFlow flow) =>
        flow.AdLoadAttemptKey.Length > 0 ? flow.AdLoadAttemptKey : flow.AdLoadAttemptKey = CreateKey();
    /// <summary>
    /// Empty parts leave no stray underscore: "a1b2c3d" and "start" give "a1b2c3d_start", an empty
    /// context gives the key alone.
    /// </summary>
    private static string AttachLoadAttemptKey(AdFlow flow, string context) =>
        string.Join('_', new[] { flow.AdLoadAttemptKey, context }.Where(part => part.Length > 0));

    private static void TrackAdLoadRequested(AdFlow flow, AdUnit unit)
    {
        // A time that isn't null marks an open request; onUserLogin relies on it to avoid asking
        // for a rewarded ad twice.
        unit.LoadRequestTime = Utils.MillisecondsNow();
        CountAtOnce("load_start", 0, unit.Id, MediationName, flow.Name, AttachLoadAttemptKey(flow, "start"));
    }

    /// <summary>
    /// Gives 0 without an open request, and also when the device's clock was set back during the
    /// load.
    /// </summary>
    private static long GetClientLoadTimeMs(AdUnit unit) => unit.LoadRequestTime is { } since ? Math.Max(0, Utils.MillisecondsNow() - since) : 0;

    private static void TrackAdLoadLatency(AdFlow flow, AdUnit unit, string status, long latency)
    {
        // The count is the time measured here, while the service's own latency goes along as text.
        // An ad that comes without an open request, such as a refreshed banner, is left out.
        if (unit.LoadRequestTime != null)
            CountAtOnce("load_latency_ms", GetClientLoadTimeMs(unit), unit.Id, $"{latency}", flow.Name, AttachLoadAttemptKey(flow, status));
        unit.LoadRequestTime = null;
    }

    /// <summary>
    /// Gives a loaded ad its id for statistics: that of the attempt to load it, or the one that was chosen when the ad before it expired.
    /// </summary>
    private static void RegisterLoadedAd(AdFlow flow, AdUnit unit, string network)
    {
        // An id chosen at expiry goes first, so that the new ad can be joined to the expired one.
        // It is emptied below because it holds for one ad.
        unit.LoadedUniqueId = unit.PendingReloadedUniqueId.Length > 0 ? unit.PendingReloadedUniqueId : EnsureAdLoadAttemptKey(flow);
        unit.PendingReloadedUniqueId = "";
        Increment(flow.SessionLoadCount, network);
    }

    private static void Increment(Dictionary<string, int> counts, string network) => counts[network] = counts.GetValueOrDefault(network) + 1;
    /// <summary>
    /// Three ads loaded and one shown from this network, with four shown in all, give "3_1_4".
    /// </summary>
    private static string Counts(AdFlow flow, string network) =>
        $"{flow.SessionLoadCount.GetValueOrDefault(network)}_{flow.SessionShowCount.GetValueOrDefault(network)}_{flow.SessionOverallShowCount}";

    private static string GetNetworkName(AdInfo ad) => ad.NetworkName.Length > 0 ? ad.NetworkName : MediationName;
    /// <summary>The names of the networks that were asked for an ad.</summary>
    protected static string GetNetworkNames(AdInfo ad) =>
        string.Join(',', ad.WaterfallInfo.Select(response => response.NetworkName).Where(name => name.Length > 0).Distinct()) is { Length: > 0 } names
            ? names
            : MediationName;
    private static string GetWaterfallType(AdInfo ad) =>
        ad.WaterfallInfo.FirstOrDefault(response => response.IsLoaded) is { } first ? first.IsBidding ? "bidding" : "waterfall" : "na";
    /// <summary>
    /// Counts the responses before the loaded one: two failures and then an ad give "2". If none
    /// has loaded, or the list is empty, the depth equals the list's length and the result is "na".
    /// </summary>
    private static string GetWaterfallDepth(AdInfo ad) =>
        ad.WaterfallInfo.TakeWhile(response => !response.IsLoaded).Count() is var depth && depth < ad.WaterfallInfo.Count ? $"{depth}" : "na";
    /// <summary>
    /// 0.0123 dollars become 123000. At this scale an int holds up to about 214 dollars.
    /// </summary>
    private static int ConvertRevenueToStatInt(double revenue) => (int)Math.Round(revenue * StatUnits, MidpointRounding.AwayFromZero);

    private void SendLoadedStats(AdFlow flow, AdUnit unit, AdInfo ad, long took)
    {
        var id = unit.LoadedUniqueId;
        CountMetrics("loaded", flow.Name, id, $"{ad.NetworkName}_{unit.Id}", $"{took}_{ad.LatencyMillis}");
        CountMetrics("revenue", ad.RevenuePrecision, id, "ad_load", count: ConvertRevenueToStatInt(ad.Revenue));
        CountMetrics("adInfo", $"{ad.NetworkName}_{ad.DspName}", id, ad.Placement, ad.NetworkPlacement);
        CountMetrics("adInfo1", GetWaterfallType(ad), id, GetWaterfallDepth(ad), ad.CreativeId);
        if (flow != banners_) CountMetrics("loadInfo", Counts(flow, ad.NetworkName), id, ad.NetworkName);
    }

    private static void SendDisplayedStats(AdFlow flow, AdUnit unit, AdInfo ad)
    {
        // Raised before Counts is called below, so the text includes this show.
        Increment(flow.SessionShowCount, ad.NetworkName);
        flow.SessionOverallShowCount++;
        CountMetrics("displayed", flow.Name, unit.LoadedUniqueId);
        TW.StatsController.CountV2("ad_metrics", 1, "show", flow.Name, $"{OrNone(flow.CurrentPlacement)}:{Counts(flow, ad.NetworkName)}", unit.LoadedUniqueId,
            $"{UserController.GetCurrentUser()?.Level}");
    }

    private static void SendAdInfoExpiryStat(AdFlow flow, AdUnit unit, AdInfo ad)
    {
        // An id that still waits is kept, so several expiries before the next load point to the
        // same new ad.
        if (unit.PendingReloadedUniqueId.Length == 0) unit.PendingReloadedUniqueId = CreateKey();
        CountMetrics("ad_info_expiry", flow.Name, unit.LoadedUniqueId, $"{OrNone(ad.NetworkName)}_{OrNone(ad.DspName)}", unit.PendingReloadedUniqueId);
    }

    private static void RecordAdSignalsWaterfall(AdInfo ad) =>
        AdSignalsController.Instance.RecordWaterfallNetworks([.. ad.WaterfallInfo.Select(response => response.NetworkName).Where(name => name.Length > 0)]);
    private static AdSignalEvent? BuildAdSignalEvent(AdInfo ad) =>
        NormalizeAdFormatKey(ad.AdFormat) is { Length: > 0 } format ? new(format, ad.AdUnitId, ad.NetworkName, ad.AdFormat, ad.Revenue) : null;
}
