using Vantor;
using static Duzu.TokkaraPassReward;

namespace Duzu;

/// <summary>Replaces packs of stickers for players who have no album, or a full one.</summary>
public static class RewardsResolver
{
    private const string Album = "MAC";

    public static bool RewardAvailable(TokkaraPassReward reward) =>
        reward.type != RewardType.none && (reward.type != RewardType.albumCardPack || VantorController.Instance.IsFeatureActive(Album));

    /// <summary>The reward that the player really gets for a promised one; null when they get nothing.</summary>
    public static TokkaraPassReward? ResolveWithFallback(TokkaraPassReward reward) =>
        RewardAvailable(reward) && (reward.fallback == null || !VantorController.Instance.IsFull(Album)) ? reward : reward.fallback;

    public static List<TokkaraPassReward> MergeWithFallbackHandling(IEnumerable<TokkaraPassReward> rewards) =>
        MergeRewards(rewards.Select(ResolveWithFallback).OfType<TokkaraPassReward>());

    /// <summary>
    /// Adds to a feature's own reward what its parts bring: money of the kinds that it has already, and what players get in place of packs of
    /// stickers when they have no album.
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
