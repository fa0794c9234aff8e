namespace Duzu;

/// <summary>How far the player's tasks are, in answers to what they count. Each feature adds what is its own; the rest stays null.</summary>
public sealed class TaskProgress
{
    public DailyChallengeProgression[]? dailyChallenge;
}

public sealed class DailyChallengeProgression
{
    /// <summary>The place in the player's list, and the task that is expected there.</summary>
    public int bucketId, taskId;
    /// <summary>What is done, and what is to do.</summary>
    public int[] progress = [];
    public bool isCompleted;
}
