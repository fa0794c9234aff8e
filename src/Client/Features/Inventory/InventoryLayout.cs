/*
 * Places the parts of the inventory popup by calculation, in one of two arrangements chosen from
 * the size of the frame. Arrange runs on creation and on each change of size, places the panel
 * first and the parts inside it by its measures, and ends with Changed, on which the popup fills
 * its list. PutList is shared by both arrangements and gives the list whatever height the parts
 * above it leave.
 */
using System.Numerics;

namespace Duzu;

/// <summary>Upright everything stands one above the other; a broad window has the kinds at the left, and the chosen thing large at the right.</summary>
public sealed class InventoryLayout : Component
{
    /// <summary>
    /// All measures are in the units of the frame. The tops inside the panel count from its upper
    /// edge, not from that of the window.
    /// </summary>
    private const float Margin = 48, Gap = 28;
    private const float UprightWidth = 1136, UprightTop = 236, UprightFoot = 48, TabsHeight = 176, RowHeight = 100, ChipsHeight = 92, DeckHeight = 216, TrailHeight = 136, LtvHeight = 156;
    private const float BroadTop = 116, BroadFoot = 36, RailWidth = 184, DetailsWidth = 480, TopInside = 100;
    [Bound] private Frame Purse = null!, Panel = null!, Plate = null!, Kinds = null!, Rarities = null!, Things = null!, Details = null!;
    [Bound] private Grid KindGrid = null!;

    [Bound] public TextField Search = null!;
    [Bound] public DropDown Category = null!;
    [Bound] public Label Owned = null!;
    [Bound] public EmojiDeckView Deck = null!;
    [Bound] public TrailToggleButton Trail = null!;
    [Bound] public LtvBanner LtvOffer = null!;
    [Bound] public CardToDeck Chosen = null!;

    public bool IsBroad { get; private set; }
    /// <summary>False for what has no large picture: it takes that room, too.</summary>
    public bool HasDetails { get; set; } = true;
    public event Action? Changed;

    protected override void OnCreated() => Arrange();
    protected override void OnRectChanged() => Arrange();

    /// <summary>
    /// Setting HasDetails or showing or hiding a part above the list moves nothing by itself:
    /// whoever does so calls this afterwards.
    /// </summary>
    public void Arrange()
    {
        var (width, height) = (Frame.Width, Frame.Height);
        IsBroad = PopupLayer.IsBroad(Frame.Size);
        Details.Object.SetActive(IsBroad && HasDetails);
        if (IsBroad) ArrangeBroad(PopupLayer.BroadWidth, (width - PopupLayer.BroadWidth) / 2, height);
        else ArrangeUpright(width, height);
        // Comes last, because listeners read IsBroad and fill a list that must have its final
        // size. A listener may call Arrange again, as the popup does when the offer above the list
        // comes or goes; that ends once the offer's visibility is right.
        Changed?.Invoke();
    }

    private void ArrangeUpright(float width, float height)
    {
        Purse.Put((width - Stage.CanvasWidth) / 2, 0, Stage.CanvasWidth, 104);
        Panel.Put((width - UprightWidth) / 2, UprightTop, UprightWidth, height - UprightTop - UprightFoot);
        Plate.AnchoredPosition = new(UprightWidth / 2, 0);
        var inside = UprightWidth - 2 * Margin;
        // Moves down row by row. With the present values the kinds stand at 100, the search at 304
        // and the rarities at 432.
        var top = TopInside;
        Kinds.Put(Margin, top, inside, TabsHeight);
        (KindGrid.Columns, KindGrid.Cell) = (KindGrid.Object.Children.Count, new(0, TabsHeight - 16));
        top += TabsHeight + Gap;
        // Of the 1040 inside, the categories get 436.8 and the search 575.2, with the gap of 28
        // between them.
        var sort = inside * .42f;
        Search.Frame.Put(Margin, top, inside - sort - Gap, RowHeight);
        Category.Frame.Put(Margin + inside - sort, top, sort, RowHeight);
        top += RowHeight + Gap;
        Rarities.Put(Margin, top, 600, ChipsHeight);
        Owned.Frame.Put(Margin + 600 + Gap, top, inside - 600 - Gap, ChipsHeight);
        // Below the rarities the list begins at 536. Without details the rows for search and
        // rarities are taken as hidden, and it begins right below the kinds, at 288.
        PutList(Margin - 12, HasDetails ? top + ChipsHeight + 12 : TopInside + TabsHeight + 12, inside + 24, Panel.Height - 44);
    }

    private void ArrangeBroad(float width, float left, float height)
    {
        Purse.Put(left + width - 900, 0, 900, 104);
        Panel.Put(left + Margin, BroadTop, width - 2 * Margin, height - BroadTop - BroadFoot);
        Plate.AnchoredPosition = new(Margin + 320, 0);
        // Read after Panel.Put, since the bottom follows from the panel's new height. The middle
        // column begins at 260, right of the rail and a gap.
        var (bottom, middle) = (Panel.Height - 60, Margin + RailWidth + Gap);
        Kinds.Put(Margin, TopInside, RailWidth, bottom - TopInside);
        (KindGrid.Columns, KindGrid.Cell) = (1, new(0, (bottom - TopInside - 16) / KindGrid.Object.Children.Count));
        Details.Put(Panel.Width - Margin - DetailsWidth, TopInside, DetailsWidth, bottom - TopInside);
        // The width between the rail and the large picture, less a gap on either side.
        var room = Panel.Width - Margin - DetailsWidth - Gap - middle;
        // The 660 are 360 for the rarities and 300 for the categories, both set from the right;
        // the search takes what is left after two gaps.
        Search.Frame.Put(middle, TopInside, room - 660 - 2 * Gap, RowHeight);
        Rarities.Put(middle + room - 660 - Gap, TopInside + 4, 360, ChipsHeight);
        Category.Frame.Put(middle + room - 300, TopInside, 300, RowHeight);
        // The plate leaves room for it above.
        Owned.Frame.Put(middle + room - 440, 16, 440, 80);
        if (HasDetails) PutList(middle - 12, TopInside + RowHeight + 12, room + 24, bottom + 16);
        else PutList(middle - 12, TopInside, Panel.Width - Margin - middle + 24, bottom + 16);
    }

    /// <summary>
    /// The bottom is an edge and not a height. The list reaches 12 further out on both sides than
    /// the column, and the parts above it are set in by the same 12 to line up with the rest.
    /// </summary>
    private void PutList(float left, float top, float width, float bottom)
    {
        foreach (var (above, height) in new[] { (Deck.Frame, DeckHeight), (Trail.Frame, TrailHeight), (LtvOffer.Frame, LtvHeight) })
        {
            // A hidden part takes no room. A visible trail switch moves the top by 136 + 24, from
            // 536 to 696.
            if (!above.Object.ActiveSelf) continue;
            above.Put(left + 12, top + 12, width - 24, height);
            top += height + 24;
        }
        Things.Put(left, top, width, bottom - top);
    }
}
