using Vantor;

namespace Duzu;

/// <summary>What is in a chest.</summary>
public sealed class Rewards
{
    public int coins, cash;
    /// <summary>By kind of item, then by its id.</summary>
    public Dictionary<string, Dictionary<string, int>> fragments = [];
    public MysteryItemData? mysteryItem;
    public Dictionary<string, AssetData>? assets;
    public Dictionary<string, RentedAssetData>? rentAssets;
    public List<VantorRewardData>? vantorRewards;

    public void Deserialize(JSONNode node)
    {
        if (node.Has("coins")) coins = node["coins"].Int;
        if (node.Has("cash")) cash = node["cash"].Int;
        if (node.Has("fragments")) fragments = Maps.Of(node["fragments"], Maps.Ints);
        mysteryItem = null;
        if (node["mysteryItem"].Exists) (mysteryItem = new()).Deserialize(node["mysteryItem"]);
        vantorRewards = ReadLibraryRewards(node) ?? vantorRewards;
    }

    /// <summary>The live-ops library's part of a grant; null when there is none.</summary>
    internal static List<VantorRewardData>? ReadLibraryRewards(JSONNode node) =>
        node.Has("vtrRewards") || node["rewardsResponse"].Has("vantor") || node.Has("vantor") ? VantorController.Instance.OnRewardGrant(node) : null;
}

/// <summary>How the mystery item of a chest is paid for.</summary>
public enum CTAType { BOTH = 0, ADS = 1, CASH = 2 }

public sealed class MysteryItemData
{
    public CTAType type;
    public int cost;
    public string rarity = "";
    public Dictionary<string, Dictionary<string, int>> fragments = [];

    public void Deserialize(JSONNode node)
    {
        cost = node["cost"].Int;
        type = Enum.TryParse<CTAType>(node["type"].Text, true, out var named) ? named : CTAType.BOTH;
        rarity = node["rarity"].Text;
        fragments = Maps.Of(node["fragments"], Maps.Ints);
    }
}
