namespace Duzu;

public static partial class DuzuCache
{
    /// <summary>What the game server wants the common popup to say.</summary>
    public static JSONNode CommonPopupData { get; set; } = JSONNode.None;

    /// <summary>How often the player has been shown the popup or offer of this name, in all.</summary>
    public static int GetPromoCountLifeTime(string popupName) => Store.GetIntFromCache(PromoKey(popupName), Node(PromoKey(""))["counts"][popupName].Int);
    public static void SetPromoCountLifeTime(string popupName, int data) => Store.SaveIntToCache(PromoKey(popupName), data);
    private static string PromoKey(string popupName) => getPidBasedKey("tw:t:promoshow_lft" + popupName);

    /// <summary>How often the player has been shown the popup or offer of this name today. Earlier days aren't kept.</summary>
    public static int GetPromoCountPerDay(string popupName) => Node(PromoDayKey)[Today][popupName].Int;

    public static void CountPromoOfDay(string popupName)
    {
        var counts = Node(PromoDayKey)[Today] is { IsObject: true } known ? known : JSONNode.Parse("{}");
        counts[popupName] = counts[popupName].Int + 1;
        Store.SaveStringToCache(PromoDayKey, $$"""{ "{{Today}}": {{counts}} }""");
    }

    private static string PromoDayKey => getPidBasedKey("tw:t:promoshow_cbt");
    private static string Today => $"{Utils.GetEpochTime(Clock.UtcNow.ToLocalTime().Date)}";

    /// <summary>When and how often an offer has shown itself.</summary>
    /// <param name="offerType">The offer's type, such as "fto". Each type has numbers of its own.</param>
    public static JSONNode GetOfferPopupFreq(string offerType) => JSONNode.ParseOrNone(OfferPopupFreq(offerType).Value);
    public static void SetOfferPopupFreq(JSONNode freqInfo, string offerType) => OfferPopupFreq(offerType).Value = freqInfo.ToString();
    private static CacheValue<string> OfferPopupFreq(string offerType) =>
        Text(PerPlayer("tw:t:offer_popup_freq" + (offerType.Length > 0 ? "_" + offerType : ""), wasShared: true));
}
