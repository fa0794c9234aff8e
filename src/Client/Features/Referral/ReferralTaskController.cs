using Vantor;

namespace Duzu;

/// <summary>What those do who were brought by a friend: the tasks themselves, and how far the player is with their own.</summary>
public sealed class ReferralTaskController : AbstractFeatureController
{
    private readonly Dictionary<string, EventConfig> configs_ = [];
    private readonly PlayerTaskInfo mine_ = new();

    public override string FeatureUri => "uri_not_set";
    public override string GetFeatureName() => REFERRAL.Tasks;

    protected override void HandleFeatureConfig(string featureId, JSONNode config)
    {
        if (config.IsObject) configs_[featureId] = Records.Read<EventConfig>(config);
    }

    protected override void HandleFeatureInfo(string featureId, JSONNode info)
    {
        if (!info.IsObject) return;
        var task = mine_.InProgressTasks[featureId] = Records.Read<EventFeatureInfo>(info);
        // What concerns this player alone may stand there without their id.
        if (info["DT"].Has("points")) task.PlayerFeatureInfoMap = new() { [""] = Records.Read<PlayerSpecificData>(info["DT"]) };
    }

    /// <summary>Null for tasks of a newer server's.</summary>
    public EventConfig? GetTaskConfig(string taskId) => configs_.GetValueOrDefault(taskId);

    /// <summary>None when nobody has brought the player.</summary>
    public PlayerTaskInfo? GetMyTasksInfo() => mine_.InProgressTasks.Count > 0 ? mine_ : null;
    public int GetMyPendingTasksCount() => mine_.InProgressTasks.Values.Count(task => task.State != FeatureUserState.USER_COMPLETED);
}
