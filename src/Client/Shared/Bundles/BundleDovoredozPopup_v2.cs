namespace Duzu;

public static partial class POPUPS
{
    public static readonly int BUNDLE_DOVOREDOZ_POPUP_V2 = Add("Popups/Lobby/BundleDovoredozPopup_v2");
}

/// <summary>Shows one bundle, with all that is in it and its plain price. It's as easy to close as to buy.</summary>
public sealed class BundleDovoredozPopup_v2 : PopupBase, IPopupEnable, IPopupDisable
{
    private const string Kingdom = "bundle_popup_v2", PurchaseSource = "bundleDovoredozPopup_v2";

    [Bound] private Label Title = null!, OfferText = null!, discountText = null!, bundlesLeft = null!;
    [Bound] private SceneObject discountTagSection = null!, bundlesLeftSection = null!;
    [Bound] private BundleScene Scene = null!;
    [Bound] private BundleSpotlight Spotlight = null!;
    [Bound] private SceneObject bundleItemsLayout = null!;
    [Bound] private BundleItemCard bundleItemCard = null!;
    [Bound] private OfferClock EnabledTimerLayer = null!;
    [Bound] private OfferButton BuyButton = null!;
    private BundlePackData m_BundlePackData = new();

    /// <summary>Whether the bundle is bought in this popup and not in the store, as it is between two games.</summary>
    internal bool triggerPurchaseOnSameScreen { get; set; }

    public void Init(BundlePackData bundlePackData)
    {
        (m_BundlePackData, triggerPurchaseOnSameScreen) = (bundlePackData, false);
        Title.UpdateTokenAndRefresh(BundleController.TitleOf(bundlePackData));
        UpdateDiscountText();
        OfferText.UpdateTextAndRefresh(NotesOn(bundlePackData));
        OfferText.Object.SetActive(OfferText.Text.Length > 0);
        Scene.Show(bundlePackData);
        BundleItemCard.Fill(bundleItemCard, bundleItemsLayout, bundlePackData.Items.Shown());
        BuyButton.Set(bundlePackData.PackageId, BundleController.PricesOf(bundlePackData), PurchaseSource);
        BuyButton.Pressed = () => Count("purchase");
        BuyButton.HeldBack = BuyInStore;
        SalesCalculate();
    }

    /// <summary>Why a bundle is offered, and what its parts cost alone.</summary>
    internal static string NotesOn(BundlePackData pack)
    {
        var (text, before) = (LanguageManager.Instance, BundleController.PriceBefore(pack));
        string[] notes = [BundleController.NoteOf(pack), before.Length > 0 ? text.GetText("BUNDLE_WORTH").Replace("%PRICE%", before) : ""];
        return string.Join('\n', notes.Where(note => note.Length > 0));
    }

    private void UpdateDiscountText()
    {
        discountText.Text = BundleController.SavingOf(m_BundlePackData);
        discountTagSection.SetActive(discountText.Text.Length > 0);
    }

    /// <summary>Shows how many bundles are said to be left, an invented number, where a server wants that. Our own server doesn't.</summary>
    private void SalesCalculate()
    {
        var left = m_BundlePackData.SimulatedLeft(Random.Shared);
        bundlesLeftSection.SetActive(left != null);
        bundlesLeft.UpdateTokenAndRefresh("CHAR_LEFT", ("NUM", $"{left}"));
    }

    /// <summary>
    /// Leads to the store when the bundle is sold there, so that the player sees the other goods, too. False when the bundle is to be bought in this popup.
    /// </summary>
    private bool BuyInStore()
    {
        if (triggerPurchaseOnSameScreen || !SceneController.Instance.IsInLobby() || !BundleShelf.Packs.Contains(m_BundlePackData)
            || Utils.CheckAndShowOfflinePopup())
            return false;
        SoundManager.Instance.PlayClickSound();
        Count("purchase");
        if (!PopupController.Instance.IsActive(POPUPS.STORE_POPUP_NEW)) ActionShowStore.Create(source: PurchaseSource).RunAction();
        PopupController.Instance.GetPopup(POPUPS.STORE_POPUP_NEW, true)?.GetComponent<BuyPopupnew>()!
            .TriggerBundlePurchaseFlow(m_BundlePackData.PackageId, PurchaseSource);
        Hide();
        return true;
    }

    private void Close()
    {
        Count("close");
        Hide();
    }

    public void OnPopupEnable()
    {
        Follow(PaymentController.Instance.OnPackPurchaseComplete, OnPurchaseDone);
        EnabledTimerLayer.Count(() => BundleController.Instance.SecondsLeft(m_BundlePackData), Hide);
        Spotlight.AnimateItems(m_BundlePackData.Items.Shown());
    }

    public void OnPopupDisable()
    {
        Spotlight.StopSpotlightPreviewForStoreCarousel();
    }

    private void OnPurchaseDone(string packId, bool completed)
    {
        if (completed && packId == m_BundlePackData.PackageId) Hide();
    }

    private void Count(string what) => TW.StatsController.CountV2("button", 1, Kingdom, m_BundlePackData.BundleId, what);

    /// <summary>The popup, ready to be shown.</summary>
    public static SceneObject? Create(BundlePackData pack)
    {
        var popup = PopupController.Instance.CreateAndGetPopup(POPUPS.BUNDLE_DOVOREDOZ_POPUP_V2);
        popup?.GetComponent<BundleDovoredozPopup_v2>()!.Init(pack);
        return popup;
    }

    public static void Show(BundlePackData pack)
    {
        if (Create(pack) is { } popup) PopupController.Instance.ShowPopup(popup);
    }
}
