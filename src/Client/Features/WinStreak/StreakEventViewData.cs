namespace Duzu;

/// <summary>A step of the way, with what it brings and what a streak costs back that broke on the way there.</summary>
public sealed record StreakMilestone(int Target, JSONNode Reward, RecoveryCostConfig? Recovery);

/// <param name="Currency">"coins" or "cash".</param>
public sealed record RecoveryCostConfig(string Currency, int Cost);

public enum RewardStatus { COLLECTED = 0, AVAILABLE = 1, NOT_AVAILABLE = 2 }

/// <summary>The event as its views show it.</summary>
public sealed class StreakEventViewData
{
    public StreakMilestone[] milestones = [];
    public StreakGameConfigs gameConfigs = new();
    public FeatureUserState state = FeatureUserState.USER_NONE;
    public int currPoint;
    /// <summary>Shields: each saves the streak once.</summary>
    public int currLife;
    /// <summary>Milestones whose reward the player has.</summary>
    public int claimed;

    public StreakEventViewData() { }

    /// <param name="waiting">Without it the player has all rewards.</param>
    public StreakEventViewData(EventConfig config, PlayerSpecificData player, FeatureResultsInfo? waiting)
    {
        milestones = [.. config.Milestones.Select(milestone => new StreakMilestone(milestone.Target, config.GetRewardJson(milestone.RewardId),
            milestone.MilestoneMeta?.Cost is { Count: > 0 } cost ? new(cost.First().Key, cost.First().Value) : null))];
        gameConfigs = Records.Read<StreakGameConfigs>(config.GameConfigs);
        (state, currPoint, currLife, claimed) = (player.State, player.Points, player.Lives, waiting?.ClaimedRewardIndices ?? milestones.Length);
    }

    /// <summary>What the player keeps whatever happens: the last milestone reached.</summary>
    public int Kept => milestones.LastOrDefault(milestone => milestone.Target <= currPoint)?.Target ?? 0;
    /// <summary>Null after the last one.</summary>
    public StreakMilestone? Next => Array.Find(milestones, milestone => milestone.Target > currPoint);
    public bool HasReward => claimed < milestones.Length && milestones[claimed].Target <= currPoint;

    /// <summary>Rewards are collected one after the other.</summary>
    public RewardStatus StatusOf(int milestone) => milestone < claimed ? RewardStatus.COLLECTED : milestone == claimed && HasReward ? RewardStatus.AVAILABLE : RewardStatus.NOT_AVAILABLE;
}
