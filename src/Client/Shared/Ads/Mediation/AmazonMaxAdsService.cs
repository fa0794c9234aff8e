namespace Duzu;

/// <summary>Auctions a place for an ad among advertisers. Only the mediation service understands the bid that it returns.</summary>
public interface IHeaderBiddingSdk
{
    void Load(string slotId, int width, int height, Action<object> onSuccess, Action<object> onFailed);
}

/// <summary>
/// Asks advertisers for a bid before an ad is loaded: once for each format that fills the screen, and once for all banners. Loading goes on however the
/// auction ends.
/// </summary>
internal sealed class AmazonMaxAdsService
{
    private const string Provider = "APS";
    private const int VideoWidth = 320, VideoHeight = 480, BannerWidth = 320, BannerHeight = 50;

    private readonly HashSet<string> requested_ = [];
    private readonly List<(Action<object> OnSuccess, Action<object?> OnFailed)> pendingBannerCallbacks = [];
    private object? cachedBannerResponsePayload;
    private long bannerRequestStartTime;

    /// <summary>The auctioneer; null on a desktop, where no such kit runs.</summary>
    internal IHeaderBiddingSdk? Sdk { get; set; }

    private bool IsEnabled => Sdk != null && DuzuCache.IsApsEnabled;

    private static void Count(string kingdom, long count, string format, string family, string uniqueId, string class_ = Provider) =>
        TW.StatsController.CountV2("ad_metrics", (int)count, kingdom, format, class_, family, uniqueId);
    private static string OrNone(string slot) => slot.Length > 0 ? slot : "na";

    public void CountStart() => Count("initialized", 1, IsEnabled ? "aps_enabled" : "aps_disabled", "", "");

    /// <param name="format">"rewarded" or "interstitial".</param>
    /// <param name="slot">The place that is auctioned.</param>
    /// <param name="uniqueId">The id of the attempt to load an ad.</param>
    /// <param name="onSuccess">Takes the bid.</param>
    /// <param name="onFailed">Takes what went wrong; null when none was asked for.</param>
    public void TryLoadVideoDemand(string format, string slot, string uniqueId, Action<object> onSuccess, Action<object?> onFailed)
    {
        var reason = !IsEnabled ? "aps_disabled" : requested_.Contains(format) ? "already_requested" : slot.Length == 0 ? "missing_slot" : "";
        if (reason.Length > 0)
        {
            Skip(format, reason, slot, uniqueId, onFailed);
            return;
        }
        requested_.Add(format);
        Count("aps_request", 1, format, OrNone(slot), uniqueId);
        var start = Utils.MillisecondsNow();
        Sdk!.Load(slot, VideoWidth, VideoHeight, bid =>
        {
            Count("aps_success", Utils.MillisecondsNow() - start, format, $"{OrNone(slot)}_{bid}", uniqueId);
            onSuccess(bid);
        }, error =>
        {
            Count("aps_failure", Utils.MillisecondsNow() - start, format, $"{error}_{OrNone(slot)}", uniqueId);
            onFailed(error);
        });
    }

    public void TryLoadBannerDemand(string slot, string uniqueId, Action<object> onSuccess, Action<object?> onFailed)
    {
        const string format = MaxAdsController.Banner;
        if (!IsEnabled || slot.Length == 0)
        {
            Skip(format, IsEnabled ? "already_requested" : "aps_disabled", slot, uniqueId, onFailed);
            return;
        }
        if (cachedBannerResponsePayload is { } known)
        {
            Count("aps_reused", 1, format, OrNone(slot), uniqueId);
            onSuccess(known);
            return;
        }
        pendingBannerCallbacks.Add((onSuccess, onFailed));
        if (pendingBannerCallbacks.Count > 1) return;
        bannerRequestStartTime = Utils.MillisecondsNow();
        Count("aps_request", 1, format, OrNone(slot), uniqueId);
        Sdk!.Load(slot, BannerWidth, BannerHeight, bid =>
        {
            cachedBannerResponsePayload = bid;
            Count("aps_success", Utils.MillisecondsNow() - bannerRequestStartTime, format, $"{OrNone(slot)}_{bid}", uniqueId);
            Answer(waiting => waiting.OnSuccess(bid));
        }, error =>
        {
            Count("aps_failure", Utils.MillisecondsNow() - bannerRequestStartTime, format, $"{error}_{OrNone(slot)}", uniqueId);
            Answer(waiting => waiting.OnFailed(error));
        });
    }

    /// <summary>Gives the answer to everybody who has asked for a bid, including those who ask while it's given out.</summary>
    private void Answer(Action<(Action<object> OnSuccess, Action<object?> OnFailed)> tell)
    {
        for (var i = 0; i < pendingBannerCallbacks.Count; i++) tell(pendingBannerCallbacks[i]);
        pendingBannerCallbacks.Clear();
    }

    private static void Skip(string format, string reason, string slot, string uniqueId, Action<object?> onFailed)
    {
        Count("aps_skipped", 1, format, OrNone(slot), uniqueId, reason);
        onFailed(null);
    }
}
