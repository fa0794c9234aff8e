namespace Duzu;

/// <summary>A player's tasks of the day, and the way to the chests that they lead to. Times are milliseconds from now.</summary>
public sealed class DailyChallengeData
{
    /// <summary>Whether one open task can be replaced for nothing.</summary>
    public bool freeReplace;
    public bool showInEventHub, showInGameScene;
    /// <summary>Whether players may be shown a clip when they go on from the challenges to their next game.</summary>
    public bool showNextGameAdFromDcResultCta;
    /// <summary>What another task costs, in "cash" or "coins".</summary>
    public int newCost;
    public string newType = "";
    /// <summary>Milliseconds until the next day, and until the points begin anew; the latter is 0 or less where they don't.</summary>
    public long endTimeDiff, progressResetTimeDiff;
    public Milestone milestone = new();
    /// <summary>The player's tasks, one for each place. A place is called a bucket.</summary>
    public Task[] tasks = [];
    /// <summary>The rewards, by their ids.</summary>
    public Dictionary<string, RewardDefinition> rewardDefinitions = [];

    /// <summary>The level from which players have daily challenges.</summary>
    public int unlockLevel = 4;

    public bool HasData => tasks.Length > 0 && milestone.milestoneProgress.Length > 1;

    public sealed class RewardDefinition
    {
        /// <summary>All that the reward brings: {"coins": 500, "chest": "GOLD"}.</summary>
        public JSONNode reward = JSONNode.None;
    }

    /// <summary>The way to the next chest. Levels are counted from 0.</summary>
    public sealed class Milestone
    {
        /// <summary>Points that were reached, and that are needed.</summary>
        public int[] milestoneProgress = [];
        /// <summary>Whether a chest can be collected: that of the collectible level or, when none is named, that of the player's present level.</summary>
        public bool collect;
        public int milestoneLevel;
        public string milestoneRewardId = "";
        public int collectibleMilestoneLevel;
        public string collectibleMilestoneRewardId = "";

        public int Points => milestoneProgress.ElementAtOrDefault(0);
        public int Needed => milestoneProgress.ElementAtOrDefault(1);
        public (int Level, string RewardId) Shown =>
            collect && collectibleMilestoneRewardId.Length > 0
                ? (collectibleMilestoneLevel, collectibleMilestoneRewardId)
                : (milestoneLevel, milestoneRewardId);
    }

    public sealed class Task
    {
        /// <summary>The id of the task. The next task in the same place has another.</summary>
        public int taskID;
        /// <summary>The task's text: in English and, if there is a second one, in the player's language.</summary>
        public string[] taskName = [];
        /// <summary>Steps that were done, and that are needed.</summary>
        public int[] taskProgress = [];
        /// <summary>The amount of coins or cash that the task brings, when no reward is named.</summary>
        public int taskReward;
        public string taskRewardType = "";
        /// <summary>Points for the milestone.</summary>
        public int taskMilestone;
        /// <summary>Whether a clip counts as one step.</summary>
        public bool hasAds;
        /// <summary>
        /// Where the task can be done: "onlineGameStartPopUp.2v2", "onlineGameStartPopUp.generic.rush", "WatchAds", or the name of a popup.
        /// </summary>
        public string cta = "";
        /// <summary>The text on the button that leads to the task.</summary>
        public string ctaToken = "";
        /// <summary>Whether the reward was collected.</summary>
        public bool isCompleted;
        public bool showInGameHud;
        public string taskIconKey = "";
        public long minBetAmount;
        public string taskRewardId = "";

        public int Progress => HasSteps ? Math.Min(taskProgress[0], Target) : 0;
        public int Target => HasSteps ? taskProgress[1] : 1;
        public bool HasSteps => taskProgress is [_, > 0, ..];
        public bool IsReached => Progress >= Target;
        public bool IsReady => IsReached && !isCompleted;
    }
}

public sealed class DailyChallengeWithReceipt : GenericReceiptGetResponse
{
    public DailyChallengeData dailyChallengeData = new();
}

public sealed class CollectDailyChallengeTask : CollectInGame
{
    public int task_id, bucket_id;
}

/// <summary>The answer with a task's reward. Money is in the balances already; only things are told apart.</summary>
[Grants("newRewards", LeavesOutMoney = true, AreChestsApart = true)]
public sealed class DailyChallengeTaskReward : GenericReceiptGetResponse
{
    public CollectedTask dailyChallengeCollectedTask = new();
    public DailyChallengeData.Milestone milestone = new();

    public sealed class CollectedTask
    {
        public int bucketId, taskId;
    }
}

public sealed class CollectDailyChallengeMilestone : CollectInGame
{
    [WhichOne] public int? level;
}

[Grants("newRewards", AreChestsApart = true)]
public sealed class MilestoneReward : GenericReceiptGetResponse
{
    public DailyChallengeData.Milestone milestone = new();
    /// <summary>The times and rewards of the challenges. Clients don't read the tasks here.</summary>
    public DailyChallengeData dailyChallengeData = new();
}

public sealed class AssignNewDailyChallengeTask
{
    public int bucket_id;
    /// <summary>"True" replaces an open task, "False" asks for the next one after a collected one.</summary>
    public string refresh = "";
    /// <summary>The id of the task that the player saw, and the price of another.</summary>
    [Seen] public int? task, price;
}

public sealed class DailyChallengeNewTask : GenericReceiptGetResponse
{
    public DailyChallengeData.Task dailyChallengeNewTask = new();
}

/// <summary>The challenges' part in refreshed rewards.</summary>
public sealed class DailyChallengeRefresh
{
    public DailyChallengeRefreshData? dailyChallengeData;
}

/// <summary>New rewards for the tasks that the player already has.</summary>
public sealed class DailyChallengeRefreshData
{
    public Milestone milestone = new();
    public Task[] tasks = [];

    public sealed class Milestone
    {
        public string milestoneRewardId = "";
        public int? milestoneLevel;
    }

    public sealed class Task
    {
        public string taskRewardId = "";
    }
}

/// <summary>Says that a task has come further.</summary>
[RouterMessage("DC", "TPN")]
public sealed class ChallengeNews
{
    public int bucket_id, task_id, progress;
    /// <summary>How much further the task has come now.</summary>
    public int added;
}
