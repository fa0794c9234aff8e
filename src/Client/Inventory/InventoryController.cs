namespace Duzu;

/// <summary>The player's cosmetic items.</summary>
public sealed partial class InventoryController : AbstractController<InventoryController>
{
    private AssetUpgradeConfig upgrades_ = new();

    /// <summary>There are other items than before, or the player can do something else with them: whoever lists them does so anew.</summary>
    public event Action? OnOrdersChanged;
    public void RearrangeOrders()
    {
        specialOrder_.Clear();
        Log.Tell(OnOrdersChanged);
    }

    public void parseAndSetUpgradeInfo(JSONNode config) => upgrades_ = Records.Read<AssetUpgradeConfig>(config);

    /// <summary>0 for what can't be upgraded.</summary>
    public int GetAssetMaxLevel(string assetId, InventoryCardType type) => upgrades_.MaxLevel(GetTypeString(type), assetId);

    /// <summary>As the server spells it.</summary>
    public static string GetTypeString(InventoryCardType type) => type switch
    {
        InventoryCardType.DICE => "dice",
        InventoryCardType.FRAME => "frame",
        InventoryCardType.EMOJIPACK => "emojiPack",
        InventoryCardType.EMOJI => "emoji",
        InventoryCardType.BOARD => "board",
        InventoryCardType.PAWN => "pawn",
        InventoryCardType.TRAIL => "trail",
        _ => "",
    };

    /// <summary>NONE for anything that isn't a kind.</summary>
    public static InventoryCardType GetTypeFromString(string kind) => kind.Length == 0 ? InventoryCardType.NONE : Array.Find(Enum.GetValues<InventoryCardType>(), type => GetTypeString(type) == kind);
}
