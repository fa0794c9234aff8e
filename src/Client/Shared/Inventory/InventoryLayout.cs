namespace Duzu;

/// <summary>Upright everything stands one above the other; a broad window has the kinds at the left, and the chosen thing large at the right.</summary>
public sealed class InventoryLayout : Component
{
    private const float Margin = 48, Gap = 28;
    private const float UprightWidth = 1136, UprightTop = 236, UprightFoot = 48, TabsHeight = 176, RowHeight = 100, ChipsHeight = 92, DeckHeight = 216,
        TrailHeight = 136, LtvHeight = 156;
    private const float BroadTop = 116, BroadFoot = 36, RailWidth = 226, SubTabsWidth = 396, RarityWidth = 250, DetailsWidth = 480, TopInside = 100,
        BroadDeckHeight = 168;
    [Bound] private Frame m_popupHud = null!, Panel = null!, Plate = null!, m_contentInventoryItems = null!, Details = null!;
    [Bound] private Grid KindGrid = null!;

    [Bound] public Label m_collectionDataText = null!;
    [Bound] public InventoryMainSelection m_mainTabSelection = null!;
    [Bound] public InventorySubTabSelection m_subTabSelection = null!;
    [Bound] public InventoryRaritySelection m_raritySelection = null!;
    [Bound] public TextField m_searchInput = null!;
    [Bound] public EmojiDeckView m_emojiDeckView = null!;
    [Bound] public TrailToggleButton trailComponent = null!;
    [Bound] public LtvBanner LtvOffer = null!;
    [Bound] public EmojiInventoryV2 m_emojiInventoryV2 = null!;

    public bool IsBroad { get; private set; }
    /// <summary>False for what has no large picture: it takes that room, too.</summary>
    public bool HasDetails { get; set; } = true;
    /// <summary>Somebody looks for a name: the field has the room of what can't be chosen meanwhile.</summary>
    public bool IsSearching { get; set; }
    public event Action? Changed;
    public Label m_collectionText => Plate.Object.GetComponentInChildren<Label>()!;

    protected override void OnCreated() => Arrange();
    protected override void OnRectChanged() => Arrange();

    public void Arrange()
    {
        var (width, height) = (Frame.Width, Frame.Height);
        IsBroad = PopupLayer.IsBroad(Frame.Size);
        Details.Object.SetActive(IsBroad && HasDetails);
        if (IsBroad) ArrangeBroad(PopupLayer.BroadWidth, (width - PopupLayer.BroadWidth) / 2, height);
        else ArrangeUpright(width, height);
        Changed?.Invoke();
    }

    private void ArrangeUpright(float width, float height)
    {
        m_popupHud.Put((width - Stage.CanvasWidth) / 2, 0, Stage.CanvasWidth, 104);
        Panel.Put((width - UprightWidth) / 2, UprightTop, UprightWidth, height - UprightTop - UprightFoot);
        Plate.AnchoredPosition = new(UprightWidth / 2, 0);
        var inside = UprightWidth - 2 * Margin;
        var top = TopInside;
        m_mainTabSelection.Frame.Put(Margin, top, inside, TabsHeight);
        (KindGrid.Columns, KindGrid.Cell) = (m_mainTabSelection.Count, new(0, TabsHeight - 16));
        top += TabsHeight + Gap;
        var sort = inside * .42f;
        m_searchInput.Frame.Put(Margin, top, IsSearching ? inside : inside - sort - Gap, RowHeight);
        m_raritySelection.Frame.Put(Margin + inside - sort, top, sort, RowHeight);
        top += RowHeight + Gap;
        m_subTabSelection.Frame.Put(Margin, top, 600, ChipsHeight);
        m_collectionDataText.Frame.Put(Margin + 600 + Gap, top, inside - 600 - Gap, ChipsHeight);
        PutList(Margin - 12, HasDetails ? top + ChipsHeight + 12 : TopInside + TabsHeight + 12, inside + 24, Panel.Height - 44);
    }

    private void ArrangeBroad(float width, float left, float height)
    {
        m_popupHud.Put(left + width - 900, 0, 900, 104);
        Panel.Put(left + Margin, BroadTop, width - 2 * Margin, height - BroadTop - BroadFoot);
        Plate.AnchoredPosition = new(Margin + 320, 0);
        var (bottom, middle) = (Panel.Height - 60, Margin + RailWidth + Gap);
        m_mainTabSelection.Frame.Put(Margin, TopInside, RailWidth, bottom - TopInside);
        (KindGrid.Columns, KindGrid.Cell) = (1, new(0, (bottom - TopInside - 16) / m_mainTabSelection.Count));
        Details.Put(Panel.Width - Margin - DetailsWidth, TopInside, DetailsWidth, bottom - TopInside);
        var room = Panel.Width - Margin - DetailsWidth - Gap - middle;
        m_searchInput.Frame.Put(middle, TopInside, IsSearching ? room : room - SubTabsWidth - RarityWidth - 2 * Gap, RowHeight);
        m_subTabSelection.Frame.Put(middle + room - SubTabsWidth - RarityWidth - Gap, TopInside + 4, SubTabsWidth, ChipsHeight);
        m_raritySelection.Frame.Put(middle + room - RarityWidth, TopInside, RarityWidth, RowHeight);
        // The plate leaves room for it above.
        m_collectionDataText.Frame.Put(middle + room - 440, 16, 440, 80);
        if (HasDetails) PutList(middle - 12, TopInside + RowHeight + 12, room + 24, bottom + 16);
        else PutList(middle - 12, TopInside, Panel.Width - Margin - middle + 24, bottom + 16);
    }

    private void PutList(float left, float top, float width, float bottom)
    {
        foreach (var (above, height) in new[]
        {
            (m_emojiDeckView.Frame, IsBroad ? BroadDeckHeight : DeckHeight), (trailComponent.Frame, TrailHeight), (LtvOffer.Frame, LtvHeight),
        })
        {
            if (!above.Object.ActiveSelf) continue;
            above.Put(left + 12, top + 12, width - 24, height);
            top += height + 24;
        }
        m_contentInventoryItems.Put(left, top, width, bottom - top);
    }
}
