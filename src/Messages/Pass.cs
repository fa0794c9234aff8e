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
    /// <summary>The tier that the player's points reach.</summary>
    [Key("CPT")] public int CurrentMilestone;
    /// <summary>The last tier whose free reward the player has collected. The two fields for the passes say the same of their rewards.</summary>
    [Key("FTPro")] public int FreeRewardCollected;
    [Key("PTPro")] public int TokkaraPassRewardCollected;
    [Key("dTPro")] public int DiamondPassRewardCollected;
    /// <summary>Whether the player has an additional chest slot.</summary>
    [Key("FCS")] public bool fifthChestSlot;
    /// <summary>Milliseconds for which the player still has the additional chest slot. Not every server says so.</summary>
    public double? fifthChestSlotLeft;
    /// <summary>Whether the player's name shines in gold; <see cref="nameInDiamond"/> is for diamond.</summary>
    [Key("NIG")] public bool nameInGold;
    [Key("NID")] public bool nameInDiamond;
    /// <summary>Whether the season's last reward is collected, and nothing is left to play for.</summary>
    [Key("finalRewardCollected")] public bool isChestCollected;
    /// <summary>Friends whose pass has brought the player a present, which they have taken or declined.</summary>
    [Key("FRC")] public List<string> friendRewardCollected = [];
    public LuckyDrop? luckyDrop;
    public UncollectedRewards? uncollectedRewards;
    /// <summary>The key of the discount that the player has got from a tier.</summary>
    public string? discount;
    /// <summary>The document of this season and the next, while the client has another version.</summary>
    public JSONNode config = JSONNode.None;

    // The season itself, for who has no configuration of it
    public TokkaraPassThemeData? theme, diamondTheme;
    public TokkaraPassTaskData[] tasks = [];
    /// <summary>The tiers by their number.</summary>
    [Key("stages")] public Dictionary<int, TokkaraPassTierData> tiers = [];
    /// <summary>The numbers of the special tiers. Players see the next special tier in advance.</summary>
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
    /// <summary>The points that all tiers together take.</summary>
    public int TotalProgressPoints => tiers.Values.Sum(tier => tier.tasksPointsRequired);

    /// <summary>The player's points in the season, with those that go on to the lucky drops.</summary>
    public int PointsOfAll => MilestoneProgress + (luckyDrop?.progressPoints ?? 0);

    /// <summary>
    /// The tier that a number of points reaches, how many of them count towards the next tier, and how many that one takes: 0 after the last.
    /// </summary>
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
    /// <summary>How many points the task earns.</summary>
    public int point;
    /// <summary>The token of the task's text.</summary>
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
    /// <summary>How many lucky drops the player can still get, with those that are ready; null when the server doesn't say.</summary>
    public int? left;
    [NonSerialized] public LuckyDropConfig config = new();

    public bool CanClaimLuckyDrop => ClaimableRewardCount > 0;
    public int ClaimableRewardCount => config.pointsRequiredPerDrop == 0 ? 0 : progressPoints / config.pointsRequiredPerDrop;
    /// <summary>How many more lucky drops the player can earn.</summary>
    public int Missing => (left ?? config.dropCount) - ClaimableRewardCount;
}

public sealed class LuckyDropConfig
{
    public int[] rewards = [];
    public int pointsRequiredPerDrop, dropCount;

    public int MaxProgressPoints => pointsRequiredPerDrop * dropCount;
}

/// <summary>The price of a pass, and its products in the platform's store.</summary>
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

/// <summary>The prices where there are two passes: the diamond pass, the same for owners of the gold pass, and the gold pass.</summary>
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
    /// <summary>When the season begins and ends, in milliseconds since 1970.</summary>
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
    /// <summary>The numbers of the special tiers. Players see the next special tier in advance.</summary>
    public int[] milestone = [];
    public TokkaraPassTaskData[] tasks = [];
    public Dictionary<int, TokkaraPassTierData> tiers = [];
    public TokkaraPassThemeData? theme, diamondTheme;
    /// <summary>What servers say that a pass is worth.</summary>
    public TokkaraPassRewardMeta? rewardMeta;
    public DiamondRewardMeta? diamondRewardMeta;
    /// <summary>The present that players get when a friend has bought the pass.</summary>
    public TokkaraPassRewardMeta friendRewardInfo = new();
    /// <summary>
    /// Seconds between two popups about the worth of a pass, seconds between two popups about the new season, and how often the latter comes.
    /// </summary>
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

/// <summary>Accepts the present that a friend's pass brings the player, or declines it.</summary>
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
