namespace Duzu;

public enum TokkaraPassState { None = 0, Buffer = 1, Promotion = 2, Started = 3, Ended = 4 }

/// <summary>Who has the rewards: everybody, or the owners of a pass.</summary>
public enum SEASONREWARDS { FREE = 0, GOLD = 1, DIAMOND = 2 }

/// <summary>What is collected, as requests number it; "uncollected" is what earlier seasons have left.</summary>
public enum TokkaraPassRewardType { FREE = 1, GOLD_PASS = 2, UNCOLLECTED = 3, DIAMOND_PASS = 4, LUCKY_DROP = 5 }

/// <summary>
/// A season of the pass, and how far the player has come in it. What holds for everybody mostly stands in the <see cref="TokkaraPassConfig"/>.
/// </summary>
public sealed class TokkaraPassData : ISerializationCallbacks
{
    // Thirty years in milliseconds: beyond that nothing is meant.
    private const double Longest = 1e12;

    [Key("EID")] public string eventId = "";
    [AsText] public TokkaraPassState state;
    public SeasonTimes time = new();
    /// <summary>Whether the player owns the gold and the diamond pass, and whether there is a diamond pass at all.</summary>
    [Key("IPU")] public bool isPaidUser;
    [Key("IDU")] public bool isDiamondUser;
    [Key("IDA")] public bool isDiamondFeatureActive;
    /// <summary>Points of the season, and of today.</summary>
    [Key("PP")] public int MilestoneProgress;
    [Key("DP")] public int dayProgress;
    /// <summary>The tier that they reach.</summary>
    [Key("CPT")] public int CurrentMilestone;
    /// <summary>The last tiers whose rewards were taken.</summary>
    [Key("FTPro")] public int FreeRewardCollected;
    [Key("PTPro")] public int TokkaraPassRewardCollected;
    [Key("dTPro")] public int DiamondPassRewardCollected;
    /// <summary>Whether the player has a place more for chests.</summary>
    [Key("FCS")] public bool fifthChestSlot;
    /// <summary>Milliseconds that the place still lasts. Not every server says so.</summary>
    public double? fifthChestSlotLeft;
    /// <summary>How the player's name shines.</summary>
    [Key("NIG")] public bool nameInGold;
    [Key("NID")] public bool nameInDiamond;
    /// <summary>Whether there is nothing left to play for.</summary>
    [Key("finalRewardCollected")] public bool isChestCollected;
    /// <summary>Friends whose pass the player has been thanked for.</summary>
    [Key("FRC")] public List<string> friendRewardCollected = [];
    public LuckyDrop? luckyDrop;
    public UncollectedRewards? uncollectedRewards;
    /// <summary>The key of the lower prices, got from a tier.</summary>
    public string? discount;
    /// <summary>The document of this season and the next, while the client has another version.</summary>
    public JSONNode config = JSONNode.None;

    // The season itself, for who has no configuration of it
    public TokkaraPassThemeData? theme, diamondTheme;
    public TokkaraPassTaskData[] tasks = [];
    /// <summary>The tiers by their number.</summary>
    [Key("stages")] public Dictionary<int, TokkaraPassTierData> tiers = [];
    /// <summary>Tiers to look forward to.</summary>
    public int[] milestones = [];
    public int unlockLevel;
    /// <summary>The rewards: tiers name them by their place, counted from 1.</summary>
    public JSONNode[] rewards = [];
    [Key("priceInfo")] public DPWithDiscountPriceInfo tokkaraPassPriceInfo = new();
    [Key("diamondPrice")] public DiamondPassPriceInfo diamondPassPriceInfo = new();
    [NonSerialized] public int dayProgressLimit;
    [NonSerialized] public bool ShowInfoButton = true;
    [NonSerialized] public DateTime startTime, endTime, fifthChestSlotUntil;

    public sealed class UncollectedRewards
    {
        public JSONNode rewards = JSONNode.None;
    }

    void ISerializationCallbacks.OnBeforeSerialize() { }

    void ISerializationCallbacks.OnAfterDeserialize()
    {
        static DateTime At(double? left) => left is { } time ? Clock.UtcNow.AddMilliseconds(Math.Clamp(time, -Longest, Longest)) : default;
        (startTime, endTime) = (At(time.start_time), At(time.end_time));
        if (fifthChestSlot) fifthChestSlotUntil = At(fifthChestSlotLeft ?? Longest);
        if (isChestCollected && state == TokkaraPassState.Started) state = TokkaraPassState.Ended;
    }

    public int LastTier => tiers.Count == 0 ? 0 : tiers.Keys.Max();
    /// <summary>What the whole way takes.</summary>
    public int TotalProgressPoints => tiers.Values.Sum(tier => tier.tasksPointsRequired);

    /// <summary>The points of the whole way, with those that go on to the lucky drops.</summary>
    public int PointsOfAll => MilestoneProgress + (luckyDrop?.progressPoints ?? 0);

    /// <summary>The tier that so many points reach, and how far they go into the next one; that takes nothing after the last.</summary>
    public (int Tier, int Points, int Needed) StepAt(int points)
    {
        var reached = 0;
        foreach (var (id, tier) in tiers.OrderBy(tier => tier.Key))
        {
            if (tier.tasksPointsRequired > points) return (reached, points, tier.tasksPointsRequired);
            (reached, points) = (id, points - tier.tasksPointsRequired);
        }
        return (reached, 0, 0);
    }

    public bool Owns(SEASONREWARDS track) => track switch { SEASONREWARDS.FREE => true, SEASONREWARDS.GOLD => isPaidUser, _ => isDiamondUser };
    public int CollectedOf(SEASONREWARDS track) => track switch
    {
        SEASONREWARDS.FREE => FreeRewardCollected,
        SEASONREWARDS.GOLD => TokkaraPassRewardCollected,
        _ => DiamondPassRewardCollected,
    };
    public bool IsCollected(SEASONREWARDS track, int tier) => tier <= CollectedOf(track);
    public bool IsReady(SEASONREWARDS track, int tier) => tier <= CurrentMilestone && Owns(track) && !IsCollected(track, tier);

    // Without a discount from a tier.
    public DPWithDiscountPriceInfo getTokkaraPassPriceInfo() => isDiamondFeatureActive ? diamondPassPriceInfo.goldInfo : tokkaraPassPriceInfo;
    public DPWithDiscountPriceInfo getDiamondPassPriceInfo() =>
        isPaidUser ? diamondPassPriceInfo.diamondWithGoldPurchasedInfo : diamondPassPriceInfo.diamondInfo;
    public DPWithDiscountPriceInfo FullPriceOf(SEASONREWARDS track) => track == SEASONREWARDS.GOLD ? getTokkaraPassPriceInfo() : getDiamondPassPriceInfo();

    public TokkaraPassPriceInfo PriceOf(SEASONREWARDS track) => FullPriceOf(track).discounts.GetValueOrDefault(discount ?? "") ?? FullPriceOf(track);

    /// <summary>The passes that the player can still buy, the smaller one first.</summary>
    public IReadOnlyList<SEASONREWARDS> Offered =>
    [
        .. isPaidUser || isDiamondUser ? Array.Empty<SEASONREWARDS>() : [SEASONREWARDS.GOLD],
        .. isDiamondFeatureActive && !isDiamondUser ? [SEASONREWARDS.DIAMOND] : Array.Empty<SEASONREWARDS>(),
    ];

    /// <summary>The most percent off any pass on offer.</summary>
    public int OfferPercent => Offered.Select(track => PriceOf(track).offerPercent).DefaultIfEmpty(0).Max();
}

/// <summary>The season's times, in milliseconds from now; what has been is below 0.</summary>
public sealed class SeasonTimes
{
    public double? promotion_time, start_time, end_time;
}

public sealed class TokkaraPassTaskData
{
    public string id = "";
    /// <summary>How many points it earns.</summary>
    public int point;
    /// <summary>A text.</summary>
    public string name = "";
}

/// <summary>One step of the season, with the numbers of its rewards.</summary>
public sealed class TokkaraPassTierData
{
    [AsText] public int tierSkipPurchaseAmount, tasksPointsRequired;
    public int[] rewards = [], tokkaraPassRewards = [], diamondPassRewards = [];

    public int[] Of(SEASONREWARDS track) => track switch { SEASONREWARDS.FREE => rewards, SEASONREWARDS.GOLD => tokkaraPassRewards, _ => diamondPassRewards };
}

/// <summary>The bundle with a season's looks and texts.</summary>
public sealed class TokkaraPassThemeData
{
    public string themeName = "";
    [Key("bundle")] public string assetBundleName = "";
    [AsText] public uint version, crc;
}

/// <summary>A second bar that fills again and again; each time it is full there is something to take.</summary>
public sealed class LuckyDrop
{
    public bool isUnlocked;
    public int progressPoints;
    /// <summary>How many there are still to come, with those that can be taken; null when nobody says.</summary>
    public int? left;
    [NonSerialized] public LuckyDropConfig config = new();

    public bool CanClaimLuckyDrop => ClaimableRewardCount > 0;
    public int ClaimableRewardCount => config.pointsRequiredPerDrop == 0 ? 0 : progressPoints / config.pointsRequiredPerDrop;
    /// <summary>How many more can be earned.</summary>
    public int Missing => (left ?? config.dropCount) - ClaimableRewardCount;
}

public sealed class LuckyDropConfig
{
    public int[] rewards = [];
    public int pointsRequiredPerDrop, dropCount;

    public int MaxProgressPoints => pointsRequiredPerDrop * dropCount;
}

/// <summary>A pass as it's sold.</summary>
public class TokkaraPassPriceInfo
{
    /// <summary>Ids in the platform's store; the second one shows the price before the discount.</summary>
    public string pkgId = "", discountPkgId = "";
    public int offerPercent;
    /// <summary>The price in rupees, then in dollars.</summary>
    public double[] amount = [];
    [Key("price_tier")] public int priceTier;
}

/// <summary>The prices of passes, with special ones by the key that a discount among the rewards carries.</summary>
public sealed class DPWithDiscountPriceInfo : TokkaraPassPriceInfo
{
    public Dictionary<string, TokkaraPassPriceInfo> discounts = [];
}

/// <summary>The season's second pass: for others, for owners of the first one, and what the first one costs beside it.</summary>
public sealed class DiamondPassPriceInfo
{
    public DPWithDiscountPriceInfo diamondInfo = new(), diamondWithGoldPurchasedInfo = new(), goldInfo = new();
}

/// <summary>The document "TokkaraPassConfiguration": seasons by their id.</summary>
public sealed class TokkaraPassConfig
{
    public int version;
    public Dictionary<string, TokkaraPassEvent> data = [];
}

public sealed class TokkaraPassEvent
{
    /// <summary>Milliseconds since 1970.</summary>
    public long start_time, end_time;
    [Key("unlock_level")] public int unlockLevel;
    [Key("show_info_button")] public bool ShowInfoButton = true;
    /// <summary>The seasons by the player's variant of the experiment.</summary>
    public Dictionary<string, TokkaraPassVariant> variants = [];
    /// <summary>The rewards: tiers name them by their place, counted from 1.</summary>
    public JSONNode[] rewards = [];
}

public sealed class TokkaraPassVariant
{
    public int dayProgressLimit;
    [Key("priceInfo")] public DPWithDiscountPriceInfo PriceInfo = new();
    [Key("diamondPrice")] public DiamondPassPriceInfo DPriceInfo = new();
    /// <summary>Tiers to look forward to.</summary>
    public int[] milestone = [];
    public TokkaraPassTaskData[] tasks = [];
    public Dictionary<int, TokkaraPassTierData> tiers = [];
    public TokkaraPassThemeData? theme, diamondTheme;
    /// <summary>What servers say that a pass is worth.</summary>
    public TokkaraPassRewardMeta? rewardMeta;
    public DiamondRewardMeta? diamondRewardMeta;
    /// <summary>What a friend's pass brings who has bought one.</summary>
    public TokkaraPassRewardMeta friendRewardInfo = new();
    /// <summary>Seconds between two showings of what a pass is worth, and of the new season; that comes so many times.</summary>
    public int valuePopupInterval, newSeasonPopupFrequency, newSeasonPopupLimit;
    [Key("luckyDrop")] public LuckyDropConfig luckyDropConfig = new();
}

public sealed class TokkaraPassRewardMeta
{
    public int cash, coins;
    public Pieces? fragments;

    public sealed class Pieces
    {
        public int common, rare, epic;
    }
}

/// <summary>What the passes are worth where there are two.</summary>
public sealed class DiamondRewardMeta
{
    [Key("gold")] public TokkaraPassRewardMeta? DiamondGold;
    [Key("diamond")] public TokkaraPassRewardMeta? DiamondReward;
}

/// <summary>Collects the next reward of a track, or a lucky drop, or what earlier seasons have left.</summary>
public sealed class CollectPassReward
{
    public int? tier;
    public TokkaraPassRewardType type;
    public int? rid;
    /// <summary>How many lucky drops there still are.</summary>
    [WhichOne] public int? dropsLeft;
}

/// <summary>Pays for the next tier.</summary>
public sealed class SkipTier
{
    [Seen] public int? tier, price;
}

/// <summary>The pass's part of an extended login.</summary>
public sealed class PassLogin
{
    public TokkaraPassData? tokkaraPassData;
}

/// <summary>How far the player has come in the season.</summary>
public sealed class TokkaraPassWithReceipt : GenericReceiptGetResponse
{
    public TokkaraPassData? tokkaraPassData;
    public ChestQueueData? chesQueueData;
}

[Grants("rewardsGrant", AreChestsApart = true)]
public sealed class TokkaraPassWithRewardGrant : GenericReceiptGetResponse
{
    public TokkaraPassData? tokkaraPassData;
}

/// <summary>Thanks for a friend's pass, or declines to.</summary>
public sealed class ClaimFriendReward
{
    /// <summary>The friend's id.</summary>
    public string fpid = "";
    public int should_claim;
}

[Grants("")]
public sealed class TokkaraPassFriendRewardResponse
{
    public string pid = "";
}
