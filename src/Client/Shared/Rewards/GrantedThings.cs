using Vantor;

namespace Duzu;

/// <summary>A chest that has been opened.</summary>
public sealed class ChestRewardResponse
{
    /// <summary>The type: "GOLD", "RUBY" and so on.</summary>
    public string type = "";
    public ChestRewardsWrapper? rewards;
    /// <summary>What was in the chest; null when the server doesn't say.</summary>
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
    /// <summary>An offer that comes with the chest; null when there is none.</summary>
    public MysteryItemData? mysteryItem;
    public Dictionary<string, AssetData>? assets;
    public Dictionary<string, RentedAssetData>? rentAssets;
    [NonSerialized] public List<VantorRewardData>? vantorRewards;
    /// <summary>
    /// Everything else in the chest, such as boosters, turns of a wheel, or another chest; null when there is nothing. It's shown after the chest.
    /// </summary>
    [NonSerialized] public DuzuRewards? Others;

    private static readonly HashSet<string> keys_ =
        [.. typeof(Rewards).GetFields().Select(field => field.Name), "vtrRewards", "vantor", "rewardsResponse"];

    public void Deserialize(JSONNode node)
    {
        Records.Fill(this, node);
        vantorRewards = DuzuRewards.ReadLibraryRewards(node);
        var others = JSONNode.Object();
        foreach (var (key, value) in node.Entries.Where(part => !keys_.Contains(part.Key))) others[key] = value;
        Others = others.Count > 0 ? DuzuRewards.FromJson(others) : null;
    }

    public List<TokkaraPassReward> GetRewards() => TokkaraPassReward.MergeRewards(
    [
        .. TokkaraPassReward.Money(coins, cash), .. TokkaraPassReward.Things(assets, rentAssets, vantorRewards),
        .. from kind in fragments from item in kind.Value select TokkaraPassReward.Pieces($"{kind.Key}_{item.Key}", item.Value),
    ]);
}
