namespace Duzu;

/// <summary>What tasks count: up to <see cref="Out"/> in online games, from <see cref="Chest"/> on outside them.</summary>
public enum QuestDeed { Play, Win, Home, Capture, Six, Out, Chest, Gift, Share, Spin, Clip, Jackpot, Friend }

/// <summary>
/// What servers say of quests, in the login's record of the player, in receipts and in answers of their own. What isn't said is null, and
/// stays as it was. Events have ids, and their milestones numbers from 1; the free track of rewards is "1", that of the pass "2".
/// </summary>
public sealed class QuestPart
{
    public QuestConfig? questConfig;
    /// <summary>
    /// How far tasks are, by event, open milestone and task: a number, or a <see cref="QuestTaskProgress"/>. The first event is the one that is
    /// played.
    /// </summary>
    public Dictionary<string, Dictionary<int, Dictionary<string, JSONNode>>>? eventData;
    public Dictionary<string, QuestEventClientMeta>? questEventMeta;
    public QuestEarlyUnlock? questEarlyUnlock;
    /// <summary>The prices of having a task done, by event, milestone and task; beside the tasks stands "skipRemaining".</summary>
    public Dictionary<string, Dictionary<int, Dictionary<string, JSONNode>>>? questSkipObj;
    /// <summary>
    /// The rewards by event and milestone: what each task brings, and under <see cref="MilestoneReward"/> what all of them do. "collected" stands among the
    /// rewards.
    /// </summary>
    public Dictionary<string, Dictionary<int, Dictionary<string, JSONNode>>>? newQuestRewards;
    /// <summary>The rewards of the pass by track, event and milestone. A player without any is offered no pass.</summary>
    public Dictionary<string, Dictionary<string, Dictionary<int, Dictionary<string, JSONNode>>>>? premiumRewards;
    public EventPassData? eventPass;
    /// <summary>Rewards of quests that are over.</summary>
    public JSONNode questEndResult = JSONNode.None;
    public int? questUnlockLevel;
    public List<string>? futureEventIds;
    public string? unlockedForEventId;
    /// <summary>The server's time in milliseconds since 1970, by which all dates of quests go.</summary>
    public long? serverTimeForQuest, buffertime;
    public StarterQuestStatus? starterQuest;

    public const string MilestoneReward = "rewardValue", FreeTier = "1", PassTier = "2";
}

public sealed class QuestConfig
{
    public string tolviVersion = "";
    public JSONNode config = JSONNode.None;
}

public sealed class QuestTaskProgress
{
    [Key("progress", "taskProgress")] public int progress;
    /// <summary>Whether tables show the quest to this player, whatever the configuration says.</summary>
    public bool? showInGameHud;
}

public sealed class TaskSkipConfig
{
    /// <summary>The prices; the last is that of a task which has hardly begun.</summary>
    [Key("skipArr")] public int[] SkipValues = [];
    /// <summary>The currency: "coins"; anything else is cash.</summary>
    [Key("type")] public string MoneyType = "";

    /// <summary>What it costs to have a task done: the further it has come, the less.</summary>
    public int PriceOf(int progress, int target) =>
        SkipValues.Length == 0
            ? 0
            : SkipValues[Math.Clamp(SkipValues.Length - Math.Max(1, (int)MathF.Ceiling((float)progress / target * SkipValues.Length)),
                0, SkipValues.Length - 1)];
}

public sealed class QuestEventClientMeta
{
    public bool InGameSurfacingAllowed;
}

public sealed class EventPassData
{
    /// <summary>The track that the player owns; "0" and "1" are no pass.</summary>
    public string currentOwnedTier = QuestPart.FreeTier;
}

public enum StarterQuestLifecycleState { NONE = 0, PENDING = 1, ACTIVE = 2, COMPLETED = 3, EXPIRED = 4 }

/// <summary>A newcomer's first quest.</summary>
public sealed class StarterQuestStatus
{
    [Key("state")] public StarterQuestLifecycleState State;
    [Key("eventId")] public string EventId = "-1";
    [Key("revision")] public long Revision;
}

/// <summary>By how much the next milestone opens earlier, and when the player can shorten the wait again.</summary>
public sealed class QuestEarlyUnlock
{
    /// <summary>How many milliseconds earlier the next milestone opens.</summary>
    [Key("red_dur")] public long ReducedDur;
    /// <summary>
    /// When the player can shorten the wait again, in milliseconds since 1970, by the <see cref="PurchaseType"/> with which they pay.
    /// </summary>
    [Key("cool_end")] public Dictionary<int, long> CoolDuration = [];
}

/// <summary>The document "EventsConfiguration".</summary>
public sealed class EventsConfiguration
{
    public Dictionary<string, DuzuEventConfig> events = [];
    public Dictionary<string, DuzuTaskConfig> tasks = [];
    public Dictionary<string, JSONNode> rewards = [];
    public Dictionary<string, Dictionary<int, EarlyUnlockPack>> earlyUnlockPacks = [];
    public Premium premium = new();
    public JSONNode localization = JSONNode.None;

    public sealed class Premium
    {
        /// <summary>The passes on sale, by track.</summary>
        public Dictionary<string, QuestPassPrice> priceInfo = [];
    }
}

public sealed class QuestPassPrice
{
    /// <summary>The pass's id in the platform's store, and that of a product with the price before the discount.</summary>
    public string pkgId = "", discountPkgId = "";
    public int offerPercent;
    /// <summary>The price in rupees, then in dollars.</summary>
    public double[] amount = [];
}

public sealed class DuzuEventConfig
{
    /// <summary>The tokens of the quest's name and description.</summary>
    [Key("name")] public string Name = "";
    [Key("description")] public string Description = "";
    [Key("promotion_start_date")] public long PromotionStartDate;
    [Key("start_date")] public long StartDate;
    [Key("end_date")] public long EndDate;
    [Key("redeem_date")] public long RedeemDate;
    /// <summary>"red_cross" for the more striking of two looks for skipping tasks.</summary>
    [Key("skip_type")] public string SkipType = "";
    [Key("assets")] public EventAssets Assets = new();
    public Dictionary<int, DuzuMilestoneConfig> Milestones = [];
    [Key("eventPassPromoRewards")] public QuestRewardData[] EventPassPromoRewards = [];
    /// <summary>Whether the quest has the pictures that ship with the game, and no bundle of its own.</summary>
    [Key("useStaticAsset")] public bool UseStaticAsset;
    [Key("showInResultPopup")] public bool ShowInResultPopup;
}

/// <summary>The bundle with an event's pictures.</summary>
public sealed class EventAssets
{
    [Key("unityBundleName")] public string ZipName = "";
    [Key("unityBundleVersion")] public uint Version = 2;
    [Key("crc")] public uint Crc;
    public EventAssetsMeta meta = new();
}

public sealed class EventAssetsMeta
{
    public string fileName = "";
}

/// <summary>Something that the pass is advertised with: all coins or cash of the event, or the first reward of a milestone.</summary>
public sealed class QuestRewardData
{
    public int? milestone;
    public string tier = "";
    public bool cumulativeCash, cumulativeCoin;
}

public sealed class DuzuMilestoneConfig
{
    /// <summary>How many milliseconds after the event's start the milestone opens.</summary>
    [Key("start_time")] public long StartTime;
    /// <summary>The cash that opens the milestone at once.</summary>
    [Key("unlockValue")] public int UnlockValue;
    /// <summary>The id of the milestone's reward; <see cref="PremiumRewardId"/> has those of other tracks.</summary>
    [Key("rewards")] public int RewardId;
    [Key("premium")] public Dictionary<string, PremiumReward> PremiumRewardId = [];
    [Key("tasks")] public string[] TaskIds = [];
    [Key("earlyUnlockPack")] public string earlyUnlockPackId = "";

    public sealed class PremiumReward
    {
        public int rewards;
    }
}

public sealed class DuzuTaskConfig
{
    [Key("name")] public string Name = "";
    [Key("type")] public string Type = "";
    /// <summary>The token of the task's text, which has places for the values below.</summary>
    [Key("description")] public string Description = "";
    [Key("quantity")] public int Quantity;
    /// <summary>How many games the task takes, whatever the quantity; 0 when the quantity counts.</summary>
    [Key("game_restriction")] public int GameRestriction;
    /// <summary>The only kind of table whose games count.</summary>
    [Key("player_num")] public GameType PlayerNum;
    [Key("mode")] public RuleType Mode = RuleType.ANY;
    [Key("minBetAmount")] public long MinBetAmount;
    public string CTAToken = "", CTAType = "";
    [Key("taskIconKey")] public string TaskIconKey = "";
    [Key("reward")] public string RewardId = "";
    [Key("showInGameHud")] public bool ShowInGameHud;

    /// <summary>How often the task's deed must be done.</summary>
    public int getMaxQtyToConsider() => Math.Max(1, GameRestriction > 0 ? GameRestriction : Quantity);
}

public sealed class EarlyUnlockPack
{
    /// <summary>How many seconds earlier the next milestone opens, and after how many seconds the player can shorten the wait again.</summary>
    [Key("reduceDur")] public long ReduceDuration;
    [Key("coolTime")] public long CoolDownDuration;
    [Key("cost")] public int Cost;
}

/// <summary>The answer when something is collected: coins and cash of the grant aren't in the balances yet.</summary>
[Grants("rewardObj", IsApart = true, Form = typeof(QuestGrant))]
public sealed class QuestAPIResponse : ReceiptGetResponse;

/// <summary>The quest's grant. Some servers tell what was in chests beside all else.</summary>
public sealed class QuestGrant : IGrantForm
{
    private const string Rest = "duzuRewards";

    public void Write(JSONNode place, JSONNode granted) => place[Rest] = granted;

    public IEnumerable<JSONNode> Read(JSONNode place)
    {
        if (place[Rest].IsObject) yield return place[Rest];
        if (OpenedChests.In(place) is { Count: > 0 } chests) yield return chests;
    }
}

/// <summary>Makes a milestone open earlier, or at once.</summary>
public sealed class SkipEventMilestone
{
    public string event_id = "";
    public int mile_id;
    /// <summary>How the player pays to shorten the wait; null when they pay to open the milestone at once.</summary>
    public PurchaseType? currency;
    /// <summary>2 when the player watches a clip to open the milestone, else 1.</summary>
    public int? unlock_type;
    [Seen] public int? price;
}

public sealed class BeginQuest
{
    [WhichOne] public string? quest;
}

/// <summary>Pays for having a task done. The task is named by its event, its milestone and its own id: "214_3_331".</summary>
public sealed class SkipQuestTask
{
    public string task_id = "";
    [Seen] public int? price;
}

/// <summary>
/// Collects the reward of a task, or of a whole milestone, which has <see cref="QuestPart.MilestoneReward"/> in place of the task's id.
/// </summary>
public sealed class CollectQuestReward : CollectInGame
{
    public string task_id = "", tier = QuestPart.FreeTier;
}

/// <summary>Collects what quests that are over have left.</summary>
public sealed class CollectQuestEndReward : CollectInGame;

/// <summary>Says that a task has come further.</summary>
[RouterMessage("QE", "TPN")]
public sealed class QuestTaskNews
{
    public string event_id = "", task_id = "";
    public int progress;
}

/// <summary>The ids by which payments know the passes of quests.</summary>
public static class QuestPacks
{
    private const string Pass = "quest_pass";

    /// <summary>The id of the pass of one quest, and of no other.</summary>
    public static string PassOf(string eventId) => $"{Pass}_{eventId}";
    /// <summary>The id of the quest whose pass a pack sells; empty for the quest that runs, and null for a pack that is no quest's pass.</summary>
    public static string? EventOf(string pack) => pack == Pass ? "" : pack.StartsWith(Pass + "_", StringComparison.Ordinal) ? pack[(Pass.Length + 1)..] : null;
}
