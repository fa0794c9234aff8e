namespace Duzu;

/// <summary>What the first account elsewhere brings, as the lobby promises it.</summary>
public static class SnConnectIncentiveController
{
    /// <summary>Null when that is nothing.</summary>
    public static TokkaraPassReward? Reward => LoginAccountController.Instance.GetUnifiedExperimentRewardData() ?? CachedReward;

    /// <summary>As the last login said.</summary>
    internal static TokkaraPassReward? CachedReward => TokkaraPassReward.DeserializeBulk(JSONNode.ParseOrNone(DuzuCache.SnConnectReward)).FirstOrDefault();
}
