namespace Duzu;

public static partial class DuzuCache
{
    /// <summary>What the server has switched off for the player: clips for a reward, those that come by themselves, and banners.</summary>
    public static bool blockRewarded { get => blockRewarded_.Value; set => blockRewarded_.Value = value; }
    private static readonly CacheValue<bool> blockRewarded_ = Flag("tw:t:blockRewarded2");
    public static bool blockInterstitial { get => blockInterstitial_.Value; set => blockInterstitial_.Value = value; }
    private static readonly CacheValue<bool> blockInterstitial_ = Flag("tw:t:blockInterstitial2");
    public static bool blockBannerAds { get => blockBannerAds_.Value; set => blockBannerAds_.Value = value; }
    private static readonly CacheValue<bool> blockBannerAds_ = Flag("tw:t:blockBannerAds2");

    /// <summary>Clips for free coins that were shown since there were new ones.</summary>
    public static int FreeRewardedAdsShownCount { get => freeRewardedAdsShownCount_.Value; set => freeRewardedAdsShownCount_.Value = value; }
    private static readonly CacheValue<int> freeRewardedAdsShownCount_ = Number("duzu:free_ads_shownCount", when: When.Changed);

    /// <summary>When the last of them was.</summary>
    public static DateTime FreeRewardedAdsLastMaxTime { get => freeRewardedAdsLastMaxTime_.Value; set => freeRewardedAdsLastMaxTime_.Value = value; }
    private static readonly CacheValue<DateTime> freeRewardedAdsLastMaxTime_ = BinaryDate("duzu:free_ads_maxtime");

    private const string NO_ADS_PACK_SURFACING_LIFETIME_KEY = "no_ads_pack_surfacing", NO_ADS_PACK_SURFACING_WINDOW_COUNT_KEY = "no_ads_pack_surfacing_window", NO_ADS_PACK_SURFACING_COOLDOWN_COUNT_KEY = "no_ads_pack_surfacing_cooldown";

    /// <summary>Times without clips were offered so often, so often in a row, and so many more times are passed over.</summary>
    public static int NoAdsPackSurfacingLifetimeCount { get => GetPromoCountLifeTime(NO_ADS_PACK_SURFACING_LIFETIME_KEY); set => SetPromoCountLifeTime(NO_ADS_PACK_SURFACING_LIFETIME_KEY, value); }
    public static int NoAdsPackSurfacingWindowCount { get => GetPromoCountLifeTime(NO_ADS_PACK_SURFACING_WINDOW_COUNT_KEY); set => SetPromoCountLifeTime(NO_ADS_PACK_SURFACING_WINDOW_COUNT_KEY, value); }
    public static int NoAdsPackSurfacingCooldownCount { get => GetPromoCountLifeTime(NO_ADS_PACK_SURFACING_COOLDOWN_COUNT_KEY); set => SetPromoCountLifeTime(NO_ADS_PACK_SURFACING_COOLDOWN_COUNT_KEY, value); }
}
