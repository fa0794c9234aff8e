namespace Duzu;

/// <summary>Hears what becomes of ads that come by themselves.</summary>
public interface AdsCallbackReceiver
{
    void OnInterstitialClosed(string placement);
    void OnInterstitialShowFailed(string placement);
    void OnInterstitialShowSuccess(string placement);
}

/// <summary>Where ads come from. What becomes of one for a reward is reported to <see cref="AdsController"/>.</summary>
public interface ThirdPartyAdsInterface
{
    /// <summary>Whether the provider has been started; with every kind switched off for the player it never is.</summary>
    bool IsActive { get; }
    bool BlockInterstitial { get; }
    string APS_Banner_Slot { get; set; }
    string APS_Interstitial_Slot { get; set; }
    string APS_Rewarded_Slot { get; set; }
    void Initialize();
    /// <summary>Adds a receiver, unless it was added before.</summary>
    void AddCallbackReceivers(AdsCallbackReceiver receiver);
    bool IsInterstitialVideoAvailable(string placement);
    /// <summary>Shows a clip that nobody has asked for; true when it begins. The receivers are told how it ends.</summary>
    bool ShowInterstitial(string placement);
    void ShowRewardedVideo(string placement, IReadOnlyDictionary<string, string> customParams);
    bool IsRewardedVideoAvailable(string placement);
    /// <summary>Whether a clip is being played, until its end has been reported.</summary>
    bool IsRewardedVideoBeingPlayed();
    /// <summary>Whether a clip covers the game.</summary>
    bool IsRewardedVideoOpen { get; }
    void ShowBannerAds(string placement);
    void HideBannerAds();
    bool IsBannerShowing { get; }
    void onUserLogin();
    void OnExtendedLogin(BidFloorLogin response);
}

public static class AdsManager
{
    private static MaxAdsController? provider_;

    /// <summary>The provider, made and started at its first use; whoever signs in next finds the same one.</summary>
    public static ThirdPartyAdsInterface Provider
    {
        get
        {
            if (provider_.Exists()) return provider_;
            var isLadder = DuzuCache.BidFloorExperimentVariant > 1;
            provider_ = isLadder ? MaxAdsBidFloorController.Instance : MaxAdsController.Instance;
            TW.StatsController.CountV2("ads", 1, "sdk_instantiated", provider_.GetType().Name, MaxAdsController.MediationName,
                $"{DuzuCache.BidFloorExperimentVariant}");
            Provider.Initialize();
            return provider_;
        }
    }

    /// <summary>Removes a receiver: whoever signs in next has one of their own.</summary>
    public static void Forget(AdsCallbackReceiver receiver)
    {
        if (provider_.Exists()) provider_!.RemoveCallbackReceivers(receiver);
    }
}
