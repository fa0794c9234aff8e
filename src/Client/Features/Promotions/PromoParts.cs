namespace Duzu;

/// <summary>One precious thing for money, in full size, as long as it's sold.</summary>
public sealed class LegendaryPromoPopup : Component, IPromoPart
{
    [Bound] private Picture Thing = null!;
    [Bound] private Label Name = null!;
    [Bound] private OfferClock Clock = null!;
    [Bound] private OfferButton BuyButton = null!;
    [Bound] private FakeSaleCounterView fakeSaleCounterView = null!;
    private string pack_ = "";
    private TokkaraPassReward? reward_;

    public void Show(PromoData promo)
    {
        if (Promotions.PackOf(promo) is not { } pack || StoreController.CardOf(pack) is not { } card) return;
        (pack_, reward_) = (pack.Pkg_Id, new(Enum.Parse<TokkaraPassReward.RewardType>(card.Kind), card.assetId, 1));
        Thing.Art = RewardRendererHelper.GetRenderValues(reward_).Art;
        Name.Text = BundleItemCard.Describe(reward_);
        BuyButton.Set(pack.Pkg_Id, pack.Price, "legendaryPromoPopup");
        fakeSaleCounterView.Init(StoreController.Instance.GetItemViewMeta(pack.Type, pack.Pkg_Id)?.SaleMeta);
        Clock.Count(() => StoreController.Instance.SecondsLeft(pack), Close);
    }

    protected override void OnEnabled() => PaymentController.Instance.OnPackPurchaseComplete += OnPurchase;

    protected override void OnDisabled()
    {
        if (PaymentController.NullableInstance is { } payments) payments.OnPackPurchaseComplete -= OnPurchase;
    }

    private void OnPurchase(string pack, bool isBought)
    {
        if (isBought && pack == pack_) Close();
    }

    private void Close() => GetComponent<PopupComponent>()!.HidePopup();
    private void OnPreview() => RewardPreviewHandler.TryShowPreview(reward_!);
}

/// <summary>How much more there is for the money, and until when.</summary>
public sealed class PromoSale : Component, IPromoPart
{
    [Bound] private Label Percent = null!, SaleText = null!;
    [Bound] private OfferClock Clock = null!;
    [Bound] private Picture Heap = null!;

    public void Show(PromoData promo)
    {
        if (Promotions.SmallestPack(promo.sale) is not { } pack) return;
        var isCash = promo.sale == ItemTypes.Cash;
        Percent.Text = $"+{pack.salePercent}%";
        Heap.Art = isCash ? "Art/cash-large" : "Art/coins-huge";
        SaleText.UpdateTokenAndRefresh(isCash ? "PROMO_SALE_CASH_TEXT" : "PROMO_SALE_COINS_TEXT", new Dictionary<string, string> { ["NUM"] = $"{pack.salePercent}%" });
        Clock.Count(() => pack.SecondsLeft, GetComponent<PopupComponent>()!.HidePopup);
    }
}
