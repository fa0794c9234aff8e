using System.Globalization;

namespace Duzu;

public static partial class DuzuCache
{
    /// <summary>Clips for free coins that were shown since there were new ones.</summary>
    public static int FreeRewardedAdsShownCount { get => freeRewardedAdsShownCount_.Value; set => freeRewardedAdsShownCount_.Value = value; }
    private static readonly CacheValue<int> freeRewardedAdsShownCount_ = Number("duzu:free_ads_shownCount", when: When.Changed);

    /// <summary>When the last of them was.</summary>
    public static DateTime FreeRewardedAdsLastMaxTime { get => freeRewardedAdsLastMaxTime_.Value; set => freeRewardedAdsLastMaxTime_.Value = value; }
    private static readonly CacheValue<DateTime> freeRewardedAdsLastMaxTime_ = new("duzu:free_ads_maxtime", default, When.Always,
        static (key, otherwise) => long.TryParse(Store.GetStringFromCache(key), CultureInfo.InvariantCulture, out var binary) ? DateTime.FromBinary(binary).ToUniversalTime() : otherwise,
        static (key, value) => Store.SaveStringToCache(key, value.ToBinary().ToString(CultureInfo.InvariantCulture)));

    /// <summary>Times without clips were offered so often, so often in a row, and so many more times are passed over.</summary>
    public static int NoAdsOffers { get => noAdsOffers_.Value; set => noAdsOffers_.Value = value; }
    private static readonly CacheValue<int> noAdsOffers_ = Number(PerPlayer("tw:t:promoshow_lftno_ads_pack_surfacing"));
    public static int NoAdsOffersInRow { get => noAdsOffersInRow_.Value; set => noAdsOffersInRow_.Value = value; }
    private static readonly CacheValue<int> noAdsOffersInRow_ = Number(PerPlayer("tw:t:promoshow_lftno_ads_pack_surfacing_window"));
    public static int NoAdsOfferPause { get => noAdsOfferPause_.Value; set => noAdsOfferPause_.Value = value; }
    private static readonly CacheValue<int> noAdsOfferPause_ = Number(PerPlayer("tw:t:promoshow_lftno_ads_pack_surfacing_cooldown"));
}
