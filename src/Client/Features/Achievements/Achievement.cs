namespace Duzu;

/// <summary>How two states of the same player's achievements differ.</summary>
public enum AchievementValidity
{
    NONE = 0,
    /// <summary>Each of the two states is ahead on some task.</summary>
    INCOMPATIBLE = 1,
    UPDATED = 2,
    /// <summary>The server knows more.</summary>
    NOT_UPDATED = 3,
}

public sealed class AchievementTask(string taskId, int progress = 0, int rewarded = 0)
{
    internal const int MostStars = 3;

    private AchievementTaskConfig? config_;

    public string TaskId => taskId;
    public int GetProgress() => progress;
    /// <summary>The count that the last collected star needed.</summary>
    public int Rewarded => rewarded;
    public void IncrementProgress(int n) => progress += n;
    public void UpdateConfig(AchievementTaskConfig config) => config_ = config;

    private int[] Quantity => config_?.Quantity ?? [];
    private int Stars(Func<int, bool> reached) =>
        Quantity.Length == 0 ? MostStars : Quantity.All(reached) ? MostStars : Math.Min(MostStars, Quantity.TakeWhile(reached).Count());

    public int GetStarsByProgress() => Stars(quantity => progress >= quantity);
    /// <summary>The number of stars that need less progress than the given one.</summary>
    public int GetStarsByProgress(int later) => Stars(quantity => later > quantity);
    /// <summary>The number of stars whose reward was taken.</summary>
    public int GetTotalStars() => Stars(quantity => rewarded >= quantity);
    public int GetTargetValue(int star) => Quantity.Length == 0 ? 0 : Quantity[Math.Clamp(star, 0, Quantity.Length - 1)];
    public int GetTargetValue() => Quantity.Length == 0 ? 0 : Quantity.Where(quantity => quantity >= progress).DefaultIfEmpty(Quantity[^1]).First();
    /// <summary>Stars that wait to be taken.</summary>
    public int ReadyCount => config_ == null ? 0 : Math.Max(0, GetStarsByProgress() - GetTotalStars());
    public bool IsClaimable() => config_ != null && GetTotalStars() is var stars && stars != MostStars && progress >= GetTargetValue(stars);

    /// <summary>The reward of the next star to collect; once all are collected, that of the last one.</summary>
    public AchievementRewardConfig? GetRewardValues() => config_?.Reward(GetTotalStars());
    /// <summary>The fixed name by which the code finds the task: "ROAD_TRIUMPH".</summary>
    public string GetName() => config_?.Title ?? "";
    public string GetTitle() => config_?.Label ?? "";
    public string GetDescription(int star) => config_?.Describe(star, GetTargetValue(star)) ?? "";
}

/// <summary>One player's achievements, with what this device has counted since the server spoke last.</summary>
public sealed class Achievement
{
    private const float NoThreshold = -1;

    private readonly Dictionary<string, AchievementTask> taskDataInternal_;
    private Dictionary<string, int>? taskDelta_;
    private float[] notifThresholds_ = [];

    public string Id { get; }
    /// <summary>The achievements that are shown, in their order.</summary>
    public Dictionary<string, AchievementTask> TaskData { get; private set; }
    public AchievementConfig? AchievementConfig { get; private set; }
    public bool HasConfigUpdated() => AchievementConfig != null;

    public Achievement(JSONNode achievementData, string achievementId)
    {
        Id = achievementId;
        TaskData = taskDataInternal_ = achievementData.Entries.ToDictionary(t => t.Key,
            t => new AchievementTask(t.Key, t.Value["progress_quantity"].Int, t.Value["reward"].Int));
    }

    public void UpdateConfig(AchievementConfig config, float[] notifThresholds)
    {
        if (!config.TaskList.TryGetValue(Id, out var tasks))
        {
            TWLogger.Log("AchievementTask UpdateConfig incorrect Id " + Id);
            return;
        }
        TaskData = [];
        foreach (var id in tasks)
        {
            if (!config.TaskConfiguration.TryGetValue(id, out var taskConfig))
            {
                TWLogger.Log("AchievementTask UpdateConfig incorrect TaskConfiguration " + id);
                continue;
            }
            TaskData[id] = taskDataInternal_.GetValueOrDefault(id) ?? new(id);
            TaskData[id].UpdateConfig(taskConfig);
        }
        (AchievementConfig, notifThresholds_) = (config, notifThresholds);
    }

    /// <summary>Whether another state is newer: it has more collected stars for some task, and stars are never given back.</summary>
    public bool IsOlderThan(Achievement other) =>
        other.TaskData.Values.Any(task => task.Rewarded > (taskDataInternal_.GetValueOrDefault(task.TaskId)?.Rewarded ?? 0));

    public bool HasTaskProgressed(string taskId) => taskDataInternal_.GetValueOrDefault(taskId)?.GetProgress() > 0;
    public int GetClaimableTaskCount() => TaskData.Values.Count(task => task.IsClaimable());

    /// <summary>Counts progress that the server will tell later.</summary>
    /// <returns>The highest threshold that the progress has just crossed, as a part of the next star's target, such as .5; -1 for none.</returns>
    public float AddDelta(string taskId, int progress)
    {
        if (!TaskData.ContainsKey(taskId)) return NoThreshold;
        taskDelta_ ??= [];
        taskDelta_[taskId] = taskDelta_.GetValueOrDefault(taskId) + progress;
        return HasCrossedThreshold(taskId, taskDelta_[taskId]);
    }

    public float HasCrossedThreshold(string taskId, int added)
    {
        if (!TaskData.TryGetValue(taskId, out var task)) return NoThreshold;
        var (before, star, later) = (task.GetProgress(), task.GetStarsByProgress(), task.GetStarsByProgress(task.GetProgress() + added));
        if (star < later && (float)before / task.GetTargetValue(star) < 1) later = star;
        float target = task.GetTargetValue(later);
        return notifThresholds_.Where(part => (before + added) / target >= part && before / target < part).DefaultIfEmpty(NoThreshold).Last();
    }

    public void FlushDelta()
    {
        foreach (var (taskId, progress) in taskDelta_ ?? []) TaskData.GetValueOrDefault(taskId)?.IncrementProgress(progress);
        taskDelta_ = null;
    }

    /// <param name="compareData">The server's state.</param>
    public AchievementValidity GetAchievementValidity(Achievement? compareData)
    {
        FlushDelta();
        if (compareData == null) return AchievementValidity.UPDATED;
        var validity = AchievementValidity.NONE;
        foreach (var (id, task) in TaskData)
        {
            var other = compareData.TaskData.GetValueOrDefault(id)?.GetProgress();
            if (task.GetProgress() < 1 ? compareData.HasTaskProgressed(id) : task.GetProgress() < other)
                validity = GetValidity(validity, AchievementValidity.NOT_UPDATED);
            else if (task.GetProgress() >= 1 && task.GetProgress() > (other ?? 0)) validity = GetValidity(validity, AchievementValidity.UPDATED);
            TW.StatsController.CountV2("debug", 1, "GetAchievementValidity", id, $"{validity}");
            if (validity == AchievementValidity.INCOMPATIBLE) break;
        }
        return validity;
    }

    public static AchievementValidity GetValidity(AchievementValidity validity, AchievementValidity newValidity) =>
        validity == AchievementValidity.NONE || validity == newValidity ? newValidity : AchievementValidity.INCOMPATIBLE;
}
