namespace Duzu;

/// <summary>The player's tasks of the day. As yet it keeps them and their progress; their popup is still to come.</summary>
public sealed class DailyChallengeController : AbstractController<DailyChallengeController>
{
    private const int UnlockLevel = 4;

    private DateTime refreshTime_, progressResetTime_;

    public DailyChallengeData DailyChallengeData { get; private set; } = new();

    /// <summary>The tasks, or how far they have come, are others than before.</summary>
    public event Action? Changed;

    public bool HasDailyChallengeData() => DailyChallengeData.HasData;
    public bool IsFeatureEligible() => HasDailyChallengeData()
        || ExperimentController.Instance.GetVariantForExperiment(ExperimentNames.DUZU_DAILY_CHALLENGES) > 1 && UserController.GetCurrentUser()?.Level >= UnlockLevel;
    public bool HasCollectableReward() => HasDailyChallengeData() && (DailyChallengeData.milestone.collect || DailyChallengeData.tasks.Any(task => task.IsReady));
    public bool hasLobbyNotif() => DuzuCache.dailyChallengeRedDot || HasCollectableReward();
    public bool HasIncompleteDailyChallengeTask() => HasDailyChallengeData() && DailyChallengeData.tasks.Any(task => !task.isCompleted);
    public TimeSpan GetRefreshEndTime() => refreshTime_ - Clock.UtcNow;
    public bool HasProgressResetWindow() => progressResetTime_ != default;
    public TimeSpan GetProgressResetLeft() => HasProgressResetWindow() ? progressResetTime_ - Clock.UtcNow : TimeSpan.Zero;

    public void OnDailyChallengeResponse(DailyChallengeData data)
    {
        DailyChallengeData = data;
        refreshTime_ = In(data.endTimeDiff);
        progressResetTime_ = data.progressResetTimeDiff > 0 ? In(data.progressResetTimeDiff) : default;
        Log.Tell(Changed);
    }

    private static DateTime In(long milliseconds) => Clock.UtcNow.AddMilliseconds(Math.Clamp(milliseconds, int.MinValue, int.MaxValue));

    /// <summary>The server's own count.</summary>
    public void OnTaskProgressionReceived(DailyChallengeProgression[] progression)
    {
        if (!IsFeatureEligible()) return;
        foreach (var entry in progression) UpdateTaskProgress(entry.bucketId, entry.taskId, entry.progress, entry.isCompleted);
    }

    /// <summary>What a game that still runs has added, by task.</summary>
    public void OnInGameTaskProgressionReceived(IReadOnlyDictionary<int, int> increments)
    {
        foreach (var (taskId, increment) in increments.Where(one => one.Value > 0))
        {
            var bucket = Array.FindIndex(DailyChallengeData.tasks, task => task.taskID == taskId && task.taskProgress.Length > 1);
            if (bucket < 0 || DailyChallengeData.tasks[bucket] is not { taskProgress: [var done, var target, ..] } task || done >= target) continue;
            UpdateTaskProgress(bucket, taskId, [(int)Math.Min((long)done + increment, target), target], task.isCompleted);
        }
    }

    private void UpdateTaskProgress(int bucket, int taskId, int[] progress, bool isCompleted)
    {
        var task = DailyChallengeData.tasks.ElementAtOrDefault(bucket);
        if (task?.taskID != taskId)
        {
            TWLogger.Log($"Task Progression mismatched with Task ID. user={task?.taskID} - server={taskId}");
            return;
        }
        if (progress.Length < 2 || task.taskProgress.SequenceEqual(progress)) return;
        (task.taskProgress, task.isCompleted) = (progress, isCompleted);
        Log.Tell(Changed);
    }
}

public static partial class LoginSteps
{
    public static readonly bool DailyChallenge = Login.Add(answer => TakeDailyChallenge(answer.user.Node["dailyChallengeData"]));
    public static readonly bool DailyChallengeProgress = Receipt.Add(receipt => TakeDailyChallenge(receipt.Node["dailyChallengeData"]));

    private static void TakeDailyChallenge(JSONNode node)
    {
        if (node.IsObject && DailyChallengeData.DeserializeNewEntries(node) is { tasks.Length: > 0 } data) DailyChallengeController.Instance.OnDailyChallengeResponse(data);
    }
}
