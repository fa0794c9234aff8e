using Vantor;

namespace Duzu;

/// <summary>What a live event is for everybody: its milestones, its rewards and its look. Clients keep it, and ask only for other versions.</summary>
public class EventConfig
{
    [Key("featureId")] public string FeatureId = "";
    [Key("version")] public FeatureVersionInfo? Version;
    [Key("clientMeta")] public ClientMeta? ClientMeta;
    [Key("featureMeta")] public FeatureMeta? FeatureMeta;
    /// <summary>What players need to take part, by its name: "games".</summary>
    [Key("eligibility")] public Dictionary<string, FeatureEligibilityInfo>? Eligibility;
    /// <summary>Which games count, in a form of the feature's own.</summary>
    [Key("gameConfigs")] public JSONNode GameConfigs = JSONNode.None;
    /// <summary>The rewards by their id.</summary>
    [Key("allRewards")] public JSONNode AllRewards = JSONNode.None;

    public int MinorVersion => Version?.MinorVersion ?? 0;
    public IReadOnlyList<MileStoneDef> Milestones => FeatureMeta?.Milestones ?? [];

    /// <summary>What the last milestone brings.</summary>
    public JSONNode GetFinalRewardJSON() => Milestones.Count > 0 ? GetRewardJsonById(Milestones[^1].RewardId) : JSONNode.None;

    /// <summary>An event with one milestone.</summary>
    public static EventConfig Of(int target, JSONNode reward)
    {
        var config = new EventConfig { FeatureMeta = new() { Milestones = [new() { Target = target, RewardId = 1 }] }, AllRewards = JSONNode.Object() };
        (config.AllRewards["1"] = JSONNode.Object())["own"] = reward;
        return config;
    }

    private IEnumerable<FeatureRangeReward> RangeRewards => (FeatureMeta?.RangeRewards ?? []).SelectMany(group => group.Rewards);

    /// <summary>What a rank brings; null for nothing.</summary>
    public FeatureRangeReward? GetRangeRewardForRank(int rank) => RangeRewards.FirstOrDefault(reward => reward.IsRankInRange(rank));
    /// <summary>The worst rank that brings anything; 0 when none does.</summary>
    public int GetHighestRankWithReward() =>
        RangeRewards.Where(reward => GetRewardJsonById(reward.RewardId).Exists).Select(reward => reward.GetHighestRank()).DefaultIfEmpty(0).Max();

    public JSONNode GetRewardJsonById(int rewardId, string owner = "own") =>
        AllRewards[$"{rewardId}"] is var reward && reward.Has(owner) ? reward[owner] : reward;
}

public sealed class FeatureVersionInfo
{
    [Key("major")] public int MajorVersion;
    [Key("minor")] public int MinorVersion;
}

public sealed class FeatureEligibilityInfo
{
    [Key("currentVal")] public long currentVal;
    [Key("count")] public long targetVal;

    public bool IsEligible => currentVal >= targetVal;
}

/// <summary>What clients show of an event.</summary>
public sealed class ClientMeta
{
    [Key("featureName")] public string? FeatureName;
    [Key("bundles")] public Bundles? Bundles;
    /// <summary>The bundle with pictures of the event's rewards.</summary>
    [Key("assetBundle")] public AssetBundleDetails? AssetBundle;
    [Key("ln")] public List<EventLocalNotificationRule>? LocalNotifications;
    /// <summary>The token of the text that explains the event.</summary>
    [Key("infoToken")] public string? infoToken;
    /// <summary>Rows and columns of a picture in pieces, with its name in the bundle.</summary>
    [Key("row")] public int? Row;
    [Key("col")] public int? Col;
    [Key("assetId")] public string? assetId;
    /// <summary>The number of a race's level.</summary>
    [Key("raceLevel")] public string? RaceLevel;
    [Key("drv")] public DerivedConfig? DerivedConfig;
    /// <summary>A task's name, the place where players do it, and how often they have to.</summary>
    [Key("title_token")] public string? TITLE_TOKEN;
    [Key("cta")] public string? CTA;
    [Key("count")] public string? Count;
    /// <summary>The address of a video that explains the event; null for none.</summary>
    [Key("help_video_url")] public string? HelpVideoUrl;

    /// <summary>The bundle with the event's pictures and texts; null for none.</summary>
    public AssetBundleDetails? MainBundle => Bundles?.AssetBundleDetailMap.Values.FirstOrDefault();
}

/// <summary>What servers have worked out from the event's other rules, such as the odds of its packs.</summary>
public sealed class DerivedConfig
{
    [Key("gacha")] public Gacha? Gacha;
}

public sealed class Gacha
{
    [Key("packs")] public Dictionary<string, GachaPack> Packs = [];
}

/// <summary>Art and texts of an event, by what they are for.</summary>
public sealed class Bundles
{
    [Key("abd")] public Dictionary<string, AssetBundleDetails> AssetBundleDetailMap = [];
}

/// <summary>What players do and get in an event: its milestones, rewards for ranks, and things to collect.</summary>
public sealed class FeatureMeta
{
    [Key("milestones")] public List<MileStoneDef>? Milestones;
    [Key("rangeRewards")] public List<FeatureRangeRewardGroup>? RangeRewards;
    [Key("customMeta")] public CustomMeta? CustomMeta;
    [Key("collection")] public FeatureCollection? Collection;
}

/// <summary>One step of an event's ladder.</summary>
public sealed class MileStoneDef
{
    /// <summary>The points that the milestone takes.</summary>
    [Key("target")] public int Target;
    [Key("rewardId")] public int RewardId;
    [Key("meta")] public EventMilestoneMeta? MilestoneMeta;
}

public sealed class EventMilestoneMeta
{
    [Key("recoveryAllowed")] public int RecoveryAllowed;
    /// <summary>The price for getting back progress that was lost on the way to this milestone, by currency. The first one counts.</summary>
    [Key("cost")] public Dictionary<string, int>? Cost;
}

public sealed class FeatureRangeRewardGroup
{
    [Key("rewards")] public List<FeatureRangeReward> Rewards = [];
}

/// <summary>What some ranks bring.</summary>
public sealed class FeatureRangeReward
{
    /// <summary>The ranks: one, two for all from one to the other, or a list.</summary>
    [Key("range")] public JSONNode Range = JSONNode.None;
    [Key("rewardId")] public int RewardId;

    private int[] Ranks => Range.IsArray ? [.. Range.Select(rank => rank.Int)] : Range.Kind == JSONKind.Number ? [Range.Int] : [];

    public bool IsRankInRange(int rank) => Ranks is var ranks && (ranks.Length == 2 ? rank >= ranks.Min() && rank <= ranks.Max() : ranks.Contains(rank));
    public int GetHighestRank() => Ranks.DefaultIfEmpty(0).Max();
}

public sealed class CustomMeta
{
    /// <summary>What everybody begins with, by currency.</summary>
    [Key("freeCurrency")] public Dictionary<string, int>? FreeCurrency;
    [Key("unlockStrategy")] public JSONNode UnlockStrategy = JSONNode.None;
}

/// <summary>What is to be collected: an event has pages, and each page has cards.</summary>
public sealed class FeatureCollection
{
    [Key("pages")] public Dictionary<string, EventConfig>? Pages;
    [Key("cards")] public Dictionary<string, CollectionItemConfig>? Cards;
}

public sealed class CollectionItemConfig
{
    [Key("featureMeta")] public CollectionItemMeta FeatureMeta = new();
}

public sealed class CollectionItemMeta
{
    /// <summary>Stars of a sticker.</summary>
    [Key("rarity"), AsText] public int? Rarity;
    /// <summary>What it takes to uncover a piece.</summary>
    [Key("cost")] public CollectionItemCost? Cost;
}

public sealed class CollectionItemCost
{
    [Key("amount"), AsText] public int Amount;
    [Key("type")] public string Type = "currency";
    [Key("name")] public string Name = "";
}

/// <summary>When an event reminds players who are away.</summary>
public sealed class EventLocalNotificationRule
{
    /// <summary>What the reminder is about: an <see cref="EventLNConstant.ReminderId"/>.</summary>
    [Key("id")] public string Id = "";
    /// <summary>The moment by which the reminder is timed: an <see cref="EventLNConstant.RuleType"/>.</summary>
    [Key("type")] public string Type = "";
    /// <summary>
    /// Seconds from the moment that <see cref="Type"/> names until the reminder comes; below 0 when it comes before. <see cref="Interval"/> has the
    /// seconds until it comes again.
    /// </summary>
    [Key("offset"), BelowZero] public long Offset;
    [Key("interval")] public long Interval;
    /// <summary>The hour of the player's day at which the reminder comes; 0 for any.</summary>
    [Key("lt")] public int LocalTime;
    [Key("cap")] public List<EventLocalNotificationCap>? Caps;
}

/// <summary>How many reminders there are at most, within how many seconds.</summary>
public sealed class EventLocalNotificationCap
{
    [Key("t")] public int Type = EventLNConstant.CapType.SLIDING_WINDOW;
    [Key("i")] public long Interval;
    [Key("c")] public int Count;
}

public static class EventLNConstant
{
    public static class RuleType
    {
        public const string ONCE = "1", RECURRING = "2", USER_INACTIVE = "3", EVENT_OPEN = "4";
    }

    public static class CapType
    {
        public const int SLIDING_WINDOW = 1;
    }

    public static class ReminderId
    {
        public const string EventUpdateReminderId = "pu", EndReminderId = "er", EventOpenReminderId = "eo", EventProgressReminderId = "ep";
    }
}
