namespace Duzu;

/// <summary>Advertising, as the server allows it.</summary>
public static partial class DuzuCache
{
    /// <summary>Ads may be shown.</summary>
    public static bool canShowAds { get => canShowAds_.Value; set => canShowAds_.Value = value; }
    private static readonly CacheValue<bool> canShowAds_ = Flag("tw:t:show_ads", true);

    /// <summary>The ads mediation service is active.</summary>
    public static bool IsMaxActive { get => isMaxActive_.Value; set => isMaxActive_.Value = value; }
    private static readonly CacheValue<bool> isMaxActive_ = Flag(CacheKeys.MAX_ACTIVE);

    /// <summary>Number of rewarded ad units to load.</summary>
    public static int numberMaxAdUnitsRewarded { get => numberMaxAdUnitsRewarded_.Value; set => numberMaxAdUnitsRewarded_.Value = value; }
    private static readonly CacheValue<int> numberMaxAdUnitsRewarded_ = Number(CacheKeys.MAX_AU_REWARD);

    /// <summary>Number of interstitial ad units to load.</summary>
    public static int numberMaxAdUnitsInter { get => numberMaxAdUnitsInter_.Value; set => numberMaxAdUnitsInter_.Value = value; }
    private static readonly CacheValue<int> numberMaxAdUnitsInter_ = Number(CacheKeys.MAX_AU_INTER);

    /// <summary>Number of banner ad units to load.</summary>
    public static int numberMaxAdUnitsBanner { get => numberMaxAdUnitsBanner_.Value; set => numberMaxAdUnitsBanner_.Value = value; }
    private static readonly CacheValue<int> numberMaxAdUnitsBanner_ = Number(CacheKeys.MAX_AU_BANNER);

    /// <summary>Rewarded ads blocked.</summary>
    public static bool blockRewarded { get => blockRewarded_.Value; set => blockRewarded_.Value = value; }
    private static readonly CacheValue<bool> blockRewarded_ = Flag("tw:t:blockRewarded2");

    /// <summary>Interstitial ads blocked.</summary>
    public static bool blockInterstitial { get => blockInterstitial_.Value; set => blockInterstitial_.Value = value; }
    private static readonly CacheValue<bool> blockInterstitial_ = Flag("tw:t:blockInterstitial2");

    /// <summary>Banner ads blocked.</summary>
    public static bool blockBannerAds { get => blockBannerAds_.Value; set => blockBannerAds_.Value = value; }
    private static readonly CacheValue<bool> blockBannerAds_ = Flag("tw:t:blockBannerAds2");

    /// <summary>Open statistics blocked.</summary>
    public static bool blockOpenStats { get => blockOpenStats_.Value; set => blockOpenStats_.Value = value; }
    private static readonly CacheValue<bool> blockOpenStats_ = Flag("tw:t:blockOpenStats");

    /// <summary>Counter statistics blocked.</summary>
    public static bool blockCountStats { get => blockCountStats_.Value; set => blockCountStats_.Value = value; }
    private static readonly CacheValue<bool> blockCountStats_ = Flag("tw:t:blockCountStats");

    /// <summary>Eligible for the partner ad network.</summary>
    public static bool IsUserEligibleForPartnerAdNetwork { get => isUserEligibleForPartnerAdNetwork_.Value; set => isUserEligibleForPartnerAdNetwork_.Value = value; }
    private static readonly CacheValue<bool> isUserEligibleForPartnerAdNetwork_ = Flag("tw:t:isUserEligibleForAdNetworkAds");

    /// <summary>Header-bidding ads enabled.</summary>
    public static bool IsApsEnabled { get => isApsEnabled_.Value; set => isApsEnabled_.Value = value; }
    private static readonly CacheValue<bool> isApsEnabled_ = Flag(PerPlayer("tw:t:is_aps_enabled_"), when: When.Changed);

    /// <summary>Number of rewarded ads watched.</summary>
    public static int RewardedAdsWatched { get => rewardedAdsWatched_.Value; set => rewardedAdsWatched_.Value = value; }
    private static readonly CacheValue<int> rewardedAdsWatched_ = Number("tw:t:rewardedAdsWatched");

    /// <summary>Accumulated ad revenue.</summary>
    public static float AdsRevenue { get => adsRevenue_.Value; set => adsRevenue_.Value = value; }
    private static readonly CacheValue<float> adsRevenue_ = Decimal("tw:t:adsRevenue");

    /// <summary>Number of free rewarded ads shown in the current window.</summary>
    public static int FreeRewardedAdsShownCount { get => freeRewardedAdsShownCount_.Value; set => freeRewardedAdsShownCount_.Value = value; }
    private static readonly CacheValue<int> freeRewardedAdsShownCount_ = Number("duzu:free_ads_shownCount", when: When.Changed);

    /// <summary>Placement counter of the web-indexing opt-in popup.</summary>
    public static int WebIndexingPopupPlacement { get => webIndexingPopupPlacement_.Value; set => webIndexingPopupPlacement_.Value = value; }
    private static readonly CacheValue<int> webIndexingPopupPlacement_ = Number("tw:t:webIndexingPopupPlacement");

    /// <summary>The ConsentGrantStatus last reported while consent was needed.</summary>
    public static int CmpConsentAcceptStatusCode { get => cmpConsentAcceptStatusCode_.Value; set => cmpConsentAcceptStatusCode_.Value = value; }
    private static readonly CacheValue<int> cmpConsentAcceptStatusCode_ = Number("tw:cmpConsentStatusCode");

    /// <summary>The consent status must be reset.</summary>
    public static bool ShouldResetCmpStatus { get => shouldResetCmpStatus_.Value; set => shouldResetCmpStatus_.Value = value; }
    private static readonly CacheValue<bool> shouldResetCmpStatus_ = Flag("tw:cmpConsentStatusReset", true);
}
