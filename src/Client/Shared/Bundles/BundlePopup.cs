/*
 * Offers one bundle against a running clock. Create makes the popup and has Init fill it, and
 * leaves showing it to the caller. While enabled, the popup follows purchases and the clock; it
 * hides when its own package is bought, when the time is up or when the player closes it. Each
 * step is counted for statistics with the currency and item that led to the offer, so Init stores
 * these before it counts anything.
 */
namespace Duzu;

public static partial class POPUPS
{
    public static readonly int BUNDLE_POPUP = Add("Popups/Lobby/BundlePopup");
}

/// <summary>Offers a bundle for a limited time to a player who has run out of something.</summary>
public sealed class BundlePopup : PopupBase, IPopupEnable, IPopupDisable
{
    private const string Kingdom = "wto";
    /// <summary>The size and the places of three things: the one in the middle is above the others.</summary>
    private const float ItemScale = 1.3f, MiddleUp = 20, OthersDown = -20;

    [Bound] private Label Title = null!, OfferText = null!;
    [Bound] private BundleScene Scene = null!;
    [Bound] private SceneObject ItemsParentTransform = null!;
    [Bound] private BundlePopupCard Item = null!;
    [Bound] private OfferClock EnabledTimerLayer = null!;
    [Bound] private OfferButton BuyButton = null!;
    private BundlePackData m_BundlePackData = new();
    /// <summary>
    /// Sent with every count, to tell what the player had run out of; Init replaces both values.
    /// </summary>
    private string currencyType = "not_set", itemId = "not_set";

    public void Init(BundlePackData bundlePackData, OfferPopupData offerPopupData)
    {
        (m_BundlePackData, currencyType, itemId) = (bundlePackData, offerPopupData.offerCurrencyType, offerPopupData.itemId);
        Title.UpdateTokenAndRefresh(BundleController.TitleOf(bundlePackData));
        OfferText.UpdateTextAndRefresh(BundleDovoredozPopup_v2.NotesOn(bundlePackData));
        Scene.Show(bundlePackData);
        ShowItems();
        BuyButton.Set(bundlePackData.PackageId, BundleController.PricesOf(bundlePackData), "bundlePopup");
        BuyButton.Pressed = () => Count("button", "wto_primary_btn", "buy");
        // Counted when the popup is filled, not when it appears, so one that is created and never
        // shown still counts here.
        Count("popup", Kingdom, "show");
    }

    private void ShowItems()
    {
        var cards = BundlePopupCard.Fill(Item, ItemsParentTransform, m_BundlePackData.Items);
        // Only a row of three gets the raised middle: index 1 grows to 1.3 and moves up 20, while
        // 0 and 2 keep their size and move down 20. The cards are counted, not the items, since
        // Fill leaves out what is owned.
        if (cards.Count != 3) return;
        foreach (var (i, card) in cards.Index()) card.SetSizeAndPosition(i == 1 ? ItemScale : 1, i == 1 ? MiddleUp : OthersDown);
    }

    /// <summary>Closes the popup; where a server wants it, the player is asked once more.</summary>
    private void OnClosePressed()
    {
        // Without insistence the popup hides at once and no button is counted. Otherwise it stays
        // open behind the question, and hides when the player declines there.
        if (!BundleController.IsInsistent)
        {
            Hide();
            return;
        }
        Count("button", "wto_dismiss_btn", "dismiss");
        Count("popup", "wto_confirm", "show");
        ActionShowGenericPopup.Create("CONFIRM_TOKEN", "OFFER_CANCEL_MSG", () => Count("button", "wto_confirm_primary_btn", "buy"), () =>
        {
            Count("button", "wto_confirm_dismiss_btn", "dismiss");
            Count("popup", "wto_confirm", "dismiss");
            Hide();
        }, "BUY", "OFFER_CANCEL", twoButtons: true, showClose: true, secondaryButtonColor: PopupButtonColor.Red).RunAction();
    }

    public void OnPopupEnable()
    {
        Follow(PaymentController.Instance.OnPackPurchaseComplete, OnPackPurchaseCompleted);
        // SecondsLeft is read through a function, so the clock can ask for the present value
        // instead of keeping the one from this moment.
        EnabledTimerLayer.Count(() => WalletTriggerController.Instance.SecondsLeft, Hide);
    }

    public void OnPopupDisable()
    {
        // Runs however the popup goes away, so a "dismiss" is also counted after a purchase or
        // when the time is up.
        Count("popup", Kingdom, "dismiss");
    }

    private void OnPackPurchaseCompleted(string packId, bool success)
    {
        // Purchases of other packages are reported here, too, hence the comparison. A failed one
        // leaves the popup open.
        if (success && packId == m_BundlePackData.PackageId) Hide();
    }

    private void Count(string counter, string kingdom, string what) => TW.StatsController.CountV2(counter, 1, kingdom, "ot", currencyType, itemId, what);

    /// <summary>The popup, ready to be shown.</summary>
    public static SceneObject? Create(BundlePackData pack, OfferPopupData offer)
    {
        // Without a popup, Init and its count are skipped and the caller gets null.
        var popup = PopupController.Instance.CreateAndGetPopup(POPUPS.BUNDLE_POPUP);
        popup?.GetComponent<BundlePopup>()!.Init(pack, offer);
        return popup;
    }
}
