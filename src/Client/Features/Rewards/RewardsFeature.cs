/*
 * Hands the purchaseNotifyData node of a settled user answer and that of a receipt to the same
 * check in UserPurchaseGrantController.
 */
namespace Duzu;

public sealed class RewardsFeature : Feature
{
    public override void OnSettled(UserGetResponse answer) => UserPurchaseGrantController.Instance.CheckForPurchaseItems(answer.user.Node["purchaseNotifyData"]);
    public override void OnReceipt(ReceiptGetResponse receipt) => UserPurchaseGrantController.Instance.CheckForPurchaseItems(receipt.Node["purchaseNotifyData"]);
}
