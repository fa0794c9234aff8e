/*
 * Shows one offer for more tokens on a button and hands a click to the event controller. Init
 * keeps the offer and fills the labels, with ShowPrice adding the money part when there is a pack.
 * SetAdsAvailability runs at the end of Init and repeatedly while the component is enabled, and
 * reads the kept offer to decide whether the button can be pressed.
 */
using System.Globalization;

namespace Duzu;

/// <summary>A pack or a clip that brings more tokens, and how many.</summary>
public sealed record CollectionEventPurchaseViewInfo(PurchaseType Type, int Progress)
{
    /// <summary>The placement of the clip; empty when money is asked.</summary>
    public string adsPlacementId { get; init; } = "";
    public IapPack? iapPack { get; init; }
}

/// <summary>A button that brings more tokens for a clip or, in some events, for money.</summary>
public sealed class CollectionEventProgressPurchaseBtn : Component
{
    [Bound] private Label rewardAmount = null!, purchaseAmountText = null!, purchaseAmountCutText = null!, purchaseAmountOffer = null!;
    [Bound] private Picture Token = null!, adsImage = null!;
    [Bound] private SceneObject offerContainer = null!;
    /// <summary>
    /// Null until Init and while the button is hidden. SetAdsAvailability then leaves the button
    /// pressable, as it does for an offer that isn't a clip.
    /// </summary>
    private CollectionEventPurchaseViewInfo? _purchaseViewInfo;

    private static CollectionEventController Event => CollectionEventController.Instance;

    /// <summary>
    /// A clip can arrive or run out while the button is on screen, so one check in Init isn't
    /// enough.
    /// </summary>
    protected override void OnEnabled() => Schedule(SetAdsAvailability, 0, 1);
    protected override void OnDisabled() => CancelAll();

    /// <param name="info">The offer that the button shows; null hides it.</param>
    public void Init(CollectionEventPurchaseViewInfo? info)
    {
        _purchaseViewInfo = info;
        Object.SetActive(info != null);
        // Hiding is expected once progress can be shown and no tier is left, so that case isn't
        // counted. With tiers still to complete, or with progress that can't be shown, a missing
        // offer is reported.
        if (info == null && (!Event.canShowProgress || Event.Progress.HasTiersToComplete))
            TW.StatsController.CountV2("debug", 1, "collectionEvent", "purchaseUIHid", $"{Event.canShowProgress}_{Event.Progress.HasTiersToComplete}",
                $"{Event.Model.purchaseType}");
        if (info == null) return;
        (rewardAmount.Text, Token.Art) = ($"+{info.Progress}", Event.TokenArt);
        adsImage.Object.SetActive(info.iapPack == null);
        purchaseAmountText.Object.SetActive(info.iapPack != null);
        purchaseAmountCutText.Object.SetActive(info.iapPack?.cutPrice != null);
        offerContainer.SetActive(info.iapPack is { offerPercent.Length: > 0 });
        if (info.iapPack is { } pack) ShowPrice(pack);
        SetAdsAvailability();
    }

    /// <summary>Shows whether there is a clip.</summary>
    private void SetAdsAvailability() =>
        GetComponent<Button>()!.Interactable = _purchaseViewInfo is not { Type: PurchaseType.ADS } info
            || AdsController.Instance.IsVideoAvailable(info.adsPlacementId);

    private void ShowPrice(IapPack pack)
    {
        // The invariant culture keeps the point in decimals whatever the device's language: 4.99
        // becomes "4.99", not "4,99".
        static string Price(string pack, double[] prices) =>
            Utils.GetPriceText(pack, [.. prices.Select(price => price.ToString(CultureInfo.InvariantCulture))]);
        purchaseAmountText.Text = Price(pack.pkgId, pack.prices);
        if (pack.cutPrice is { } before) purchaseAmountCutText.Text = $"<s>{Price(pack.cutPkgId, before)}</s>";
        purchaseAmountOffer.UpdateTokenAndRefresh("NUM_PER_OFF", ("NUM", pack.offerPercent));
    }

    private void OnClick()
    {
        SoundManager.Instance.PlayClickSound();
        Event.OnPurchaseClick();
    }
}
