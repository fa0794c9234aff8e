/*
 * Loads rewarded ads, shows them and reports their end. ShowRewardedVideo sets two placements: the
 * flow's CurrentPlacement is emptied as soon as the ad is hidden, while showingRewardedPlacement_
 * lasts until onRewardedVideoAdClosed makes its delayed report. Failed loads are tried again after
 * growing delays. Changes of availability go through RewardedVideoAvailabilityChangedEvent, which
 * may also start the first interstitial.
 */
namespace Duzu;

/// <summary>Ads that bring the player a reward.</summary>
public partial class MaxAdsController
{
    /// <summary>Seconds from the moment an ad has gone until its end is reported: its reward may come in between.</summary>
    private const float CloseReportDelay = 2;
    /// <summary>
    /// LongestRetry is an exponent, not a time: 1 &lt;&lt; 6 is 64 seconds.
    /// </summary>
    private const int LongestRetry = 6, MostFailuresCounted = 3;

    /// <summary>The placement of the clip that is shown; empty when none is.</summary>
    private string showingRewardedPlacement_ = "";
    /// <summary>
    /// A loaded ad resets the first two; rewardedAdLoadFailureCount is never reset and matters only
    /// until the first rewarded ad has loaded.
    /// </summary>
    private int retryAttempt, rewardedFailures, rewardedAdLoadFailureCount;
    private bool hasLoadedRewarded_;

    public virtual bool IsRewardedVideoAvailable(string placement) =>
        IsActive && !DuzuCache.blockRewarded && RewardedAds.Units.Exists(unit => Service.IsReady(unit.Id));
    public bool IsRewardedVideoBeingPlayed() => showingRewardedPlacement_.Length > 0;
    /// <summary>
    /// Between the hiding of an ad and the report of its end this is false, while
    /// IsRewardedVideoBeingPlayed is still true.
    /// </summary>
    public bool IsRewardedVideoOpen => RewardedAds.CurrentPlacement.Length > 0;

    protected void LoadRewardedAd() => LoadAds(RewardedAds);

    public void ShowRewardedVideo(string placement, IReadOnlyDictionary<string, string> customParams)
    {
        TWLogger.Log("Start - ShowRewardedVideo, placement:" + placement);
        // The last one's end would be taken for this one's.
        Cancel(nameof(onRewardedVideoAdClosed));
        // Set before a unit is chosen, since without a ready ad onRewardedVideoAdClosed runs at
        // once and reads the placement from here.
        SetShowing(placement);
        (RewardedAds.CurrentPlacement, RewardedAds.LastShowRequest) = (placement, Utils.MillisecondsNow());
        if (IsActive && FindBest(RewardedAds) is { } unit)
        {
            RewardedVideoAvailabilityChangedEvent(false);
            Count("show_request", 1, unit.Id, MediationName, Rewarded, placement);
            Service.Show(RewardedFormat, unit.Id, placement, Records.Write(customParams));
        }
        else onRewardedVideoAdClosed(true);
        TWLogger.Log("End - ShowRewardedVideo, placement:" + placement);
    }

    private void SetShowing(string placement)
    {
        showingRewardedPlacement_ = placement;
        ApplicationController.Instance.IsRewardedVideoBeingPlayed = placement.Length > 0;
    }

    private void onRewardedVideoAdClosed(bool error)
    {
        RewardedAds.CurrentPlacement = "";
        // Copied and then cleared before the report, so that the listener can start another ad
        // from its callback.
        var placement = showingRewardedPlacement_;
        SetShowing("");
        AdsController.NullableInstance?.OnRewardedVideoAdClosed(placement, error);
    }

    private static void OnRewardReceived(AdUnit unit, AdInfo ad)
    {
        AdsController.NullableInstance?.OnRewardedVideoAdReward(ad.Placement, MediationName);
        CountMetrics("rewarded", Rewarded, unit.LoadedUniqueId);
        AdsController.LogRewardedAd();
    }

    protected virtual void OnRewardedLoadFailed(AdError error, AdInfo ad, string failureContext) => ExecuteDefaultRewardedRetry(failureContext, error.Message);

    /// <summary>Tries again after 2, 4, 8 seconds and so on, up to a minute.</summary>
    protected void ExecuteDefaultRewardedRetry(string failureContext, string errorMessage)
    {
        TrackRewardedFailure(failureContext, errorMessage);
        retryAttempt++;
        RewardedVideoAvailabilityChangedEvent(false);
        // The attempt was raised above, so the first delay is 1 << 1, or 2 seconds; from the sixth
        // on it stays at 64.
        Schedule(LoadRewardedAd, 1 << Math.Min(LongestRetry, retryAttempt));
    }

    /// <summary>Whether failed loads are counted; a ladder counts those of each of its steps instead.</summary>
    protected virtual bool CountsManualLoads => true;

    private void TrackRewardedFailure(string failureContext, string errorMessage)
    {
        // Only the first three failures since an ad was last available are counted.
        if (!CountsManualLoads || rewardedFailures >= MostFailuresCounted) return;
        rewardedFailures++;
        Count("load_manual", 1, errorMessage, MediationName, Rewarded, failureContext);
    }

    private void RewardedVideoAvailabilityChangedEvent(bool available)
    {
        // The first available ad or the second report of none starts the fetch; the test for
        // exactly 2 keeps a third report from starting it again. hasLoadedRewarded_ has to be set
        // after this check, or the first ad would never count.
        if (DuzuCache.CurrentInterstitialLazyLoadExceptionVariant == LazyUntilRewarded && !hasLoadedRewarded_
            && (available || ++rewardedAdLoadFailureCount == 2))
            CheckAndLoadInterstitial(false, InterstitialLoadDefaultDelay, InterstitialLoadSource.NONE);
        hasLoadedRewarded_ |= available;
        Count(available ? "video_available" : "video_unavailable", 1, "", MediationName, Rewarded);
        if (available) rewardedFailures = 0;
        AdsController.NullableInstance?.OnRewardedVideoAvailabilityChanged(available);
    }
}
