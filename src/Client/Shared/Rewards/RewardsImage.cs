namespace Duzu;

/// <summary>The small picture of a prize in a list of players. What is only lent has an hourglass.</summary>
public sealed class RewardsImage : Component
{
    [Bound] private SceneObject rentIcon = null!;

    public TokkaraPassReward? Reward { get; private set; }

    /// <param name="reward">Null for nothing.</param>
    public void SetRewardImageForGlobalLeaderboard(TokkaraPassReward? reward)
    {
        Reward = reward;
        Object.SetActive(reward != null);
        if (reward == null) return;
        GetComponent<Picture>()!.Art = RewardRendererHelper.GetRenderValues(reward).Art;
        rentIcon.SetActive(reward.rentedAsset != null);
    }
}
