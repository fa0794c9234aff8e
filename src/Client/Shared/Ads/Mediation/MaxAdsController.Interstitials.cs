/*
 * Fetches interstitials ahead of time and shows them on request. CheckAndLoadInterstitial decides
 * whether a fetch may start, be it after the start, a failed load, a display or a close, and keeps
 * at most one waiting. ShowInterstitial occupies CurrentPlacement until EndInterstitial clears it
 * and tells the receivers.
 */
namespace Duzu;

/// <summary>Why an ad that comes by itself is fetched.</summary>
public enum InterstitialLoadSource { NONE, LOADFAILED, LOADFAILEDDELAYEDRETRY, SHOWFAILED, SHOWSUCCESS, ADCLOSED }

public partial class MaxAdsController
{
    /// <summary>
    /// LazyUntilRewarded is an experiment variant, not a count. In it
    /// RewardedVideoAvailabilityChangedEvent fetches the first ad earlier, and the 600 seconds are
    /// the fallback.
    /// </summary>
    private const int InterstitialFailedMaxLoadCount = 10, LazyUntilRewarded = 5;
    private const float InterstitialLoadDefaultDelay = 2;

    private int interstitialFailedLoadCount;
    private bool hasAskedForInterstitial_;

    /// <summary>Seconds until the first ad that comes by itself is fetched.</summary>
    private static float interstitialLoadDelay => DuzuCache.CurrentInterstitialLazyLoadExceptionVariant switch
    {
        2 => 5,
        3 => 30,
        4 => 120,
        LazyUntilRewarded => 600,
        _ => 0,
    };

    public virtual bool IsInterstitialVideoAvailable(string placement) =>
        IsActive && !DuzuCache.blockInterstitial && Interstitials.Units.Exists(unit => Service.IsReady(unit.Id));

    private void CheckAndDelayLoadInterstitial() =>
        CheckAndLoadInterstitial(DuzuCache.CurrentInterstitialLazyLoadExceptionVariant > 1, interstitialLoadDelay,
            InterstitialLoadSource.LOADFAILEDDELAYEDRETRY);

    /// <summary>Fetches an ad, unless the player sees no ads, or an ad is ready.</summary>
    private void CheckAndLoadInterstitial(bool delayRetry, float delay, InterstitialLoadSource loadSource)
    {
        // A delayed fetch passes here again when its time comes, so a change in the meantime still
        // stops it.
        if (!IsActive || DuzuCache.blockInterstitial || UserController.GetCurrentUser() is not { ShowAds: true }) return;
        // A new call replaces the one that waits, so an early trigger also ends a long first
        // delay.
        Cancel(nameof(CheckAndLoadInterstitial));
        if (delayRetry)
        {
            Schedule(nameof(CheckAndLoadInterstitial), () => CheckAndLoadInterstitial(false, InterstitialLoadDefaultDelay, loadSource), delay);
            return;
        }
        // The first fetch and the one after a successful show go on even if a unit reports a ready
        // ad.
        if (hasAskedForInterstitial_ && IsInterstitialVideoAvailable("") && loadSource != InterstitialLoadSource.SHOWSUCCESS) return;
        Interstitials.LastLoadRequest = Utils.MillisecondsNow();
        Count("request_load", 1, "", MediationName, Interstitial, $"{EnsureAdLoadAttemptKey(Interstitials)}_{loadSource}");
        if (!hasAskedForInterstitial_)
            TW.StatsController.CountV2("debug", 1, "interstitial", "trigger", $"{interstitialLoadDelay:0}",
                $"{ApplicationController.Instance.TimeSinceAppLoad}", $"{DuzuCache.CurrentInterstitialLazyLoadExceptionVariant}");
        hasAskedForInterstitial_ = true;
        LoadAds(Interstitials);
    }

    protected virtual void OnInterstitialLoadFailed(AdError error, AdInfo ad) => ExecuteDefaultInterstitialRetry();

    protected void ExecuteDefaultInterstitialRetry()
    {
        // Failures 1 to 10 in a row each schedule a retry; the eleventh resets the count and
        // schedules none. A loaded ad resets it, too.
        if (interstitialFailedLoadCount >= InterstitialFailedMaxLoadCount)
        {
            interstitialFailedLoadCount = 0;
            return;
        }
        interstitialFailedLoadCount++;
        CheckAndLoadInterstitial(true, InterstitialLoadDefaultDelay, InterstitialLoadSource.LOADFAILED);
    }

    public bool ShowInterstitial(string placement)
    {
        TWLogger.Log("Start - ShowInterstitial, placement:" + placement);
        // A placement that is still set means an ad is being shown, so a second one is refused.
        // This needs placements that aren't empty.
        if (!IsActive || Interstitials.CurrentPlacement.Length > 0 || ChooseInterstitial() is not { } unit) return false;
        (Interstitials.CurrentPlacement, Interstitials.LastShowRequest) = (placement, Utils.MillisecondsNow());
        Count("show_request", 1, unit.Id, MediationName, Interstitial, placement);
        Service.Show(InterstitialFormat, unit.Id, placement, "");
        TWLogger.Log("End - ShowInterstitial, placement:" + placement);
        return true;
    }

    protected virtual AdUnit? ChooseInterstitial() => FindBest(Interstitials);

    private void EndInterstitial(Action<AdsCallbackReceiver, string> tell)
    {
        var placement = Interstitials.CurrentPlacement;
        // Cleared before the receivers are told, so that one of them can show the next ad from its
        // callback. The copy of the list lets them unregister meanwhile.
        Interstitials.CurrentPlacement = "";
        foreach (var receiver in callbackReceivers.ToArray()) tell(receiver, placement);
    }
}

public static partial class ExperimentNames
{
    /// <summary>The experiment in which the first ad that comes by itself is fetched later.</summary>
    public const string DUZU_LAZY_INTERSTITIAL = "duzu_lazy_interstitial";
}
