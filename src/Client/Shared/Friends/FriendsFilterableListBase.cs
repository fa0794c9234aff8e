using System.Numerics;

namespace Duzu;

/// <summary>A group of people in a list, and the token of its heading. A group without people shows no heading.</summary>
public sealed record FriendsGroup(string Token, IReadOnlyList<InvitableFriend> People);

/// <summary>Which friends are shown: from everywhere, from the game, or from the linked account.</summary>
public enum FriendsFilter { All, Duzu, Facebook }

/// <summary>
/// A page of people in a <see cref="FullPanel"/>: searched by name, in as many columns as there is room for. Its popup says who is on
/// it, and what a card shows. In a broad window what belongs to the page stands at its left.
/// </summary>
public sealed class FriendsFilterableListBase : Component
{
    private const float SearchPause = .25f, HeadingHeight = 76, CardHeight = 164, BannerHeight = 136, EmptyHeight = 480, LeastCardWidth = 600,
        SideWidth = 556, Gap = 24, Edge = 12, BehindTitle = 44;
    private static readonly Vector2 panelPadding_ = new(96, 188);

    private readonly record struct Line(string Heading, int Count, InvitableFriend[] People)
    {
        /// <summary>The lines that stand above all people.</summary>
        public static readonly Line Banner = new("", -1, []), Promo = new("", -2, []);
        public bool IsBanner => Count < 0;
    }

    [Bound] private Frame Head = null!, Middle = null!;
    [Bound(Optional = true)] private Grid? Foot = null;
    [Bound] private Grid Tools = null!;
    /// <summary>A button at the panel's corner, where a broad window has the title.</summary>
    [Bound(Optional = true)] public Frame? Corner = null;
    [Bound] private TextField searchInputField = null!;
    /// <summary>The filter by where friends are from; it's there when some are from the game and others from a linked account.</summary>
    [Bound(Optional = true)] private DropDown? filterDropdown = null;
    [Bound] private CellList scrollRect = null!;
    [Bound] private SceneObject emptyStateObject = null!, spinnerObject = null!;
    [Bound] private Label EmptyText = null!;

    /// <summary>The height of what stands above the people, without the tools.</summary>
    public float TabsHeight { get; set; }

    private FullPanel panel_ = null!;
    private FriendsGroup[] allFriends = [];
    private Line[] lines_ = [];
    private int columns_ = 1;
    private string currentSearchQuery = "";

    /// <summary>Finds who is on the page at this moment.</summary>
    public Func<IEnumerable<FriendsGroup>> FetchFriends { private get; set; } = () => [];
    /// <summary>The view of a card, and what fills it.</summary>
    public Func<string> CardPrefab { private get; set; } = () => "Widgets/FriendsCard";
    public Action<SceneObject, InvitableFriend> SetupCard { private get; set; } = (_, _) => { };
    /// <summary>Whether the list has the banner that leads to friends from a linked account.</summary>
    public Func<bool> HasBanner { private get; set; } = () => false;
    /// <summary>Whether the list tells of the programme for those who bring friends.</summary>
    public Func<bool> HasPromo { private get; set; } = () => false;
    /// <summary>Whether the part below the list is shown.</summary>
    public Func<bool> HasFoot { private get; set; } = () => true;
    /// <summary>Called with the name that the player searches for, once the list shows who was found.</summary>
    public Action<string> Searched { private get; set; } = static _ => { };
    /// <summary>The text for when there is nobody.</summary>
    public Func<string> NobodyToken { private get; set; } = () => "FRIENDS_NONE";

    protected override void OnCreated()
    {
        scrollRect.Fill = OnFillItem;
        scrollRect.ItemOf = line => string.Join(' ', lines_[line].People.Select(person => person.Pid));
        scrollRect.View.Scrolled += () => Log.Tell(OnScrolled);
        scrollRect.LengthOf = line => lines_[line] is var shown && shown.IsBanner ? BannerHeight : shown.People.Length == 0 ? HeadingHeight : CardHeight;
        panel_ = Object.GetComponentInParent<FullPanel>()!;
        panel_.Arranged += Arrange;
        searchInputField.Changed += OnSearchChanged;
        searchInputField.Focused += isFocused => { if (isFocused) Log.Tell(OnSearchClicked); };
        if (filterDropdown != null) filterDropdown.Changed += OnFilterChanged;
    }

    /// <summary>The people whom search and filter leave, in their order.</summary>
    public IEnumerable<InvitableFriend> CurrentFriends => lines_.SelectMany(line => line.People);
    /// <summary>Told when the list was filled anew: other people may be shown now.</summary>
    public event Action? OnListRendered;
    /// <summary>Told when the player is about to search for somebody.</summary>
    public event Action? OnSearchClicked;
    public event Action? OnScrolled;

    public void Open(FriendsFilter filter = FriendsFilter.All)
    {
        currentSearchQuery = "";
        searchInputField.SetSilently("");
        filterDropdown?.SetSilently((int)filter);
        // Its words may be those of another language.
        filterDropdown?.Object.SetActive(false);
        Render();
        scrollRect.View.Offset = default;
    }

    /// <summary>Says that pictures lead to profiles.</summary>
    public void TellOfProfiles() => Object.GetComponentsInChildren<FriendsCard>().FirstOrDefault()?.TellOfProfile();

    /// <summary>Fills the list anew in the next frame, with everything that has changed by then.</summary>
    public void RenderSoon() => Restart(Render, 0);

    /// <summary>Looks for what is typed, once the fingers rest.</summary>
    private void OnSearchChanged(string search) => Restart(ApplySearch, SearchPause);

    private void OnFilterChanged(int filterIndex) => ApplyFilterAndSearch();

    private void ApplySearch()
    {
        currentSearchQuery = searchInputField.Text.Trim();
        ApplyFilterAndSearch();
        Searched(currentSearchQuery);
    }

    private void Restart(Action call, float delay)
    {
        Cancel(call.Method.Name);
        Schedule(call, delay);
    }

    public void Render()
    {
        ShowFilter();
        Place();
        allFriends = [.. FetchFriends()];
        ApplyFilterAndSearch();
    }

    private void ApplyFilterAndSearch()
    {
        lines_ = [.. allFriends.SelectMany(LinesOf)];
        var isEmpty = lines_.Length == 0;
        if (currentSearchQuery.Length == 0 && HasBanner()) lines_ = [Line.Banner, .. lines_];
        if (currentSearchQuery.Length == 0 && HasPromo()) lines_ = [Line.Promo, .. lines_];
        scrollRect.Count = lines_.Length;
        UpdateLoaderAndEmptyState(isEmpty);
        Log.Tell(OnListRendered);
    }

    private void UpdateLoaderAndEmptyState(bool isEmpty)
    {
        var isLoading = FriendController.Instance.ShouldShowFriendsLoading();
        spinnerObject.SetActive(isEmpty && isLoading);
        emptyStateObject.SetActive(isEmpty && !isLoading);
        // Below what stands above nobody, and no larger than the room there.
        var above = lines_.Count(line => line.IsBanner) * (BannerHeight + Gap);
        emptyStateObject.Frame.AnchoredPosition = new(0, -above / 2);
        emptyStateObject.Frame.Scale = new(Math.Min(1, (Middle.Height - above) / EmptyHeight));
        EmptyText.UpdateTokenAndRefresh(currentSearchQuery.Length > 0 ? "FRIENDS_NOT_FOUND" : NobodyToken());
    }

    private void ShowFilter()
    {
        var provider = FriendsSyncController.Instance.BannerModel.Provider;
        var isUseful = provider.Length > 0 && FriendController.People.GetAllFriends().Any(friend => friend.IsFbFriend())
            && FriendController.People.GetAllFriends().Any(friend => friend.IsInGameFriend());
        if (filterDropdown == null || filterDropdown.Object.ActiveSelf == isUseful) return;
        filterDropdown.Options = [LanguageManager.Instance.GetText("FRIENDS_ALL"), "Duzu", LoginAccountController.GetProviderDisplayName(provider)];
        if (!isUseful) filterDropdown.SetSilently((int)FriendsFilter.All);
        filterDropdown.Object.SetActive(isUseful);
    }

    private FriendsFilter currentFilter => (FriendsFilter)(filterDropdown?.Value ?? 0);

    private bool Passes(InvitableFriend person) => currentFilter switch
    {
        FriendsFilter.Duzu => person.IsInGameFriend(),
        FriendsFilter.Facebook => person.IsFbFriend(),
        _ => true,
    };

    private IEnumerable<Line> LinesOf(FriendsGroup group)
    {
        InvitableFriend[] people = [.. group.People.Where(person => person.Name.Length > 0 && Passes(person)
            && person.Name.CaseInsensitiveContains(currentSearchQuery))];
        var rows = people.Chunk(columns_).Select(row => new Line("", 0, row));
        return people.Length == 0 || group.Token.Length == 0 ? rows : rows.Prepend(new(group.Token, people.Length, []));
    }

    private void OnFillItem(int index, SceneObject cell)
    {
        var (row, line) = (cell.GetComponent<FriendsRow>()!, lines_[index]);
        if (line == Line.Promo) row.ShowPromo();
        else if (line.IsBanner) row.ShowBanner();
        else if (line.People.Length == 0) row.ShowHeading(line.Heading, line.Count);
        else row.ShowCards(line.People, columns_, CardPrefab(), SetupCard);
    }

    /// <summary>Sets parts one above the other in a narrow place, and side by side in a wide one.</summary>
    /// <returns>The height that the parts take.</returns>
    private static float Fold(Grid grid, bool isNarrow, int columns = 1)
    {
        var items = grid.Object.Children.Count(child => child.ActiveSelf);
        grid.Columns = isNarrow ? columns : items;
        var rows = (items + grid.Columns - 1) / grid.Columns;
        return rows * grid.Cell.Y + (rows - 1) * grid.Spacing.Y + grid.Padding.Y + grid.Padding.W;
    }

    private void Arrange()
    {
        Place();
        if (IsRunning) Render();
    }

    private void Place()
    {
        var (room, isBroad) = (new Vector2(panel_.Frame.Width, panel_.Frame.Height) - panelPadding_, panel_.IsBroad);
        var width = isBroad ? SideWidth : room.X;
        Foot?.Object.SetActive(HasFoot());
        var footHeight = Foot is { Object.ActiveSelf: true } ? Fold(Foot, isBroad) : 0;
        var headHeight = TabsHeight + Fold(Tools, isBroad) + Gap;
        if (isBroad && headHeight + footHeight > room.Y) headHeight = TabsHeight + Fold(Tools, isBroad, columns: 2) + Gap;
        Head.Put(0, 0, width, headHeight);
        Foot?.Frame.Put(0, room.Y - footHeight, width, footHeight);
        if (isBroad) Middle.Put(SideWidth + Gap, -Edge, room.X - SideWidth - Gap, room.Y + 2 * Edge);
        else Middle.Put(0, headHeight - Edge, room.X, room.Y - headHeight + Edge - (footHeight > 0 ? footHeight + Gap : 0));
        if (Corner != null) Corner.AnchoredPosition = new(isBroad ? panel_.BehindTitle + BehindTitle : 0, Corner.AnchoredPosition.Y);
        columns_ = Math.Max(1, (int)(Middle.Width / LeastCardWidth));
    }
}
