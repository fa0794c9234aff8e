namespace Duzu;

/// <summary>More tokens for a clip or, in some events, for money.</summary>
public sealed class CollectionEventProgressPurchaseBtn : Component
{
    [Bound] private Label rewardAmount = null!, purchaseAmountText = null!;
    [Bound] private Picture Token = null!, adsImage = null!;

    private static CollectionEventController Event => CollectionEventController.Instance;

    public void Refresh()
    {
        var type = Event.CurrentPurchaseType;
        Object.SetActive(type != PurchaseType.NONE);
        if (type == PurchaseType.NONE) return;
        var isSold = type == PurchaseType.MONEY;
        (rewardAmount.Text, Token.Art) = ($"+{(isSold ? Event.Config!.iapPack!.progressCount : Event.Config!.adsPack!.progressCount)}", Event.TokenArt);
        adsImage.Object.SetActive(!isSold);
        purchaseAmountText.Object.SetActive(isSold);
        if (isSold) purchaseAmountText.Text = Utils.GetPriceText(Event.Config!.iapPack!.pkgId, [.. Event.Config.iapPack.prices.Select(price => price.ToString(System.Globalization.CultureInfo.InvariantCulture))]);
    }

    private void OnClick()
    {
        SoundManager.Instance.PlayClickSound();
        Event.OnPurchaseClick();
    }
}
