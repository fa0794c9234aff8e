using System.Numerics;

namespace Duzu;

/// <summary>A card of the store: what it is, and what it costs.</summary>
public sealed class ItemCard : Component
{
    private const float AboveTag = 36, AboveEdge = 20;
    private const float ShimmerSize = 1.35f, ShimmerTime = .5f;

    [Bound] private ItemWindow Window = null!;
    [Bound] private SceneObject Pack = null!, PayoutDiscountLayer = null!, TriangleDiscountLayer = null!, OfferLayer = null!, CollectLayer = null!, OfferTimer = null!;
    [Bound] private Picture ItemImage = null!, Currency = null!;
    [Bound] private Label ItemName = null!, CoinandCashPriceCrossed = null!, BuyButtonText = null!, ExtraDiscountAmount = null!, OfferTypeText = null!, TimerText = null!;
    [Bound] private Button BuyButton = null!;
    private StoreGoods? goods_;
    private Tween? shimmer_;

    public string PackageId => goods_?.PackageId ?? "";

    protected override void OnCreated()
    {
        BuyButton.Clicked += () => Press(OnBuyButtonClickItems);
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

    private void OnBuyButtonClickItems(StoreGoods goods)
    {
        TW.StatsController.CountV2("button", 1, "store", "", goods.PackageId);
        if (goods.PackageId.Length > 0) Utils.ShowSpinner(BuyButton.Object);
        goods.Buy(BuyButton);
    }

    private void OnPurchase(string pack, bool isBought)
    {
        if (pack == PackageId) Utils.HideSpinner(BuyButton.Object);
    }

    public void EnableShimmer(bool isOn)
    {
        if (isOn == (shimmer_ != null)) return;
        shimmer_?.Kill();
        ItemImage.Frame.Scale = Vector2.One;
        shimmer_ = isOn ? ItemImage.Frame.Scale(ShimmerSize, ShimmerTime).Ease(Ease.InOutSine).Yoyo() : null;
    }

    private void Press(Action<StoreGoods> answer)
    {
        if (goods_ is not { } goods) return;
        SoundManager.Instance.PlaySound(SOUNDS.CLICK_1, SOUNDPOOL.COMMON);
        answer(goods);
    }

    public void Show(StoreGoods goods)
    {
        goods_ = goods;
        var isThing = goods.Kind.Length > 0;
        Window.Object.SetActive(isThing);
        Pack.SetActive(!isThing);
        if (isThing) Window.Show(goods.Kind, goods.Picture, goods.Rarity, isStill: true);
        else ItemImage.Art = goods.Picture;
        ItemName.Text = goods.Name;
        PayoutDiscountLayer.SetActive(goods.Usual.Length > 0);
        CoinandCashPriceCrossed.Text = goods.Usual;
        TriangleDiscountLayer.SetActive(goods.Badge.Length > 0);
        ExtraDiscountAmount.Text = goods.Badge;
        var tag = goods.IsSoldOut ? "STORE_SOLD_OUT" : goods.Tag;
        OfferLayer.SetActive(tag.Length > 0);
        if (tag.Length > 0) OfferTypeText.UpdateTokenAndRefresh(tag);
        ItemImage.Frame.OffsetMin = new(ItemImage.Frame.OffsetMin.X, tag.Length > 0 ? AboveTag : AboveEdge);
        foreach (var picture in Window.Object.GetComponentsInChildren<Picture>(true)) picture.Greyscale = goods.IsSoldOut;
        BuyButton.Interactable = !goods.IsSoldOut;
        CollectLayer.SetActive(goods.IsOwned);
        BuyButton.Object.SetActive(!goods.IsOwned);
        if (goods.PackageId.Length > 0 && PaymentController.Instance.IsPaid(goods.PackageId)) Utils.ShowSpinner(BuyButton.Object);
        else Utils.HideSpinner(BuyButton.Object, changeDisableState: false);
        CancelAll();
        if (goods.Wait != null || goods.OfferLeft != null) Schedule(UpdateOfferTimer, 1, 1);
        UpdateOfferTimer();
    }

    private void UpdateOfferTimer()
    {
        var left = LobbyEntries.Ask(goods_!.Wait);
        var currency = left > 0 ? "Art/clock" : goods_.Currency;
        Currency.Object.SetActive(currency.Length > 0);
        if (currency.Length > 0) Currency.Art = currency;
        var offerLeft = LobbyEntries.Ask(goods_.OfferLeft);
        OfferTimer.SetActive(offerLeft > 0);
        if (offerLeft > 0) TimerText.Text = LobbyCard.TimeText(offerLeft);
        OfferTimer.GetComponent<Looks>()!.Set("red", offerLeft <= SaleConstant.WarningTime);
        BuyButtonText.Text = left > 0 ? LobbyCard.TimeText(left) : goods_.Price;
    }
}
