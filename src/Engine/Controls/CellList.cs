using System.Numerics;

namespace Engine;

/// <summary>
/// A long list or grid in a scroll view that has objects only for the cells in sight, and fills them again and again.
/// In a view that scrolls sideways its rows are columns.
/// </summary>
public sealed class CellList : Component
{
    private readonly Dictionary<int, SceneObject> shown_ = [];
    private readonly List<SceneObject> spare_ = [];
    /// <summary>The item of each cell; of one out of sight, the last that it has shown.</summary>
    private readonly Dictionary<SceneObject, object> items_ = [];
    private readonly Dictionary<object, SceneObject> waiting_ = [];
    private readonly List<float> starts_ = [];
    private int count_, docked_ = -1, pass_;
    private (int From, int To) sight_;
    private float breadth_;
    private bool isDirty_;
    private Vector2 size_;
    private ScrollView? view_;
    private SceneObject? dockedCell_;
    /// <summary>How much of the view the docked row covers at either end.</summary>
    private (float Start, float End) dock_;
    private Vector2 lastOffset_ = new(float.NaN);
    /// <summary>The control that had the focus when the list was to be filled anew, and its item.</summary>
    private (Control Control, object Item)? focus_;

    /// <summary>Copied for every cell.</summary>
    [Bound] public SceneObject Cell { get; set; } = null!;

    /// <summary>Cells in a row.</summary>
    public int Columns { get => LeastWidth > 0 ? Math.Max(1, (int)((Room + SideGap) / (LeastWidth + SideGap))) : field; set; } = 1;
    /// <summary>The least width of a cell: as many stand in a row as have room. 0 for the number that <see cref="Columns"/> was set to.</summary>
    public float LeastWidth { get; set; }
    public Vector2 Spacing { get; set; } = new(16);
    /// <summary>Left, top, right, bottom.</summary>
    public Vector4 Padding { get; set; }

    /// <summary>Shows an item in a cell, which still looks as its last item has left it.</summary>
    public Action<int, SceneObject>? Fill { get; set; }
    /// <summary>Returns what identifies an item, for lists in which items change places: its cell, and the focus, then stay with it.</summary>
    public Func<int, object>? ItemOf { get; set; }
    /// <summary>A cell went out of sight.</summary>
    public Action<SceneObject>? Returned { get; set; }
    /// <summary>The length of each row where they differ; the cell's own otherwise.</summary>
    public Func<int, float>? LengthOf { get; set; }
    /// <summary>Fills the copy of the docked row that stays at the edge; <see cref="Fill"/> does when this isn't set.</summary>
    public Action<int, SceneObject>? FillDocked { get; set; }

    public ScrollView View => view_ ??= Object.GetComponentInParent<ScrollView>() ?? throw new InvalidOperationException($"{Object} is in no scroll view");

    /// <summary>How many items there are. Setting it fills every cell afresh.</summary>
    public int Count { get => count_; set { count_ = Math.Max(0, value); Refill(); } }

    /// <summary>A row that stays at the edge when it would be out of sight; -1 for none.</summary>
    public int Docked
    {
        get => docked_;
        set
        {
            if (docked_ != value) dockedCell_?.SetActive(false);
            docked_ = value;
            isDirty_ = true;
        }
    }

    public IEnumerable<(int Index, SceneObject Cell)> Visible =>
        shown_.Where(s => s.Key >= sight_.From && s.Key < sight_.To).OrderBy(s => s.Key).Select(s => (s.Key, s.Value));

    /// <summary>Measures the list and fills its cells anew. It stays scrolled to the same place.</summary>
    public void Refill()
    {
        NoteFocus();
        // The last first: headings, which may all count as the same item, get their own cells again, too.
        foreach (var (_, cell) in shown_.OrderByDescending(s => s.Key).ToArray()) Return(cell);
        shown_.Clear();
        starts_.Clear();
        pass_++;
        dockedCell_?.SetActive(false);
        isDirty_ = true;
    }

    /// <summary>Fills the cells in sight again. Items that have changed places take theirs along.</summary>
    public void Refresh()
    {
        NoteFocus();
        // The list may have got another breadth, and with it another number of cells in a row.
        Measure();
        var cells = shown_.OrderBy(s => s.Key).Select(s => s.Value).ToList();
        int OwnOf(int index) => cells.FindIndex(cell => items_[cell].Equals(ItemAt(index)));
        foreach (var index in shown_.Keys.Order().OrderBy(i => OwnOf(i) < 0).ToArray())
        {
            var place = Math.Max(0, OwnOf(index));
            Place(index, shown_[index] = cells[place]);
            cells.RemoveAt(place);
        }
        isDirty_ = true;
        foreach (var (index, cell) in shown_.OrderBy(s => s.Key).ToArray())
        {
            // Filling one may have changed the list.
            if (shown_.GetValueOrDefault(index) != cell) continue;
            var item = ItemAt(index);
            // Its own item went out of sight: whoever is pressing that doesn't mean this one.
            if (!items_[cell].Equals(item)) Stage.Pointers.Leave(cell);
            items_[cell] = item;
            Log.Guard(() => Fill?.Invoke(index, cell));
            ReturnFocus(cell);
        }
        if (dockedCell_ is { IsActive: true }) FillDock();
    }

    private void NoteFocus()
    {
        if (Stage.Pointers.Focus is Control control && CellOf(control.Object) is { } focused && shown_.ContainsValue(focused))
            focus_ = (control, items_[focused]);
    }

    private void ReturnFocus(SceneObject cell)
    {
        if (focus_ is not var (control, item) || CellOf(control.Object) != cell || !items_[cell].Equals(item)) return;
        // A button may be gone once it was pressed: keys go on from what it stood on.
        var next = control.IsRunning ? control : control.Object.Parent?.GetComponentInParent<Control>();
        if (next is { IsRunning: true } && CellOf(next.Object) == cell) Stage.Pointers.Focus ??= next;
    }

    private bool IsSideways => View is { Horizontal: true, Vertical: false };

    /// <summary>The side of a size along which the list runs.</summary>
    private float Length(Vector2 size) => IsSideways ? size.X : size.Y;
    private (float Start, float End, float Side, float OtherSide) Edges =>
        IsSideways ? (Padding.X, Padding.Z, Padding.Y, Padding.W) : (Padding.Y, Padding.W, Padding.X, Padding.Z);
    private float Gap => Length(Spacing);
    private float Room => (IsSideways ? Frame.Height : Frame.Width) - Edges.Side - Edges.OtherSide;
    private float SideGap => IsSideways ? Spacing.Y : Spacing.X;

    /// <param name="place">Where in the view: 0 at its beginning, .5 in its middle.</param>
    public void ScrollTo(int index, float seconds = 0, float place = 0)
    {
        if (count_ == 0) return;
        View.ScrollTo(OffsetOf(index, place), seconds);
        Show();
    }

    /// <param name="speed">Units a second.</param>
    public void ScrollAtSpeed(int index, float speed, float place = 0)
    {
        if (count_ == 0) return;
        var to = Vector2.Clamp(OffsetOf(index, place), Vector2.Zero, View.Range);
        View.ScrollTo(to, Vector2.Distance(to, View.Offset) / Math.Max(1, speed), Ease.Linear);
    }

    private Vector2 OffsetOf(int index, float place)
    {
        Measure();
        var (start, length) = Span(Math.Clamp(index, 0, count_ - 1));
        var offset = start - (Length(View.Frame.Size) - length) * place - (place == 0 ? Edges.Start : 0);
        return IsSideways ? new(offset, 0) : new(0, offset);
    }

    /// <summary>Returns the part of the view's box without the docked row, and without what the list keeps free at its ends.</summary>
    internal Box Clear(Box view)
    {
        var (start, end) = (Math.Max(Edges.Start, dock_.Start), Math.Max(Edges.End, dock_.End));
        return IsSideways ? view with { X = view.X + (Frame.IsMirrored ? end : start), Width = view.Width - start - end }
            : view with { Y = view.Y + end, Height = view.Height - start - end };
    }

    /// <summary>Returns the cell that an object stands in.</summary>
    internal SceneObject? CellOf(SceneObject? item)
    {
        while (item != null && item.Parent != Object) item = item.Parent;
        return item;
    }

    private int Rows => (count_ + Columns - 1) / Columns;

    private (float Start, float Length) Span(int index)
    {
        var row = index / Columns;
        return (starts_[row], starts_[row + 1] - starts_[row] - Gap);
    }

    private void Measure()
    {
        if (starts_.Count == Rows + 1 && size_ == View.Frame.Size) return;
        size_ = View.Frame.Size;
        starts_.Clear();
        var (axis, keeps) = IsSideways ? (0, Cell.Frame.KeepsWidth) : (1, Cell.Frame.KeepsHeight);
        var usual = Math.Max(1, keeps ? Length(Cell.Frame.SizeDelta) : Extent.Of(Cell, axis).Preferred);
        var (start, end, _, _) = Edges;
        for (var row = 0; row < Rows; row++)
        {
            starts_.Add(start);
            var length = 0f;
            for (var i = row * Columns; i < Math.Min(count_, (row + 1) * Columns); i++) length = Math.Max(length, LengthOf?.Invoke(i) ?? usual);
            start += length + Gap;
        }
        starts_.Add(start);
        var whole = Math.Max(0, start - (Rows > 0 ? Gap : 0) + end);
        var isShorter = whole < Length(Frame.Size);
        if (IsSideways) Frame.Width = whole;
        else Frame.Height = whole;
        if (isShorter) View.StayWithin();
        breadth_ = (Room - SideGap * (Columns - 1)) / Columns;
        foreach (var (index, cell) in shown_) Place(index, cell);
        isDirty_ = true;
    }

    protected internal override void OnEnabled()
    {
        Cell.SetActive(false);
        isDirty_ = true;
    }

    protected internal override void OnAfterFrame()
    {
        Show();
        // Whoever fills a cell may change the list: it's shown in the same frame, or it would flicker.
        for (var more = 4; more > 0 && isDirty_; more--) Show();
    }

    private void Show()
    {
        Measure();
        var offset = View.Offset;
        if (!isDirty_ && offset == lastOffset_) return;
        var way = Length(offset - lastOffset_);
        (isDirty_, lastOffset_) = (false, offset);
        var pass = ++pass_;

        var start = Length(offset);
        var end = start + Length(View.Frame.Size);
        var (first, last) = (FirstBehind(start), FirstBehind(end));
        sight_ = (first * Columns, Math.Min(count_, (last + 1) * Columns));
        // Whoever scrolls sees the next row soon: its pictures are drawn meanwhile. Keys find it also where the view ends between two rows, or at a heading.
        first = way < 0 ? Math.Max(0, first - 1) : FirstBehind(start - 1);
        last = way > 0 ? last + 1 : FirstBehind(end + Gap);
        while (first > 0 && IsHeading(first)) first--;
        while (last < Rows - 1 && IsHeading(last)) last++;
        var (from, to) = (first * Columns, Math.Min(count_, (last + 1) * Columns));
        foreach (var index in shown_.Keys.Where(i => i < from || i >= to).ToArray())
        {
            Return(shown_[index]);
            shown_.Remove(index);
        }
        // Each item gets its own cell again, before another one takes it: somebody may be pressing it.
        foreach (var index in Enumerable.Range(from, to - from).Where(i => !shown_.ContainsKey(i)).OrderBy(i => SpareOf(ItemAt(i)) < 0).ToArray())
        {
            Put(index);
            // The list was changed or scrolled meanwhile.
            if (pass != pass_) return;
        }
        focus_ = null;
        // A heading is known as such when it has been filled.
        isDirty_ |= first > 0 && IsHeading(first) || last < Rows - 1 && IsHeading(last);
        Order();
        Dock(start);
    }

    /// <summary>
    /// Whether a row that has its cells has nothing for keys, though others have. Rows more than a view away don't count: of friends who were all asked
    /// already hundreds may follow.
    /// </summary>
    private bool IsHeading(int row)
    {
        var (away, view) = (starts_[row] - Length(lastOffset_), Length(size_));
        if (away < -view || away > 2 * view) return false;
        var cells = shown_.ToLookup(s => s.Key / Columns == row, s => s.Value);
        return cells[true].Any() && !cells[true].Any(TakesKeys) && cells[false].Any(TakesKeys);
    }

    private static bool TakesKeys(SceneObject cell) =>
        cell.GetComponentsInChildren<Control>().Any(control => control is { TakesFocus: true, IsInteractable: true });

    /// <summary>Arranges the cells as their items are: keys go through them in the order of the tree.</summary>
    private void Order()
    {
        var (last, isOut) = (-1, false);
        foreach (var (_, cell) in shown_.OrderBy(s => s.Key))
        {
            var place = cell.SiblingIndex;
            isOut |= place < last;
            if (isOut) cell.MoveToFront();
            last = place;
        }
    }

    /// <summary>The first row that ends behind that place.</summary>
    private int FirstBehind(float place)
    {
        var found = starts_.BinarySearch(place);
        return Math.Clamp(found < 0 ? ~found - 1 : found, 0, Math.Max(0, Rows - 1));
    }

    private object ItemAt(int index) => ItemOf?.Invoke(index) ?? index;
    /// <summary>Returns the number of the spare cell that has shown an item last; -1 for none.</summary>
    private int SpareOf(object item) => spare_.FindLastIndex(cell => items_[cell].Equals(item));

    private SceneObject Take(object item)
    {
        if (waiting_.Remove(item, out var cell)) return cell;
        if (spare_.Count == 0) return Make();
        var place = SpareOf(item) is >= 0 and var own ? own : spare_.Count - 1;
        cell = spare_[place];
        spare_.RemoveAt(place);
        return cell;
    }

    private void Put(int index)
    {
        var item = ItemAt(index);
        var cell = Take(item);
        if (items_.TryGetValue(cell, out var before) && !before.Equals(item)) Stage.Pointers.Forget(cell);
        (shown_[index], items_[cell]) = (cell, item);
        Place(index, cell);
        cell.SetActive(true);
        if (Fill != null) Log.Guard(() => Fill(index, cell));
        ReturnFocus(cell);
    }

    private SceneObject Make()
    {
        var cell = Cell.Copy(Object);
        cell.Frame.IsFree = true;
        (cell.Frame.AnchorMin, cell.Frame.AnchorMax) = (new(0, 1), new(0, 1));
        // Its size is the list's business.
        cell.GetComponent<Fitter>()?.DestroyNow();
        return cell;
    }

    private void Place(int index, SceneObject cell)
    {
        var (start, length) = Span(index);
        Place(cell, Edges.Side + index % Columns * (breadth_ + SideGap), start, length);
    }

    private void Place(SceneObject cell, float side, float start, float length)
    {
        var (left, top) = IsSideways ? (start, side) : (side, start);
        var size = IsSideways ? new Vector2(length, breadth_) : new(breadth_, length);
        cell.Frame.Size = size;
        cell.Frame.AnchoredPosition = new(left + size.X * cell.Frame.Pivot.X, -top - size.Y * (1 - cell.Frame.Pivot.Y));
    }

    private void Return(SceneObject cell)
    {
        Log.Tell(Returned, cell);
        cell.SetActive(false);
        if (Control.WaitsOn(cell)) waiting_[items_[cell]] = cell;
        else spare_.Add(cell);
    }

    private void Dock(float offset)
    {
        var isOut = false;
        float start = 0, length = 0;
        if (docked_ >= 0 && docked_ < count_)
        {
            (start, length) = Span(docked_);
            var last = offset + Length(View.Frame.Size) - length;
            isOut = start < offset || start > last;
            start = Math.Clamp(start, offset, Math.Max(offset, last));
        }
        dock_ = !isOut ? default : start == offset ? (length + Gap, 0) : (0, length + Gap);
        if (!isOut)
        {
            dockedCell_?.SetActive(false);
            return;
        }
        if (dockedCell_ == null)
        {
            dockedCell_ = Make();
            // Keys find the row itself in its place.
            foreach (var control in dockedCell_.GetComponentsInChildren<Control>(true)) control.TakesFocus = false;
        }
        Place(dockedCell_, Edges.Side, start, length);
        if (!dockedCell_.ActiveSelf)
        {
            dockedCell_.SetActive(true);
            FillDock();
        }
        dockedCell_.MoveToFront();
    }

    private void FillDock() => Log.Guard(() => (FillDocked ?? Fill)?.Invoke(docked_, dockedCell_!));
}
