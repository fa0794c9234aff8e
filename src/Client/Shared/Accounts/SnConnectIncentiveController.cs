namespace Duzu;

/// <summary>What the first link to the social network brings, as the lobby promises it.</summary>
public static class SnConnectIncentiveController
{
    private const int UsualCoins = 5000;

    /// <summary>The reward; null when there is none.</summary>
    public static TokkaraPassReward? Reward => TryResolveExperimentReward(out var reward) ? reward : CachedReward;

    /// <summary>Finds the reward that the configuration of linked accounts promises; of several, coins come first.</summary>
    private static bool TryResolveExperimentReward(out TokkaraPassReward? rewardOverride) =>
        (rewardOverride = LoginAccountController.Instance.RewardsOf(LoginAccountProviders.Facebook)
            .MinBy(reward => reward.type != TokkaraPassReward.RewardType.coins)) != null;

    /// <summary>The reward that the last login named; without one the coins that an earlier version of the game stored, or the usual coins.</summary>
    private static TokkaraPassReward? CachedReward =>
        DuzuCache.SnConnectReward.Length > 0 ? TokkaraPassReward.DeserializeBulk(JSONNode.ParseOrNone(DuzuCache.SnConnectReward)).FirstOrDefault()
            : new() { type = TokkaraPassReward.RewardType.coins, point = DuzuCache.FbAdoptionCoinReward > 0 ? DuzuCache.FbAdoptionCoinReward : UsualCoins };
}
