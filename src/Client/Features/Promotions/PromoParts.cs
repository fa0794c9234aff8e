namespace Duzu;

/// <summary>A sale on a promotion: how much more there is for the money, and until when.</summary>
public sealed class PromoSale : Component, IPromoPart
{
    [Bound] private Label Percent = null!, SaleText = null!;
    [Bound] private OfferClock Clock = null!;
    [Bound] private Picture contentImage = null!;

    public void Show(PromoData promo)
    {
        if (Promotions.SmallestPack(promo.sale) is not { } pack) return;
        var isCash = promo.sale == ItemTypes.Cash;
        Percent.Text = $"+{pack.salePercent}%";
        contentImage.Art = isCash ? "Art/cash-large" : "Art/coins-huge";
        SaleText.UpdateTokenAndRefresh(isCash ? "PROMO_SALE_CASH_TEXT" : "PROMO_SALE_COINS_TEXT", ("NUM", $"{pack.salePercent}%"));
        Clock.Count(() => pack.SecondsLeft, GetComponent<PopupComponent>()!.HidePopup);
    }
}
