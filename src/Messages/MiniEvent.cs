namespace Duzu;

/// <summary>Which part of an event the server tells of.</summary>
public enum MiniEventsState { Buffer = 0, Promotion = 1, Started = 2, Ended = 3, None = 4 }

/// <summary>A short event: what players do in games brings keys, and keys lead from reward to reward, up to a chest. Times are milliseconds from now.</summary>
public sealed class MiniEventsData
{
    public MiniEventsState state = MiniEventsState.None;
    /// <summary>The event's id.</summary>
    public string eventId = "";
    /// <summary>The level from which players have the event.</summary>
    public int unlockLevel = 4;
    public MiniEventThemeData theme = new();
    public EventTimes time = new();
    /// <summary>Whether the player has begun the event. Nothing counts before that, unless the event begins by itself.</summary>
    [Key("eventUnlocked")] public bool isUnlocked;
    [Key("autoUnlock")] public bool isAutoUnlock;
    /// <summary>How many keys the player has. <see cref="CollectedMilestone"/> is how many the last collected reward needed.</summary>
    [Key("milestone")] public int MilestoneProgression;
    [Key("collectedMilestone")] public int CollectedMilestone;
    /// <summary>The number of the next reward; after the last one it's the chest.</summary>
    [Key("currentMilestone")] public int CurrentMilestone;
    [Key("booster")] public MiniEventBoostData boostData = new();
    /// <summary>The pack with keys for money.</summary>
    public IapPack? iapPack;
    [Key("finalRewardCollected")] public bool isChestCollected;
    /// <summary>The tasks that bring keys. Each can be done again and again.</summary>
    [Key("tasks")] public MiniEventTaskData[] taskData = [];
    [Key("bonusTask")] public MiniEventBonusTaskData? bonusTaskData;
    [Key("rewards")] public MiniEventReward[] Rewards = [];
    [Key("finalReward")] public MiniEventReward? FinalReward;
    /// <summary>The most clips that bring keys at once, and how many of them the player has seen.</summary>
    public int bonusAdTaskLimit, bonusAdTaskCompleted;
    public Dictionary<string, DailyChallengeData.RewardDefinition> rewardDefinitions = [];
}

/// <summary>The bundle that has its pictures, colours and texts.</summary>
public sealed class MiniEventThemeData
{
    public string themeName = "";
    [Key("bundle")] public string assetBundleName = "";
    public uint version, crc;
}

public sealed class MiniEventTaskData
{
    public string id = "";
    /// <summary>How many keys the task brings each time.</summary>
    public int point;
    /// <summary>The task's text: in English and, where that is another language, in the player's.</summary>
    [Key("taskNames")] public string[] taskName = [];
}

public sealed class MiniEventBonusTaskData
{
    public int doubleApplicable, bonusPoints;
    public int[] bonusAdsPerDay = [];
}

public sealed class MiniEventReward
{
    /// <summary>The kind of the reward, for clients that don't know its id: "coins", "cash", "chest", or a rarity of pieces.</summary>
    public string type = "", name = "", rewardId = "";
    public int quantity;
    /// <summary>How many keys the reward takes, counted from the beginning.</summary>
    public int point;
    /// <summary>What is in a chest: { "fragmentGuarantee": { "RARE": 7 }, "cash": 25, "coins": 14000 }.</summary>
    public JSONNode rewards = JSONNode.None;
}

/// <summary>A boost, with which games bring more keys for a while. Players first get it for clips, then for cash.</summary>
public sealed class MiniEventBoostData
{
    public bool isBoosted;
    /// <summary>Milliseconds until the boost ends.</summary>
    [Key("boostStartTimestamp")] public long boostEndTime;
    [Key("boostMultiplier")] public int adBoostMultiplier = 1;
    public int boosterTimerInSec, adsBoosterThreshold, cashBoosterThreshold, cashCost, adBoosterUseCount, cashBoosterUseCount;
}

/// <summary>What the last event has left for the player.</summary>
public sealed class MiniEventsUncollectedRewards
{
    public int coins, cash, chest;
    public JSONNode vantor = JSONNode.None;
    /// <summary>The rewards other than money, one by one. For servers that don't send it, all of them are chests.</summary>
    public JSONNode things = JSONNode.None;
}

[Grants("newRewards", IsApart = true)]
public sealed class MiniEventsWithReceipt : GenericReceiptGetResponse
{
    /// <summary>The event as it stands for the player; null when there is none.</summary>
    public MiniEventsData? miniEventsData;
    /// <summary>The chest that is the last reward, and its contents. The balances contain these already.</summary>
    public JSONNode chest = JSONNode.None, rewards = JSONNode.None;
}

/// <summary>The answer with what the last event has left: first the money, and with the next call the rest.</summary>
[Grants("newRewards", LeavesOutMoney = true)]
public sealed class UncollectedRewardWithReceipt : GenericReceiptGetResponse
{
    [Key("cash")] public int rewardedCash;
    [Key("coins")] public int rewardedCoins;
    public JSONNode chest = JSONNode.None, rewards = JSONNode.None;
}

/// <summary>Collects the next reward.</summary>
public sealed class CollectMiniEventReward
{
    [WhichOne] public string? eventId;
    [WhichOne] public int? step;
}

/// <summary>Buys more keys for a while, for cash.</summary>
public sealed class BuyMiniEventBoost
{
    /// <summary>How many boosts the player has bought before, and the price that they saw.</summary>
    [Seen] public int? bought, price;
}

public sealed class MiniEventsBoostResponse : GenericReceiptGetResponse
{
    public MiniEventBoostData boosterData = new();
}

/// <summary>New rewards for the same numbers of keys, in the order of the old ones.</summary>
public sealed class MiniEventRefresh
{
    public Part? miniEventsData;

    public sealed class Part
    {
        public RewardName[] rewards = [];
        public RewardName? finalReward;
    }

    public sealed class RewardName
    {
        public string rewardId = "";
    }
}
