namespace Duzu;

/// <summary>The packs of stickers that may be in a chest besides its usual contents.</summary>
public sealed class ExtraRewardProbabilityInfo
{
    /// <summary>The odds of a pack, in percent.</summary>
    public double probability;
    /// <summary>The kinds of packs, each with its own odds.</summary>
    public List<ChestChance> weightedRewards = [];
}

/// <summary>Knows which chests may hold packs of stickers, and with what odds.</summary>
public sealed class ChestRewardsIntegrationHandler
{
    private ChestConfiguration types_ = new();
    private ChestRewardIntegrationResponse rewardIntegration = new();

    internal static bool IsPack(ChestChance chance) => chance.reward.Has("vantor");

    internal void Take(ChestConfiguration types) => types_ = types;
    internal void Take(ChestRewardIntegrationResponse eligible) => rewardIntegration = eligible;

    /// <param name="featureId">The feature that the chest comes from: "victoryChest".</param>
    /// <param name="chest">The chest as that feature describes it.</param>
    /// <param name="sold">The store's chest of the same type. Its odds hold when the feature's chest has none.</param>
    public ExtraRewardProbabilityInfo? GetAlbumPackInfo(string featureId, ChestInfo chest, ChestInfo? sold)
    {
        // Our own back end names the packs among all that may be in the chest.
        if (chest.perhaps?.Where(IsPack).ToList() is { Count: > 0 } named)
            return new() { probability = named.Sum(chance => chance.percent), weightedRewards = named };
        if (!rewardIntegration.GetEligibility(featureId) || (chest.extraRewards ?? sold?.extraRewards)?.albumCardPack is not { probability: > 0 } packs)
            return null;
        var all = packs.weightRewards.Sum(reward => reward.weight);
        var info = new ExtraRewardProbabilityInfo { probability = packs.probability };
        foreach (var name in packs.weightRewards.SelectMany(reward => reward.reward).Distinct())
            if (types_.allRewards.GetValueOrDefault(name) is { Exists: true } pack && all > 0)
                info.weightedRewards.Add(new()
                {
                    percent = packs.probability * packs.weightRewards.Where(reward => reward.reward.Contains(name)).Sum(reward => reward.weight) / all,
                    reward = pack,
                });
        return info;
    }
}
