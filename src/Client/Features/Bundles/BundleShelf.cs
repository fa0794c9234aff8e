namespace Duzu;

/// <summary>The bundles of the store, one after the other.</summary>
public sealed class BundleShelf : Component
{
    /// <summary>Where it stands in the store.</summary>
    internal const string Section = "bundles";

    public const string Place = "store";

    [Bound] private BannerScrollSnap Pages = null!;
    [Bound] private Button BundlePrevButton = null!, BundleNextButton = null!;
    /// <summary>The one that somebody pays for stays in front.</summary>
    private bool _isBundlePurchaseInProgress;

    /// <summary>What has a reason of its own comes first, such as that somebody is new.</summary>
    internal static IEnumerable<BundlePackData> Packs => new[] { "starter", "first", Place }.SelectMany(BundleController.Instance.At).Distinct();

    /// <summary>In front at the moment.</summary>
    internal string Current => Packs.ElementAtOrDefault(Pages.CurrentPage)?.PackageId ?? "";

    internal void GoTo(string id) => Pages.CurrentPage = GetBundleCardIndexFromId(id);

    /// <summary>The first where there is none of that name.</summary>
    private static int GetBundleCardIndexFromId(string bundleId) => Math.Max(0, Packs.ToList().FindIndex(pack => pack.PackageId == bundleId));

    protected override void OnCreated()
    {
        Pages.Fill = (index, cell) => cell.GetComponent<BuyPopupBundlePackLayer>()!.Init(Packs.ElementAt(index), BundlePurchaseStarted, () => ScrollBundleToItem(index));
        Pages.SelectionPageChangedEvent += _ => Light();
        Pages.Swiped += FireScrollMoveStat;
        BundlePrevButton.Clicked += () => Turn(Pages.PreviousScreen, false);
        BundleNextButton.Clicked += () => Turn(Pages.NextScreen, true);
    }

    /// <summary>One beside the middle was tapped.</summary>
    private void ScrollBundleToItem(int index)
    {
        if (!Pages.IsEndless) Pages.GoToScreen(index);
        else if (index == (Pages.CurrentPage + 1) % Pages.PageCount) Pages.NextScreen();
        else Pages.PreviousScreen();
    }

    /// <summary>The things of the one in front have their turns; then comes the next one.</summary>
    private void Light()
    {
        var (page, lights) = (Pages.CurrentPage, false);
        foreach (var (shown, cell) in Pages.Visible) lights |= cell.GetComponent<BuyPopupBundlePackLayer>()!.OnCenterBannerChanged(shown == page, HandleStoreBundleSpotlightCycleComplete);
        Pages.AutoRotateDelay = lights || _isBundlePurchaseInProgress ? 0 : BundleController.Instance.AutoScrollDelay;
    }

    private void HandleStoreBundleSpotlightCycleComplete()
    {
        if (!_isBundlePurchaseInProgress) Pages.NextScreen();
    }

    private void BundlePurchaseStarted() => (_isBundlePurchaseInProgress, Pages.AutoRotateDelay) = (true, 0);

    private void BundlePurchaseCompleted(string pack, bool isBought)
    {
        _isBundlePurchaseInProgress = false;
        Light();
    }

    private static void Turn(Action turn, bool forward)
    {
        turn();
        FireScrollMoveStat(forward);
    }

    private static void FireScrollMoveStat(bool forward) => TW.StatsController.CountV2("button", 1, "special_offers_pagination", "store", forward ? "right" : "left");

    protected override void OnEnabled()
    {
        BundleController.Instance.Changed += SetBundlesDetails;
        PaymentController.Instance.OnPackPurchaseComplete += BundlePurchaseCompleted;
        _isBundlePurchaseInProgress = false;
        SetBundlesDetails();
    }

    protected override void OnDisabled()
    {
        if (BundleController.NullableInstance is { } bundles) bundles.Changed -= SetBundlesDetails;
        if (PaymentController.NullableInstance is { } payments) payments.OnPackPurchaseComplete -= BundlePurchaseCompleted;
    }

    private void SetBundlesDetails()
    {
        var count = Packs.Count();
        // With fewer the same one would stand on both sides.
        Pages.IsEndless = count > 2;
        Pages.PageCount = count;
        foreach (var arrow in new[] { BundlePrevButton, BundleNextButton }) arrow.Object.SetActive(count > 1);
        Light();
    }
}
