namespace Duzu;

/// <summary>
/// A milestone of a quest: some tasks, and the rewards for whoever has done all of them. The owners of the pass get more than everybody else.
/// </summary>
public sealed class EventMilestone
{
    public int Id { get; }
    public DuzuMilestoneConfig Config { get; }
    /// <summary>Whether the milestone is open, so that its tasks can be done.</summary>
    public bool IsAvailable { get; }
    public IReadOnlyList<EventTask> TasksData { get; }
    /// <summary>The number of tasks that cash can still finish.</summary>
    public int SkipRemaining { get; }

    private readonly long eventStartTime_;
    private readonly TaskRewardData rewardConfig_, premium_;

    internal EventMilestone(int id, DuzuMilestoneConfig config, EventsConfiguration all, long eventStartTime, Dictionary<string, JSONNode>? progress,
        Dictionary<string, JSONNode>? rewards, Dictionary<string, JSONNode>? premium, Dictionary<string, JSONNode>? skips)
    {
        (Id, Config, eventStartTime_, IsAvailable, SkipRemaining) =
            (id, config, eventStartTime, progress != null, skips?.GetValueOrDefault("skipRemaining")?.Int
                ?? 0);
        TaskRewardData RewardOf(Dictionary<string, JSONNode>? told, string key, string configured) =>
            new(told?.GetValueOrDefault(key) ?? JSONNode.None, all.rewards.GetValueOrDefault(configured) ?? JSONNode.None);
        rewardConfig_ = RewardOf(rewards, QuestPart.MilestoneReward, $"{config.RewardId}");
        premium_ = RewardOf(premium, QuestPart.MilestoneReward, $"{config.PremiumRewardId.GetValueOrDefault(QuestPart.PassTier)?.rewards}");
        // A player may have been given other tasks than everybody else.
        var given = progress is { Count: > 0 } ? config.TaskIds.Where(progress.ContainsKey).Concat(progress.Keys.Except(config.TaskIds)) : config.TaskIds;
        // One that the configuration doesn't know has no text and no end.
        TasksData = [.. from task in given
                        where all.tasks.ContainsKey(task)
                        select new EventTask(task, all.tasks[task], progress?.GetValueOrDefault(task) ?? JSONNode.None,
                            RewardOf(rewards, task, all.tasks[task].RewardId),
                            skips?.GetValueOrDefault(task) is { } skip ? Records.Read<TaskSkipConfig>(skip) : null)];
    }

    public EventTask? GetTask(string id) => TasksData.FirstOrDefault(task => task.Id == id);
    public int GetNumberOfCompletedTasks() => IsAvailable ? TasksData.Count(task => task.HasCompleted) : 0;
    /// <summary>The progress of the milestone's tasks, for statistics: "331_3_332_1_".</summary>
    public string GetProgressString() => IsAvailable ? string.Concat(TasksData.Select(task => $"{task.Id}_{task.Progress}_")) : "no_mile";
    public bool HasCompletedAllTasks => IsAvailable && TasksData.Count > 0 && TasksData.All(task => task.HasCompleted);

    public bool CanShowSkip => SkipRemaining > 0;
    /// <summary>The cash that opens the milestone at once; 0 when cash can't do that.</summary>
    public int GetSkipValue() => Config.UnlockValue;

    /// <summary>Milliseconds until the milestone opens; the player may have saved some of them.</summary>
    public long GetTimeLeftForStart() =>
        eventStartTime_ + Config.StartTime - Utils.MillisecondsNow() - (Id > 1 ? QuestController.Instance.QuestEarlyUnlockData?.ReducedDur ?? 0 : 0);

    /// <param name="tier">"1" for everybody, "2" for the owners of the pass.</param>
    public IReadOnlyList<TokkaraPassReward> GetRewards(string tier) => (tier == QuestPart.FreeTier ? rewardConfig_ : premium_).Rewards;

    public bool HasCollectedRewards => rewardConfig_.HasCollected;
    public bool HasCollectedPremiumReward => premium_.HasCollected;
    public bool HasCollectedTaskRewards => TasksData.All(task => task.HasCollectedReward);

    /// <summary>Whether the milestone's reward for everybody waits to be collected.</summary>
    public bool CanShowRedDot => HasCompletedAllTasks && !HasCollectedRewards;
    /// <summary>Whether the milestone's reward for the owners of the pass waits to be collected.</summary>
    public bool CanShowRedDotPremium =>
        QuestController.Instance.HasOwnedEventPass && HasCompletedAllTasks && !HasCollectedPremiumReward && premium_.Rewards.Count > 0;

    public bool IsPrizeReady => CanShowRedDot || CanShowRedDotPremium;
    public int ReadyCount => TasksData.Count(task => task.CanShowRedDot) + (CanShowRedDot ? 1 : 0) + (CanShowRedDotPremium ? 1 : 0);
    public bool HasUncollectedRewards => ReadyCount > 0;
    public bool HasCollectedAllRewards => HasCompletedAllTasks && !HasUncollectedRewards;

    /// <summary>
    /// The rewards that the player gets by collecting one track. The rewards of tasks come with the pass's track or, for players without the pass, with the
    /// track for everybody.
    /// </summary>
    public IEnumerable<TokkaraPassReward> GetAllRewards(string tier)
    {
        var isAll = tier == QuestPart.PassTier || !QuestController.Instance.HasOwnedEventPass;
        IEnumerable<TokkaraPassReward> rewards = HasCollectedRewards ? [] : rewardConfig_.Rewards;
        if (tier == QuestPart.PassTier && CanShowRedDotPremium) rewards = rewards.Concat(premium_.Rewards);
        return isAll ? rewards.Concat(TasksData.Where(task => !task.HasCollectedReward).SelectMany(task => task.GetRewards())) : rewards;
    }
}
