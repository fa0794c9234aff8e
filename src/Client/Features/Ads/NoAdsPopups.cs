/*
 * Two popups that NoAdsController.Offer shows around a clip between games. The first sells the
 * first pack with an end and closes itself once that purchase is done. The second only records
 * whether the player agreed to a clip; Offer reads this after the popup has ended and starts the
 * clip itself.
 */
namespace Duzu;

/// <summary>Time without clips between games, for money. Whoever closes it goes on.</summary>
public sealed class NoAdsIapPopup : PopupBase, IPopupEnable, IPopupDisable
{
    [Bound] private Button IapButton = null!;

    private static NoAdsPack? Pack => NoAdsController.Instance.FirstPack;

    public void OnPopupEnable()
    {
        PaymentController.Instance.OnPackPurchaseComplete += onPackPurchaseCompleted;
        if (Pack is { } pack) IapButton.Label!.UpdateTextAndRefresh($"{NoAdsController.NameOf(pack)} · {BundleController.PriceOf(pack.pkgId, pack.price)}");
    }

    public void OnPopupDisable()
    {
        // Has to undo the subscription made on enabling, or a later showing would react twice. The
        // controller may already be gone.
        if (PaymentController.NullableInstance is { } payments) payments.OnPackPurchaseComplete -= onPackPurchaseCompleted;
    }

    private void OnBuyButtonClickItem() => PaymentController.Instance.Purchase(Pack!.pkgId, "noAdsIapPopup");

    private void onPackPurchaseCompleted(string pack, bool isDone)
    {
        // Purchases of other packs, and failed ones, leave the popup open.
        if (isDone && pack == Pack?.pkgId) Hide();
    }
}

/// <summary>One clip now, and no more until the next login.</summary>
public sealed class NoAdsEnhancementPopup : PopupBase
{
    public bool HasWatched { get; private set; }

    private void OnAdsButtonClicked()
    {
        // Set before hiding, because Offer reads it as soon as the popup is over. It means agreed,
        // not yet watched.
        HasWatched = true;
        Hide();
    }
}

public static partial class POPUPS
{
    public static readonly int NO_ADS_IAP_POPUP = Add("Popups/Common/NoAdsIapPopup");
    public static readonly int NO_ADS_ENHANCEMENT_POPUP = Add("Popups/Common/NoAdsEnhancementPopup");
}
