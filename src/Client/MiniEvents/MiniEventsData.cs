/*
 * Turns the server's description of a mini event into typed objects. From refuses a node without a
 * theme, then Deserialize reads as much as the phase calls for: a buffer gets its times, a
 * promotion also the automatic unlock, and a started event everything else. Fields of a later
 * phase keep their initial values, so readers must check the state or allow for null. The
 * controller later updates points and boost in the same object. Rewards left over from the last
 * event are read apart, by MiniEventsUncollectedRewards.
 */
namespace Duzu;

/// <summary>A short event of a theme of its own, in which points lead from reward to reward, and to a chest.</summary>
public sealed class MiniEventsData : ScheduleEventData
{
    /// <summary>
    /// The numbers are those the server sends and are cast unchecked, so they must not be
    /// renumbered.
    /// </summary>
    public enum MiniEventsState { Buffer = 0, Promotion = 1, Started = 2, Ended = 3, None = 4 }

    public MiniEventsState state = MiniEventsState.None;
    public MiniEventThemeData theme = new();
    public bool isUnlocked, isAutoUnlock, isChestCollected;
    public MiniEventTaskData[] taskData = [];
    public MiniEventBonusTaskData? bonusTaskData;
    /// <summary>Points on the way, and the reward that comes next; after the last one the chest.</summary>
    public int MilestoneProgression, CollectedMilestone, CurrentMilestone;
    public MiniEventReward[] Rewards = [];
    public MiniEventReward? FinalReward;
    /// <summary>
    /// Null until a started event has been read; OnTaskProgress and CheckForDoubleUp rely on that
    /// check.
    /// </summary>
    public MiniEventBoostData? boostData;
    public int bonusAdTaskLimit, bonusAdTaskCompleted;
    [NonSerialized] public Dictionary<string, TokkaraPassReward> rewardDefinitions = [];

    /// <summary>Without a theme there is no event.</summary>
    internal static MiniEventsData? From(JSONNode node)
    {
        if (!node.Has("theme")) return null;
        var data = new MiniEventsData();
        data.Deserialize(node);
        return data;
    }

    public override void Deserialize(JSONNode node)
    {
        eventId = node["eventId"].Text;
        state = (MiniEventsState)node["state"].Int;
        theme = new(node["theme"]);
        // An ended event, None or an unknown number such as 9 stops here with just the id, state
        // and theme.
        if (state is not (MiniEventsState.Buffer or MiniEventsState.Promotion or MiniEventsState.Started)) return;
        ProcessTimestamps(node);
        if (state == MiniEventsState.Buffer) return;
        isAutoUnlock = node["autoUnlock"].Bool;
        if (state == MiniEventsState.Promotion) return;

        (isUnlocked, isChestCollected) = (node["eventUnlocked"].Bool, node["finalRewardCollected"].Bool);
        // A collected chest ends the event here even though the server still calls it started, so
        // IsMiniEventRunning turns false and no more points are taken. The rest is still read, as
        // the choice by phase was made above.
        if (isChestCollected) state = MiniEventsState.Ended;
        (MilestoneProgression, CollectedMilestone, CurrentMilestone) = (node["milestone"].Int, node["collectedMilestone"].Int, node["currentMilestone"].Int);
        (bonusAdTaskLimit, bonusAdTaskCompleted) = (node["bonusAdTaskLimit"].Int, node["bonusAdTaskCompleted"].Int);
        boostData = new(node["booster"]);
        taskData = [.. node["tasks"].Select(task => new MiniEventTaskData(task["id"].Text, task["point"].Int, task["taskNames"].Texts()))];
        if (node["bonusTask"] is { Exists: true } bonus) bonusTaskData = Records.Read<MiniEventBonusTaskData>(bonus);
        Rewards = [.. node["rewards"].Select(reward => new MiniEventReward(reward))];
        // Set for each started event, which lets GetMilestoneReward fall back on it once the
        // rewards on the way are used up.
        FinalReward = new(node["finalReward"]);
        rewardDefinitions = Maps.Of(node["rewardDefinitions"], definition =>
        {
            var reward = new TokkaraPassReward();
            reward.Deserialize(definition["reward"]);
            return reward;
        });
    }
}

public sealed class MiniEventThemeData
{
    public string themeName = "", assetBundleName = "";
    public uint version, crc;

    public MiniEventThemeData() { }
    /// <summary>
    /// Read as long before the cast, since a checksum such as 3000000000 fits a uint but not an
    /// int.
    /// </summary>
    public MiniEventThemeData(JSONNode node) => (themeName, assetBundleName, version, crc) = (node["themeName"].Text, node["bundle"].Text, (uint)node["version"].Long, (uint)node["crc"].Long);
}

/// <param name="id">The task.</param>
/// <param name="point">What it earns each time.</param>
/// <param name="taskName">In English, then in the player's language.</param>
public sealed record MiniEventTaskData(string id, int point, string[] taskName);

public sealed class MiniEventBonusTaskData
{
    public int doubleApplicable, bonusPoints;
    public int[] bonusAdsPerDay = [];
}

public sealed class MiniEventReward(JSONNode node)
{
    public enum RewardType { cash = 0, coins = 1, chest = 2, common = 3, rare = 4, epic = 5, none = 6 }

    /// <summary>
    /// Case doesn't matter, so "Cash" gives cash. TryParse also accepts numbers, even "9", which
    /// IsDefined then rejects; unknown text ends up as none.
    /// </summary>
    public RewardType type { get; } = Enum.TryParse<RewardType>(node["type"].Text, true, out var named) && Enum.IsDefined(named) ? named : RewardType.none;
    public string name { get; } = node["name"].Text;
    public int quantity { get; } = node["quantity"].Int;
    /// <summary>The points at which it is reached.</summary>
    public int point { get; } = node["point"].Int;
    public string rewardId = node["rewardId"].Text;
}

/// <summary>For some time tasks earn more.</summary>
public sealed class MiniEventBoostData(JSONNode node)
{
    /// <summary>
    /// This and the end time stay writable because OnTaskProgress overwrites them with each
    /// progress message.
    /// </summary>
    public bool isBoosted = node["isBoosted"].Bool;
    /// <summary>
    /// Counted from the moment of reading: 600000 gives ten minutes from now, and a negative number
    /// a time already past. EndsIn clamps to the range of int, about 24 days either way, so that a
    /// huge number can't push the date out of range.
    /// </summary>
    public DateTime boostEndTime = EndsIn(node["boostStartTimestamp"].Double);
    public int adBoostMultiplier { get; } = node["boostMultiplier"].Int;
    public int boosterTimerInSec { get; } = node["boosterTimerInSec"].Int;
    public int adsBoosterThreshold { get; } = node["adsBoosterThreshold"].Int;
    public int cashBoosterThreshold { get; } = node["cashBoosterThreshold"].Int;
    public int cashCost { get; } = node["cashCost"].Int;
    public int adBoosterUseCount = node["adBoosterUseCount"].Int, cashBoosterUseCount = node["cashBoosterUseCount"].Int;

    /// <param name="milliseconds">The key is named after a start, but says how long it still lasts.</param>
    internal static DateTime EndsIn(double milliseconds) => Clock.UtcNow.AddMilliseconds(Math.Clamp(milliseconds, int.MinValue, int.MaxValue));
}

/// <summary>What was won in the last event and not taken.</summary>
public sealed class MiniEventsUncollectedRewards
{
    public int coins, cash, chest;
    [NonSerialized] public List<Vantor.VantorRewardParams> vantorRewards = [];

    public static MiniEventsUncollectedRewards From(JSONNode node)
    {
        var rewards = Records.Read<MiniEventsUncollectedRewards>(node);
        // The list has a key of its own, "vantor", and is filled after the plain counts.
        rewards.vantorRewards = [.. node["vantor"].Select(Records.Read<Vantor.VantorRewardParams>)];
        return rewards;
    }
}
