namespace Duzu;

/// <summary>Rewards of the daily challenge that have changed during the day.</summary>
public sealed record DailyChallengeRefreshData(DailyChallengeRefreshData.MilestoneRefreshData? milestone, DailyChallengeRefreshData.TaskRefreshData[] tasks)
{
    /// <param name="milestoneLevel">Null when it stays the same.</param>
    public sealed record MilestoneRefreshData(string milestoneRewardId, int? milestoneLevel);
    public sealed record TaskRefreshData(string taskRewardId);

    public static DailyChallengeRefreshData? Deserialize(JSONNode node)
    {
        if (!node.IsObject) return null;
        var milestone = node["milestone"];
        return new(milestone.IsObject ? new(milestone["milestoneRewardId"].Text, milestone.Has("milestoneLevel") ? milestone["milestoneLevel"].Int : null) : null,
            [.. node["tasks"].Select(task => new TaskRefreshData(task["taskRewardId"].Text))]);
    }
}
