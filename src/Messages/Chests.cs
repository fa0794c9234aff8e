namespace Duzu;

/// <summary>The state of a chest slot.</summary>
public enum ChestStatus { EMPTY = 0, LOCKED = 1, UNLOCKING = 2, OPEN = 3, QUABLE = 4, QUEUED = 5 }

/// <summary>The names of chests' types.</summary>
public static class CHEST_TYPE
{
    public const string GOLD_CHEST = "GOLD", BRONZE_CHEST = "BRONZE", SILVER_CHEST = "SILVER", SILVER_LD_CHEST = "SILVER_LD", STARTER_CHEST = "STARTER",
        MINI_EVENTS_CHEST = "MINIEVENT",
        REFERRAL_CHEST = "REFERRAL", DIAMOND_CHEST = "DIAMOND", RUBY_CHEST = "RUBY", EMERALD_CHEST = "EMERALD",
        COLLECTIBLE_CHEST = "COLLECTIBLE", EVENTHUB = "EVENTHUB";
}

/// <summary>A chest in one of the player's slots.</summary>
public sealed class Chest : ISerializationCallbacks
{
    /// <summary>The player's id and the chest's number: "70415523_42".</summary>
    public string chestId = "", chestType = "";
    /// <summary>Whether nobody has seen the chest yet.</summary>
    public bool isFresh;
    /// <summary>Milliseconds until the chest is open; null as long as nobody unlocks it.</summary>
    public long? opensAfterMilliseconds;
    /// <summary>When the chest is open, in milliseconds since 1970 by the clock of this device; null as long as nobody unlocks it.</summary>
    public long? opensAt;

    void ISerializationCallbacks.OnBeforeSerialize() { }

    void ISerializationCallbacks.OnAfterDeserialize()
    {
        // A device that stores it must not begin the waiting anew.
        if (opensAfterMilliseconds is { } left) (opensAt, opensAfterMilliseconds) = (Now + left, null);
    }

    /// <summary>The number of the chest among all of the player's.</summary>
    public int Number => int.TryParse(chestId.Split('_')[^1], out var number) ? number : 0;

    private static long Now => new DateTimeOffset(Clock.UtcNow).ToUnixTimeMilliseconds();

    /// <summary>The chest's state by its time alone, without a look at the queue.</summary>
    public ChestStatus GetChestStatus() => opensAt == null ? ChestStatus.LOCKED : opensAt <= Now ? ChestStatus.OPEN : ChestStatus.UNLOCKING;
    /// <summary>Milliseconds until the chest is open; -1 as long as nobody unlocks it.</summary>
    public long GetTimeLeftToUnlockInMs() => opensAt is { } opens ? Math.Max(0, opens - Now) : -1;
}

/// <summary>What anybody may know of a type of chest.</summary>
public sealed class ChestInfo
{
    public string chestType = "";
    /// <summary>The name under which the store counts the chests that a player buys.</summary>
    public string chestName = "";
    public string description = "";
    /// <summary>How many milliseconds the chest takes to unlock.</summary>
    public long timeToUnlock;
    /// <summary>The cash that opens a chest at once, before any waiting, and for each hour that is left.</summary>
    public int cashToUnlock, cashToUnlockPerHour;
    /// <summary>The least and the most of what is in the chest: coins, cash, and pieces of things.</summary>
    public int[] coinRange = [], cashRange = [], fragmentRange = [];
    public FragmentGuarantee? fragmentGuarantee;
    public ChestPurchaseProperties? purchaseProperties;
    public ChestExtras? extraRewards;
    /// <summary>What is in every such chest. <see cref="perhaps"/> is what may be in it, with the odds. Only our own back end tells both.</summary>
    public JSONNode always = JSONNode.None;
    public ChestChance[]? perhaps;

    /// <summary>The cash that opens the chest at once; every hour that has begun counts.</summary>
    public int getCashToUnlock(long timeToUnlockInMs) => cashToUnlockPerHour * (int)((timeToUnlockInMs + 3_599_999) / 3_600_000);
}

public sealed class ChestChance
{
    public double percent;
    public JSONNode reward = JSONNode.None;
}

/// <summary>The fewest pieces of each rarity in a chest.</summary>
public sealed class FragmentGuarantee
{
    [Key("COMMON", "common")] public int common;
    [Key("RARE", "rare")] public int rare;
    [Key("EPIC", "epic")] public int epic;
}

public sealed class ChestPurchaseProperties
{
    [Key("maxBuyCount")] public int maxPurchaseCount;
    /// <summary>The names of the chest's prices, by currency. <see cref="StoreChests.paymentInfos"/> has the amounts.</summary>
    public Dictionary<string, string> paymentInfo = [];
}

/// <summary>What a chest may hold besides its usual contents.</summary>
public sealed class ChestExtras
{
    public ExtraRewardProbability? albumCardPack;
}

public sealed class ExtraRewardProbability
{
    /// <summary>The chance that the chest holds this reward, in percent.</summary>
    public double probability;
    public WeightedReward[] weightRewards = [];
}

public sealed class WeightedReward
{
    public double weight;
    /// <summary>The names of the possible rewards in <see cref="ChestConfiguration.allRewards"/>.</summary>
    public string[] reward = [];
}

/// <summary>The document "ChestConfiguration": all types of chests, by where the chests come from.</summary>
public sealed class ChestConfiguration
{
    public VictoryChests victoryChest = new();
    public StoreChests storeChest = new();
    public ChestsOfFeature eventHub = new(), tokkaraPass = new(), progressiveDailyBonusV2 = new();
    public ChestsForReturn lapserNotifReward = new();
    public Dictionary<string, JSONNode> allRewards = [];

    /// <summary>Reads a document. Some servers write the fields of the parts directly into the document.</summary>
    public static ChestConfiguration Read(JSONNode document)
    {
        var types = Records.Read<ChestConfiguration>(document);
        if (!document.Has("victoryChest")) types.victoryChest = Records.Read<VictoryChests>(document);
        // The chests of games may have their variants under "chests" instead of "experiment".
        if ((document.Has("victoryChest") ? document["victoryChest"] : document)["chests"] is { IsObject: true } variants)
            types.victoryChest.experiment ??= Records.Read<Dictionary<string, ChestInfo[]>>(variants);
        if (!document.Has("eventHub")) types.eventHub = Records.Read<ChestsOfFeature>(document);
        if (!document.Has("progressiveDailyBonusV2")) types.progressiveDailyBonusV2 = Records.Read<ChestsOfFeature>(document);
        return types;
    }
}

/// <summary>Chests for players whom a notification has brought back.</summary>
public sealed class ChestsForReturn
{
    /// <summary>The chests by variant, and by type.</summary>
    public Dictionary<string, Dictionary<string, ChestInfo>> experiment = [];

    public ChestInfo[] Of(int variant)
    {
        if (variant < 2 || (experiment.GetValueOrDefault($"{variant}") ?? experiment.GetValueOrDefault("2")) is not { } chests) return [];
        foreach (var (type, chest) in chests) chest.chestType = type;
        return [.. chests.Values];
    }
}

public class ChestsOfFeature
{
    /// <summary>The chests by the experiment's variant; null when all players have the same <see cref="chests"/>.</summary>
    public Dictionary<string, ChestInfo[]>? experiment;
    public ChestInfo[]? chests;

    public ChestInfo[] Of(int variant) => (experiment == null ? chests : experiment.GetValueOrDefault($"{variant}")) ?? [];
}

public sealed class VictoryChests : ChestsOfFeature
{
    /// <summary>How clips shorten the chests' time, by the experiment's variant.</summary>
    public Dictionary<string, ChestAdsConfig> ads = [];
    /// <summary>The rule for players with few chests, by the experiment's variant.</summary>
    public Dictionary<string, LastAdReduction> lastAdReduction = [];
}

/// <summary>A rule for players with few chests: clips shorten only chests that take long.</summary>
public sealed class LastAdReduction
{
    /// <summary>The longest time, in milliseconds, of a chest that clips don't shorten under this rule.</summary>
    public long adsTimerThreshold;
    public int adsChestCountThreshold;
}

public sealed class ChestAdsConfig
{
    /// <summary>How many clips a day can shorten the time of chests; -1 means none.</summary>
    public int adLimit = -1;
    /// <summary>What a clip saves, by the chest's type.</summary>
    public Dictionary<string, ChestAdsReduction> reductions = [];
}

/// <summary>How many milliseconds a clip saves, and how many must be left for a clip to be offered.</summary>
public sealed class ChestAdsReduction
{
    public long timerReductionPerAd, timerMargin;
}

public sealed class StoreChests : ChestsOfFeature
{
    /// <summary>The prices in each currency, by their names.</summary>
    public Dictionary<string, Dictionary<string, int>> paymentInfos = [];
}

/// <summary>The chests' part of a login; slots also come with our own receipts.</summary>
public sealed class ChestsLogin
{
    /// <summary>The chests by slot, from "1" on.</summary>
    public Dictionary<string, Chest>? chestSlots;
    public ChestQueueData? unlockChestQueueData;
    public StoreChestMeta? store_chest_meta;
    /// <summary>Whether newcomers are shown how a chest is unlocked.</summary>
    public bool? chestFTUEEnabled;
    public int? chestAdsWatchedToday;
}

public sealed class StoreChestMeta
{
    /// <summary>Whether the store has chests that the player hasn't heard of.</summary>
    public bool shouldShowToolTip;
    /// <summary>The chests on offer, by name.</summary>
    public Dictionary<string, StoreChestOffer> chestData = [];
}

public sealed class StoreChestOffer
{
    /// <summary>Milliseconds until the player can buy more of these chests.</summary>
    public long timeLeft;
    public int buyCountLeft = -1;
    /// <summary>How many were bought today.</summary>
    public int bought;
}

/// <summary>Whether chests may hold packs of stickers, by the feature that the chests come from.</summary>
public sealed class ChestRewardIntegrationResponse
{
    public Dictionary<string, ChestFeatureIntegration> chestRewardIntegration = [];

    public bool GetEligibility(string feature) => chestRewardIntegration.GetValueOrDefault(feature)?.AlbumPackCard.Eligible == true;
}

public sealed class ChestFeatureIntegration
{
    [Key("AlbumPackCard", "albumPackCard")] public RewardEligibility AlbumPackCard = new();
}

public sealed class RewardEligibility
{
    [Key("Eligible", "eligible")] public bool Eligible;
}

public sealed class UnlockChest
{
    public string slot_id = "", chest_type = "";
    /// <summary>The number of the chest: another one may have come into its place.</summary>
    [WhichOne] public int? number;
}

public sealed class ChestUnlockResponse : OnlyTaskProgress
{
    public string slotId = "", chestType = "";
    /// <summary>Milliseconds until the chest is open.</summary>
    public long timeToUnlock;
}

public sealed class QueueChest
{
    public string slotId = "", chestType = "";
    /// <summary>The number of the chest, as in <see cref="UnlockChest"/>.</summary>
    [WhichOne] public int? number;
}

public sealed class UnlockQueueResponse : GenericReceiptGetResponse
{
    public ChestQueueItem? queuedItem;
}

public sealed class OpenChest
{
    public string slot_id = "", chest_type = "";
    /// <summary>The price that the player has agreed to, which falls with time; -1 or null for a chest that is ready.</summary>
    [OfMoment] public int? cash_amount;
    /// <summary>The number of the chest, as in <see cref="UnlockChest"/>.</summary>
    [WhichOne] public int? number;
}

/// <summary>Buys the pieces that a chest has offered.</summary>
public sealed class BuyBonusItem
{
    /// <summary>The chest's number.</summary>
    [WhichOne] public int? chest;
    [Seen] public int? cost;
}

[Grants("rewards", IsChest = true)]
public sealed class ChestOpenResponse : OnlyTaskProgress
{
    /// <summary>The chests in the player's slots, when they have changed; else null.</summary>
    [Key("slots")] public Dictionary<string, Chest>? chestSlots;
    /// <summary>The state of the store's chests after a purchase.</summary>
    public StoreChestMeta? store_chest_meta;
    [Balance(Balance.Coins)] public long? coins;
    [Balance(Balance.Cash)] public long? cash;
}

/// <summary>How the player gets what is offered: for cash, for a clip, or for either.</summary>
public enum CTAType { BOTH = 0, ADS = 1, CASH = 2 }

/// <summary>Pieces that a chest offers beside its contents.</summary>
public sealed class MysteryItemData
{
    /// <summary>A <see cref="CTAType"/> by its name, in any case.</summary>
    public string type = nameof(CTAType.BOTH);
    /// <summary>The price in cash.</summary>
    public int cost;
    public string rarity = "";
    /// <summary>How many pieces there are, by kind and id.</summary>
    public Dictionary<string, Dictionary<string, int>> fragments = [];

    public CTAType Way => Enum.TryParse<CTAType>(type, true, out var way) ? way : CTAType.BOTH;
    /// <summary>The pieces: of which things, as "dice_12", and how many.</summary>
    public IEnumerable<(string Thing, int Count)> Pieces => from kind in fragments from item in kind.Value select ($"{kind.Key}_{item.Key}", item.Value);
}

[Grants("bonusItem", Form = typeof(BonusGrant))]
public sealed class BonusItemPurchaseResponse : GenericReceiptGetResponse
{
    public MysteryItemData? bonusItem;
}

/// <summary>Reads answers of servers that list the opened chests and their contents apart.</summary>
internal static class OpenedChests
{
    /// <summary>What was in the opened chests; an empty grant where there are none.</summary>
    public static JSONNode In(JSONNode told)
    {
        var grant = JSONNode.Object();
        var chests = told["chest"].Zip(told["rewards"], (chest, content) =>
            JSONNode.Parse($$"""{ "type": {{(JSONNode)chest["chestType"].Text}}, "rewards": { "rewards": {{content}} } }""")).ToArray();
        if (chests.Length > 0) grant["chests"] = JSONNode.Array(chests);
        return grant;
    }
}

/// <summary>The form of a grant of pieces that a chest has offered and the player has bought.</summary>
public sealed class BonusGrant : IGrantForm
{
    public void Write(JSONNode place, JSONNode granted) { }

    public IEnumerable<JSONNode> Read(JSONNode place)
    {
        if (!place.IsObject) yield break;
        var (grant, pieces) = (JSONNode.Object(), JSONNode.Object());
        foreach (var (thing, count) in Records.Read<MysteryItemData>(place).Pieces) pieces[thing] = count;
        (grant["fragments"] = JSONNode.Object())[place["rarity"].Text] = pieces;
        yield return grant;
    }
}

/// <summary>The chests that begin to unlock when the one before them is open.</summary>
public sealed class ChestQueueData : ISerializationCallbacks
{
    [Key("chestUnlockQueue")] public List<ChestQueueItem> UnlockChestQueue = [];
    [Key("maxLength")] public int maxChestQueueLen;
    public bool enabled;
    /// <summary>Milliseconds until the queue loses a place that is only lent to the player. Not every server says so.</summary>
    public long? lentLeft;
    private DateTime? lentUntil_;

    /// <summary>How many chests may wait in the queue at this moment.</summary>
    public int Places => maxChestQueueLen - (lentUntil_ <= Clock.UtcNow ? 1 : 0);

    public void Take(int places, long? lent) => (maxChestQueueLen, lentUntil_) = (places, lent is { } left ? Clock.UtcNow.AddMilliseconds(left) : null);

    void ISerializationCallbacks.OnBeforeSerialize() { }
    void ISerializationCallbacks.OnAfterDeserialize() => Take(maxChestQueueLen, lentLeft);
}

public sealed class ChestQueueItem
{
    public string chestType = "", slotId = "";
    /// <summary>When the chest begins to unlock, in milliseconds since 1970.</summary>
    public long startTime;
}

public sealed partial class WinMeta
{
    /// <summary>The chest that the game has brought, and its slot.</summary>
    [Key(PacketConstants.FID.CHEST_SLOT_INDEX, "ChestSlotIndex")] public string? ChestSlot;
    [Key(PacketConstants.FID.CHEST_TOTAL_COUNT)] public int? ChestCount;
    [Key(PacketConstants.FID.CHEST_TYPE)] public string? ChestType;
    [Key(PacketConstants.FID.CHEST_OBJECT)] public Chest? Chest;
}
