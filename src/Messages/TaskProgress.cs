namespace Duzu;

/// <summary>How far the player's tasks are, in answers to what they count. Each feature adds what is its own; the rest stays null.</summary>
public sealed class TaskProgress
{
    public DailyChallengeProgression[]? dailyChallenge;
    public MiniEventProgression? miniEvents;
    public TokkaraPassProgression? tokkaraPass;

    /// <summary>Tasks of the quest, where an answer names them by themselves: by id, how far they are now.</summary>
    public IReadOnlyList<(string Id, int Progress)> QuestTasks { get; init; } = [];
    /// <summary>An answer that may say more, such as the quest's days, and achievements.</summary>
    public SharedAnswer? Answer { get; init; }
}

/// <summary>An answer that tells it: the back end fills it, and the client's features hear of it once the caller has taken the answer.</summary>
public class OnlyTaskProgress : SharedAnswer
{
    public TaskProgress? taskProgress;
}

public sealed class DailyChallengeProgression
{
    /// <summary>The place in the player's list, and the task that is expected there.</summary>
    public int bucketId, taskId;
    /// <summary>What is done, and what is to do.</summary>
    public int[] progress = [];
    public bool isCompleted;
}

/// <summary>How far the player is in the mini event.</summary>
public sealed class MiniEventProgression
{
    /// <summary>The number of the next reward; below 0 when nothing is said of it.</summary>
    public int milestone = -1;
    public bool isBoosted;
    /// <summary>Milliseconds until the boost ends.</summary>
    public long boostStartTimestamp;
    public bool animateLobby = true, animateMetaOfferCompletion;
}

/// <summary>What the player has earned for the pass.</summary>
public sealed class TokkaraPassProgression
{
    /// <summary>The tier, and that of the lucky drops; below 0 when nothing was earned.</summary>
    public int milestone = -1, luckyDropMilestone = -1;
    /// <summary>Points of today, and lucky drops that are still to come; null when nobody says.</summary>
    public int? dayProgress, luckyDropsLeft;
    /// <summary>The season's id; empty for the one that was told of last.</summary>
    public string season = "";
}
