namespace Duzu;

public partial class ComponentHolder
{
    [Bound] public EPPTooltip InGameBuyEPPToolTip = null!;
}

/// <summary>
/// A newcomer's offer at the player's own seat: once in an online game it slides in while others play, and it's gone when the
/// player's own turn begins.
/// </summary>
public sealed class EPPTooltip : Component
{
    private const float SlideTime = .4f, stayDuration = 8, Aside = 2000;
    /// <summary>Who has hardly begun is left alone.</summary>
    private const int FirstGames = 3;

    [Bound] private Frame eppTooltipRect = null!;
    [Bound] private Label Plate = null!, purchaseText = null!;
    [Bound] private SceneObject Items = null!;
    [Bound] private BundleItemCard Item = null!;
    [Bound] private Button buyButton = null!;
    private ComponentHolder holder_ = null!;
    private Offer? offer_;
    private bool wasShown_;

    private sealed record Offer(string PackageId, string Title, IEnumerable<TokkaraPassReward> Items, string Price, Action Buy);

    /// <summary>As long as there is one, single packs aren't offered at the table.</summary>
    public static bool HasOffer => FindOffer() != null;

    private static Offer? FindOffer()
    {
        var packs = EarlyPayerIapController.Instance;
        if (UserController.GetCurrentUser() is not { GamesPLayed: > FirstGames }) return null;
        if (packs.NudgePack is { } nudge)
            return new(nudge.pkgId, "SPECIAL_OFFER_TOKEN", packs.FetchIAPrewards()[nudge.pkgId], BundleController.PriceOf(nudge.pkgId, [.. nudge.prices]),
                () => PaymentController.Instance.Purchase(nudge.pkgId, "newPlayerEarlyRewardGrant"));
        return EppLobbyAutoShow.Pack is { } pack
            ? new(pack.PackageId, BundleController.TitleOf(pack), pack.Items.Shown(), BundleController.PriceOf(pack), () => BundleDovoredozPopup_v2.Show(pack))
            : null;
    }

    protected override void OnCreated() => holder_ = Object.GetComponentInParent<ComponentHolder>()!;

    protected override void OnFrame()
    {
        var game = GameController.Instance.Game is { IsOfflineGame: false, IsGameOver: false, MyIndex: >= 0 } online ? online : null;
        if (game == null) wasShown_ = false;
        if (game == null || game.CurrentIndex == game.MyIndex) eppTooltipRect.Object.SetActive(false);
        else if (!wasShown_ && game.CurrentIndex >= 0 && StoreController.Instance.gameIapNudgeConfig.MaxCount > 0 && FindOffer() is { } offer) Show(offer);
    }

    private void Show(Offer offer)
    {
        (offer_, wasShown_) = (offer, true);
        Plate.UpdateTokenAndRefresh(offer.Title);
        BundleItemCard.Fill(Item, Items, offer.Items);
        var timesBought = GetEPPPurchaseAmt(offer.PackageId);
        purchaseText.Object.SetActive(timesBought > 0);
        purchaseText.UpdateTokenAndRefresh("EPP_PURCHASE_TEXT",
            new Dictionary<string, string> { ["NUM"] = Utils.GetLocaleNumber(timesBought, compress: false) });
        buyButton.Label!.Text = offer.Price;
        TW.StatsController.CountV2("popup", 1, "eppTooltip", "enabled", offer.PackageId);
        PlayTooltipAnimation();
    }

    /// <summary>How often it has been bought, by whomever, or what the server wants to be said of that.</summary>
    private static long GetEPPPurchaseAmt(string pack) =>
        EarlyPayerIapController.Instance.nudgeConfig is { } config
            ? EPPTooltipPurchases.Today(config)
            : BundleController.Instance.GetBundlePackMetaDataForPackageId(pack)?.timesBought ?? 0;

    private void StopTooltipAnimation() => Tweens.Kill(eppTooltipRect);

    private void PlayTooltipAnimation()
    {
        StopTooltipAnimation();
        Arrange(isBroad: holder_.InGameHudComponent.Layout.PlaceAtOwnSeat(eppTooltipRect));
        var home = eppTooltipRect.AnchoredPosition;
        eppTooltipRect.Object.SetActive(true);
        UiAnimations.SlideInThenOut_BasedOnAnchoreedPos(eppTooltipRect, home with { X = home.X - Aside }, home, SlideTime, stayDuration).OnComplete(Hide);
    }

    private void Arrange(bool isBroad)
    {
        const float title = 44, count = 36, gap = 10;
        var top = purchaseText.Object.ActiveSelf ? title + count + gap : title + gap;
        if (isBroad)
        {
            Plate.Frame.Put(0, 0, 500, title);
            purchaseText.Frame.Put(0, title, 558, count);
            Items.Frame.Put(0, top, 558, 236 - top);
            buyButton.Frame.Put(0, 246, 558, 90);
        }
        else
        {
            Items.Frame.Put(0, 0, 560, 172);
            Plate.Frame.Put(584, 0, 220, title);
            purchaseText.Frame.Put(584, title, 280, count);
            buyButton.Frame.Put(584, 84, 280, 88);
        }
    }

    private void Hide() => eppTooltipRect.Object.SetActive(false);

    private void OnBuyClicked()
    {
        if (offer_ is not { } offer || Utils.CheckAndShowOfflinePopup()) return;
        SoundManager.Instance.PlayClickSound();
        TW.StatsController.CountV2("button", 1, "eppTooltip", "buy", offer.PackageId);
        Hide();
        offer.Buy();
    }
}
