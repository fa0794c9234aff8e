namespace Duzu;

/// <summary>Shows the store's bundles that are there only for a while.</summary>
public sealed class BundleSalePopupAutoShow() : OfferAutoShow(POPUPS.BUNDLE_DOVOREDOZ_POPUP_V2, "bundlepopup", 402)
{
    private const int FromLevel = 3;

    private static bool CanShowSalePopup(bool byPassCondition) =>
        UserController.GetCurrentUser() is { Level: >= FromLevel } && BundleController.Instance.CanShowSalePopup(byPassCondition);

    protected override bool IsThere() => CanShowSalePopup(byPassCondition: false);
    protected override bool IsThereBetweenGames() => CanShowSalePopup(byPassCondition: true);

    protected override SceneObject? Create(string source)
    {
        if (BundleController.Instance.CurrentEligiblePopup is not { } pack) return null;
        BundleController.MarkPopupShownForBundleId(pack.BundleId);
        BundleController.Instance.ResetCurrentPopupData();
        if (BundleDovoredozPopup_v2.Create(pack) is not { } popup) return null;
        popup.GetComponent<BundleDovoredozPopup_v2>()!.triggerPurchaseOnSameScreen = source != InLobby;
        var isNew = ExperimentController.Variant(ExperimentNames.BUNDLE_SALE_POPUP_V2) > 1;
        popup.GetComponent<PopupComponent>()!.setTrackingData(new("popup", 1, isNew ? "bundle_popup_v2" : "bundle_popup",
            source == InLobby ? null : source, null, pack.BundleId, null));
        return popup;
    }
}

/// <summary>Shows small packs to players who have never paid.</summary>
public sealed class EppLobbyAutoShow() : OfferAutoShow(POPUPS.NEWPLAYER_IAP_POPUP, "earlyPayer", 406)
{
    /// <summary>The bundle that newcomers can have besides the small packs; null for none.</summary>
    internal static BundlePackData? Pack =>
        new[] { "starter", "first" }.SelectMany(BundleController.Instance.At).FirstOrDefault(BundleController.Instance.CanBuy);

    /// <summary>Does nothing: this offer is always the first that is asked.</summary>
    public override void SetIapPopupPriority(int priority) { }

    protected override bool IsThere() => EarlyPayerIapController.Instance.canShowIAP;
    protected override bool TakesTurns => false;

    protected override SceneObject? Create(string source)
    {
        var popup = NewPlayerIapPopup.Create(popup => popup.Initialize(source));
        EarlyPayerIapController.Instance.CountShown();
        return popup;
    }
}
