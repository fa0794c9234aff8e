/*
 * Fills a pack's card from its card data: SetupUI sets the struck-through amount and the tag, then
 * hands the pack to two layers that decide for themselves whether they have anything to show. A
 * fill switches parts off as well as on, so the card can be filled again for another pack. The
 * shimmer runs apart from this, and ends when the card is disabled.
 */
using System.Numerics;

namespace Duzu;

/// <summary>
/// The card of a pack: of coins, of cash, for beginners, and what else the catalogue sells. An offer shows the usual amount struck through, and how
/// long it lasts.
/// </summary>
public sealed class BuyPopupCardnew : ItemCard
{
    private const float AboveTag = 40, AboveEdge = 20;
    private const float ShimmerSize = 1.35f, ShimmerTime = .5f;

    [Bound] private SceneObject PayoutDiscountLayer = null!, OfferLayer = null!, OfferTimer = null!, shimmerRef = null!;
    [Bound] private Label CoinandCashPriceCrossed = null!, OfferTypeText = null!, TimerText = null!;
    [Bound] private BuyPopupStarterPackLayer StarterPackCard = null!;
    [Bound] private BuyPopupPromoPackLayer PromoPackCard = null!;
    private Tween? shimmer_;

    protected override void OnDisabled()
    {
        base.OnDisabled();
        EnableShimmer(false);
    }

    public void EnableShimmer(bool enable)
    {
        // A running tween is the only record that the shimmer is on. Asking for the state it's
        // already in changes nothing, so repeated calls don't start the movement anew.
        if (enable == (shimmer_ != null)) return;
        shimmer_?.Kill();
        shimmerRef.SetActive(enable);
        // The killed tween may have stopped at any size up to 1.35, so the picture goes back to
        // its own size before a new one starts.
        ItemImage.Frame.Scale = Vector2.One;
        shimmer_ = enable ? ItemImage.Frame.Scale(ShimmerSize, ShimmerTime).Ease(Ease.InOutSine).Yoyo() : null;
    }

    protected override void SetupUI(StoreFeatureCardData cardData)
    {
        base.SetupUI(cardData);
        PayoutDiscountLayer.SetActive(cardData.Usual.Length > 0);
        CoinandCashPriceCrossed.Text = cardData.Usual;
        OfferLayer.SetActive(cardData.Tag.Length > 0);
        if (cardData.Tag.Length > 0) OfferTypeText.UpdateTokenAndRefresh(cardData.Tag);
        ItemImage.Frame.OffsetMin = new(ItemImage.Frame.OffsetMin.X, cardData.Tag.Length > 0 ? AboveTag : AboveEdge);
        StarterPackCard.Init(cardData.Pack);
        PromoPackCard.Init(cardData.Pack);
    }

    protected override void UpdateTimerViewStatus(bool viewState) => OfferTimer.SetActive(viewState);

    protected override void OnSaleTimerUpdated(long timeLeft)
    {
        TimerText.Text = LobbyCard.TimeText(timeLeft);
        OfferTimer.GetComponent<Looks>()!.Set("red", timeLeft <= SaleConstant.WarningTime);
    }
}

/// <summary>What is in a pack besides the thing on its picture.</summary>
public sealed class BuyPopupStarterPackLayer : Component
{
    [Bound] private Label leftPriceText = null!, rightPriceText = null!;

    /// <summary>
    /// Without a config both amounts are 0, and the whole layer is hidden. Its own state is read
    /// from the labels, so they have to be set first.
    /// </summary>
    internal void Init(NewStoreConfig? config)
    {
        Show(leftPriceText, config, ItemTypes.Cash);
        Show(rightPriceText, config, ItemTypes.Chips);
        Object.SetActive(leftPriceText.Object.ActiveSelf || rightPriceText.Object.ActiveSelf);
    }

    private static void Show(Label label, NewStoreConfig? config, string kind)
    {
        // Amounts come as text. A missing or unreadable one counts as 0, which hides the label.
        var amount = config != null && long.TryParse(config.GrantItems.GetValueOrDefault(kind), out var granted) ? granted : 0;
        label.Object.SetActive(amount > 0);
        label.Text = $"{Utils.GetLocaleNumber(amount)} <sprite name=\"{(kind == ItemTypes.Cash ? "cash" : "coin")}\">";
    }
}

/// <summary>A pack's own picture, as soon as the server has sent it.</summary>
public sealed class BuyPopupPromoPackLayer : Component
{
    [Bound] private Picture AssetPlaceholder = null!;
    private string bundle_ = "";

    internal void Init(NewStoreConfig? config)
    {
        var bundle = config is { Type: ItemTypes.Promo } ? config.AssetBundleName : "";
        if (bundle == bundle_) return;
        // Noted before the request, because the answer is compared with it.
        bundle_ = bundle;
        AssetPlaceholder.Object.SetActive(false);
        if (bundle.Length > 0) SetBundleAsset(bundle);
    }

    private void SetBundleAsset(string bundle) => AssetBundleRequestController.Instance.RequestAsset<SkiaSharp.SKImage>(new()
    {
        name = bundle, type = AssetBundleType.GENERIC, version = 1,
    }, "picture", this, picture =>
    {
        // The card may have been given another pack while the picture was loading; a late answer
        // for the old one is dropped.
        if (bundle != bundle_) return;
        AssetPlaceholder.Image = picture;
        AssetPlaceholder.Object.SetActive(true);
    });
}
