/*
 * Shows one offer of the store and passes taps on to it. Init has to come first: it keeps the
 * data, draws the fixed parts in SetupUI and starts the countdowns in UpdateViewForSale, which
 * OnDisabled stops. Taps go through Press, and buying itself is left to the OnCardClicked of the
 * data. A spinner covers the button from the tap until the payment event for the same pack
 * arrives.
 */
using System.Numerics;

namespace Duzu;

/// <summary>A card of the store: what it is, and what it costs.</summary>
public sealed class ItemCard : Component
{
    private const float AboveTag = 36, AboveEdge = 20;
    private const float ShimmerSize = 1.35f, ShimmerTime = .5f;

    [Bound] private ItemWindow Window = null!;
    [Bound] private SceneObject CardUIHolder = null!, PayoutDiscountLayer = null!, TriangleDiscountLayer = null!, OfferLayer = null!, CollectLayer = null!, OfferTimer = null!;
    [Bound] private Picture ItemImage = null!, Currency = null!;
    [Bound] private Label ItemName = null!, CoinandCashPriceCrossed = null!, BuyButtonText = null!, ExtraDiscountAmount = null!, OfferTypeText = null!, TimerText = null!;
    [Bound] private Button BuyButton = null!;
    private StoreFeatureCardData? _cardData;
    /// <summary>
    /// Null while the picture is still; EnableShimmer tells from this whether it runs.
    /// </summary>
    private Tween? shimmer_;

    public string PackageId => _cardData?.pkgId ?? "";

    protected override void OnCreated()
    {
        BuyButton.Clicked += () => Press(OnBuyButtonClickItems);
        // A tap beside the button opens the details if the goods have any, and otherwise buys,
        // unless they are owned or sold out. The button itself goes straight to buying.
        GetComponent<Button>()!.Clicked += () => Press(goods =>
        {
            if (goods.Show != null) goods.Show();
            else if (goods is { IsOwned: false, IsSoldOut: false }) OnBuyButtonClickItems(goods);
        });
    }

    protected override void OnEnabled() => PaymentController.Instance.OnPackPurchaseComplete += OnPurchase;

    protected override void OnDisabled()
    {
        if (PaymentController.NullableInstance is { } payments) payments.OnPackPurchaseComplete -= OnPurchase;
        CancelAll();
        EnableShimmer(false);
    }

    private void OnBuyButtonClickItems(StoreFeatureCardData goods)
    {
        TW.StatsController.CountV2("button", 1, "store", "", goods.pkgId);
        // Goods without a pack id get no spinner, as no payment event would come to take it away.
        if (goods.pkgId.Length > 0)
        {
            TW.StatsController.CountV2("purchase", 1, "pack_click", goods.pkgId, BuyButtonText.Text);
            Utils.ShowSpinner(BuyButton.Object);
        }
        goods.OnCardClicked(BuyButton);
    }

    private void OnPurchase(string pack, bool isBought)
    {
        // Each card hears of each purchase, so it compares the id. The spinner goes even when
        // nothing was bought, so that the player can try again.
        if (pack == PackageId) Utils.HideSpinner(BuyButton.Object);
    }

    public void EnableShimmer(bool isOn)
    {
        // Asking for the present state changes nothing; a second tween on the same picture would
        // otherwise run beside the first.
        if (isOn == (shimmer_ != null)) return;
        shimmer_?.Kill();
        // A killed tween can leave the picture at any size between 1 and 1.35.
        ItemImage.Frame.Scale = Vector2.One;
        shimmer_ = isOn ? ItemImage.Frame.Scale(ShimmerSize, ShimmerTime).Ease(Ease.InOutSine).Yoyo() : null;
    }

    private void Press(Action<StoreFeatureCardData> answer)
    {
        // Before Init there is nothing to answer with, so the tap is dropped without a sound.
        if (_cardData is not { } goods) return;
        SoundManager.Instance.PlaySound(SOUNDS.CLICK_1, SOUNDPOOL.COMMON);
        answer(goods);
    }

    public void Init(StoreFeatureCardData cardData)
    {
        _cardData = cardData;
        SetupUI(cardData);
        UpdateViewForSale();
    }

    private void SetupUI(StoreFeatureCardData cardData)
    {
        // Goods with a Kind are drawn by the item window, with their rarity; the others, such as
        // plain packs, are a single picture.
        var isThing = cardData.Kind.Length > 0;
        Window.Object.SetActive(isThing);
        CardUIHolder.SetActive(!isThing);
        if (isThing) Window.Show(cardData.Kind, cardData.Picture, cardData.Rarity, isStill: true);
        else ItemImage.Art = cardData.Picture;
        ItemName.Text = cardData.title;
        PayoutDiscountLayer.SetActive(cardData.Usual.Length > 0);
        CoinandCashPriceCrossed.Text = cardData.Usual;
        TriangleDiscountLayer.SetActive(cardData.Badge.Length > 0);
        ExtraDiscountAmount.Text = cardData.Badge;
        // Sold out takes the place of whatever tag the goods have, as there is one label for both.
        var tag = cardData.IsSoldOut ? "STORE_SOLD_OUT" : cardData.Tag;
        OfferLayer.SetActive(tag.Length > 0);
        if (tag.Length > 0) OfferTypeText.UpdateTokenAndRefresh(tag);
        // The lower edge of the picture moves up from 20 to 36 when there is a tag, to leave room
        // for it; the left edge stays.
        ItemImage.Frame.OffsetMin = new(ItemImage.Frame.OffsetMin.X, tag.Length > 0 ? AboveTag : AboveEdge);
        foreach (var picture in Window.Object.GetComponentsInChildren<Picture>(true)) picture.Greyscale = cardData.IsSoldOut;

        BuyButton.Interactable = !cardData.IsSoldOut;
        CollectLayer.SetActive(cardData.IsOwned);
        BuyButton.Object.SetActive(!cardData.IsOwned);
        // A card drawn again during a payment gets its spinner back. Otherwise it is hidden
        // without touching the button's lock, which was set a few steps above for goods that are
        // sold out.
        if (cardData.pkgId.Length > 0 && PaymentController.Instance.IsPaid(cardData.pkgId)) Utils.ShowSpinner(BuyButton.Object);
        else Utils.HideSpinner(BuyButton.Object, changeDisableState: false);
    }

    private void UpdateViewForSale()
    {
        // A card can be filled again with other goods; the timer of the earlier ones would go on
        // beside the new one.
        CancelAll();
        // Ticks are needed just where something counts down; other cards are drawn once by the
        // call below.
        if (_cardData is { Wait: not null } or { OfferLeft: not null }) Schedule(UpdateOfferTimer, 1, 1);
        UpdateOfferTimer();
    }

    private void UpdateOfferTimer()
    {
        SetPriceText();
        var timeLeft = LobbyEntries.Ask(_cardData!.OfferLeft);
        UpdateTimerViewStatus(timeLeft > 0);
        if (timeLeft > 0) OnSaleTimerUpdated(timeLeft);
    }

    private void SetPriceText()
    {
        // While the goods have to be waited for, a clock and the time left stand where currency
        // and price would be; at 0 the price returns with the next tick.
        var left = LobbyEntries.Ask(_cardData!.Wait);
        var currency = left > 0 ? "Art/clock" : _cardData.Currency;
        Currency.Object.SetActive(currency.Length > 0);
        if (currency.Length > 0) Currency.Art = currency;
        BuyButtonText.Text = left > 0 ? LobbyCard.TimeText(left) : _cardData.price;
    }

    private void UpdateTimerViewStatus(bool viewState) => OfferTimer.SetActive(viewState);

    private void OnSaleTimerUpdated(long timeLeft)
    {
        TimerText.Text = LobbyCard.TimeText(timeLeft);
        // Set at each tick, so the red look comes by itself when the time left falls to
        // WarningTime, and goes again if the card gets a longer offer.
        OfferTimer.GetComponent<Looks>()!.Set("red", timeLeft <= SaleConstant.WarningTime);
    }
}
