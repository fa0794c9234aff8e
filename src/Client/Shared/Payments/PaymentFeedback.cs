/*
 * Shows the outcome of one pack's payment as a popup that is success, waiting, refused or unpaid.
 * Init comes first: it stores the pack, empties OrderId and decides on the clip button; then one
 * of the layer setters picks what is seen. The setters meet in Show, which switches the layers,
 * and those for failures also in Tell, which names the product. The buttons later work from the
 * stored pack and OrderId, so a caller sets OrderId after Init.
 */
namespace Duzu;

/// <summary>Tells what has become of a payment, or what the player has been given without one.</summary>
public sealed class PaymentFeedback : PopupBase, IPopupEnable
{
    /// <param name="Type">"coins" or "cash".</param>
    internal readonly record struct PaymentPack(string PackageId, string Type);

    [Bound] private SceneObject Successfull = null!, Failed = null!, RetryPurchaseLayer = null!, ProceesLayer = null!;
    [Bound] private Picture Goods = null!, Currency = null!;
    [Bound] private Label Title = null!, GoodsName = null!, FailText = null!, GotText = null!, OldAmount = null!, NewAmount = null!, NextAdsReward = null!;
    [Bound] private Button AdsButton = null!;
    private PaymentPack paymentPack;

    internal string OrderId { get; set; } = "";

    /// <summary>
    /// Derived from the pack at each use, so the offer in Init and the clip shown later match.
    /// Whatever isn't cash takes the lobby's placement.
    /// </summary>
    private string Placement =>
        paymentPack.Type == ItemTypes.Cash ? AdsController.RewardedPlacements.CASH_ON_ADS : AdsController.RewardedPlacements.LOBBY_FREE_ADS;

    public void OnPopupEnable() => Follow(PaymentController.Instance.OnPackPurchaseComplete, OnPurchase);

    private void OnPurchase(string pack, bool isGiven)
    {
        // A success that is on show stays open when its pack is given; only a failure or a wait
        // for this same pack is out of date then.
        if (isGiven && pack == paymentPack.PackageId && Failed.ActiveSelf) Hide();
    }

    /// <param name="pack">What the popup is about.</param>
    /// <param name="showAdsBtn">Whether a clip for more coins or cash may be offered.</param>
    internal void Init(PaymentPack pack, bool showAdsBtn)
    {
        (paymentPack, OrderId) = (pack, "");
        // Needs the pack assigned above, as Placement reads its type. A reward of 0 hides the
        // button.
        var next = AdsController.Instance.GetRewardForPlacementId(Placement).RewardAmount;
        AdsButton.Object.SetActive(showAdsBtn && next > 0 && !SceneController.Instance.IsInGame() && AdsController.Instance.IsVideoAvailable(Placement));
        NextAdsReward.UpdateTextAndRefresh($"+{Utils.GetLocaleNumber(next)} <sprite name=\"{(pack.Type == ItemTypes.Cash ? "cash" : "coin")}\">");
    }

    internal void SetSuccessCoinLayer(long oldVal, long newVal)
    {
        TW.StatsController.CountV2("click", 1, "bank_gift_receive_success_confirm");
        SetSuccessLayer("GOT_COINS", "Art/coins-medium", "Art/coin", oldVal, newVal);
    }

    internal void SetSuccessCashLayer(long oldVal, long newVal) => SetSuccessLayer("GOT_CASH", "Art/cash-medium", "Art/cash", oldVal, newVal);

    private void SetSuccessLayer(string token, string picture, string currency, long oldVal, long newVal)
    {
        Show("CONGRATULATIONS_TOKEN", Successfull);
        (Goods.Art, Currency.Art) = (picture, currency);
        // The gain is the difference of the two balances: 1200 before and 1500 after tell of 300.
        GotText.UpdateTokenAndRefresh(token, ("NUM", Utils.GetLocaleNumber(newVal - oldVal)));
        (OldAmount.Text, NewAmount.Text) = (Utils.GetLocaleNumber(oldVal), Utils.GetLocaleNumber(newVal));
    }

    /// <summary>Says that the order is paid, and what it waits for: the server can't be reached, or doesn't give it.</summary>
    internal void SetPaymentFailedLayer(TW.ConfigItem product, bool isRefused)
    {
        // Without a layer the three parts are all off, and only Failed with its text remains.
        if (isRefused) Show("PAYMENT_TITLE", null);
        else Show("PAYMENT_PROCESSING", ProceesLayer);
        Tell(product, isRefused ? "ORDER_REFUSED" : "ORDER_PROCESS_1");
    }

    /// <summary>Says that nothing was paid.</summary>
    internal void SetRetryPurchaseLayer(TW.ConfigItem product)
    {
        Show("PAYMENT_TITLE", RetryPurchaseLayer);
        Tell(product, "PAYMENT_ERROR_BODY");
    }

    private void Show(string title, SceneObject? layer)
    {
        Title.UpdateTokenAndRefresh(title);
        // Failed covers each outcome but success, the null layer included; OnPurchase relies on
        // this to know whether it may close the popup.
        Failed.SetActive(layer != Successfull);
        foreach (var part in new[] { Successfull, ProceesLayer, RetryPurchaseLayer }) part.SetActive(part == layer);
    }

    private void Tell(TW.ConfigItem product, string token)
    {
        // Overrides what Init decided, so calling Init after this could bring the clip button back
        // beside a failure.
        AdsButton.Object.SetActive(false);
        // A picture name that isn't known gives null, and the gift is shown instead.
        Goods.Art = Art.Pictures.Named(product.image) ?? "Art/gift";
        GoodsName.Text = product.description_text;
        GoodsName.Object.SetActive(product.description_text.Length > 0);
        FailText.UpdateTokenAndRefresh(token);
    }

    private void OnRetry()
    {
        SoundManager.Instance.PlayClickSound();
        Hide();
        // Starts the purchase from the beginning with the pack's id; nothing of the failed try is
        // passed on.
        PaymentController.Instance.Purchase(paymentPack.PackageId, "payment_feedback");
    }

    private void OnAdsButtonClicked()
    {
        SoundManager.Instance.PlayClickSound();
        TW.StatsController.CountV2("button", 1, "congrats_popup", "ads", $"{NetworkController.Instance.IsUserOffline()}");
        // Offline, the popup stays open, since Hide comes only later; the click has been counted
        // by then, with the offline state.
        if (Utils.CheckAndShowOfflinePopup()) return;
        TW.StatsController.CountV2("visit", 1, "ad_screen", $"{ApplicationController.Instance.TimeSinceAppLoad}");
        Hide();
        AdsController.Instance.ShowRewardedVideo(Placement);
    }

    private void ContinueClicked()
    {
        SoundManager.Instance.PlayClickSound();
        TW.StatsController.CountV2("button", 1, "congrats_popup", "continue");
        Hide();
    }

    private void SupportClicked() => Utils.SendSupportEmail("Contact Us:Payment Help", $"\nPackage Id - {paymentPack.PackageId}\nOrder Id - {OrderId}");
}

public static partial class POPUPS
{
    public static readonly int PAYMENT_FEEDBACK = Add("Popups/Common/PaymentFeedbackPopup");
}
