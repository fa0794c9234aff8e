namespace Duzu;

/// <summary>The bundles of the store, one after the other.</summary>
public sealed class BundleShelf : Component
{
    public const string Place = "store";

    [Bound] private BannerScrollSnap Pages = null!;
    [Bound] private Button BundlePrevButton = null!, BundleNextButton = null!;

    /// <summary>What has a reason of its own comes first, such as that somebody is new.</summary>
    internal static IEnumerable<BundlePackData> Packs => new[] { "starter", "first", Place }.SelectMany(BundleController.Instance.At).Distinct();

    /// <summary>In front at the moment.</summary>
    internal string Current => Packs.ElementAtOrDefault(Pages.CurrentPage)?.PackageId ?? "";

    internal void GoTo(string id) => Pages.CurrentPage = Packs.TakeWhile(pack => pack.PackageId != id).Count();

    protected override void OnCreated()
    {
        Pages.Fill = (index, cell) => cell.GetComponent<BundleShelfCard>()!.Show(Packs.ElementAt(index), Place);
        Pages.SelectionPageChangedEvent += _ => Light();
        Pages.Swiped += FireScrollMoveStat;
        BundlePrevButton.Clicked += () => Turn(Pages.PreviousScreen, false);
        BundleNextButton.Clicked += () => Turn(Pages.NextScreen, true);
    }

    /// <summary>The things of the one in front have their turns; then comes the next one.</summary>
    private void Light()
    {
        var (page, lights) = (Pages.CurrentPage, false);
        foreach (var (shown, cell) in Pages.Visible) lights |= cell.GetComponent<BundleShelfCard>()!.Light(shown == page ? Pages.NextScreen : null);
        Pages.AutoRotateDelay = lights ? 0 : BundleController.Instance.AutoScrollDelay;
    }

    private static void Turn(Action turn, bool forward)
    {
        turn();
        FireScrollMoveStat(forward);
    }

    private static void FireScrollMoveStat(bool forward) => TW.StatsController.CountV2("button", 1, "special_offers_pagination", "store", forward ? "right" : "left");

    protected override void OnEnabled()
    {
        BundleController.Instance.Changed += Refill;
        Refill();
    }

    protected override void OnDisabled()
    {
        if (BundleController.NullableInstance is { } bundles) bundles.Changed -= Refill;
    }

    private void Refill()
    {
        var count = Packs.Count();
        // With fewer the same one would stand on both sides.
        Pages.IsEndless = count > 2;
        Pages.PageCount = count;
        foreach (var arrow in new[] { BundlePrevButton, BundleNextButton }) arrow.Object.SetActive(count > 1);
        Light();
    }
}

/// <summary>A bundle in the store; a tap beside its price tells more of it.</summary>
public sealed class BundleShelfCard : Component
{
    [Bound] private Label BundleName = null!, Contents = null!, Percent = null!;
    [Bound] private SceneObject Saving = null!;
    [Bound] private BundleScene Scene = null!;
    [Bound] private OfferButton BuyButton = null!;
    [Bound] private OfferClock Clock = null!;
    [Bound] private BundleSpotlight Spotlight = null!;
    private BundlePackData pack_ = new();

    protected override void OnCreated() => GetComponent<Button>()!.Clicked += () =>
    {
        SoundManager.Instance.PlaySound(SOUNDS.CLICK_1, SOUNDPOOL.COMMON);
        BundlePopup.Show(pack_, "store card");
    };

    /// <summary>Shows its things in play, one after the other. False when there are none.</summary>
    /// <param name="onCycle">Once all have had their turn; null for who isn't in front.</param>
    internal bool Light(Action? onCycle)
    {
        if (onCycle != null) return Spotlight.Show(pack_.Items.Shown(), onCycle);
        Spotlight.Stop();
        return false;
    }

    public void Show(BundlePackData pack, string source)
    {
        pack_ = pack;
        var rewards = pack.Items.Shown();
        BundleName.UpdateTokenAndRefresh(pack.TitleText);
        Contents.Text = LanguageUtils.List(rewards.Select(BundleItemCard.Describe).Distinct());
        Scene.Show(rewards, moves: false);
        BuyButton.Set(pack.PackageId, BundleController.PricesOf(pack), source);
        // What can be had once a day says when the next day begins.
        var isGone = !BundleController.Instance.CanBuy(pack);
        BuyButton.Object.SetActive(!isGone);
        Percent.Text = isGone ? "" : BundleController.SavingOf(pack);
        Saving.SetActive(Percent.Text.Length > 0);
        Clock.Count(() => isGone ? BundleController.Instance.SecondsUntilNext(pack) : BundleController.Instance.SecondsLeft(pack));
    }
}

public static partial class StoreSections
{
    public static readonly StoreSection Bundles = new()
    {
        Name = "bundles", Tab = StoreTab.Coins, Order = -2, View = "Widgets/BundleShelf", Height = 432, BroadView = "Widgets/BundleShelfTall", IsThere = () => BundleShelf.Packs.Any(), IsAtTheTable = true,
    };
}
