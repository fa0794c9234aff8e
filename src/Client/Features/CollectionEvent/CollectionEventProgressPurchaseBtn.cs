using System.Globalization;

namespace Duzu;

/// <summary>More tokens for a clip or, in some events, for money.</summary>
public sealed class CollectionEventProgressPurchaseBtn : Component
{
    [Bound] private Label rewardAmount = null!, purchaseAmountText = null!, purchaseAmountCutText = null!, purchaseAmountOffer = null!;
    [Bound] private Picture Token = null!, adsImage = null!;
    [Bound] private SceneObject offerContainer = null!;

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
        purchaseAmountCutText.Object.SetActive(false);
        if (isSold) ShowPrice(Event.Config!.iapPack!);
        offerContainer.SetActive(isSold && Event.Config!.iapPack!.offerPercent.Length > 0);
    }

    private void ShowPrice(IapPack pack)
    {
        static string Price(string pack, double[] prices) => Utils.GetPriceText(pack, [.. prices.Select(price => price.ToString(CultureInfo.InvariantCulture))]);
        purchaseAmountText.Text = Price(pack.pkgId, pack.prices);
        purchaseAmountCutText.Object.SetActive(pack.cutPrice != null);
        if (pack.cutPrice is { } before) purchaseAmountCutText.Text = $"<s>{Price(pack.cutPkgId, before)}</s>";
        purchaseAmountOffer.UpdateTokenAndRefresh("NUM_PER_OFF", new Dictionary<string, string> { ["NUM"] = pack.offerPercent });
    }

    private void OnClick()
    {
        SoundManager.Instance.PlayClickSound();
        Event.OnPurchaseClick();
    }
}
