/*
 * Loads interstitial and rewarded ads down a ladder of ad units, one at a time, where the base
 * class asks all units at once. BidFloorFeature gets the ladder at login and OnExtendedLogin
 * stores it; SetupAdFlows reads it when the provider starts and puts its units into the flows.
 * LoadAds then asks the unit at CurrentLoadStage, a failure moves on through GoesOn, and
 * MarkAdLoaded notes where an ad was found. After an ad was shown the base class calls
 * CalculateCurrentLoadStage, which sets where the next search begins.
 */
namespace Duzu;

/// <summary>Looks for an ad by asking one ad unit after the other until one has an ad. The server orders the units of each kind of ads.</summary>
public sealed class MaxAdsBidFloorController : MaxAdsController
{
    private const string BidFloorConfigName = "BidFloorConfiguration", LogPrefix = "[BIDFLOOR_TRACE]";

    private sealed class BidFloorFlowState
    {
        public bool Enabled;
        /// <summary>
        /// Indexes into the flow's Units: the unit that last had an ad, the one being asked, and
        /// the one at which the present round began and has to end.
        /// </summary>
        public int PreferredLoadStage, CurrentLoadStage, CycleStartStage;

        public void Restart() => PreferredLoadStage = CurrentLoadStage = CycleStartStage = 0;
    }

    private readonly BidFloorFlowState interstitialState = new(), rewardedState = new();
    private BidFloorConfig? cachedConfig;

    /// <summary>The one provider of this process.</summary>
    public static new MaxAdsController Instance =>
        NullableInstance ?? new SceneObject(nameof(MaxAdsBidFloorController)).AddComponent<MaxAdsBidFloorController>();

    private BidFloorFlowState GetFlowState(AdFlow flow) => flow == Interstitials ? interstitialState : rewardedState;

    /// <summary>Stores the server's ladder for the next start: until then the units stay as they are.</summary>
    public override void OnExtendedLogin(BidFloorLogin response)
    {
        if (response.bidFloorConfig is not { } config || response.bidFloorConfigVersion <= 0) return;
        // The old name has to be built before the next line overwrites the key; version 4 with key
        // 7 gives "4_7".
        var (before, key) = (VersionOf(DuzuCache.BidFloorConfigVersion, DuzuCache.BidFloorConfigKey), config.asUnitsKey);
        if (key > 0) DuzuCache.BidFloorConfigKey = key;
        ConfigurationController.Instance.SaveConfigurationFile(before,
            key > 0 ? VersionOf(response.bidFloorConfigVersion, key) : $"{response.bidFloorConfigVersion}", Records.ToNode(config),
            BidFloorConfigName, version =>
            {
                TWLogger.Log($"{LogPrefix} Saving BidFloor config success. version {version}.");
                // The version is recorded once the save has succeeded. A failed save sets it to 0,
                // for which VersionOf gives an empty name, and the next login form reports 0.
                DuzuCache.BidFloorConfigVersion = response.bidFloorConfigVersion;
            }, _ => DuzuCache.BidFloorConfigVersion = 0);
    }

    private static string VersionOf(int version, int key) => version > 0 && key > 0 ? $"{version}_{key}" : "";

    private BidFloorConfig? TryGetConfig()
    {
        if (cachedConfig != null) return cachedConfig;
        ConfigurationController.Instance.LoadConfigurationAsString(BidFloorConfigName, VersionOf(DuzuCache.BidFloorConfigVersion, DuzuCache.BidFloorConfigKey),
            text => cachedConfig = Records.Read<BidFloorConfig>(JSONNode.ParseOrNone(text)));
        // The callback must have run by now, since a null here is taken as no stored ladder. Both
        // numbers then go to 0, which the next login form reports.
        if (cachedConfig == null) (DuzuCache.BidFloorConfigVersion, DuzuCache.BidFloorConfigKey) = (0, 0);
        return cachedConfig;
    }

    protected override void SetupAdFlows()
    {
        TryConfigureFlow(Interstitials, TryGetConfig()?.interstitial);
        TryConfigureFlow(RewardedAds, TryGetConfig()?.rewarded);
    }

    private void TryConfigureFlow(AdFlow flow, List<string>? ids)
    {
        // OnAdEvent finds a unit by its id, so an id may occur only once: "a", "", "b", "a"
        // becomes "a", "b". A null list counts as empty.
        var ladder = (ids ?? []).Where(id => id.Length > 0).Distinct().ToArray();
        GetFlowState(flow).Enabled = ladder.Length > 0;
        if (ladder.Length == 0) return;
        flow.Units = [.. ladder.Select(id => new AdUnit(id))];
        CalculateCurrentLoadStage(flow);
        TWLogger.Log($"Setup {flow.Name} flow enabled: count={ladder.Length}, ids={string.Join(',', ladder)}");
    }

    protected override void OnSessionStarted()
    {
        base.OnSessionStarted();
        // A ladder stays at its unit while that has an ad ready.
        foreach (var flow in new[] { Interstitials, RewardedAds })
            if (TryGetCurrentUnit(flow) is not { } unit || !Service.IsReady(unit.Id)) GetFlowState(flow).Restart();
    }

    private AdUnit? TryGetCurrentUnit(AdFlow flow) => GetFlowState(flow) is { Enabled: true } state ? flow.Units[state.CurrentLoadStage] : null;

    /// <summary>The unit with which the next search begins: the last that had an ad, the one before it, or the first.</summary>
    private static int ComputeStartAdUnitIndex(int preferred) => DuzuCache.BidFloorExperimentVariant switch
    {
        2 => preferred,
        3 => Math.Max(0, preferred - 1),
        _ => 0,
    };

    protected override void CalculateCurrentLoadStage(AdFlow flow)
    {
        var state = GetFlowState(flow);
        // With PreferredLoadStage 4, variant 2 starts at 4, variant 3 at 3 and any other at 0.
        // Both fields are set together, because MoveToNextIndexBid ends the round when they meet
        // again.
        state.CurrentLoadStage = state.CycleStartStage = ComputeStartAdUnitIndex(state.PreferredLoadStage);
    }

    protected override void MarkAdLoaded(AdFlow flow, AdUnit unit)
    {
        var state = GetFlowState(flow);
        if (state.Enabled && flow.Units.IndexOf(unit) is >= 0 and var index) state.PreferredLoadStage = state.CurrentLoadStage = state.CycleStartStage = index;
    }

    /// <summary>Goes on to the next unit; false when all have been asked.</summary>
    private bool MoveToNextIndexBid(AdFlow flow)
    {
        var state = GetFlowState(flow);
        if (!state.Enabled) return false;
        // With three units and a start at 1 the round goes 1, 2, 0 and ends as the index returns
        // to 1, where the retry then begins. A single unit ends it at once.
        state.CurrentLoadStage = (state.CurrentLoadStage + 1) % flow.Units.Count;
        return state.CurrentLoadStage != state.CycleStartStage;
    }

    protected override void LoadAds(AdFlow flow)
    {
        if (TryGetCurrentUnit(flow) is not { } unit)
        {
            base.LoadAds(flow);
            return;
        }
        // The key stays until an ad loads or a session begins, so the steps of one search are
        // counted under one id.
        EnsureAdLoadAttemptKey(flow);
        LoadAdUnit(flow, unit);
    }

    /// <summary>
    /// True means that the next unit is being asked and the caller must not start a retry as well;
    /// false leaves the retry to the base class.
    /// </summary>
    private bool GoesOn(AdFlow flow, AdError error, AdInfo ad)
    {
        // Counted before the move, so the stage is that of the unit that failed.
        Count("bidfloor_load_failed", 1, error.Code, GetNetworkNames(ad), flow.Name, $"{GetFlowState(flow).CurrentLoadStage}");
        if (!MoveToNextIndexBid(flow)) return false;
        LoadAds(flow);
        return true;
    }

    protected override void OnRewardedLoadFailed(AdError error, AdInfo ad, string failureContext)
    {
        if (!GoesOn(RewardedAds, error, ad)) base.OnRewardedLoadFailed(error, ad, failureContext);
    }

    protected override void OnInterstitialLoadFailed(AdError error, AdInfo ad)
    {
        if (!GoesOn(Interstitials, error, ad)) base.OnInterstitialLoadFailed(error, ad);
    }

    protected override bool CountsManualLoads => false;

    public override bool IsRewardedVideoAvailable(string placement) =>
        !DuzuCache.blockRewarded && (TryGetCurrentUnit(RewardedAds) is { } unit ? Service.IsReady(unit.Id) : base.IsRewardedVideoAvailable(placement));
    public override bool IsInterstitialVideoAvailable(string placement) =>
        TryGetCurrentUnit(Interstitials) is { } unit ? Service.IsReady(unit.Id) : base.IsInterstitialVideoAvailable(placement);
    /// <summary>
    /// Takes the first ready unit in the ladder's order, while the base class takes the one that
    /// earns most.
    /// </summary>
    protected override AdUnit? ChooseInterstitial() =>
        interstitialState.Enabled ? Interstitials.Units.Find(unit => Service.IsReady(unit.Id)) : base.ChooseInterstitial();
}

public sealed class BidFloorFeature : Feature
{
    public override void AddExtendedParams(Dictionary<string, string> form) =>
        (form["bidFloorConfigVersion"], form["bidFloorConfigKey"]) = ($"{DuzuCache.BidFloorConfigVersion}", $"{DuzuCache.BidFloorConfigKey}");

    public override void OnExtendedLogin(UserGetExtendedResponse answer)
    {
        var told = answer.Part<BidFloorLogin>();
        (DuzuCache.BidFloorExperimentVariant, DuzuCache.IsUserEligibleForInmobiAds) = (told.bidFloorExpVariant, told.isUserEligibleForInmobiAds);
        // Clearing both numbers for variants up to 1 leaves no name by which TryGetConfig could
        // load a stored ladder. One that is already running isn't touched here.
        if (told.bidFloorExpVariant > 1) AdsManager.Provider.OnExtendedLogin(told);
        else (DuzuCache.BidFloorConfigVersion, DuzuCache.BidFloorConfigKey) = (0, 0);
        AdSignalsController.Instance.OnUserLogin();
    }
}
