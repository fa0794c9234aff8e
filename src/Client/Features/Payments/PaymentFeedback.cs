/*
 * Fills one popup for two outcomes of a payment, told apart by the order id alone: empty for a
 * refusal, set for a paid order. Both public entry points go through Show, which creates the
 * popup, stores the ids in it, sets its parts and displays it last. The stored ids then serve the
 * retry and the support mail.
 */
namespace Duzu;

/// <summary>A payment hasn't led to what was bought: it was refused, or its goods are still on their way.</summary>
public sealed class PaymentFeedback : PopupBase
{
    [Bound] private Picture Goods = null!;
    [Bound] private Label GoodsName = null!, FailText = null!;
    [Bound] private SceneObject RetryPurchaseLayer = null!, Clock = null!;
    private string packageId_ = "", orderId_ = "";

    /// <summary>Nothing was paid.</summary>
    public static void ShowRefused(TW.ConfigItem product) => Show(product, "", "PAYMENT_ERROR_BODY");

    /// <summary>It's paid, and the server can't be reached or doesn't know the pack yet.</summary>
    public static void ShowOnItsWay(PaymentWaitListObj paid) => Show(paid.purchaseConfig ?? new() { pkg_id = paid.UniqueKey }, paid.UniqueKey, "ORDER_PROCESS_1");

    private static void Show(TW.ConfigItem product, string order, string token)
    {
        if (PopupController.Instance.CreateAndGetPopup(POPUPS.PAYMENT_FEEDBACK) is not { } popup) return;
        var feedback = popup.GetComponent<PaymentFeedback>()!;
        (feedback.packageId_, feedback.orderId_) = (product.pkg_id, order);
        // Picture and description may both be empty: a gift stands in for the one, and the label
        // of the other is hidden.
        feedback.Goods.Art = product.image.Length > 0 ? product.image : "Art/gift";
        feedback.GoodsName.Text = product.description_text;
        feedback.GoodsName.Object.SetActive(product.description_text.Length > 0);
        feedback.FailText.UpdateTokenAndRefresh(token);
        // Only an empty order id offers a retry, so what is already paid for can't be bought again
        // from here.
        feedback.RetryPurchaseLayer.SetActive(order.Length == 0);
        feedback.Clock.SetActive(order.Length > 0);
        PopupController.Instance.ShowPopup(popup);
    }

    private void OnRetry()
    {
        SoundManager.Instance.PlayClickSound();
        Hide();
        PaymentController.Instance.Purchase(packageId_, "payment_feedback");
    }

    private void ContinueClicked()
    {
        SoundManager.Instance.PlayClickSound();
        Hide();
    }

    private void SupportClicked() => Utils.SendSupportEmail("Contact Us:Payment Help", $"\nPackage Id - {packageId_}\nOrder Id - {orderId_}");
}

public static partial class POPUPS
{
    public static readonly int PAYMENT_FEEDBACK = Add("Popups/Common/PaymentFeedbackPopup");
}
