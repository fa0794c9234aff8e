namespace Duzu;

/// <summary>What a login tells of the store; receipts and purchases repeat the packs.</summary>
public sealed class StoreLogin
{
    /// <summary>What is sold for money in the store, and at a table.</summary>
    public IapPackages? viewData, gameIap;
    /// <summary>Sections that come before all others: "SpecialOffers".</summary>
    public List<string>? storePriorityOrder;
}

/// <summary>What the extended login tells of the store.</summary>
public sealed class StoreExtended
{
    public StoreRewardMeta? storeRewardMeta;
    public GameIapNudgeConfig? gameIapNudgeConfig;
    /// <summary>
    /// Players who lack cash are shown a pack with at least this many times the cash that they have paid for power-ups; below 0 only prices decide.
    /// </summary>
    public double oocPackMultiplier = -1;
    public long cash_spent_for_purr;
}

/// <summary>When players at a table who can't pay a power-up are told of a pack of cash.</summary>
public sealed class GameIapNudgeConfig
{
    /// <summary>How often in a game players are told, and how many of their own turns lie between two times; 0 for never.</summary>
    [Key("maxCount")] public int MaxCount;
    [Key("roundOffset")] public int RoundOffset;
    /// <summary>How often the button moves each time; below 0 without end.</summary>
    [Key("loopCount")] public int LoopCount = 1;
}

/// <summary>Coins and cash that are sold for money.</summary>
public sealed class IapPackages
{
    [Key("coins")] public List<PackResponse> coinsPacksInfo = [];
    [Key("gems")] public List<PackResponse> gemsPacksInfo = [];
    /// <summary>The least cash in a pack that is shown to players who lack cash.</summary>
    public long? oocCashPackThreshold;
}

public sealed class PackResponse
{
    [Key("pkg_id")] public string pkgId = "";
    public GrantInfo grantInfo = new();
}

public sealed class GrantInfo
{
    /// <summary>The amount in the pack now, and the amount without any offer.</summary>
    public long basePrice, basePriceForDiscount;
    public DiscountInfo? discountInfo;

    /// <summary>The amount in the pack on other days and for other players.</summary>
    public long UsualAmount => discountInfo switch
    {
        null => basePrice,
        { crossPrice: > 0 and var before } => before,
        _ => basePriceForDiscount > 0 ? basePriceForDiscount : basePrice,
    };
}

public sealed class DiscountInfo
{
    /// <summary>Kinds of offers: one for a player's first purchase, and one for everybody, for a while.</summary>
    public const string First = "fto", FeatureForCashAndCoinSaleTimer = "generic";

    /// <summary>The amount that is struck through.</summary>
    public long crossPrice;
    /// <summary>The percent of all offers together.</summary>
    public int offerPercent;
    /// <summary>The offers, each with its "offer_percent"; what ends has a "timer_delta" of milliseconds, or an "end_time".</summary>
    [Key("offersApplied")] public Dictionary<string, Dictionary<string, string>> offerApplied = [];
}

/// <summary>The packs that carry a label, such as "best value".</summary>
public sealed class StoreTagConfig
{
    public sealed class Tags
    {
        [Key("best_value")] public List<string> BestValue = [];
        [Key("most_bought")] public List<string> MostBought = [];
    }

    public string version = "";
    public Tags data = new();
}

/// <summary>How amounts are rounded up when an offer ends before the server says so.</summary>
public sealed class OfferRoundingLogicConfigData
{
    public sealed class ValueRange
    {
        [Key("lowerValue")] public long LowerValue;
        [Key("higherValue")] public long HigherValue;
        [Key("roundingValue")] public long RoundingValue;
    }

    public int version;
    public List<ValueRange> cash = [], coins = [];
    /// <summary>A formula with "n" and "roundUpTo".</summary>
    public string expression = "(roundUpTo - (n % roundUpTo)) + n";
}

public enum StoreRewardType { AD, FREE }

/// <summary>What the store gives to everybody, again and again.</summary>
public sealed class StoreRewardMeta
{
    public sealed class CurrencyType
    {
        /// <summary>The amount in the gift, or in the next one.</summary>
        [Key("qty")] public long Qty;
        /// <summary>Whether the gift can be had now.</summary>
        [Key("claimStatus")] public bool ClaimStatus;
        /// <summary>Milliseconds until the next gift can be had.</summary>
        [Key("cooldownTime")] public long CooldownTime;
        /// <summary>When the next gift can be had, by the device's clock.</summary>
        [NonSerialized] public long NextClaimStartTime;
    }

    /// <summary>How players get the gifts: for a clip, or for nothing.</summary>
    [Key("rewardType")] public StoreRewardType RewardType;
    [Key("coins")] public CurrencyType Coin = new();
    [Key("cash")] public CurrencyType Cash = new();
    /// <summary>Minutes from a clip until the next gift. 60 stands for the next full hour, and 0 for the moment of the next coins.</summary>
    [Key("intervalInMin")] public long IntervalInMin;
}

public sealed class ClaimStoreReward
{
    /// <summary>"coins" or "cash".</summary>
    public string assetType = "coins";
}

[Grants("", Form = typeof(StoreGiftGrant))]
public sealed class StoreRewardClaimResponse : GenericReceiptGetResponse
{
    /// <summary>How far the cash has brought the player on the treasure trail.</summary>
    public CashTreasureTrailRewardResponse? cashTreasureTrailObj;
    public StoreRewardMeta storeMeta = new();
}
