/*
 * Passes server answers at login, on receipts and on rewards to InventoryController, skipping
 * offline logins.
 */
namespace Duzu;

public sealed class InventoryFeature : Feature
{
    public override void OnLogin(UserGetResponse answer)
    {
        if (!answer.OfflineUser) InventoryController.Instance.OnLogin(answer.user);
    }

    public override void OnReceipt(ReceiptGetResponse receipt)
    {
        // Only a receipt with rentals replaces loans, emoji deck and equipped items too; others
        // update just levels and pieces.
        if (receipt.Node.Has("rentedItems")) InventoryController.Instance.Take(Records.Read<PlayerItems>(receipt.Node));
        else InventoryController.Instance.UpdateInventory(receipt.Node["questInventory"], receipt.Node["fragmentAssetProgress"]);
    }

    public override void OnGranted(DuzuRewards rewards) => InventoryController.Instance.Take(rewards);
}
