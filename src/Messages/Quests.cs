namespace Duzu;

/// <summary>What tasks count: in online games, and from chests on outside them.</summary>
public enum QuestDeed { Play, Win, Home, Capture, Six, Out, Chest, Gift, Share, Spin, Clip, Jackpot, Friend }

/// <summary>
/// What servers say of quests, in the login's record of the player, in receipts and in answers of their own. What isn't said is null, and
/// stays as it was. Events have ids, and their milestones numbers from 1; the free track of rewards is "1", that of the pass "2".
/// </summary>
public sealed class QuestPart
{
    public QuestConfig? questConfig;
    /// <summary>
    /// By event, the first of which is the one that is played, by milestone that is open, and by task: a number, or a <see cref="QuestTaskProgress"/>.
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
    /// <summary>The rewards of the pass by track, event and milestone; who has none is offered no pass.</summary>
    public Dictionary<string, Dictionary<string, Dictionary<int, Dictionary<string, JSONNode>>>>? premiumRewards;
    public EventPassData? eventPass;
    /// <summary>Rewards of quests that are over.</summary>
    public JSONNode questEndResult = JSONNode.None;
    public int? questUnlockLevel;
    public List<string>? futureEventIds;
    public string? unlockedForEventId;
    /// <summary>Dates are the server's, in milliseconds since 1970.</summary>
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

/// <summary>What makes the next milestone open earlier.</summary>
public sealed class QuestEarlyUnlock
{
    /// <summary>Milliseconds.</summary>
    [Key("red_dur")] public long ReducedDur;
    /// <summary>When it can be had again, in milliseconds since 1970, by <see cref="PurchaseType"/>.</summary>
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
    /// <summary>The second one shows the price before the discount.</summary>
    public string pkgId = "", discountPkgId = "";
    public int offerPercent;
    /// <summary>In rupees, then in dollars.</summary>
    public double[] amount = [];
}

public sealed class DuzuEventConfig
{
    /// <summary>Texts.</summary>
    [Key("name")] public string Name = "";
    [Key("description")] public string Description = "";
    [Key("promotion_start_date")] public long PromotionStartDate;
    [Key("start_date")] public long StartDate;
    [Key("end_date")] public long EndDate;
    [Key("redeem_date")] public long RedeemDate;
    /// <summary>"red_cross" for the louder of two looks of skipping.</summary>
    [Key("skip_type")] public string SkipType = "";
    [Key("assets")] public EventAssets Assets = new();
    public Dictionary<int, DuzuMilestoneConfig> Milestones = [];
    [Key("eventPassPromoRewards")] public QuestRewardData[] EventPassPromoRewards = [];
    /// <summary>Whether the quest looks as what ships.</summary>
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
    /// <summary>Milliseconds after the event's start.</summary>
    [Key("start_time")] public long StartTime;
    /// <summary>Cash that opens it at once.</summary>
    [Key("unlockValue")] public int UnlockValue;
    /// <summary>The id of its reward, and those of other tracks.</summary>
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
    /// <summary>A text, with places for the values below.</summary>
    [Key("description")] public string Description = "";
    [Key("quantity")] public int Quantity;
    /// <summary>How many games it takes, whatever the quantity.</summary>
    [Key("game_restriction")] public int GameRestriction;
    /// <summary>The only kind of table whose games count.</summary>
    [Key("player_num")] public GameType PlayerNum;
    [Key("mode")] public RuleType Mode = RuleType.ANY;
    [Key("minBetAmount")] public long MinBetAmount;
    public string CTAToken = "", CTAType = "";
    [Key("taskIconKey")] public string TaskIconKey = "";
    [Key("reward")] public string RewardId = "";
    [Key("showInGameHud")] public bool ShowInGameHud;

    /// <summary>How many times the task takes.</summary>
    public int getMaxQtyToConsider() => Math.Max(1, GameRestriction > 0 ? GameRestriction : Quantity);
}

public sealed class EarlyUnlockPack
{
    /// <summary>Seconds by which the next milestone opens earlier, and before it can be had again.</summary>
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
    /// <summary>None for the whole wait.</summary>
    public PurchaseType? currency;
    /// <summary>2 when a clip opens it, else 1.</summary>
    public int? unlock_type;
    [Seen] public int? price;
}

/// <summary>Begins the quest: the player sets out.</summary>
public sealed class BeginQuest
{
    [WhichOne] public string? quest;
}

/// <summary>A task is named by its event, its milestone and its own id: "214_3_331".</summary>
public sealed class SkipQuestTask
{
    public string task_id = "";
    [Seen] public int? price;
}

/// <summary>In place of a task's id stands <see cref="QuestPart.MilestoneReward"/> for what all of them bring.</summary>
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

/// <summary>What payments go by.</summary>
public static class QuestPacks
{
    private const string Pass = "quest_pass";

    /// <summary>The id of the pass of one quest, and of no other.</summary>
    public static string PassOf(string eventId) => $"{Pass}_{eventId}";
    /// <summary>The quest whose pass a pack is; empty for the one that runs, and null when it is none.</summary>
    public static string? EventOf(string pack) => pack == Pass ? "" : pack.StartsWith(Pass + "_", StringComparison.Ordinal) ? pack[(Pass.Length + 1)..] : null;
}
