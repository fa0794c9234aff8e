namespace Duzu;

/// <summary>What the player plays with. It's remembered, for games without a connection.</summary>
public sealed partial class UserModel
{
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

    public void SetItemsInUse(InventoryAssetUsed used)
    {
        userData_.questAssetUsed = used;
        Flush();
    }
}
