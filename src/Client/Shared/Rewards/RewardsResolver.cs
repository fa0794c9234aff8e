using Vantor;
using static Duzu.TokkaraPassReward;

namespace Duzu;

/// <summary>Finds what takes the place of packs of album cards: they are only for players whose album lacks some.</summary>
public static class RewardsResolver
{
    private const string Album = "MAC";

    public static bool RewardAvailable(TokkaraPassReward reward) =>
        reward.type != RewardType.none && (reward.type != RewardType.albumCardPack || VantorController.Instance.IsFeatureActive(Album));

    /// <summary>What the player gets for a reward; null when that is nothing.</summary>
    public static TokkaraPassReward? ResolveWithFallback(TokkaraPassReward reward) =>
        RewardAvailable(reward) && (reward.fallback == null || !VantorController.Instance.IsFull(Album)) ? reward : reward.fallback;

    public static List<TokkaraPassReward> MergeWithFallbackHandling(IEnumerable<TokkaraPassReward> rewards) =>
        MergeRewards(rewards.Select(ResolveWithFallback).OfType<TokkaraPassReward>());

    /// <summary>
    /// What the parts of a feature bring counts with its own reward: money of the kinds that are in it already, and what others get for
    /// packs.
    /// </summary>
    public static List<TokkaraPassReward> MergeChildRewards(IReadOnlyCollection<TokkaraPassReward> parentReward, IEnumerable<TokkaraPassReward> childRewards) =>
        MergeWithFallbackHandling(
        [
            .. parentReward,
            .. childRewards.Where(child => child.type is RewardType.coins or RewardType.cash
                ? parentReward.Any(own => own.type == child.type)
                : child.type == RewardType.albumCardPack && !RewardAvailable(child)),
        ]);
}
