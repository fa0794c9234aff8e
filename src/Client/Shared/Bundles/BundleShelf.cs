namespace Duzu;

/// <summary>The bundles of the store, one after the other.</summary>
public sealed class BundleShelf : Component
{
    /// <summary>The name of the bundles' section in the store.</summary>
    internal const string Section = "bundles";

    public const string Place = "store";

    [Bound] private BannerScrollSnapPooled Pages = null!;
    [Bound] private Button BundlePrevButton = null!, BundleNextButton = null!;
    /// <summary>Whether the player is paying for a bundle, which stays in front meanwhile.</summary>
    private bool _isBundlePurchaseInProgress;
    private string[] shown_ = [];

    /// <summary>The store's bundles; those for newcomers and for a first purchase come first.</summary>
    internal static IEnumerable<BundlePackData> Packs => new[] { "starter", "first", Place }.SelectMany(BundleController.Instance.At).Distinct();

    /// <summary>The bundle in front at the moment.</summary>
    internal string Current => shown_.ElementAtOrDefault(Pages.CurrentPage) ?? "";

    internal void GoTo(string bundleId) => Pages.CurrentPage = GetBundleCardIndexFromId(bundleId);

    /// <summary>The place of a bundle; the first where there is none of that name.</summary>
    private static int GetBundleCardIndexFromId(string bundleId) =>
        Math.Max(0, Packs.ToList().FindIndex(pack => pack.BundleId == bundleId || pack.PackageId == bundleId));

    protected override void OnCreated()
    {
        (Pages.PrevButton, Pages.NextButton) = (BundlePrevButton, BundleNextButton);
        Pages.OnSelectionPageChangedEvent += _ => Pages.SetAutoScroll(!_isBundlePurchaseInProgress);
        Pages.Swiped += FireScrollMoveStat;
        // The store may fill its rows anew while somebody pays.
        Follow(PaymentController.Instance.OnPackPurchaseComplete, BundlePurchaseCompleted);
    }

    /// <summary>The control that has the focus, when it's one of the shelf's.</summary>
    private Control? Focused => Stage.Pointers.Focus is Control control && control.Object.IsWithin(Object) ? control : null;

    /// <summary>Lets the pages rest while the player is there by keys, and takes the player along when they turn a page.</summary>
    protected override void OnFrame()
    {
        if (Focused is not { } focused) return;
        Pages.SetAutoScroll(!_isBundlePurchaseInProgress);
        if (!focused.Object.IsWithin(Pages.Object) || Pages.CurrentPageObject is not { } front || focused.Object.IsWithin(front)) return;
        var controls = front.GetComponentsInChildren<Control>().ToArray();
        (Array.Find(controls, control => control.Object.Name == focused.Object.Name) ?? controls[0]).Focus();
    }

    private void HandleStoreBundleSpotlightCycleComplete()
    {
        if (!_isBundlePurchaseInProgress && Focused == null) Pages.NextScreen();
    }

    private void OnScrollToItem(int page) => Pages.GoToScreen(page);

    private void BundlePurchaseStarted() => HoldPages(true);
    private void BundlePurchaseCompleted(string pack, bool isBought) => HoldPages(false);

    private void HoldPages(bool isPurchaseInProgress)
    {
        _isBundlePurchaseInProgress = isPurchaseInProgress;
        Pages.SetAutoScroll(!isPurchaseInProgress);
    }

    /// <summary>Leads to the checkout; the card stays in front meanwhile.</summary>
    internal void Buy(string packageId, string source)
    {
        GoTo(packageId);
        HoldPages(true);
        PaymentController.Instance.Purchase(packageId, source);
    }

    /// <summary>Counts that a page was turned. In statistics all such rows of pages have the same name.</summary>
    internal static void FireScrollMoveStat(bool forward) =>
        TW.StatsController.CountV2("button", 1, "special_offers_pagination", "store", forward ? "right" : "left");

    protected override void OnEnabled()
    {
        Follow(BundleController.Instance.Changed, SetBundlesDetails);
        // An order that the server leaves open for long holds nothing.
        if (Array.Exists(shown_, PaymentController.Instance.IsPaid)) HoldPages(false);
        SetBundlesDetails();
    }

    private void SetBundlesDetails()
    {
        var (packs, front) = (Packs.ToArray(), Current);
        shown_ = Array.ConvertAll(packs, pack => pack.PackageId);
        // Others may have come before it, also while somebody pays.
        var page = Array.IndexOf(shown_, front);
        Pages.AutoRotateDelay = BundleController.Instance.AutoScrollDelay;
        Pages.InitPooled(packs.Length,
            (cell, index) => cell.GetComponent<BuyPopupBundlePackLayer>()!.Init(packs[index], BundlePurchaseStarted, OnScrollToItem,
                HandleStoreBundleSpotlightCycleComplete),
            page < 0 ? Pages.CurrentPage : page);
        Pages.EnableNextPrevButton(packs.Length > 1);
    }
}
