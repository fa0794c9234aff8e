namespace Duzu;

/// <summary>How far the player's tasks are, in answers to calls that count for tasks. Each feature adds its own; the rest stays null.</summary>
public sealed class TaskProgress
{
    public DailyChallengeProgression[]? dailyChallenge;
    public MiniEventProgression? miniEvents;
    public TokkaraPassProgression? tokkaraPass;

    /// <summary>The quest's tasks and how far they are now, by id, when an answer names them apart.</summary>
    public IReadOnlyList<(string Id, int Progress)> QuestTasks { get; init; } = [];
    /// <summary>An answer that may say more, such as the quest's days, and achievements.</summary>
    public SharedAnswer? Answer { get; init; }
}

/// <summary>
/// An answer that tells how far tasks are. The back end fills it, and the client's features hear of it once the caller has taken the answer.
/// </summary>
public class OnlyTaskProgress : SharedAnswer
{
    public TaskProgress? taskProgress;
}

public sealed class DailyChallengeProgression
{
    /// <summary>The place in the player's list, and the task that is expected there.</summary>
    public int bucketId, taskId;
    /// <summary>How many steps of the task are done, and how many it takes.</summary>
    public int[] progress = [];
    public bool isCompleted;
}

/// <summary>How far the player is in the mini event.</summary>
public sealed class MiniEventProgression
{
    /// <summary>How many keys the player has; below 0 when nothing is said of keys.</summary>
    public int milestone = -1;
    public bool isBoosted;
    /// <summary>Milliseconds until the boost ends.</summary>
    public long boostStartTimestamp;
    public bool animateLobby = true, animateMetaOfferCompletion;
}

/// <summary>What the player has earned for the pass.</summary>
public sealed class TokkaraPassProgression
{
    /// <summary>The player's points in the season, and those on the way to lucky drops; below 0 when nothing was earned.</summary>
    public int milestone = -1, luckyDropMilestone = -1;
    /// <summary>Points of today, and lucky drops that are still to come; null when nobody says.</summary>
    public int? dayProgress, luckyDropsLeft;
    /// <summary>The season's id; empty for the latest season that the server has told of.</summary>
    public string season = "";
}
