namespace Duzu;

/// <summary>The day's tasks, and the way to the chests behind them.</summary>
public sealed class DailyChallengeData
{
    /// <summary>One task can be exchanged for free; otherwise it costs this.</summary>
    public bool freeReplace;
    public int newCost;
    public string newType = "";
    /// <summary>Where it may be seen beside its own popup.</summary>
    public bool showInEventHub, showInGameScene, showNextGameAdFromDcResultCta;
    /// <summary>Milliseconds until new tasks come, and until the way to the chests begins anew; 0 when it doesn't.</summary>
    public long endTimeDiff, progressResetTimeDiff;
    public Milestone milestone = new();
    /// <summary>Their places matter: answers name them by it.</summary>
    public DailyTask[] tasks = [];
    [NonSerialized] public Dictionary<string, List<TokkaraPassReward>> rewardDefinitions = [];

    public bool HasData => tasks.Length > 0 && milestone.milestoneProgress.Length > 1;

    public sealed class Milestone
    {
        /// <summary>Points reached and needed.</summary>
        public int[] milestoneProgress = [];
        public string milestoneReward = "", milestoneRewardId = "", collectibleMilestoneRewardId = "";
        /// <summary>A chest waits.</summary>
        public bool collect;
        public int milestoneLevel, collectibleMilestoneLevel;
    }

    public sealed class DailyTask
    {
        public int taskID;
        /// <summary>In English, then in the player's language.</summary>
        public string[] taskName = [];
        /// <summary>Done and to do.</summary>
        public int[] taskProgress = [];
        /// <summary>The reward, where no <see cref="taskRewardId"/> names one.</summary>
        public int taskReward;
        public string taskRewardType = "", taskRewardId = "";
        public int taskMilestone;
        public bool hasAds, isCompleted, showInGameHud;
        public string cta = "", ctaToken = "", taskIconKey = "";
        public long minBetAmount;

        public bool IsReady => !isCompleted && taskProgress.Length > 1 && taskProgress[0] >= taskProgress[1];
    }

    public static DailyChallengeData DeserializeNewEntries(JSONNode node)
    {
        var data = Records.Read<DailyChallengeData>(node);
        foreach (var (id, definition) in node["rewardDefinitions"].Entries)
            if (ParseRewardDefinition(definition["reward"]) is { Count: > 0 } rewards) data.rewardDefinitions[id] = rewards;
        return data;
    }

    public static List<TokkaraPassReward> ParseRewardDefinition(JSONNode rewardNode)
    {
        if (rewardNode.IsArray) TWLogger.LogException("DC reward definition arrived as an array; expected a single object. Rewards dropped.");
        return rewardNode.IsObject ? TokkaraPassReward.DeserializeBulk(rewardNode) : [];
    }
}
