namespace Duzu;

public enum TokkaraPassState { None = 0, Buffer = 1, Promotion = 2, Started = 3, Ended = 4 }

/// <summary>Whose rewards they are: everybody's, or those of the owners of a pass.</summary>
public enum SEASONREWARDS { FREE = 0, GOLD = 1, DIAMOND = 2 }

/// <summary>A season of the pass, and how far the player has come in it.</summary>
public sealed class TokkaraPassData : ScheduleEventData
{
    public TokkaraPassState state;
    public TokkaraPassThemeData? theme;
    /// <summary>They own the gold and the diamond pass; there is a diamond pass at all.</summary>
    public bool isPaidUser, isDiamondUser, isDiamondFeatureActive;
    public TokkaraPassTaskData[] tasks = [];
    /// <summary>By their number.</summary>
    public TokkaraPassTierData?[] tiers = [];
    /// <summary>Tiers to look forward to.</summary>
    public int[] milestones = [];
    public int unlockLevel;
    /// <summary>Points of the season, the tier that they reach, and the last tiers whose rewards were taken.</summary>
    public int MilestoneProgress, CurrentMilestone, FreeRewardCollected, TokkaraPassRewardCollected, DiamondPassRewardCollected;
    public int dayProgress, dayProgressLimit;
    /// <summary>By the numbers under which the tiers name them.</summary>
    public Dictionary<int, TokkaraPassReward> Rewards = [];
    public DiamondPassPriceInfo diamondPassPriceInfo = new();
    /// <summary>Got from a tier: the key of the lower prices. Empty without one.</summary>
    public string discount = "";
    public List<TokkaraPassReward> uncollectedRewards = [];
    public LuckyDrop? luckyDrop;

    public override void Deserialize(JSONNode node)
    {
        base.Deserialize(node);
        (isPaidUser, isDiamondFeatureActive, isDiamondUser) = (node["IPU"].Bool, node["IDA"].Bool, node["IDU"].Bool);
        state = (TokkaraPassState)node["state"].Int;
        theme = TokkaraPassThemeData.From(node["theme"]);
        if (state == TokkaraPassState.Started) ReadProgress(node);
        tiers = TokkaraPassTierData.Read(node["stages"]);
        diamondPassPriceInfo.Deserialize(node["diamondPrice"]);
        discount = node["discount"].Text;
        (unlockLevel, dayProgress) = (node["unlockLevel"].Int, node["DP"].Int);
        uncollectedRewards = TokkaraPassReward.DeserializeBulk(node["uncollectedRewards"]["rewards"]);
        if (node["luckyDrop"].Exists) (luckyDrop ??= new()).Deserialize(node["luckyDrop"]);
        else luckyDrop = null;
    }

    private void ReadProgress(JSONNode node)
    {
        MilestoneProgress = node["PP"].Int;
        tasks = TokkaraPassTaskData.Read(node["tasks"]);
        (CurrentMilestone, FreeRewardCollected, TokkaraPassRewardCollected, DiamondPassRewardCollected) = (node["CPT"].Int, node["FTPro"].Int, node["PTPro"].Int, node["dTPro"].Int);
        Rewards = ReadRewards(node["rewards"]);
    }

    /// <summary>The tier that so many points reach, and how far they go into the next one; that takes nothing after the last.</summary>
    public (int Tier, int Points, int Needed) StepAt(int points)
    {
        var reached = 0;
        foreach (var tier in tiers.OfType<TokkaraPassTierData>())
        {
            if (tier.tasksPointsRequired > points) return (reached, points, tier.tasksPointsRequired);
            (reached, points) = (tier.id, points - tier.tasksPointsRequired);
        }
        return (reached, 0, 0);
    }

    public bool Owns(SEASONREWARDS track) => track switch { SEASONREWARDS.FREE => true, SEASONREWARDS.GOLD => isPaidUser, _ => isDiamondUser };

    public bool IsCollected(SEASONREWARDS track, int tier) =>
        tier <= track switch { SEASONREWARDS.FREE => FreeRewardCollected, SEASONREWARDS.GOLD => TokkaraPassRewardCollected, _ => DiamondPassRewardCollected };

    public bool IsReady(SEASONREWARDS track, int tier) => tier <= CurrentMilestone && Owns(track) && !IsCollected(track, tier);

    public TokkaraPassReward? RewardOf(SEASONREWARDS track, int tier)
    {
        if (tiers[tier] is not { } step) return null;
        var ids = track switch { SEASONREWARDS.FREE => step.rewards, SEASONREWARDS.GOLD => step.tokkaraPassRewards, _ => step.diamondPassRewards };
        return ids.Length > 0 ? Rewards.GetValueOrDefault(ids[0]) : null;
    }

    /// <summary>Without a discount.</summary>
    public DPWithDiscountPriceInfo FullPriceOf(SEASONREWARDS track) =>
        track == SEASONREWARDS.GOLD ? diamondPassPriceInfo.goldInfo : isPaidUser ? diamondPassPriceInfo.diamondWithGoldPurchasedInfo : diamondPassPriceInfo.diamondInfo;

    public TokkaraPassPriceInfo PriceOf(SEASONREWARDS track) => FullPriceOf(track).discounts.GetValueOrDefault(discount) ?? FullPriceOf(track);

    /// <summary>Percent off what the player can still buy.</summary>
    public int OfferPercent => isDiamondUser || isPaidUser && !isDiamondFeatureActive ? 0 : PriceOf(isPaidUser ? SEASONREWARDS.DIAMOND : SEASONREWARDS.GOLD).offerPercent;

    /// <summary>Where something waits that the player hasn't taken yet; 0 when this season doesn't have it.</summary>
    public int FindTier(TokkaraPassReward.RewardType type, string id) => Enumerable.Range(1, Math.Max(0, tiers.Length - 1)).FirstOrDefault(tier =>
        Enum.GetValues<SEASONREWARDS>().Any(track => !IsCollected(track, tier) && RewardOf(track, tier) is { } reward && reward.type == type && reward.GetId() == id));

    /// <summary>Rewards that the player can take now.</summary>
    public int ReadyCount => Enum.GetValues<SEASONREWARDS>().Sum(track => Enumerable.Range(1, CurrentMilestone).Count(tier => IsReady(track, tier))) + (luckyDrop?.ClaimableRewardCount ?? 0);

    /// <summary>Counted from 1.</summary>
    internal static Dictionary<int, TokkaraPassReward> ReadRewards(JSONNode node) => node.Select((item, i) => (item, i)).ToDictionary(one => one.i + 1, one =>
    {
        var reward = new TokkaraPassReward();
        reward.Deserialize(one.item);
        return reward;
    });
}

/// <param name="id">The task, and the token of its name.</param>
/// <param name="point">What it earns.</param>
/// <param name="name">The same as the id.</param>
public sealed record TokkaraPassTaskData(string id, int point, string name)
{
    internal static TokkaraPassTaskData[] Read(JSONNode tasks) => [.. tasks.Select(task => new TokkaraPassTaskData(task["id"].Text, task["point"].Int, task["name"].Text))];
}

/// <summary>One step of the season's track, with the numbers of its rewards.</summary>
public sealed record TokkaraPassTierData(int id, int tierSkipPurchaseAmount, int tasksPointsRequired, int[] rewards, int[] tokkaraPassRewards, int[] diamondPassRewards)
{
    /// <summary>A number beyond the list is no tier.</summary>
    internal static TokkaraPassTierData?[] Read(JSONNode node)
    {
        var tiers = new TokkaraPassTierData?[node.Count];
        foreach (var (key, tier) in node.Entries)
            if (int.TryParse(key, out var id) && id >= 0 && id < tiers.Length)
                tiers[id] = new(id, tier["tierSkipPurchaseAmount"].Int, tier["tasksPointsRequired"].Int,
                    tier["rewards"].Ints(), tier["tokkaraPassRewards"].Ints(), tier["diamondPassRewards"].Ints());
        return tiers;
    }
}

public sealed record TokkaraPassThemeData(string themeName, string assetBundleName, uint version, uint crc)
{
    internal static TokkaraPassThemeData? From(JSONNode node) => node.Exists ? new(node["themeName"].Text, node["bundle"].Text, (uint)node["version"].Long, (uint)node["crc"].Long) : null;
}

/// <summary>A second bar that fills again and again; each time it is full there is something to take.</summary>
public sealed class LuckyDrop
{
    public bool isUnlocked;
    public int progressPoints;
    /// <summary>How many there are still to come, with those that can be taken.</summary>
    public int left;
    public LuckyDropConfig config = new([], 0, 0);

    public void Deserialize(JSONNode node) => (isUnlocked, progressPoints, left) = (node["isUnlocked"].Bool, node["progressPoints"].Int, node["left"].Int);

    public int ClaimableRewardCount => config.pointsRequiredPerDrop == 0 ? 0 : progressPoints / config.pointsRequiredPerDrop;
}

public sealed record LuckyDropConfig(int[] rewards, int pointsRequiredPerDrop, int dropCount)
{
    public int MaxProgressPoints => pointsRequiredPerDrop * dropCount;
}
