namespace Duzu;

public static partial class DuzuCache
{
    /// <summary>Whether the server has switched off clips for rewards for this player.</summary>
    public static bool blockRewarded { get => blockRewarded_.Value; set => blockRewarded_.Value = value; }
    private static readonly CacheValue<bool> blockRewarded_ = Flag("tw:t:blockRewarded2");
    public static bool blockInterstitial { get => blockInterstitial_.Value; set => blockInterstitial_.Value = value; }
    private static readonly CacheValue<bool> blockInterstitial_ = Flag("tw:t:blockInterstitial2");
    public static bool blockBannerAds { get => blockBannerAds_.Value; set => blockBannerAds_.Value = value; }
    private static readonly CacheValue<bool> blockBannerAds_ = Flag("tw:t:blockBannerAds2");

    /// <summary>The variant of the experiment that decides when the first clip that comes by itself is fetched.</summary>
    public static int CurrentInterstitialLazyLoadExceptionVariant
    {
        get => currentInterstitialLazyLoadExceptionVariant_.Value;
        set => currentInterstitialLazyLoadExceptionVariant_.Value = value;
    }
    private static readonly CacheValue<int> currentInterstitialLazyLoadExceptionVariant_ =
        Number(PerPlayer("tw:t:current_lazy_interstitial_experiment_variant_"));

    public static bool IsApsEnabled { get => isApsEnabled_.Value; set => isApsEnabled_.Value = value; }
    private static readonly CacheValue<bool> isApsEnabled_ = Flag(PerPlayer("tw:t:is_aps_enabled_"));

    /// <summary>The variant of the experiment with a ladder of ad units: above 1, ads are sought on it.</summary>
    public static int BidFloorExperimentVariant { get => bidFloorExperimentVariant_.Value; set => bidFloorExperimentVariant_.Value = value; }
    private static readonly CacheValue<int> bidFloorExperimentVariant_ = Number("tw:t:BidFloorExperimentVariant");
    public static int BidFloorConfigVersion { get => bidFloorConfigVersion_.Value; set => bidFloorConfigVersion_.Value = value; }
    private static readonly CacheValue<int> bidFloorConfigVersion_ = Number("tw:t:BidFloorConfigVersion");
    public static int BidFloorConfigKey { get => bidFloorConfigKey_.Value; set => bidFloorConfigKey_.Value = value; }
    private static readonly CacheValue<int> bidFloorConfigKey_ = Number("tw:t:BidFloorConfigKey");

    /// <summary>Whether one ad network is told how its ads do with this player.</summary>
    public static bool IsUserEligibleForInmobiAds { get => isUserEligibleForInmobiAds_.Value; set => isUserEligibleForInmobiAds_.Value = value; }
    private static readonly CacheValue<bool> isUserEligibleForInmobiAds_ = Flag("tw:t:isUserEligibleForInmobiAds");
    public static string AdSignalMetrics { get => adSignalMetrics_.Value; set => adSignalMetrics_.Value = value; }
    private static readonly CacheValue<string> adSignalMetrics_ = Text(PerPlayer("tw:t:adSignalMetrics:"));

    /// <summary>How many clips for rewards have earned something; <see cref="AdsRevenue"/> has the dollars.</summary>
    public static int RewardedAdsWatched { get => rewardedAdsWatched_.Value; set => rewardedAdsWatched_.Value = value; }
    private static readonly CacheValue<int> rewardedAdsWatched_ = Number(PerPlayer("tw:t:rewardedAdsWatched", wasShared: true));
    public static float AdsRevenue { get => adsRevenue_.Value; set => adsRevenue_.Value = value; }
    private static readonly CacheValue<float> adsRevenue_ = Decimal(PerPlayer("tw:t:adsRevenue", wasShared: true));

    /// <summary>The clips that were seen to their end and that the server still has to pay.</summary>
    public static string EarnedClips { get => earnedClips_.Value; set => earnedClips_.Value = value; }
    private static readonly CacheValue<string> earnedClips_ = Text(PerPlayer("tw:t:earnedClips:"));

    /// <summary>How many clips for free coins were shown since the last pause.</summary>
    public static int FreeRewardedAdsShownCount { get => freeRewardedAdsShownCount_.Value; set => freeRewardedAdsShownCount_.Value = value; }
    private static readonly CacheValue<int> freeRewardedAdsShownCount_ = Number(PerPlayer("duzu:free_ads_shownCount", wasShared: true), when: When.Changed);

    /// <summary>When the last clip for free coins was shown or paid: the pause until there are new clips is counted from this time.</summary>
    public static DateTime FreeRewardedAdsLastMaxTime { get => freeRewardedAdsLastMaxTime_.Value; set => freeRewardedAdsLastMaxTime_.Value = value; }
    private static readonly CacheValue<DateTime> freeRewardedAdsLastMaxTime_ = BinaryDate(PerPlayer("duzu:free_ads_maxtime", wasShared: true));

    private const string NO_ADS_PACK_SURFACING_LIFETIME_KEY = "no_ads_pack_surfacing", NO_ADS_PACK_SURFACING_WINDOW_COUNT_KEY = "no_ads_pack_surfacing_window",
        NO_ADS_PACK_SURFACING_COOLDOWN_COUNT_KEY = "no_ads_pack_surfacing_cooldown";

    /// <summary>
    /// How often packs without clips have offered themselves, in all. <see cref="NoAdsPackSurfacingWindowCount"/> is how often they did in a row, and
    /// <see cref="NoAdsPackSurfacingCooldownCount"/> how many more times the offer is skipped.
    /// </summary>
    public static int NoAdsPackSurfacingLifetimeCount
    {
        get => GetPromoCountLifeTime(NO_ADS_PACK_SURFACING_LIFETIME_KEY);
        set => SetPromoCountLifeTime(NO_ADS_PACK_SURFACING_LIFETIME_KEY, value);
    }
    public static int NoAdsPackSurfacingWindowCount
    {
        get => GetPromoCountLifeTime(NO_ADS_PACK_SURFACING_WINDOW_COUNT_KEY);
        set => SetPromoCountLifeTime(NO_ADS_PACK_SURFACING_WINDOW_COUNT_KEY, value);
    }
    public static int NoAdsPackSurfacingCooldownCount
    {
        get => GetPromoCountLifeTime(NO_ADS_PACK_SURFACING_COOLDOWN_COUNT_KEY);
        set => SetPromoCountLifeTime(NO_ADS_PACK_SURFACING_COOLDOWN_COUNT_KEY, value);
    }
}
