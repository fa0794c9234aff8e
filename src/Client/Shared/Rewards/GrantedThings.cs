using Vantor;

namespace Duzu;

/// <summary>A chest that has been opened.</summary>
public sealed class ChestRewardResponse
{
    /// <summary>The type: "GOLD", "RUBY" and so on.</summary>
    public string type = "";
    public ChestRewardsWrapper? rewards;
    /// <summary>What was in it; null when it isn't told.</summary>
    public Rewards? Content => rewards?.rewards;
}

public sealed class ChestRewardsWrapper
{
    public Rewards? rewards;
    /// <summary>The money of some chests.</summary>
    public Rewards? rewardObj;
}

/// <summary>What was in a chest.</summary>
public sealed class Rewards
{
    public int coins, cash;
    /// <summary>Pieces by kind and id.</summary>
    public Dictionary<string, Dictionary<string, int>> fragments = [];
    /// <summary>An offer beside its contents; null when it has none.</summary>
    public MysteryItemData? mysteryItem;
    public Dictionary<string, AssetData>? assets;
    public Dictionary<string, RentedAssetData>? rentAssets;
    [NonSerialized] public List<VantorRewardData>? vantorRewards;

    public void Deserialize(JSONNode node)
    {
        Records.Fill(this, node);
        vantorRewards = DuzuRewards.ReadLibraryRewards(node);
    }

    public List<TokkaraPassReward> GetRewards() => TokkaraPassReward.MergeRewards(
    [
        .. TokkaraPassReward.Money(coins, cash), .. TokkaraPassReward.Things(assets, rentAssets, vantorRewards),
        .. from kind in fragments from item in kind.Value select TokkaraPassReward.Pieces($"{kind.Key}_{item.Key}", item.Value),
    ]);
}
