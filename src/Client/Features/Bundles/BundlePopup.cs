namespace Duzu;

public static partial class POPUPS
{
    public static readonly int BUNDLE_POPUP = Add("Popups/Lobby/BundlePopup");
}

/// <summary>One bundle: all that is in it, its plain price, and a way out as wide as the way in.</summary>
public sealed class BundlePopup : PopupBase, IPopupEnable, IPopupDisable
{
    [Bound] private Label Plate = null!, Note = null!, Percent = null!;
    [Bound] private SceneObject Saving = null!;
    [Bound] private BundleScene Scene = null!;
    [Bound] private BundleSpotlight Spotlight = null!;
    [Bound] private SceneObject Items = null!;
    [Bound] private BundleItemCard Item = null!;
    [Bound] private OfferClock Clock = null!;
    [Bound] private OfferButton BuyButton = null!;
    private BundlePackData pack_ = new();
    private OfferPopupData? offer_;

    /// <param name="pack">The bundle.</param>
    /// <param name="source">Where the player sees it, for statistics.</param>
    /// <param name="offer">The reason that the player has for it.</param>
    public void Init(BundlePackData pack, string source, OfferPopupData? offer = null)
    {
        (pack_, offer_) = (pack, offer);
        var rewards = pack.Items.Shown();
        Plate.UpdateTokenAndRefresh(pack.TitleText);
        var text = LanguageManager.Instance;
        Percent.Text = BundleController.SavingOf(pack);
        Saving.SetActive(Percent.Text.Length > 0);
        var before = BundleController.PriceBefore(pack);
        string[] notes = [text.GetText(pack.OfferText), before.Length > 0 ? text.GetText("BUNDLE_WORTH").Replace("%PRICE%", before) : ""];
        Note.UpdateTextAndRefresh(string.Join('\n', notes.Where(note => note.Length > 0)));
        Note.Object.SetActive(Note.Text.Length > 0);
        Scene.Show(rewards);
        BundleItemCard.Fill(Item, Items, rewards);
        BuyButton.Set(pack.PackageId, BundleController.PricesOf(pack), source);
        BuyButton.Pressed = () => Count("button", "_primary_btn", "buy");
        Count("popup", "", "show");
    }

    public void OnPopupEnable()
    {
        PaymentController.Instance.OnPackPurchaseComplete += OnPurchase;
        Clock.Count(() => BundleController.Instance.SecondsLeft(pack_), Hide);
        Spotlight.Show(pack_.Items.Shown());
    }

    public void OnPopupDisable()
    {
        Spotlight.Stop();
        Count("popup", "", "dismiss");
        if (PaymentController.NullableInstance is { } payments) payments.OnPackPurchaseComplete -= OnPurchase;
    }

    private void OnPurchase(string pack, bool isBought)
    {
        if (isBought && pack == pack_.PackageId) Hide();
    }

    /// <summary>What has a reason is followed from step to step.</summary>
    private void Count(string counter, string part, string what)
    {
        if (offer_ is { } offer) TW.StatsController.CountV2(counter, 1, "wto" + part, "ot", offer.offerCurrencyType, offer.itemId, what);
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
