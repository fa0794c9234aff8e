using System.Numerics;

namespace Duzu;

/// <summary>The store: one long page of all that its sections sell. Tabs lead to the parts of it, and a name finds a thing.</summary>
public sealed partial class BuyPopupnew : PopupBase, IPopupEnable, IPopupDisable
{
    private const float HeadingHeight = 84, CardHeight = 452, PackHeight = 412, LeastCardWidth = 300, ScrollTime = .5f, UntilTill = .2f;
    /// <summary>The heights in a broad window: two rows of packs are seen with their heading and their prices.</summary>
    private const float LowCardHeight = 302, LowHeadingHeight = 66;
    private const float SearchHeight = 136, BehindTitle = 92, PanelPadding = 48;

    private sealed record StoreContent(StoreSection Section, IReadOnlyList<StoreFeatureCardData>? Goods = null);

    [Bound] private CellList Page = null!;
    [Bound] private Frame Goods = null!, SearchButton = null!;
    /// <summary>The room beside the page of a broad window, for sections that stand at the top of the page in an upright one.</summary>
    [Bound] private SceneObject Side = null!;
    [Bound] private Grid Tabs = null!;
    [Bound] private TextField Search = null!;
    [Bound] private SceneObject Nothing = null!;

    private FullPanel panel_ = null!;
    private readonly Dictionary<StoreSection, SceneObject> views_ = [], besides_ = [];
    private List<StoreContent> _contentList = [];
    private string wanted_ = "";
    private int columns_ = 3;
    private string recommended_ = "";
    /// <summary>Scrolls to what was last asked for. It's called again when the page changes on the way there.</summary>
    private Action? goal_;
    private double arrives_;
    /// <summary>The section at the top of the page.</summary>
    private StoreSection? seen_;
    private (List<StoreContent> Lines, Vector2 Offset, Vector2 Range) followed_;

    protected override void OnCreated()
    {
        Page.Fill = Fill;
        Page.ItemOf = line => (_contentList[line].Section.Name, string.Join('|', _contentList[line].Goods?.Select(one => one.title) ?? []));
        Page.LengthOf = Length;
        panel_ = Object.GetComponentInChildren<FullPanel>(true)!;
        panel_.Arranged += Arrange;
        foreach (var tab in Tabs.Object.GetComponentsInChildren<Toggle>(true))
        {
            var part = Enum.Parse<StoreSectionType>(tab.Object.Name);
            tab.Changed += isOn => { if (isOn) Choose(part); };
            // Pressed once more, a tab leads back to where its part of the page begins.
            tab.PressedAgain += () => Choose(part);
        }
        Search.Changed += text => { if (text.Trim() != wanted_) Find(text.Trim()); };
    }

    public void OnPopupEnable()
    {
        Follow(StoreController.Instance.OnStorePackDataRefresh, CheckAndRefereshCards);
        Follow(InventoryController.Instance.OnInventoryUpdate, CheckAndRefereshCards);
        PaymentController.Instance.ProcessPendingPayments();
        StoreController.Instance.OnStoreVisited();
        ShowSearch(false);
        SpawnItemCards();
        Page.View.Offset = default;
        Schedule(TrackSectionVisibility, Beat, Beat);
        Schedule(OnPopupShow, PopupComponent.zoomAnimationDuration);
        TW.StatsController.CountV2("popup", 1, "store_opened", "show");
        CountPacks();
        StoreController.Instance.CountShowItems();
        foreach (var section in _contentList.Select(line => line.Section).Distinct()) Log.Tell(section.Opened);
    }

    private static void OnPopupShow()
    {
        if (UserController.GetCurrentUser() is { } user)
            TW.StatsController.CountV2("popup", 1, "epp_iap_popup", "show", "return", "frequency_count", $"{user.Coins}_{user.Xp}");
    }

    public void OnPopupDisable()
    {
        CancelAll();
        visibleTime_.Clear();
        (recommended_, goal_) = ("", null);
        TW.StatsController.CountV2("popup", 1, "store_opened", "hide");
    }

    /// <summary>Rolls to a section, or to the first of a tab.</summary>
    public void ScrollTo(string name) => Go(() => StoreScrollToLayer(name));

    /// <param name="bundleId">The bundle's id, or its id in payments.</param>
    public void ScrollToBundles(string bundleId) => Go(() =>
    {
        // The shelf is there when its row is.
        Schedule(() => Object.GetComponentInChildren<BundleShelf>()?.GoTo(bundleId), ScrollTime);
        StoreScrollToLayer(BundleShelf.Section);
    });

    /// <summary>Rolls to a bundle, and opens the till for it there.</summary>
    public void TriggerBundlePurchaseFlow(string packageId, string source)
    {
        ScrollToBundles(packageId);
        Schedule(() => Object.GetComponentInChildren<BundleShelf>()?.Buy(packageId, source), ScrollTime + UntilTill);
    }

    private void ScrollToFreeCash() => ScrollTo(StoreSections.CashGift.Name);

    private void ScrollToEpp()
    {
        if (EarlyPayerIapController.Instance.Offered(EppIapPack.Epp).Count > 0) ScrollTo(StoreSections.EppName);
    }

    private void Go(Action there)
    {
        if (wanted_.Length > 0) OnSearchPressed();
        goal_ = there;
        there();
    }

    private void StoreScrollToLayer(string target)
    {
        var line = _contentList.FindIndex(line => line.Section.Name == target);
        if (line < 0) line = _contentList.FindIndex(line => $"{line.Section.Tab}".Equals(target, StringComparison.OrdinalIgnoreCase));
        if (line < 0)
        {
            // The section stands beside the page. The page may have begun to scroll there before it was arranged for a broad window.
            Page.View.Stop();
            return;
        }
        arrives_ = Clock.Time + ScrollTime;
        Page.ScrollTo(line, ScrollTime);
    }

    /// <summary>Scrolls to what the player may have come for when they press the lobby's button to the store.</summary>
    internal void HandleStoreBtnClickScrollConditions()
    {
        var (store, experiments) = (StoreController.Instance, ExperimentController.Instance);
        if (BundleController.Instance.OfFeature("boardSelector") is { } board)
        {
            ScrollToBundles(board.BundleId);
            TW.StatsController.CountV2("button", 1, "board_flaunt_offer", "store", StoreLobbyFooterTooltip.BoardIn(board)?.GetId() ?? "", board.BundleId);
        }
        else if (StoreController.EligibleOfferMeta != null && experiments.GetVariantForExperiment(ExperimentNames.DUZU_FREE_CASH_NUDGE) > 1
            && experiments.GetVariantForExperiment(ExperimentNames.DUZU_LOBBY_SALE_TAG) > 1)
        {
            if (store.GiftOf(ItemTypes.Cash) is { ClaimStatus: true, Qty: > 0 } && store.StoreVisitCountInSession == 1) ScrollToFreeCash();
            else ScrollToEpp();
        }
    }

    /// <summary>Lets the card of a pack stand out, and no other.</summary>
    internal void EnableShimmer(string pack)
    {
        recommended_ = pack;
        foreach (var (_, cell) in Page.Visible) cell.GetComponent<StoreRow>()!.EnableShimmer(pack);
    }

    /// <summary>The card of a pack; null when it isn't in sight.</summary>
    internal ItemCard? FindCard(string pack) =>
        pack.Length == 0 ? null : Page.Visible.SelectMany(line => line.Cell.GetComponentsInChildren<ItemCard>()).FirstOrDefault(card => card.PackageId == pack);

    private void SpawnItemCards()
    {
        var sections = StoreSections.All.Where(section => (section.IsAtTheTable || !SceneController.Instance.IsInGame()) && LobbyEntries.Ask(section.IsThere))
            .OrderBy(Priority);
        _contentList = [.. (panel_.IsBroad ? SetAside([.. sections]) : sections).SelectMany(SpawnFeatureCards)];
        if (panel_.IsBroad && _contentList is [{ Goods: null, Section: var top }, ..] && SaysNothing(top)) _contentList.RemoveAt(0);
        // The tabs stay as they are while the player searches.
        foreach (var tab in Tabs.Object.GetComponentsInChildren<Toggle>(true))
        {
            if (wanted_.Length == 0) tab.Object.SetActive(_contentList.Exists(line => $"{line.Section.Tab}" == tab.Object.Name));
            tab.Object.GetComponentInChildren<ReddotNotif>(true)!.UpdateNum(StoreController.Instance.PresentsIn(Enum.Parse<StoreSectionType>(tab.Object.Name)));
        }
        Nothing.SetActive(_contentList.Count == 0);
        Page.Count = _contentList.Count;
    }

    /// <summary>Fills the cards anew. What the player sees stays in its place, whatever has come or gone above it.</summary>
    private void CheckAndRefereshCards()
    {
        var seen = _contentList.Count > 0 ? TopLine : default;
        SpawnItemCards();
        // On the way to something that lies elsewhere now.
        if (Clock.Time < arrives_) goal_?.Invoke();
        else if (seen.Section != null && _contentList.FindIndex(line => line.Section == seen.Section) is >= 0 and var first)
            Page.View.Offset = new(0,
                Math.Max(0, Enumerable.Range(0, Math.Min(first + seen.Line, _contentList.Count - 1)).Sum(line => Length(line) + Page.Spacing.Y) + seen.Above));
    }

    /// <summary>The line at the top of the page: its section, its number within that, and how far it has been scrolled out.</summary>
    private (StoreSection? Section, int Line, float Above) TopLine
    {
        get
        {
            var (index, start) = (0, 0f);
            while (index < _contentList.Count - 1 && start + Length(index) + Page.Spacing.Y <= Page.View.Offset.Y) start += Length(index++) + Page.Spacing.Y;
            var section = _contentList[index].Section;
            return (section, index - _contentList.FindIndex(line => line.Section == section), Page.View.Offset.Y - start);
        }
    }

    /// <summary>The names by which servers order the sections. All sections with things to own share one.</summary>
    private enum StoreItemEnum
    {
        StarterPack, SeasonPass, EventPass, ExclusiveContent, SpecialOffers, PremiumChest, Cards, TryNBuy, Board, Items, Cash, Coins, NoAds,
        Voice, Epp,
    }

    private static readonly Dictionary<string, StoreItemEnum> _contentDictionary = new()
    {
        ["starter_ladder"] = StoreItemEnum.StarterPack, ["season_pass"] = StoreItemEnum.SeasonPass, ["event_pass"] = StoreItemEnum.EventPass,
        [ItemTypes.Exclusive] = StoreItemEnum.ExclusiveContent,
        ["bundles"] = StoreItemEnum.SpecialOffers, ["chests"] = StoreItemEnum.PremiumChest, ["fragments"] = StoreItemEnum.Cards,
        ["rentals"] = StoreItemEnum.TryNBuy, ["board"] = StoreItemEnum.Board,
        [ItemTypes.Cash] = StoreItemEnum.Cash, ["cash_gift"] = StoreItemEnum.Cash, ["treasure_trail"] = StoreItemEnum.Cash,
        ["subscriptions"] = StoreItemEnum.Cash, [ItemTypes.Coins] = StoreItemEnum.Coins, ["gift"] = StoreItemEnum.Coins,
        ["no_ads"] = StoreItemEnum.NoAds, ["voice"] = StoreItemEnum.Voice, [StoreSections.EppName] = StoreItemEnum.Epp,
    };

    /// <summary>The place of a section: what the server names comes first.</summary>
    private static int Priority(StoreSection section) =>
        (_contentDictionary.TryGetValue(section.Name, out var key) || section.Tab == StoreSectionType.Looks)
            && StoreController.Instance.storePriorityList.IndexOf($"{(_contentDictionary.ContainsKey(section.Name) ? key : StoreItemEnum.Items)}") is >= 0
                and var place
            ? place
            : int.MaxValue;

    /// <summary>Whether a section's heading would only repeat its tab, which stands beside the page.</summary>
    private static bool SaysNothing(StoreSection section) => section is { View: "", Rules: null }
        && LobbyEntries.Ask(section.SecondsLeft) == 0 && string.IsNullOrEmpty(section.Note?.Invoke());

    /// <summary>
    /// Puts the sections that have a <see cref="StoreSection.BroadView"/> beside the page of a broad window, and returns the others in their order.
    /// On each tab, goods come before sections with a view of their own; only the day's gift stays first.
    /// </summary>
    private IEnumerable<StoreSection> SetAside(List<StoreSection> sections)
    {
        foreach (var (section, view) in besides_) view.SetActive(sections.Contains(section));
        foreach (var section in sections.Where(section => section.BroadView.Length > 0))
            if (!besides_.ContainsKey(section)) besides_[section] = Views.Create(section.BroadView, Side);
        return sections.Where(section => !besides_.ContainsKey(section)).OrderBy(section => section.Tab)
            .ThenBy(section => section is { View.Length: > 0, Order: >= 0 });
    }

    private IEnumerable<StoreContent> SpawnFeatureCards(StoreSection section)
    {
        if (section.View.Length > 0) return wanted_.Length > 0 ? [] : [new(section)];
        var goods = StoreController.GetActiveFeatureCards(section).Where(one => one.title.CaseInsensitiveContains(wanted_)).ToArray();
        var rows = goods.Chunk(columns_).Select(row => new StoreContent(section, row));
        return goods.Length == 0 || section.Token.Length == 0 ? rows : rows.Prepend(new(section));
    }

    private void Fill(int index, SceneObject cell)
    {
        var (row, line) = (cell.GetComponent<StoreRow>()!, _contentList[index]);
        if (line.Goods != null) row.ShowCards(line.Section.CardView, line.Goods, columns_, recommended_);
        else if (line.Section.View.Length == 0) row.ShowHeading(line.Section);
        else
        {
            if (!views_.TryGetValue(line.Section, out var view)) views_[line.Section] = view = Views.Create(line.Section.View, cell);
            row.ShowView(view);
        }
    }

    private void OnSearchPressed()
    {
        SoundManager.Instance.PlayClickSound();
        ShowSearch(!Search.Object.ActiveSelf);
        SpawnItemCards();
        if (Search.Object.ActiveSelf) Search.Focus();
    }

    private void ShowSearch(bool shows)
    {
        wanted_ = "";
        Search.SetSilently("");
        Search.Object.SetActive(shows);
        Page.View.Frame.OffsetMax = new(0, shows ? -SearchHeight : 0);
    }

    private void Find(string name)
    {
        wanted_ = name;
        SpawnItemCards();
        Page.View.Offset = default;
    }

    private void Choose(StoreSectionType tab)
    {
        SoundManager.Instance.PlayClickSound();
        TW.StatsController.CountV2("button", 1, "store", "tab", $"{tab}");
        ScrollTo($"{tab}");
    }

    /// <summary>Marks the right tab when the page has been filled or scrolled. A page that was filled anew has its length only later.</summary>
    protected override void OnAfterFrame()
    {
        var now = (_contentList, Page.View.Offset, Page.View.Range);
        if (now == followed_) return;
        followed_ = now;
        FollowPage();
    }

    /// <summary>
    /// Marks the tab of the section at the top of the page. At the page's end it's the tab of the last section, which comes no higher.
    /// </summary>
    private void FollowPage()
    {
        if (_contentList.Count == 0) return;
        var (index, end) = (0, Length(0));
        while (end < Page.View.Offset.Y + HeadingHeight / 2 && index < _contentList.Count - 1) end += Page.Spacing.Y + Length(++index);
        // Before it's laid out a page has hardly any length.
        if (Page.View.Offset.Y > 0 && Page.View.Offset.Y >= Page.View.Range.Y - 1) index = _contentList.Count - 1;
        seen_ = _contentList[index].Section;
        var chosen = $"{seen_.Tab}";
        foreach (var tab in Tabs.Object.GetComponentsInChildren<Toggle>()) tab.SetSilently(tab.Object.Name == chosen);
    }

    private float Length(int line) => _contentList[line] switch
    {
        // Two rows of packs are seen with their prices.
        { Goods: [{ Kind: "" }, ..] } => panel_.IsBroad ? LowCardHeight : PackHeight,
        { Goods: not null } => CardHeight,
        { Section: { View.Length: > 0 } section } => section.Height,
        _ => panel_.IsBroad ? LowHeadingHeight : HeadingHeight,
    };

    private void Arrange()
    {
        // The button to search stands at the left, in a broad panel behind the title.
        SearchButton.AnchoredPosition = new(panel_.IsBroad ? panel_.BehindTitle + BehindTitle : PanelPadding, SearchButton.AnchoredPosition.Y);
        var width = panel_.Frame.Width - 2 * PanelPadding - Goods.OffsetMin.X;
        columns_ = Math.Max(1, (int)((width + Page.Spacing.X) / (LeastCardWidth + Page.Spacing.X)));
        if (!IsRunning) return;
        var (seen, isAtTop) = (seen_, Page.View.Offset.Y == 0);
        SpawnItemCards();
        if (Clock.Time < arrives_) goal_?.Invoke();
        else if (!isAtTop && _contentList.FindIndex(line => line.Section == seen) is >= 0 and var first) Page.ScrollTo(first);
    }
}
