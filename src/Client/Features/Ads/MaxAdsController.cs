namespace Duzu;

/// <summary>Why the next interstitial is fetched.</summary>
public enum InterstitialLoadSource { LOADFAILEDDELAYEDRETRY, SHOWSUCCESS }

/// <summary>
/// Where clips come from. No advertiser is connected: the house has one for each format, and never runs out. What becomes of it is
/// counted as an advertiser's would be, so that the server can compare.
/// </summary>
public sealed class MaxAdsController : AbstractController<MaxAdsController>
{
    internal const string MediationName = "house", Rewarded = "rewarded", Interstitial = "interstitial";
    private const int KeyLength = 7;

    /// <summary>A place for one clip.</summary>
    private sealed class AdUnit(string format)
    {
        public readonly string Format = format, Id = $"house_{format}";
        /// <summary>Of the attempt to fetch one, until there is one; then it's the clip's.</summary>
        public string AttemptKey = "", LoadedUniqueId = "";
        public long RequestedAt, ShowRequestedAt;
        public int Loads, Shows;
        public bool IsLoaded;
        public string Placement = "";
    }

    private AdUnit rewarded_ = new(Rewarded), interstitial_ = new(Interstitial);

    protected override bool BelongsToDevice => true;
    private AdUnit Of(bool isInterstitial) => isInterstitial ? interstitial_ : rewarded_;

    /// <summary>How long the first interstitial is waited for, in seconds.</summary>
    private static float interstitialLoadDelay => ExperimentController.Instance.GetVariantForExperiment(ExperimentNames.DUZU_LAZY_INTERSTITIAL) switch { 2 => 5, 3 => 30, 4 => 120, 5 => 600, _ => 0 };

    private static void Count(string kingdom, long count, AdUnit unit, string class_ = MediationName, string genus = "") => TW.StatsController.CountV2("ads", (int)count, kingdom, unit.Id, class_, unit.Format, genus);
    private static void CountMetrics(string kingdom, AdUnit unit, string phylum, string class_ = "", string family = "", int count = 1) => TW.StatsController.CountV2("ad_metrics", count, kingdom, phylum, class_, family, unit.LoadedUniqueId);

    protected override void Initialize() => ConsentManagementController.Instance.OnConsentStatusUpdated += OnCmpConsentStatusUpdated;

    private static void OnCmpConsentStatusUpdated(ConsentGrantStatus consent, ConsentStatusCode code, bool privacyRequired) => TW.StatsController.CountV2("ads", (int)consent, "cmp_consent");

    /// <summary>A player has signed in: what is counted begins anew, and so does the wait for the first interstitial.</summary>
    public void onUserLogin()
    {
        CancelAll();
        (rewarded_, interstitial_) = (new(Rewarded), new(Interstitial));
        static int Flag(bool isBlocked) => isBlocked ? 1 : 0;
        TW.StatsController.CountV2("ads", 1, "init", "", MediationName, $"{Flag(DuzuCache.blockInterstitial)}_{Flag(DuzuCache.blockBannerAds)}_{Flag(DuzuCache.blockRewarded)}");
        if (!DuzuCache.blockRewarded) Load(rewarded_);
        CheckAndDelayLoadInterstitial();
    }

    private void CheckAndDelayLoadInterstitial()
    {
        if (interstitialLoadDelay is > 0 and var delay) Schedule(() => LoadInterstitial(InterstitialLoadSource.LOADFAILEDDELAYEDRETRY), delay);
        else LoadInterstitial(InterstitialLoadSource.LOADFAILEDDELAYEDRETRY);
    }

    /// <summary>For who sees none, none is fetched.</summary>
    private void LoadInterstitial(InterstitialLoadSource loadSource)
    {
        if (DuzuCache.blockInterstitial || UserController.GetCurrentUser() is not { ShowAds: true }) return;
        TW.StatsController.CountV2("ads", 1, "request_load", "", MediationName, Interstitial, $"{EnsureAdLoadAttemptKey(interstitial_)}_{loadSource}");
        Load(interstitial_);
    }

    private static string EnsureAdLoadAttemptKey(AdUnit unit) => unit.AttemptKey.Length > 0 ? unit.AttemptKey : unit.AttemptKey = $"{Guid.NewGuid():N}"[..KeyLength];

    private static void Load(AdUnit unit)
    {
        unit.RequestedAt = Utils.MillisecondsNow();
        Count("load_start", 0, unit, genus: EnsureAdLoadAttemptKey(unit) + "_start");
        MarkAdLoaded(unit);
    }

    private static void MarkAdLoaded(AdUnit unit)
    {
        var took = Utils.MillisecondsNow() - unit.RequestedAt;
        Count("load_latency_ms", took, unit, $"{took}", unit.AttemptKey + "_loaded");
        Count("load_success", 1, unit);
        (unit.IsLoaded, unit.LoadedUniqueId, unit.AttemptKey) = (true, unit.AttemptKey, "");
        unit.Loads++;
        CountMetrics("loaded", unit, unit.Format, $"{MediationName}_{unit.Id}", $"{took}_{took}");
        CountMetrics("loadInfo", unit, $"{unit.Loads}_{unit.Shows}_{unit.Shows}", MediationName);
    }

    /// <summary>There is one to be shown.</summary>
    public bool IsInterstitialVideoAvailable() => !DuzuCache.blockInterstitial && interstitial_.IsLoaded;

    internal void OnShowRequested(string placement, bool isInterstitial)
    {
        var unit = Of(isInterstitial);
        (unit.Placement, unit.ShowRequestedAt) = (placement, Utils.MillisecondsNow());
        Count("show_request", 1, unit, genus: placement);
    }

    internal void OnDisplayed(bool isInterstitial)
    {
        var unit = Of(isInterstitial);
        unit.Shows++;
        Count("show_succeeded", (Utils.MillisecondsNow() - unit.ShowRequestedAt) / 1000, unit, genus: unit.Placement);
        CountMetrics("displayed", unit, unit.Format);
        TW.StatsController.CountV2("ad_metrics", 1, "show", unit.Format, $"{unit.Placement}:{unit.Loads}_{unit.Shows}_{unit.Shows}", unit.LoadedUniqueId, $"{UserController.GetCurrentUser()?.Level}");
    }

    internal void OnRewarded() => CountMetrics("rewarded", rewarded_, Rewarded);

    /// <summary>The next one is fetched at once.</summary>
    internal void OnHidden(bool isInterstitial)
    {
        var unit = Of(isInterstitial);
        Count("complete", 1, unit, genus: unit.Placement);
        CountMetrics("hidden", unit, unit.Format);
        unit.Placement = "";
        if (isInterstitial) LoadInterstitial(InterstitialLoadSource.SHOWSUCCESS);
        else if (!DuzuCache.blockRewarded) Load(unit);
    }
}

public static partial class ExperimentNames
{
    /// <summary>The first interstitial comes later.</summary>
    public const string DUZU_LAZY_INTERSTITIAL = "duzu_lazy_interstitial";
}
