using static Duzu.TokkaraPassReward;

namespace Duzu;

// What players see of rewards first, and what they are promised.
public sealed partial class QuestController
{
    private static int GetMultipleViewRewardPriority(TokkaraPassReward reward) => reward.type switch
    {
        RewardType.albumCardPack => 9,
        RewardType.chest => 10,
        _ when reward.rentedAsset != null => 40,
        _ when reward.IsAssetReward => 15,
        RewardType.trail or RewardType.emoji => 15,
        RewardType.fragments => 30,
        RewardType.coins => 100,
        RewardType.cash => 101,
        _ => BoosterKind.Of(reward.type) != null ? 50 : 200,
    };

    public static string getTierNameForStats(string tier) => tier == QuestPart.FreeTier ? "free" : $"eventPass_{tier}";

    /// <summary>The rewards in the order in which they show: things come before money.</summary>
    public static List<TokkaraPassReward> GetOrderedMultipleViewRewards(IEnumerable<TokkaraPassReward> rewards) =>
        [.. RewardsResolver.MergeWithFallbackHandling(rewards).OrderBy(GetMultipleViewRewardPriority)];

    /// <summary>The rewards of the last milestone: those of the pass, where there is one to be had.</summary>
    public List<TokkaraPassReward> GetFinalMilestoneRewardsForDisplay()
    {
        if (event_.GetFinalMilestoneData() is not { } last) return [];
        var ofPass = IsEligibleForEventPass ? GetOrderedMultipleViewRewards(last.GetRewards(QuestPart.PassTier)) : [];
        return ofPass.Count > 0 ? ofPass : GetOrderedMultipleViewRewards(last.GetRewards(QuestPart.FreeTier));
    }

    public void ShowPreviewForFinalReward()
    {
        var all = GetFinalMilestoneRewardsForDisplay();
        RewardPreviewHandler.TryShowPreviewSequence(all, all.FindIndex(RewardPreviewHandler.HasPreview));
    }

    /// <summary>The sum of one currency that milestones bring, on both tracks.</summary>
    private int getCumulativeReward(RewardType type) =>
        event_.Milestones.SelectMany(milestone => milestone.GetRewards(QuestPart.PassTier).Concat(milestone.GetRewards(QuestPart.FreeTier)))
            .Where(reward => reward.type == type).Sum(reward => reward.point);

    /// <summary>The rewards with which the pass is advertised, as the server wants it; or else all that it brings.</summary>
    public List<TokkaraPassReward> getEventPassPromoRewards()
    {
        TokkaraPassReward? Find(QuestRewardData promised) =>
            promised.cumulativeCoin ? new(RewardType.coins, getCumulativeReward(RewardType.coins))
            : promised.cumulativeCash ? new(RewardType.cash, getCumulativeReward(RewardType.cash))
            : GetOrderedMultipleViewRewards(event_.GetMilestoneData(promised.milestone ?? 7)?.GetRewards(promised.tier) ?? [])
                .Find(reward => reward.type != RewardType.albumCardPack);
        var promised = event_.Config.EventPassPromoRewards.Select(Find).OfType<TokkaraPassReward>().ToList();
        return promised.Count > 0 ? promised : MergeRewards(event_.Milestones.SelectMany(milestone => milestone.GetRewards(QuestPart.PassTier)));
    }
}
