using System.Collections;

namespace Duzu;

/// <summary>Knows whether the pictures of rewards have come. Until then, other pictures would stand in their place.</summary>
public static class RewardAssets
{
    /// <summary>The most seconds that a reward waits for its picture: what the player owns can't be kept back for ever.</summary>
    private const float LongestWait = 10;

    /// <summary>Whether the reward's picture is there; false also for what this version of the game doesn't know.</summary>
    public static bool EnsureAssetAvailable(TokkaraPassReward reward) =>
        !IsThing(reward) || GetRewardSprite(reward) is { } picture && !AssetBundleManager.IsOnItsWay(picture);

    public static bool IsOnItsWay(TokkaraPassReward reward) =>
        IsThing(reward) && GetRewardSprite(reward) is { } picture && AssetBundleManager.IsOnItsWay(picture);

    internal static IEnumerator WaitUntilInventoryAssetsDownloaded(IEnumerable<TokkaraPassReward> rewards)
    {
        string[] pictures = [.. rewards.Where(IsThing).Select(GetRewardSprite).OfType<string>()];
        if (!Array.Exists(pictures, AssetBundleManager.IsOnItsWay)) yield break;
        var latest = Clock.Time + LongestWait;
        yield return Wait.Until(() => Clock.Time >= latest || !Array.Exists(pictures, AssetBundleManager.IsOnItsWay));
    }

    private static bool IsThing(TokkaraPassReward reward) => reward.type == TokkaraPassReward.RewardType.trail || reward.IsAssetReward;
    private static string? GetRewardSprite(TokkaraPassReward reward) =>
        InventoryController.Instance.GetAssetInfo($"{reward.type}", InventoryController.GetSanitizedId($"{reward.type}", reward.GetId()))?.Picture;
}
