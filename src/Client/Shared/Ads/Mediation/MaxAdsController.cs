namespace Duzu;

/// <summary>
/// Keeps an ad of each kind ready, and tells what becomes of it. No advertiser is connected: the mediation service has only the game's own ads. What is
/// counted is the same, so that the server can compare.
/// </summary>
public partial class MaxAdsController : AbstractController<MaxAdsController>, ThirdPartyAdsInterface
{
    public const string MediationName = "max", Rewarded = "rewarded", Interstitial = "interstitial", Banner = "banner";
    public const string RewardedFormat = "REWARDED", InterstitialFormat = "INTER", BannerFormat = "BANNER";

    /// <summary>A place for one ad.</summary>
    protected sealed class AdUnit(string id)
    {
        public readonly string Id = id;
        /// <summary>What the unit's present ad earns, in dollars.</summary>
        public double Revenue;
        public string LoadedUniqueId = "", PendingReloadedUniqueId = "";
        /// <summary>When the open request for an ad was made, in milliseconds since 1970; null without one.</summary>
        public long? LoadRequestTime;
    }

    /// <summary>All about one kind of ads.</summary>
    protected sealed class AdFlow(string name, string format)
    {
        /// <summary>The place for which advertisers bid beforehand.</summary>
        public string ApsSlot = "";
        public readonly string Name = name, Format = format;
        public List<AdUnit> Units = [new($"house_{name}")];
        /// <summary>The id of the attempt to load an ad, until there is one.</summary>
        public string AdLoadAttemptKey = "";
        /// <summary>The placement whose ad is being shown; empty when none is. For banners it's the last that asked for one.</summary>
        public string CurrentPlacement = "";
        public long LastLoadRequest, LastShowRequest;
        /// <summary>How many ads were loaded since the player signed in, by network; and how many were shown.</summary>
        public readonly Dictionary<string, int> SessionLoadCount = [], SessionShowCount = [];
        public int SessionOverallShowCount;
    }

    protected AdFlow RewardedAds { get; } = new(Rewarded, RewardedFormat);
    protected AdFlow Interstitials { get; } = new(Interstitial, InterstitialFormat);
    private readonly AdFlow banners_ = new(Banner, BannerFormat);
    private readonly List<AdsCallbackReceiver> callbackReceivers = [];
    private readonly AmazonMaxAdsService amazonMaxAdsService = new();

    private AdFlow[] Flows => [RewardedAds, Interstitials, banners_];
    /// <summary>The service that has ads; tests have one of their own.</summary>
    internal IMediationService Service { get; private set; } = new HouseMediation();
    internal IHeaderBiddingSdk? Bidding { set => amazonMaxAdsService.Sdk = value; }

    protected override bool BelongsToDevice => true;
    private static bool IsFree => DuzuCache.blockRewarded && DuzuCache.blockInterstitial && DuzuCache.blockBannerAds;

    public bool IsActive { get; private set; }
    public bool BlockInterstitial => DuzuCache.blockInterstitial;

    public string APS_Rewarded_Slot { get => RewardedAds.ApsSlot; set => SetSlot(RewardedAds, value); }
    public string APS_Interstitial_Slot { get => Interstitials.ApsSlot; set => SetSlot(Interstitials, value); }
    public string APS_Banner_Slot { get => banners_.ApsSlot; set => SetSlot(banners_, value); }
    private static void SetSlot(AdFlow flow, string slot) => flow.ApsSlot = slot.Length > 0 ? slot : flow.ApsSlot;

    public void AddCallbackReceivers(AdsCallbackReceiver receiver)
    {
        if (!callbackReceivers.Contains(receiver)) callbackReceivers.Add(receiver);
    }

    public void RemoveCallbackReceivers(AdsCallbackReceiver receiver) => callbackReceivers.Remove(receiver);

    void ThirdPartyAdsInterface.Initialize() => StartWith(Service);

    internal void StartWith(IMediationService service)
    {
        if (IsActive) return;
        var start = Utils.MillisecondsNow();
        OnSessionStarted();
        SetupAdFlows();
        if (IsFree)
        {
            TWLogger.Log("NOADS");
            return;
        }
        amazonMaxAdsService.CountStart();
        Service = service;
        Service.Told += OnAdEvent;
        ConsentManagementController.Instance.OnConsentStatusUpdated.Add(OnCmpConsentStatusUpdated);
        static int Flag(bool isBlocked) => isBlocked ? 1 : 0;
        Count("init", 1, "", MediationName, $"{Flag(DuzuCache.blockInterstitial)}_{Flag(DuzuCache.blockBannerAds)}_{Flag(DuzuCache.blockRewarded)}");
        IsActive = true;
        TWLogger.Log("MaxAdsController initialized");
        Count("init_latency_ms", Utils.MillisecondsNow() - start, "", MediationName);
        OnMaxSdkInitialized();
    }

    private void OnMaxSdkInitialized()
    {
        Count("init_success", 1, "", MediationName);
        if (!DuzuCache.blockRewarded) LoadRewardedAd();
        CheckAndDelayLoadInterstitial();
        if (banners_.CurrentPlacement.Length > 0) ShowBannerAds(banners_.CurrentPlacement);
        AdSignalsController.Instance.OnAdsSdkInitialized();
    }

    private static void OnCmpConsentStatusUpdated(ConsentGrantStatus consent, ConsentStatusCode code, bool privacyRequired) =>
        Count("cmp_consent", (int)consent);

    /// <summary>
    /// Adapts to the player who has signed in. Counts begin anew and loaded ads remain; ads that weren't fetched for the last player may be fetched now.
    /// </summary>
    public void onUserLogin()
    {
        DuzuCache.IsApsEnabled = ExperimentController.Variant(ExperimentNames.DUZU_APS_ADS) > 1;
        DuzuCache.CurrentInterstitialLazyLoadExceptionVariant = ExperimentController.Variant(ExperimentNames.DUZU_LAZY_INTERSTITIAL);
        ((ThirdPartyAdsInterface)this).Initialize();
        OnSessionStarted();
        if (!hasAskedForInterstitial_) CheckAndDelayLoadInterstitial();
        // Ads for rewards may have been switched off when the provider was started.
        if (IsActive && !DuzuCache.blockRewarded && RewardedAds.Units.TrueForAll(unit => unit.LoadRequestTime == null && !Service.IsReady(unit.Id)))
        {
            Cancel(nameof(LoadRewardedAd));
            LoadRewardedAd();
        }
        AdSignalsController.Instance.OnUserLogin();
    }

    protected virtual void OnSessionStarted()
    {
        foreach (var flow in Flows)
        {
            (flow.AdLoadAttemptKey, flow.SessionOverallShowCount) = ("", 0);
            flow.SessionLoadCount.Clear();
            flow.SessionShowCount.Clear();
            foreach (var unit in flow.Units) (unit.LoadedUniqueId, unit.PendingReloadedUniqueId) = ("", "");
        }
    }

    /// <summary>Chooses the units before the first ad: another provider has others.</summary>
    protected virtual void SetupAdFlows() { }
    public virtual void OnExtendedLogin(BidFloorLogin response) { }
    /// <summary>Chooses the next unit after an ad, for a provider that goes from one to the other.</summary>
    protected virtual void CalculateCurrentLoadStage(AdFlow flow) { }
    protected virtual void MarkAdLoaded(AdFlow flow, AdUnit unit) { }

    /// <summary>The unit whose ad is ready and earns most; of equals the first.</summary>
    protected AdUnit? FindBest(AdFlow flow) => flow.Units.Where(unit => Service.IsReady(unit.Id)).MaxBy(unit => unit.Revenue);

    protected virtual void LoadAds(AdFlow flow)
    {
        TryLoadApsDemand(flow, [.. flow.Units], _ =>
        {
            foreach (var unit in flow.Units.ToArray()) LoadAdUnit(flow, unit);
        });
    }

    /// <summary>Loads an ad for one unit, for which there may be a bid, too.</summary>
    protected void LoadAdUnit(AdFlow flow, AdUnit unit) => TryLoadApsDemand(flow, [unit], error => LoadAdUnit(flow, unit, "amazon_ad_error", error));

    private void LoadAdUnit(AdFlow flow, AdUnit unit, string parameter, object? value)
    {
        unit.Revenue = 0;
        TrackAdLoadRequested(flow, unit);
        Service.Load(flow.Format, unit.Id, value == null ? [] : new() { [parameter] = value });
    }

    /// <summary>Asks for a bid; with one the units are loaded at once.</summary>
    private void TryLoadApsDemand(AdFlow flow, AdUnit[] units, Action<object?> onFailed)
    {
        var key = EnsureAdLoadAttemptKey(flow);
        void OnSuccess(object bid)
        {
            foreach (var unit in units) LoadAdUnit(flow, unit, "amazon_ad_response", bid);
        }
        if (flow == banners_) amazonMaxAdsService.TryLoadBannerDemand(flow.ApsSlot, key, OnSuccess, onFailed);
        else amazonMaxAdsService.TryLoadVideoDemand(flow.Name, flow.ApsSlot, key, OnSuccess, onFailed);
    }

    private void OnAdEvent(AdEvent what, AdInfo ad, AdError? error)
    {
        if (Array.Find(Flows, flow => flow.Format == ad.AdFormat) is not { } flow || flow.Units.Find(unit => unit.Id == ad.AdUnitId) is not { } unit) return;
        TWLogger.Log($"{ad.AdFormat} {what}: {ad.AdUnitId} {error?.Code}");
        switch (what)
        {
            case AdEvent.Loaded: OnLoaded(flow, unit, ad); break;
            case AdEvent.LoadFailed: OnLoadFailed(flow, unit, ad, error!); break;
            case AdEvent.Displayed: OnDisplayed(flow, unit, ad); break;
            case AdEvent.DisplayFailed: OnDisplayFailed(flow, unit, ad, error!); break;
            case AdEvent.Hidden: OnHidden(flow, unit, ad); break;
            case AdEvent.RewardReceived: OnRewardReceived(unit, ad); break;
            case AdEvent.RevenuePaid: ImpressionSuccessEvent(unit, ad); break;
            case AdEvent.ExpiredAdReloaded: SendAdInfoExpiryStat(flow, unit, ad); break;
            case AdEvent.Clicked:
                Count("clicked", 1, unit.Id, GetNetworkName(ad), flow.Name, flow == banners_ ? "" : flow.CurrentPlacement);
                CountMetrics("clicked", flow.Name, unit.LoadedUniqueId);
                if (BuildAdSignalEvent(ad) is { } click) AdSignalsController.Instance.RecordClick(click);
                break;
        }
    }

    private void OnLoaded(AdFlow flow, AdUnit unit, AdInfo ad)
    {
        var took = GetClientLoadTimeMs(unit);
        TrackAdLoadLatency(flow, unit, "loaded", ad.LatencyMillis);
        RecordAdSignalsWaterfall(ad);
        if (flow == RewardedAds) Count("ready", took / 1000, unit.Id, GetNetworkName(ad), Rewarded, AttachLoadAttemptKey(flow, flow.CurrentPlacement));
        else if (flow == Interstitials)
            Count("loaded", SecondsSince(flow.LastLoadRequest), unit.Id, GetNetworkName(ad), Interstitial, AttachLoadAttemptKey(flow, flow.CurrentPlacement));
        else Count("loaded", 1, unit.Id, GetNetworkName(ad), Banner, GetNetworkName(ad));
        if (flow != banners_) Count("load_success", 1, unit.Id, GetNetworkName(ad), flow.Name);
        MarkAdLoaded(flow, unit);
        unit.Revenue = ad.Revenue;
        RegisterLoadedAd(flow, unit, ad.NetworkName);
        // A banner refreshes itself: it's the same attempt.
        if (flow != banners_) flow.AdLoadAttemptKey = "";
        if (flow == RewardedAds)
        {
            retryAttempt = 0;
            RewardedVideoAvailabilityChangedEvent(true);
        }
        else if (flow == Interstitials) interstitialFailedLoadCount = 0;
        else OnBannerLoaded(ad);
        if (flow != banners_) PersistAdWatchRevenue(ad);
        SendLoadedStats(flow, unit, ad, took);
    }

    private void OnLoadFailed(AdFlow flow, AdUnit unit, AdInfo ad, AdError error)
    {
        var context = AttachLoadAttemptKey(flow, $"{unit.Id} {error.Code}");
        if (flow == RewardedAds) Count("load_failed", 1, error.Message, MediationName, Rewarded, context);
        else if (flow == Interstitials)
            Count("load_failed", SecondsSince(flow.LastLoadRequest), error.Message, MediationName, Interstitial, AttachLoadAttemptKey(flow, error.Code));
        else Count("failed", 1, error.Message, MediationName, Banner, $"{unit.Id} {error.Code}");
        TrackAdLoadLatency(flow, unit, "failed_" + error.Code, ad.LatencyMillis);
        RecordAdSignalsWaterfall(ad);
        CountMetrics("load_failed", flow.Name, flow.AdLoadAttemptKey.Length > 0 ? flow.AdLoadAttemptKey : unit.LoadedUniqueId,
            $"{MediationName}_{unit.Id}", error.Code);
        if (flow == RewardedAds) OnRewardedLoadFailed(error, ad, context);
        else if (flow == Interstitials) OnInterstitialLoadFailed(error, ad);
    }

    private void OnDisplayed(AdFlow flow, AdUnit unit, AdInfo ad)
    {
        Count("show_succeeded", SecondsSince(flow.LastShowRequest), unit.Id, GetNetworkName(ad), flow.Name, flow.CurrentPlacement);
        if (BuildAdSignalEvent(ad) is { } impression) AdSignalsController.Instance.RecordImpression(impression);
        if (flow == RewardedAds) AdsController.LogRewardedAd();
        else foreach (var receiver in callbackReceivers.ToArray()) receiver.OnInterstitialShowSuccess(flow.CurrentPlacement);
        SendDisplayedStats(flow, unit, ad);
        if (flow != Interstitials) return;
        CalculateCurrentLoadStage(flow);
        CheckAndLoadInterstitial(false, InterstitialLoadDefaultDelay, InterstitialLoadSource.SHOWSUCCESS);
    }

    private void OnDisplayFailed(AdFlow flow, AdUnit unit, AdInfo ad, AdError error)
    {
        if (flow == RewardedAds) Count("show_fail", 1, $"{error.Code} {error.Message}", GetNetworkName(ad), Rewarded, flow.CurrentPlacement);
        else Count("show_fail", SecondsSince(flow.LastShowRequest), error.Message, MediationName, Interstitial, error.Code);
        CountMetrics("failed_display", flow.Name, unit.LoadedUniqueId, "", error.Code);
        if (flow == RewardedAds) onRewardedVideoAdClosed(true);
        else EndInterstitial((receiver, placement) => receiver.OnInterstitialShowFailed(placement));
        LoadNext(flow, InterstitialLoadSource.SHOWFAILED);
    }

    private void OnHidden(AdFlow flow, AdUnit unit, AdInfo ad)
    {
        Count("complete", 1, unit.Id, GetNetworkName(ad), flow.Name, flow.CurrentPlacement);
        CountMetrics("hidden", flow.Name, unit.LoadedUniqueId);
        if (flow == RewardedAds)
        {
            flow.CurrentPlacement = "";
            Schedule(nameof(onRewardedVideoAdClosed), () => onRewardedVideoAdClosed(false), CloseReportDelay);
        }
        else EndInterstitial((receiver, placement) => receiver.OnInterstitialClosed(placement));
        LoadNext(flow, InterstitialLoadSource.ADCLOSED);
    }

    /// <summary>Fetches the next ad at once.</summary>
    private void LoadNext(AdFlow flow, InterstitialLoadSource loadSource)
    {
        CalculateCurrentLoadStage(flow);
        if (flow == Interstitials) CheckAndLoadInterstitial(false, InterstitialLoadDefaultDelay, loadSource);
        else if (!DuzuCache.blockRewarded) LoadRewardedAd();
    }
}

public static partial class ExperimentNames
{
    /// <summary>The experiment in which advertisers may bid for a place before the mediation service is asked.</summary>
    public const string DUZU_APS_ADS = "duzu_aps_ads";
}
