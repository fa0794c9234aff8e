namespace Duzu;

/// <summary>How far the tasks around the game have come, as answers of many requests tell.</summary>
public sealed class TaskProgress
{
    public DailyChallengeProgression[] dailyChallenge = [];
    public MiniEventProgression? miniEvents;
    public TokkaraPassProgression? tokkaraPass;
}

public sealed class DailyChallengeProgression
{
    /// <summary>The task's place in the player's list.</summary>
    public int bucketId;
    public int taskId;
    public int[] progress = [];
    public bool isCompleted;
}

public sealed class MiniEventProgression
{
    public int milestone;
    public bool isBoosted, animateLobby, animateMetaOfferCompletion;
    public long boostStartTimestamp;
}

public sealed class TokkaraPassProgression
{
    public int milestone, luckyDropMilestone;
}
