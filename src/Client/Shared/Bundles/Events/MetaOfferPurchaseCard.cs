namespace Duzu;

/// <summary>An offer within an event's own popup that helps with it, at the right moment.</summary>
public sealed class MetaOfferPurchaseCard : Component
{
    private const float Beat = 1, jumpOffsetY = 12, jumpDuration = .6f;
    private const int MostItems = 3;

    [Bound] private Frame animatedRoot = null!;
    [Bound] private SceneObject badgeRoot = null!, pointer = null!;
    [Bound] private Label badgeText = null!, eventDescriptionText = null!;
    [Bound] private MetaOfferPurchaseButtonView purchaseButtonView = null!;
    [Bound] private SceneObject comboItemContainer = null!;
    /// <summary>Shown in place of the bundle's things where only the event's own tokens are to be seen.</summary>
    [Bound] private BundleMetaOfferItem featureTokenStackRoot = null!;
    [Bound] private BundleItemCard comboItem = null!;
    [Bound] private OfferClock timerText = null!;
    private BundlePackData? pack_;

    /// <summary>The event, as servers call it: "tokkaraPass".</summary>
    public string Feature { get; set; } = "";
    /// <summary>The source of a purchase for statistics. With a source a press buys the bundle; without one it lists all offers of the event.</summary>
    public string Source { get; set; } = "";

    protected override void OnEnabled() => Schedule(Refresh, 0, Beat);

    protected override void OnDisabled()
    {
        CancelAll();
        Hide();
    }

    private void Refresh()
    {
        var offers = MetaOffersController.Instance;
        var pack = offers.ShouldShowFeatureOffer(Feature) ? offers.GetPrimaryActiveFeaturePack(Feature) : null;
        if (pack == pack_) return;
        if (pack == null) Hide();
        else Bind(pack, offers.GetActiveFeatureConfig(Feature)?.CTA);
    }

    private void Hide()
    {
        pack_ = null;
        StopIdleAnimation();
        animatedRoot.Object.SetActive(false);
    }

    private void Bind(BundlePackData pack, MetaOffersDocument.Look? look)
    {
        pack_ = pack;
        animatedRoot.Object.SetActive(true);
        ConfigureBadge(look);
        purchaseButtonView.ConfigurePrice(pack, look?.price.mode ?? "");
        ConfigureItems(pack, look == null || look.showBundleItems);
        timerText.Count(() => BundleController.Instance.SecondsLeft(pack), Hide);
        PlayIdleAnimation();
        MetaOffersController.TrackOfferStat("button_state", "cta_visible", Feature, "");
    }

    private void PlayIdleAnimation()
    {
        StopIdleAnimation();
        UiAnimations.PlayBounceRoutine(animatedRoot, jumpOffsetY, jumpDuration);
    }

    private void StopIdleAnimation()
    {
        Tweens.Kill(animatedRoot);
        animatedRoot.AnchoredPosition = default;
    }

    private void ConfigureBadge(MetaOffersDocument.Look? look)
    {
        // Nobody reads the name of a text that isn't known.
        badgeRoot.SetActive(TWLanguageManager.Instance.ContainsToken(look?.badgeTextToken));
        badgeText.UpdateTokenAndRefresh(look?.badgeTextToken ?? "");
        pointer.SetActive(look?.showPointer == true);
    }

    private void ConfigureItems(BundlePackData pack, bool showBundleItems)
    {
        var progress = pack.Items.Find(MetaOffersController.IsProgress);
        comboItemContainer.SetActive(showBundleItems);
        var isOfDays = progress?.Type == MetaOffersController.WeeklyEventDayCompletionType;
        // Finished stages have no picture of their own: words stand there.
        featureTokenStackRoot.Object.SetActive(!showBundleItems && progress != null && !isOfDays);
        if (showBundleItems) BundleItemCard.Fill(comboItem, comboItemContainer, pack.Items.Take(MostItems).Shown());
        else if (progress != null) featureTokenStackRoot.Init(progress);
        eventDescriptionText.Object.SetActive(isOfDays && !showBundleItems);
        if (isOfDays && MetaOffersController.ProviderOf(Feature) is IMetaOfferDayStateProvider provider
            && provider.GetMetaOfferPurchaseDescription(progress!.Quantity) is var what)
            eventDescriptionText.UpdateTokenAndRefresh(what.Token, what.Arguments);
    }

    private void OnPurchaseClick()
    {
        SoundManager.Instance.PlayClickSound();
        if (pack_ == null || Utils.CheckAndShowOfflinePopup()) return;
        MetaOffersController.TrackOfferStat("button", "cta_click", Feature, "");
        if (Source.Length > 0) PaymentController.Instance.Purchase(pack_.PackageId, Source);
        else ActionShowMetaOffersPopup.Create(Feature).RunAction();
    }
}

/// <summary>What the offer's button says: the price, the price beside the usual one struck through, or only a word.</summary>
public sealed class MetaOfferPurchaseButtonView : Component
{
    private const string PriceModeFinalOnly = "final_only", PriceModeFinalWithStrike = "final_with_strike", PriceModeNone = "none";

    [Bound] private SceneObject SinglePriceRoot = null!, DiscountPriceRoot = null!, CtaRoot = null!;
    [Bound] private Label PurchaseAmountText = null!, DiscountFinalPriceText = null!, DiscountCutPriceText = null!;

    /// <param name="pack">The bundle that is sold.</param>
    /// <param name="mode">As servers call it; empty for the price alone.</param>
    public void ConfigurePrice(BundlePackData pack, string mode)
    {
        PurchaseAmountText.Text = DiscountFinalPriceText.Text = BundleController.PriceOf(pack);
        DiscountCutPriceText.Text = BundleController.PriceBefore(pack);
        // What costs no less than usual has nothing to strike through.
        if (mode.Length == 0 || mode == PriceModeFinalWithStrike && DiscountCutPriceText.Text.Length == 0) mode = PriceModeFinalOnly;
        SinglePriceRoot.SetActive(mode == PriceModeFinalOnly);
        DiscountPriceRoot.SetActive(mode == PriceModeFinalWithStrike);
        CtaRoot.SetActive(mode == PriceModeNone);
    }
}
