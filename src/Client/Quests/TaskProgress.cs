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
    /// <summary>Below 0 when nothing was earned.</summary>
    public int milestone = -1;
    public bool isBoosted, animateLobby = true, animateMetaOfferCompletion;
    public long boostStartTimestamp;
}

public sealed class TokkaraPassProgression
{
    /// <summary>Below 0 when nothing was earned.</summary>
    public int milestone = -1, luckyDropMilestone = -1;
    public int dayProgress, luckyDropsLeft;
    public string season = "";
}
