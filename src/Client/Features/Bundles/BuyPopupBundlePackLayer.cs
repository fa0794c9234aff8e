/*
 * Fills one card of the store's row of bundles and reacts to its place there. Init sets texts,
 * price, button and clock for a bundle, OnSetUp tells the card its index, and
 * OnCenterBannerChanged compares that index with the page in front. Only the card in front plays
 * its spotlight and opens the full popup on a tap. Init and OnSetUp must therefore come before the
 * first change of page.
 */
namespace Duzu;

/// <summary>A bundle in the store; a tap beside its price tells more of it.</summary>
public sealed class BuyPopupBundlePackLayer : Component, IBannerSnapCell, IBannerSnapCellDynamicAutoRotate
{
    [Bound] private Label TWTitle = null!, Contents = null!, discountText = null!;
    [Bound] private SceneObject discountTagSection = null!, DisabledCard = null!;
    [Bound] private BundleScene Background = null!;
    [Bound] private OfferButton BuyButton = null!;
    /// <summary>Until it ends; of what can be had once a day, until the next day begins.</summary>
    [Bound] private OfferClock EnabledTimerLayer = null!;
    [Bound] private BundleSpotlight Spotlight = null!;
    private BundlePackData m_BundlePackData = new();
    private Action? onStoreBundleSpotlightCycleComplete_;
    /// <summary>
    /// No page has the index -1, so a card without OnSetUp doesn't take itself for the one in
    /// front.
    /// </summary>
    private int m_BannerIndex = -1;
    private bool m_IsInCenter, _itemsAreAnimated;

    /// <summary>
    /// Attached here and not in Init, so filling the card again adds no second handler. The click
    /// sounds on any card, but the popup opens only from the middle.
    /// </summary>
    protected override void OnCreated() => GetComponent<Button>()!.Clicked += () =>
    {
        SoundManager.Instance.PlaySound(SOUNDS.CLICK_1, SOUNDPOOL.COMMON);
        if (m_IsInCenter) BundlePopup.Show(m_BundlePackData, "store card");
    };

    public void Init(BundlePackData bundlePackData, Action onPurchaseStarted, Action onStoreBundleSpotlightCycleComplete)
    {
        (m_BundlePackData, onStoreBundleSpotlightCycleComplete_) = (bundlePackData, onStoreBundleSpotlightCycleComplete);
        var rewards = bundlePackData.Items.Shown();
        TWTitle.UpdateTokenAndRefresh(bundlePackData.TitleText);
        // Rewards with the same description are named once.
        Contents.Text = LanguageUtils.List(rewards.Select(BundleItemCard.Describe).Distinct());
        Background.Show(bundlePackData, moves: false);
        BuyButton.Set(bundlePackData.PackageId, BundleController.PricesOf(bundlePackData), BundleShelf.Place);
        // Assigned, not added, so a card that is filled again reports only its present bundle.
        BuyButton.Pressed = () =>
        {
            TW.StatsController.CountV2("button", 1, "special_offers_card", BundleShelf.Place, "enabled", $"{bundlePackData.BundleId}_{bundlePackData.PackageId}");
            onPurchaseStarted();
        };
        // Settled once for this filling, and the clock below keeps using it: it counts to the next
        // chance to buy, or to the end of the offer. When that changes, Init has to run again.
        var isGone = !BundleController.Instance.CanBuy(bundlePackData);
        BuyButton.Object.SetActive(!isGone);
        DisabledCard.SetActive(isGone);
        // An empty text also hides the discount tag in the next line.
        discountText.Text = isGone ? "" : BundleController.SavingOf(bundlePackData);
        discountTagSection.SetActive(discountText.Text.Length > 0);
        EnabledTimerLayer.Count(() => isGone ? BundleController.Instance.SecondsUntilNext(bundlePackData) : BundleController.Instance.SecondsLeft(bundlePackData));
    }

    public void OnSetUp(int inBannerIndex) => m_BannerIndex = inBannerIndex;

    /// <summary>In front its things are shown in play, one after the other; then comes the next page.</summary>
    public void OnCenterBannerChanged(int inBannerIndex)
    {
        m_IsInCenter = inBannerIndex == m_BannerIndex;
        // Away from the middle the spotlight isn't started at all, and the flag becomes false.
        _itemsAreAnimated = m_IsInCenter && Spotlight.AnimateItems(m_BundlePackData.Items.Shown(), onStoreBundleSpotlightCycleComplete_);
        if (!m_IsInCenter) Spotlight.StopSpotlightPreviewForStoreCarousel();
    }

    /// <summary>
    /// True while the spotlight runs in front: its callback then turns the page, and a timer as
    /// well could cut the show short.
    /// </summary>
    public bool UsesExternalAutoAdvanceOnly() => _itemsAreAnimated;
}
