namespace Duzu;

public static partial class POPUPS
{
    public static readonly int BUNDLE_POPUP = Add("Popups/Lobby/BundlePopup");
}

/// <summary>One bundle: all that is in it, its plain price, and a way out as wide as the way in.</summary>
public sealed class BundlePopup : PopupBase, IPopupEnable, IPopupDisable
{
    [Bound] private Label Title = null!, OfferText = null!, discountText = null!, bundlesLeft = null!;
    [Bound] private SceneObject discountTagSection = null!, bundlesLeftSection = null!;
    [Bound] private BundleScene Scene = null!;
    [Bound] private BundleSpotlight Spotlight = null!;
    [Bound] private SceneObject bundleItemsLayout = null!;
    [Bound] private BundleItemCard bundleItemCard = null!;
    [Bound] private OfferClock EnabledTimerLayer = null!;
    [Bound] private OfferButton BuyButton = null!;
    private BundlePackData m_BundlePackData = new();
    private OfferPopupData? offer_;

    /// <param name="pack">The bundle.</param>
    /// <param name="source">Where the player sees it, for statistics.</param>
    /// <param name="offer">The reason that the player has for it.</param>
    public void Init(BundlePackData pack, string source, OfferPopupData? offer = null)
    {
        (m_BundlePackData, offer_) = (pack, offer);
        var rewards = pack.Items.Shown();
        Title.UpdateTokenAndRefresh(pack.TitleText);
        var text = LanguageManager.Instance;
        discountText.Text = BundleController.SavingOf(pack);
        discountTagSection.SetActive(discountText.Text.Length > 0);
        var before = BundleController.PriceBefore(pack);
        string[] notes = [text.GetText(pack.OfferText), before.Length > 0 ? text.GetText("BUNDLE_WORTH").Replace("%PRICE%", before) : ""];
        OfferText.UpdateTextAndRefresh(string.Join('\n', notes.Where(note => note.Length > 0)));
        OfferText.Object.SetActive(OfferText.Text.Length > 0);
        Scene.Show(pack);
        BundleItemCard.Fill(bundleItemCard, bundleItemsLayout, rewards);
        BuyButton.Set(pack.PackageId, BundleController.PricesOf(pack), source);
        BuyButton.Pressed = () => Count("button", "wto_primary_btn", "buy");
        SalesCalculate();
        Count("popup", "wto", "show");
    }

    /// <summary>How many are said to be left, where a server wants that: ours doesn't, and there are always enough.</summary>
    private void SalesCalculate()
    {
        var left = m_BundlePackData.SimulatedLeft(Random.Shared);
        bundlesLeftSection.SetActive(left != null);
        bundlesLeft.UpdateTokenAndRefresh("CHAR_LEFT", new Dictionary<string, string> { ["NUM"] = $"{left}" });
    }

    /// <summary>Where a server wants it, who has a reason for the offer is asked once more.</summary>
    private void OnClosePressed()
    {
        if (offer_ == null || !BundleController.IsInsistent)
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
        PaymentController.Instance.OnPackPurchaseComplete += OnPackPurchaseCompleted;
        EnabledTimerLayer.Count(() => BundleController.Instance.SecondsLeft(m_BundlePackData), Hide);
        Spotlight.AnimateItems(m_BundlePackData.Items.Shown());
    }

    public void OnPopupDisable()
    {
        Spotlight.StopSpotlightPreviewForStoreCarousel();
        Count("popup", "wto", "dismiss");
        if (PaymentController.NullableInstance is { } payments) payments.OnPackPurchaseComplete -= OnPackPurchaseCompleted;
    }

    private void OnPackPurchaseCompleted(string packId, bool success)
    {
        if (success && packId == m_BundlePackData.PackageId) Hide();
    }

    /// <summary>What has a reason is followed from step to step.</summary>
    private void Count(string counter, string kingdom, string what)
    {
        if (offer_ is { } offer) TW.StatsController.CountV2(counter, 1, kingdom, "ot", offer.offerCurrencyType, offer.itemId, what);
    }

    /// <summary>Ready to be shown.</summary>
    public static SceneObject? Create(BundlePackData pack, string source, OfferPopupData? offer = null)
    {
        var popup = PopupController.Instance.CreateAndGetPopup(POPUPS.BUNDLE_POPUP);
        popup?.GetComponent<BundlePopup>()!.Init(pack, source, offer);
        return popup;
    }

    public static void Show(BundlePackData pack, string source)
    {
        if (Create(pack, source) is { } popup) PopupController.Instance.ShowPopup(popup);
    }
}
