namespace Duzu;

/// <summary>The player's cosmetic items. As yet it knows how far each can be upgraded.</summary>
public sealed class InventoryController : AbstractController<InventoryController>
{
    private readonly Dictionary<string, string> diceAssetGroup_ = [], frameAssetGroup_ = [];
    private readonly Dictionary<string, int> diceMaxLevelInfo_ = [], frameMaxLevelInfo_ = [];

    /// <summary>There are other items than before, or the player can do something else with them: whoever lists them does so anew.</summary>
    public event Action? OnOrdersChanged;
    public void RearrangeOrders() => Log.Tell(OnOrdersChanged);

    /// <param name="config">Items by kind and group, and the highest level of each group.</param>
    public void parseAndSetUpgradeInfo(JSONNode config)
    {
        Read("dice", diceAssetGroup_, diceMaxLevelInfo_);
        Read("frame", frameAssetGroup_, frameMaxLevelInfo_);

        void Read(string kind, Dictionary<string, string> groups, Dictionary<string, int> levels)
        {
            groups.Clear();
            levels.Clear();
            foreach (var (group, ids) in config["assetGroup"][kind].Entries)
                foreach (var id in ids) groups[id.Text] = group;
            foreach (var (group, level) in config["maxLevelInfo"][kind].Entries) levels[group] = level.Int;
        }
    }

    public string GetAssetGroupName(string assetId, InventoryCardType type) =>
        (type switch { InventoryCardType.DICE => diceAssetGroup_, InventoryCardType.FRAME => frameAssetGroup_, _ => null })?.GetValueOrDefault(assetId) ?? "";

    /// <summary>0 for what can't be upgraded.</summary>
    public int GetAssetMaxLevel(string assetId, InventoryCardType type) =>
        (type switch { InventoryCardType.DICE => diceMaxLevelInfo_, InventoryCardType.FRAME => frameMaxLevelInfo_, _ => null })?.GetValueOrDefault(GetAssetGroupName(assetId, type)) ?? 0;
}
