using Engine;

namespace Duzu;

/// <summary>A player's tasks of the day, and the way to the chests that they lead to. Times are milliseconds from now.</summary>
public sealed class DailyChallengeData
{
    /// <summary>Before it there are no tasks.</summary>
    public int levelToUnlock;
    /// <summary>One task a day is replaced for nothing.</summary>
    public bool freeReplace;
    /// <summary>What another task costs, in "cash" or "coins".</summary>
    public int newCost;
    public string newType = "";
    /// <summary>Until the next day, and until the stars begin anew.</summary>
    public long endTimeDiff, progressResetTimeDiff;
    public ChallengeMilestone milestone = new();
    /// <summary>One for each place.</summary>
    public ChallengeTask[] tasks = [];
    /// <summary>Clips that bring a task further today.</summary>
    public int clips;
}

public sealed class ChallengeMilestone
{
    /// <summary>Counted from 1.</summary>
    public int tier;
    public int stars, needed;
    public JSONNode reward = JSONNode.None;

    public bool IsReady => needed > 0 && stars >= needed;
}

public sealed class ChallengeTask : EventTask
{
    /// <summary>Another one in the same place has another number.</summary>
    public int taskID;
    public int stars;
    /// <summary>A clip counts as one step.</summary>
    public bool hasAds;
    /// <summary>Where it can be done: "onlineGameStartPopUp.2v2", "onlineGameStartPopUp.generic.rush", or a place such as "/store/coins".</summary>
    public string cta = "";

    public bool IsReady => HasCompleted && !hasCollected;
}

public sealed class DailyChallengeAnswer : CollectedInGame
{
    public DailyChallengeData dailyChallengeData = new();
}

/// <summary>Collects the reward of a task or, without one, what the stars have brought.</summary>
public sealed class CollectChallenge : CollectInGame
{
    public int bucket_id, task_id;
    /// <summary>The tier whose chest the player sees.</summary>
    public int tier;
}

/// <summary>Another task in the place of one that is open, or of one that was collected.</summary>
public sealed class NewChallenge
{
    /// <summary>The task that the player sees there.</summary>
    public int bucket_id, task_id;
    /// <summary>What they have agreed to pay.</summary>
    public int cost;
}

/// <summary>A task has come further.</summary>
[RouterMessage("DC", "TPN")]
public sealed class ChallengeNews
{
    public const string Key = "dailyChallenge";

    public int bucket_id, task_id, progress;
}
