namespace Duzu;

/// <summary>A milestone: its points, its reward, and the price for restoring a streak that has broken on the way to it.</summary>
public sealed record StreakMilestone(int Target, JSONNode Reward, RecoveryCostConfig? Recovery);

/// <param name="Currency">"coins" or "cash".</param>
public sealed record RecoveryCostConfig(string Currency, int Cost);

/// <summary>The event as its views show it.</summary>
public sealed class StreakEventViewData
{
    public StreakMilestone[] milestones = [];
    public StreakGameConfigs gameConfigs = new();
    public FeatureUserState state = FeatureUserState.USER_NONE;
    public int currPoint;
    /// <summary>How many shields the player has: each saves the streak once.</summary>
    public int currLife;
    /// <summary>How many milestones have paid.</summary>
    public int claimed;

    public StreakEventViewData() { }

    /// <param name="waiting">The reward that waits; null before the first milestone, and when the player has all.</param>
    public StreakEventViewData(EventConfig config, PlayerSpecificData player, FeatureResultsInfo? waiting)
    {
        milestones = [.. config.Milestones.Select(milestone => new StreakMilestone(milestone.Target, config.GetRewardJsonById(milestone.RewardId),
            milestone.MilestoneMeta?.Cost is { Count: > 0 } cost ? new(cost.First().Key, cost.First().Value) : null))];
        gameConfigs = Records.Read<StreakGameConfigs>(config.GameConfigs);
        (state, currPoint, currLife, claimed) = (player.State, player.Points, player.Lives, waiting?.ClaimedRewardIndices
            ?? (player.State == FeatureUserState.USER_COMPLETED || milestones.Length > 0 && milestones[^1].Target <= player.Points ? milestones.Length : 0));
    }

    /// <summary>The last milestone reached: the player keeps it whatever happens.</summary>
    public int GetCurrentMilestoneForPoints(int points) => milestones.LastOrDefault(milestone => milestone.Target <= points)?.Target ?? 0;
    /// <summary>The points of the next milestone, or of the last one when all are reached.</summary>
    public int GetNextMilestone(int points) => Array.Find(milestones, milestone => milestone.Target > points)?.Target ?? GetCurrentMilestoneForPoints(points);
    public int GetPreviousMilestoneTarget(int target) => milestones.LastOrDefault(milestone => milestone.Target < target)?.Target ?? 0;

    /// <summary>The player's points since the last milestone.</summary>
    public int normalizedPoints => currPoint - GetCurrentMilestoneForPoints(currPoint);
    /// <summary>How many points lead from the last milestone to the next; 0 after the last one.</summary>
    public int nextTargetNormalized => GetNextMilestone(currPoint) - GetCurrentMilestoneForPoints(currPoint);
    public bool isCompleted => nextTargetNormalized == 0;
    public bool IsAtMileStone => normalizedPoints == 0;

    /// <summary>Whether a milestone that is reached has its reward ready.</summary>
    public bool RedDotActive => claimed < milestones.Length && milestones[claimed].Target <= currPoint;

    /// <summary>What has become of a milestone's reward; they are collected one after the other.</summary>
    public RewardStatus GetMilestoneRewardStatus(int milestone) =>
        milestone < claimed ? RewardStatus.COLLECTED : milestone == claimed && RedDotActive ? RewardStatus.AVAILABLE : RewardStatus.NOT_AVAILABLE;

    /// <summary>What restores a streak that breaks at these points; null when nothing does.</summary>
    public RecoveryCostConfig? GetCurrentRecoveryCostConfig(int points) => Array.Find(milestones, milestone => milestone.Target > points)?.Recovery;
}
