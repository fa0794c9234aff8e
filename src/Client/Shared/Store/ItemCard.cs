/*
 * Fills a store card from a StoreFeatureCardData and turns presses on it into a preview or a
 * purchase. Init has to run first: it keeps the data, draws it through SetupUI and starts a
 * countdown if the offer has an end. The buy button and the card itself both go through Press,
 * which hands the data kept at that moment to the handler. A purchase with a package id shows a
 * spinner, which OnPurchase takes away when PaymentController reports that id. Derived cards
 * override the virtual methods, of which the two for the timer do nothing here.
 */
namespace Duzu;

/// <summary>A card of the store: what it is, and what it costs. Cards that say more derive from it, see <see cref="StoreSection.CardView"/>.</summary>
public class ItemCard : Component
{
    [Bound] private InventoryCardItem Window = null!;
    [Bound] private SceneObject CardUIHolder = null!, TriangleDiscountLayer = null!, CollectLayer = null!;
    [Bound] private Picture Currency = null!;
    [Bound] private Label ItemName = null!, BuyButtonText = null!, ExtraDiscountAmount = null!;
    [Bound] protected Picture ItemImage = null!;
    [Bound] protected Button BuyButton = null!;
    protected StoreFeatureCardData? _cardData { get; private set; }

    public string PackageId => _cardData?.pkgId ?? "";

    protected override void OnCreated()
    {
        BuyButton.Clicked += () => Press(OnBuyButtonClickItems);
        GetComponent<Button>()!.Clicked += () => Press(goods =>
        {
            // The card's own Show comes first, then a preview of its Thing; it buys directly only
            // when it has neither. An owned or sold-out card without both just makes the click
            // sound.
            if (goods.Show != null) goods.Show();
            else if (goods.Thing != null) ShowAssetPreview(goods, goods.Thing);
            else if (goods is { IsOwned: false, IsSoldOut: false }) OnBuyButtonClickItems(goods);
        });
    }

    protected override void OnEnabled() => Follow(PaymentController.Instance.OnPackPurchaseComplete, OnPurchase);

    protected override void OnDisabled()
    {
        CancelAll();
    }

    /// <summary>For how many milliseconds a thing would be lent; 0 when it's sold for good.</summary>
    protected virtual long RentDurationOf(InventoryCardInfo thing) => 0;

    protected virtual void CountPreview(InventoryCardInfo thing) =>
        TW.StatsController.CountV2("button", 1, $"{thing.type}_{thing.assetId}", "preview", "store");

    /// <summary>Shows more of a thing, with what it costs.</summary>
    private void ShowAssetPreview(StoreFeatureCardData goods, InventoryCardInfo thing)
    {
        CountPreview(thing);
        StoreAssetPreview.Show(preview =>
        {
            preview.SetAssetPreviewPopup(thing.assetId, thing.type, goods.Pack?.Pkg_Id ?? "");
            preview.EnableRental(RentDurationOf(thing));
            // The currency is read back from the icon's path: "Art/cash" gives Cash, "Art/coin"
            // gives Coins, and anything else, such as the empty path of packs sold for money,
            // gives Money. Another currency icon would need its own case.
            if (goods.IsOwned) preview.SetCloseButton();
            else preview.SetBuyButton(goods.Currency switch { "Art/cash" => ItemTypes.Cash, "Art/coin" => ItemTypes.Coins, _ => ItemTypes.Money }, goods.price,
                () => OnBuyButtonClickItems(goods), !goods.IsSoldOut);
        });
    }

    private void OnBuyButtonClickItems(StoreFeatureCardData goods)
    {
        var (name, count) = goods.CountedAs;
        if (name.Length == 0) name = goods.Pack?.Pkg_Id ?? goods.pkgId;
        if (name.Length > 0) TW.StatsController.CountV2("button", count, "store", "", name);
        // Sell leaves pkgId empty for packs that cost coins or cash. They get no spinner here, as
        // OnPurchase finds the card to free by this id.
        if (goods.pkgId.Length > 0)
        {
            TW.StatsController.CountV2("purchase", 1, "pack_click", goods.pkgId, BuyButtonText.Text);
            Utils.ShowSpinner(BuyButton.Object);
        }
        goods.OnCardClicked(BuyButton);
    }

    private void OnPurchase(string pack, bool isBought)
    {
        // Other cards may wait for other packs, so the id is compared. The outcome isn't: a
        // purchase that failed ends the spinner, too.
        if (pack == PackageId) HideSpinner();
    }

    private void HideSpinner() => Utils.HideSpinner(BuyButton.Object);

    private void Press(Action<StoreFeatureCardData> answer)
    {
        // Before Init there is nothing to act on, so a press is dropped without even a sound.
        if (_cardData is not { } goods) return;
        SoundManager.Instance.PlayClickSound();
        answer(goods);
    }

    public void Init(StoreFeatureCardData cardData)
    {
        _cardData = cardData;
        SetupUI(cardData);
        UpdateViewForSale();
    }

    protected virtual void SetupUI(StoreFeatureCardData cardData)
    {
        // A card with a Kind is drawn by Window, with its rarity; one without, such as a pack
        // whose thing isn't known, shows only its picture in ItemImage.
        var isThing = cardData.Kind.Length > 0;
        Window.Object.SetActive(isThing);
        CardUIHolder.SetActive(!isThing);
        if (isThing) Window.SetImage(cardData.Kind, cardData.Picture, cardData.Rarity, isStill: true);
        else ItemImage.Art = cardData.Picture;
        // Several things find room below one another.
        (ItemName.Text, ItemName.Wraps) = (cardData.title, cardData.title.Contains(" + "));
        TriangleDiscountLayer.SetActive(cardData.Badge.Length > 0);
        ExtraDiscountAmount.Text = cardData.Badge;
        Window.GetComponent<BulkImageGrayScale>()!.SetGrayScale(cardData.IsSoldOut);
        Currency.Object.SetActive(cardData.Currency.Length > 0);
        if (cardData.Currency.Length > 0) Currency.Art = cardData.Currency;
        BuyButtonText.Text = cardData.price;

        BuyButton.Interactable = !cardData.IsSoldOut;
        CollectLayer.SetActive(cardData.IsOwned);
        BuyButton.Object.SetActive(!cardData.IsOwned);
        // Set both ways, because Init may run again on the same card and a spinner of the earlier
        // pack must not stay.
        if (cardData.pkgId.Length > 0 && PaymentController.Instance.IsPaid(cardData.pkgId)) Utils.ShowSpinner(BuyButton.Object);
        else Utils.HideSpinner(BuyButton.Object, changeDisableState: false);
    }

    private void UpdateViewForSale()
    {
        // Ticks of an earlier offer would go on beside the new ones if Init ran twice.
        CancelAll();
        if (_cardData!.OfferLeft == null)
        {
            UpdateTimerViewStatus(false);
            return;
        }
        Schedule(OnTick, 1, 1);
        // The first scheduled tick comes later, so this one shows the time left at once.
        OnTick();
    }

    private void OnTick()
    {
        var timeLeft = LobbyEntries.Ask(_cardData!.OfferLeft);
        UpdateTimerViewStatus(timeLeft > 0);
        if (timeLeft > 0) OnSaleTimerUpdated(timeLeft);
    }

    protected virtual void UpdateTimerViewStatus(bool viewState) { }
    protected virtual void OnSaleTimerUpdated(long timeLeft) { }
}
