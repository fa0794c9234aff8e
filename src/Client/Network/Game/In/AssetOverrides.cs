using Engine;

namespace Duzu;

/// <summary>Items that somebody at the table lends the game, by kind ("board").</summary>
public sealed class AssetOverrides
{
    public Dictionary<string, AssetOverrideItem>? assetOverrideItems;

    public void Deserialize(JSONNode node)
    {
        if (!node.Exists) return;
        assetOverrideItems = [];
        foreach (var (type, value) in node.Entries)
        {
            var item = new AssetOverrideItem { assetType = type };
            item.Deserialize(value);
            assetOverrideItems[type] = item;
        }
    }
}

public sealed class AssetOverrideItem
{
    public string assetType = "";
    public string assetId = "";
    /// <summary>Whose item it is.</summary>
    public string userId = "";
    public string userName = "";
    /// <summary>The player here may show it to the table.</summary>
    public bool isEligible;

    public void Deserialize(JSONNode node)
    {
        if (!node["assetSelectedData"].Exists) return;
        var own = node["assetSelectedData"][RunningMatch.PlayerId()];
        assetId = own["assetId"].Text;
        isEligible = own["isEligible"].Bool;
        userId = node["selectedAssetUserMeta"]["pid"].Text;
        userName = node["selectedAssetUserMeta"]["name"].Text;
    }
}
