using Vantor;

namespace Duzu;

/// <summary>What the server has granted in one go.</summary>
public sealed class DuzuRewards : RewardResponse
{
    /// <summary>Divides the kind of an item from its id in the keys of fragments.</summary>
    private const char Divider = '_';

    public string errMsg = "";
    public int cash, coins, xp;
    [NonSerialized] public BoostersData? boosters;
    public List<ChestRewardResponse>? chests;
    public VoicePacksData? voicePacks;
    /// <summary>Cosmetic items by kind.</summary>
    public Dictionary<string, AssetData>? assets;
    public Dictionary<string, RentedAssetData>? rentAssets;
    /// <summary>By rarity, then by kind and id: "dice_7".</summary>
    public Dictionary<string, Dictionary<string, int>>? fragments;
    [NonSerialized] public List<VantorRewardData>? vtrRewards;
    public Perk perk = Perk.NONE;
    public UnlockChestQueueClientData? chestQueueData;
    public PointsModifierPerkMeta? cePointsModifierMeta;
    public int powerup;

    public static DuzuRewards FromJson(JSONNode node)
    {
        var rewards = Records.Read<DuzuRewards>(node);
        rewards.vtrRewards = Rewards.ReadLibraryRewards(node);
        for (var i = 0; i < rewards.chests?.Count; i++)
            if (node["chests"][i]["rewards"]["rewards"] is { Exists: true } content) rewards.chests[i].rewards?.rewards?.Deserialize(content);
        if (node["boosters"]["userBoosterData"].IsArray) rewards.boosters = new(node["boosters"]);
        return rewards;
    }

    /// <summary>How many things there are to show.</summary>
    /// <param name="typeWiseCount">Everything of a kind is shown at once.</param>
    /// <param name="includeInplaceGratifications">Also what only flies to its counter.</param>
    public int getTotalRewardsCount(bool typeWiseCount, bool includeInplaceGratifications)
    {
        int Of(int count) => typeWiseCount ? Math.Min(count, 1) : count;

        var total = includeInplaceGratifications ? new[] { coins, cash, xp }.Count(amount => amount != 0) : 0;
        foreach (var items in fragments?.Values ?? Enumerable.Empty<Dictionary<string, int>>())
        {
            total += Of(items.Count);
            if (typeWiseCount && total >= 1) break;
        }
        total += boosters?.grantedBoosters?.Values.Sum(booster => typeWiseCount ? 1 : booster.count) ?? 0;
        total += Of(chests?.Count ?? 0);
        total += assets?.Values.Sum(items => Of(items.assetId.Length)) ?? 0;
        total += rentAssets?.Values.Sum(items => Of(items.assetsRented.Count)) ?? 0;
        total += new object?[] { cePointsModifierMeta, chestQueueData, voicePacks }.Count(part => part != null);
        return total + Of(vtrRewards?.Count ?? 0);
    }

    /// <summary>Adds a bundle as one opened chest.</summary>
    public void AddRewardsAsChest(string chestType, DuzuRewards? rewards)
    {
        if (rewards == null || string.IsNullOrEmpty(chestType)) return;
        (chests ??= []).Add(convertToChestUIResponse(chestType, rewards));
        // Shown inside of the chest, not once more beside it.
        if (vtrRewards != null && vtrRewards == rewards.vtrRewards) vtrRewards = null;
    }

    public static ChestRewardResponse convertToChestUIResponse(string type, DuzuRewards lr)
    {
        var content = new Rewards { assets = lr.assets, rentAssets = lr.rentAssets, coins = lr.coins, cash = lr.cash };
        foreach (var (key, count) in lr.fragments?.Values.SelectMany(items => items) ?? [])
        {
            var at = key.IndexOf(Divider);
            if (at < 0) continue;
            if (!content.fragments.TryGetValue(key[..at], out var items)) content.fragments[key[..at]] = items = [];
            items[key[(at + 1)..]] = count;
        }
        if (lr.vtrRewards is { Count: > 0 }) content.vantorRewards = lr.vtrRewards;
        return new() { type = type, rewards = new() { rewards = content } };
    }

    /// <summary>Takes over the rewards of the live-ops library, and nothing else.</summary>
    public void Merge(DuzuRewards reward)
    {
        if (reward.vtrRewards is not { Count: > 0 } more) return;
        if (vtrRewards == null) vtrRewards = more;
        else vtrRewards.AddRange([.. more]);
    }
}

/// <summary>The part of many answers that holds a grant.</summary>
public sealed class DuzuRewardsResponse
{
    public DuzuRewards? Rewards;

    public void Deserialize(JSONNode node) => Rewards = DuzuRewards.FromJson(node);
}
