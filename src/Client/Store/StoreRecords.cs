/*
 * Data about packs, discounts, sales, the daily present and nudges, with little behaviour of its
 * own. IapPackages, PackResponse and StoreDiscountConfig are filled from a JSONNode, partly by
 * hand where keys and members have different names. IapPackages builds its lists through
 * PackResponse.From, which also completes the discount nested in each grant. SaleMeta depends on
 * the clock, so the moment it is made matters.
 */
using System.Text.Json.Serialization;

namespace Duzu;

/// <summary>What the packs sold for money grant.</summary>
public sealed class IapPackages
{
    public List<PackResponse> coinsPacksInfo = [], gemsPacksInfo = [];
    /// <summary>
    /// Null when the node has no such key, which keeps "not set" apart from a threshold of 0.
    /// </summary>
    public long? oocCashPackThreshold;

    /// <summary>
    /// Leaves both lists empty, so that lookups find nothing instead of failing.
    /// </summary>
    public IapPackages() { }

    public IapPackages(JSONNode node)
    {
        coinsPacksInfo = [.. node["coins"].Select(PackResponse.From)];
        gemsPacksInfo = [.. node["gems"].Select(PackResponse.From)];
        if (node["oocCashPackThreshold"].Exists) oocCashPackThreshold = node["oocCashPackThreshold"].Long;
    }

    /// <summary>
    /// Worked out from the list at each enumeration, so it follows later changes of the list.
    /// </summary>
    public IEnumerable<string> coinsPacks => coinsPacksInfo.Select(pack => pack.pkgId);
    public IEnumerable<string> gemsPacks => gemsPacksInfo.Select(pack => pack.pkgId);
    /// <summary>
    /// Null for an unknown id; of several packs with the same id the first one counts.
    /// </summary>
    public PackResponse? GetCoinsPackInfo(string pkgId) => coinsPacksInfo.Find(pack => pack.pkgId == pkgId);
    public PackResponse? GetGemsPackInfo(string pkgId) => gemsPacksInfo.Find(pack => pack.pkgId == pkgId);
}

public sealed class PackResponse
{
    public string pkgId = "";
    public GrantInfo grantInfo = new();

    /// <summary>
    /// Reads the node as a whole, then sets by hand what has another name there: "pkg_id" for pkgId
    /// and "offersApplied" for offerApplied. Build packs through this method, or both may stay
    /// empty.
    /// </summary>
    public static PackResponse From(JSONNode node)
    {
        var pack = Records.Read<PackResponse>(node);
        pack.pkgId = node["pkg_id"].Text;
        if (pack.grantInfo.discountInfo is { } discount) discount.offerApplied = Maps.Of(node["grantInfo"]["discountInfo"]["offersApplied"], Maps.Texts);
        return pack;
    }
}

public sealed class GrantInfo
{
    /// <summary>After discounts, and without any.</summary>
    public int basePrice, basePriceForDiscount;
    /// <summary>
    /// Null for a pack without a discount; From then leaves the offers alone.
    /// </summary>
    public DiscountInfo? discountInfo;
}

public sealed class DiscountInfo
{
    public int crossPrice, offerPercent;
    public Dictionary<string, Dictionary<string, string>> offerApplied = [];
}

/// <summary>Discounts by pack.</summary>
public sealed class StoreDiscountConfig
{
    public Dictionary<string, DiscountData> DiscountConfig = [];

    public StoreDiscountConfig() { }
    /// <summary>
    /// One entry per pack. The keys "crossPrice" and "offerPercent" differ from the member names,
    /// hence the copying by hand.
    /// </summary>
    public StoreDiscountConfig(JSONNode node) => DiscountConfig = Maps.Of(node, pack => new DiscountData { CrossedPrice = pack["crossPrice"].Long, OfferPercent = pack["offerPercent"].Long });

    public sealed class DiscountData
    {
        public long CrossedPrice, OfferPercent;
    }
}

/// <summary>The one item that is on sale.</summary>
public sealed class CurrentSaleMeta
{
    public string SaleId { get; set; } = "";
    public string PkgId { get; set; } = "";
    public string StoreItemType { get; set; } = "";
    public int PromoDayFreq { get; set; }
    /// <summary>-1 for no limit.</summary>
    public int PromoMaxShowCount { get; set; }
    public bool ByPassDayCheck { get; set; }
}

public sealed class ItemViewMeta
{
    public SaleMeta? SaleMeta { get; set; }
}

public sealed class SaleMeta
{
    /// <summary>
    /// Taken once, when the object is made, so EndTime stays the same however often it is read.
    /// Made at second 1,000 with a TimeDelta of 90,500, it ends at 1,090, as the whole-number
    /// division drops the half second. An object made long after the answer came would end too late
    /// by that much.
    /// </summary>
    private readonly long localCurrentTimeNow_ = Utils.SecondsNow();

    public string SaleId { get; set; } = "";
    /// <summary>Milliseconds left when it was read.</summary>
    public long TimeDelta { get; set; }
    public long CountDownDur { get; set; }
    public long SaleDur { get; set; }
    public int MaxSaleCount { get; set; }
    /// <summary>Seconds since 1970.</summary>
    public long EndTime => localCurrentTimeNow_ + TimeDelta / 1000;
}

public enum StoreRewardType { AD = 0, FREE = 1 }

/// <summary>The store's daily present.</summary>
public sealed class StoreRewardMeta
{
    public StoreRewardType RewardType { get; set; }
    /// <summary>
    /// The key is plural, unlike the property. Either currency may be null.
    /// </summary>
    [JsonPropertyName("coins")] public CurrencyType? Coin { get; set; }
    public CurrencyType? Cash { get; set; }
    public long IntervalInMin { get; set; }

    public sealed class CurrencyType
    {
        public bool ClaimStatus { get; set; }
        /// <summary>Milliseconds.</summary>
        public long CooldownTime { get; set; }
        public long Qty { get; set; }
    }
}

public sealed record LobbySaleButtonData(string lobbySaleButtonUrl);

/// <summary>How often a game points at what a player could buy.</summary>
public sealed class GameIapNudgeConfig
{
    public int MaxCount { get; set; }
    public int LoopCount { get; set; }
    /// <summary>Only on turns that are multiples of it; 0 for never.</summary>
    public int RoundOffset { get; set; }
}
