using Vantor;

namespace Duzu;

/// <summary>What the player plays with. It's remembered, for games without a connection.</summary>
public sealed partial class UserModel
{
    /// <summary>The level of each thing in use, by kind; 0 for what the player doesn't own.</summary>
    public StringIntDictionary questAssetUsedLevel = [];

    /// <summary>The level of a thing, as this device remembers it; 0 when it isn't in use.</summary>
    internal int LevelInUse(InventoryCardType type, string id) =>
        GetCurrentEquippedAsset(type) == id && questAssetUsedLevel.TryGetValue(InventoryController.GetTypeString(type), out var level) ? level : 0;

    /// <summary>The id of the thing in use; empty for what everybody has.</summary>
    public string GetCurrentEquippedAsset(InventoryCardType type) => userData_.questAssetUsed is var used ? type switch
    {
        InventoryCardType.DICE => used.dice,
        InventoryCardType.FRAME => used.frame,
        InventoryCardType.BOARD => used.board,
        InventoryCardType.PAWN => used.pawn,
        InventoryCardType.TRAIL => used.trail,
        _ => "",
    } : "";

    /// <param name="levels">The level of each, by kind.</param>
    public void SetItemsInUse(InventoryAssetUsed used, StringIntDictionary? levels = null)
    {
        (userData_.questAssetUsed, questAssetUsedLevel) = (used, levels ?? []);
        Flush();
    }
}
