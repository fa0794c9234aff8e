/*
 * Fills one page of the store's shelf with a bundle and keeps it in step with the pager.
 * BundleShelf calls Init with the pack and three callbacks, which hold the pages during a payment,
 * bring this page to the front and turn to the next one. OnSetUp gives the card its index, and
 * OnCenterBannerChanged compares against it to decide whether taps and the buy button act and
 * whether the spotlight runs. ShowFace switches between the face for sale and the face that waits.
 */
namespace Duzu;

/// <summary>A bundle in the store; a tap beside its price tells more of it.</summary>
public sealed class BuyPopupBundlePackLayer : Component, IBannerSnapCell, IBannerSnapCellDynamicAutoRotate
{
    private const string PurchaseSource = "buyPopupBundlePackLayer";

    [Bound] private Label TWTitle = null!, Contents = null!, discountText = null!;
    [Bound] private SceneObject discountTagSection = null!, DisabledCard = null!;
    [Bound] private BundleScene Background = null!;
    [Bound] private OfferButton BuyButton = null!;
    /// <summary>The clock until the bundle ends, and the one until it can be bought again, for a bundle that was bought today.</summary>
    [Bound] private OfferClock EnabledTimerLayer = null!, DisbaledTimerLayer = null!;
    [Bound] private BundleSpotlight Spotlight = null!;
    private BundlePackData m_BundlePackData = new();
    private Action? onStoreBundleSpotlightCycleComplete_;
    private Action<int>? onScrollToItem_;
    private int m_BannerIndex = -1;
    private bool m_IsInCenter, _itemsAreAnimated;

    protected override void OnCreated()
    {
        // Hooked up once here, not in Init, which can run again on the same cell. The handler
        // reads m_BundlePackData at the time of the tap, so it opens the bundle shown now.
        GetComponent<Button>()!.Clicked += () =>
        {
            SoundManager.Instance.PlayClickSound();
            if (IsThisBannerCentered) BundleDovoredozPopup_v2.Show(m_BundlePackData);
        };
        // Nobody buys what they see only the edge of.
        BuyButton.HeldBack = () =>
        {
            if (IsThisBannerCentered) return false;
            // By the end of this call it may be in front.
            onScrollToItem_?.Invoke(m_BannerIndex);
            return true;
        };
    }

    public bool IsThisBannerCentered => m_IsInCenter;

    public void Init(BundlePackData bundlePackData, Action onPurchaseStarted, Action<int> onScrollToItem, Action onStoreBundleSpotlightCycleComplete)
    {
        (m_BundlePackData, onScrollToItem_, onStoreBundleSpotlightCycleComplete_) = (bundlePackData, onScrollToItem, onStoreBundleSpotlightCycleComplete);
        TWTitle.UpdateTokenAndRefresh(BundleController.TitleOf(bundlePackData));
        PopulateRewardItems();
        BuyButton.Set(bundlePackData.PackageId, BundleController.PricesOf(bundlePackData), PurchaseSource);
        // Assigned rather than added, so that after another Init a press is counted once and for
        // the current bundle.
        BuyButton.Pressed = () =>
        {
            TW.StatsController.CountV2("button", 1, "special_offers_card", BundleShelf.Place, "enabled",
                $"{bundlePackData.BundleId}_{bundlePackData.PackageId}");
            onPurchaseStarted();
        };
        // Must come before the face is chosen, because ShowFace reads this text to decide on the
        // discount tag.
        discountText.Text = BundleController.SavingOf(bundlePackData);
        if (BundleController.Instance.CanBuy(bundlePackData)) SetActiveState();
        else SetDisbaledState();
    }

    private void PopulateRewardItems()
    {
        Contents.Text = LanguageUtils.List(m_BundlePackData.Items.Shown().Select(BundleItemCard.Describe).Distinct());
        Background.Show(m_BundlePackData, moves: false);
    }

    private void SetActiveState()
    {
        ShowFace(isActive: true);
        EnabledTimerLayer.Count(() => BundleController.Instance.SecondsLeft(m_BundlePackData));
    }

    private void SetDisbaledState()
    {
        ShowFace(isActive: false);
        // When the wait is over the clock itself calls SetActiveState, so the card goes back on
        // sale without another Init.
        DisbaledTimerLayer.Count(() => BundleController.Instance.SecondsUntilNext(m_BundlePackData), SetActiveState);
    }

    private void ShowFace(bool isActive)
    {
        BuyButton.Object.SetActive(isActive);
        DisabledCard.SetActive(!isActive);
        discountTagSection.SetActive(isActive && discountText.Text.Length > 0);
        EnabledTimerLayer.Object.SetActive(isActive);
        DisbaledTimerLayer.Object.SetActive(!isActive);
    }

    public void OnSetUp(int inBannerIndex) => m_BannerIndex = inBannerIndex;

    public void OnCenterBannerChanged(int inBannerIndex)
    {
        // Kept even when no spotlight runs, since taps and the buy button depend on it.
        m_IsInCenter = inBannerIndex == m_BannerIndex;
        if (m_IsInCenter && StoreController.EligibleForStoreBundleAnim()) StartSpotlightCycle();
        else StopSpotlightAnimations();
    }

    /// <summary>Shows the bundle's things in play, one after the other; then comes the next page.</summary>
    private void StartSpotlightCycle() => _itemsAreAnimated = Spotlight.AnimateItems(m_BundlePackData.Items.Shown(), onStoreBundleSpotlightCycleComplete_);

    private void StopSpotlightAnimations()
    {
        _itemsAreAnimated = false;
        Spotlight.StopSpotlightPreviewForStoreCarousel();
    }

    /// <summary>
    /// True only while a spotlight cycle runs, which turns the page itself through its callback.
    /// AnimateItems returns false for a bundle with nothing to light, and then this is false too.
    /// </summary>
    public bool UsesExternalAutoAdvanceOnly() => _itemsAreAnimated;
}
