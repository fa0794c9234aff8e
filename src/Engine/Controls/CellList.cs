using System.Numerics;

namespace Engine;

/// <summary>
/// A long list or grid in a scroll view that has objects only for the cells in sight, and fills them again and again.
/// </summary>
public sealed class CellList : Component
{
    private readonly Dictionary<int, SceneObject> shown_ = [];
    private readonly Stack<SceneObject> spare_ = [];
    private readonly List<float> tops_ = [];
    private int count_, docked_ = -1;
    private float columnWidth_;
    private bool isDirty_;
    private Vector2 size_;
    private ScrollView? view_;
    private SceneObject? dockedCell_;
    private Vector2 lastOffset_ = new(float.NaN);

    /// <summary>Copied for every cell.</summary>
    [Bound] public SceneObject Cell { get; set; } = null!;

    public int Columns { get; set; } = 1;
    public Vector2 Spacing { get; set; } = new(16);
    /// <summary>Left, top, right, bottom.</summary>
    public Vector4 Padding { get; set; }

    /// <summary>Shows an item in a cell. The cell still looks as the item before left it.</summary>
    public Action<int, SceneObject>? Fill { get; set; }
    /// <summary>A cell went out of sight.</summary>
    public Action<SceneObject>? Returned { get; set; }
    /// <summary>For rows of unequal heights; the cell's own height otherwise.</summary>
    public Func<int, float>? HeightOf { get; set; }
    /// <summary>Fills the cell that stands in for the docked one; <see cref="Fill"/> otherwise.</summary>
    public Action<int, SceneObject>? FillDocked { get; set; }

    public ScrollView View => view_ ??= Object.GetComponentInParent<ScrollView>() ?? throw new InvalidOperationException($"{Object} is in no scroll view");

    /// <summary>Setting it fills every cell afresh.</summary>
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

    public IEnumerable<(int Index, SceneObject Cell)> Visible => shown_.OrderBy(s => s.Key).Select(s => (s.Key, s.Value));

    /// <summary>Works everything out anew; the place in the list stays.</summary>
    public void Refill()
    {
        foreach (var cell in shown_.Values) Return(cell);
        shown_.Clear();
        tops_.Clear();
        dockedCell_?.SetActive(false);
        isDirty_ = true;
    }

    /// <summary>Fills the cells in sight again, where they are.</summary>
    public void Refresh()
    {
        foreach (var (index, cell) in Visible.ToArray()) Log.Guard(() => Fill?.Invoke(index, cell));
        if (dockedCell_ is { IsActive: true }) FillDock();
    }

    /// <param name="place">Where in the view: 0 at its top, .5 in its middle.</param>
    public void ScrollTo(int index, float seconds = 0, float place = 0)
    {
        if (count_ == 0) return;
        Measure();
        var (top, height) = Span(Math.Clamp(index, 0, count_ - 1));
        View.ScrollTo(new Vector2(0, top - (View.Frame.Height - height) * place - (place == 0 ? Padding.Y : 0)), seconds);
        Show();
    }

    private int Rows => (count_ + Columns - 1) / Columns;

    private (float Top, float Height) Span(int index)
    {
        var row = index / Columns;
        return (tops_[row], tops_[row + 1] - tops_[row] - Spacing.Y);
    }

    private void Measure()
    {
        if (tops_.Count == Rows + 1 && size_ == View.Frame.Size) return;
        size_ = View.Frame.Size;
        tops_.Clear();
        var usual = Math.Max(1, Cell.Frame.KeepsHeight ? Cell.Frame.SizeDelta.Y : Extent.Of(Cell, 1).Preferred);
        var top = Padding.Y;
        for (var row = 0; row < Rows; row++)
        {
            tops_.Add(top);
            var height = 0f;
            for (var i = row * Columns; i < Math.Min(count_, (row + 1) * Columns); i++) height = Math.Max(height, HeightOf?.Invoke(i) ?? usual);
            top += height + Spacing.Y;
        }
        tops_.Add(top);
        Frame.Height = Math.Max(0, top - (Rows > 0 ? Spacing.Y : 0) + Padding.W);
        columnWidth_ = (Frame.Width - Padding.X - Padding.Z - Spacing.X * (Columns - 1)) / Columns;
        isDirty_ = true;
    }

    protected internal override void OnEnabled()
    {
        Cell.SetActive(false);
        isDirty_ = true;
    }

    protected internal override void OnAfterFrame() => Show();

    private void Show()
    {
        Measure();
        var offset = View.Offset;
        if (!isDirty_ && offset == lastOffset_) return;
        (isDirty_, lastOffset_) = (false, offset);

        var (first, last) = (FirstBelow(offset.Y), FirstBelow(offset.Y + View.Frame.Height));
        var (from, to) = (first * Columns, Math.Min(count_, (last + 1) * Columns));
        foreach (var index in shown_.Keys.Where(i => i < from || i >= to).ToArray())
        {
            Return(shown_[index]);
            shown_.Remove(index);
        }
        for (var i = from; i < to; i++)
            if (!shown_.ContainsKey(i)) Put(i);
        Dock(offset.Y);
    }

    /// <summary>The first row that ends below that height.</summary>
    private int FirstBelow(float height)
    {
        var found = tops_.BinarySearch(height);
        return Math.Clamp(found < 0 ? ~found - 1 : found, 0, Math.Max(0, Rows - 1));
    }

    private void Put(int index)
    {
        if (!spare_.TryPop(out var cell)) cell = Make();
        shown_[index] = cell;
        var (top, height) = Span(index);
        Place(cell, Padding.X + index % Columns * (columnWidth_ + Spacing.X), top, height);
        cell.SetActive(true);
        if (Fill != null) Log.Guard(() => Fill(index, cell));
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

    private void Place(SceneObject cell, float left, float top, float height)
    {
        cell.Frame.Size = new(columnWidth_, height);
        cell.Frame.AnchoredPosition = new(left + columnWidth_ * cell.Frame.Pivot.X, -top - height * (1 - cell.Frame.Pivot.Y));
    }

    private void Return(SceneObject cell)
    {
        Log.Tell(Returned, cell);
        cell.SetActive(false);
        spare_.Push(cell);
    }

    private void Dock(float offset)
    {
        var isOut = false;
        float top = 0, height = 0;
        if (docked_ >= 0 && docked_ < count_)
        {
            (top, height) = Span(docked_);
            var lowest = offset + View.Frame.Height - height;
            isOut = top < offset || top > lowest;
            top = Math.Clamp(top, offset, Math.Max(offset, lowest));
        }
        if (!isOut)
        {
            dockedCell_?.SetActive(false);
            return;
        }
        dockedCell_ ??= Make();
        Place(dockedCell_, Padding.X, top, height);
        if (!dockedCell_.ActiveSelf)
        {
            dockedCell_.SetActive(true);
            FillDock();
        }
        dockedCell_.MoveToFront();
    }

    private void FillDock() => Log.Guard(() => (FillDocked ?? Fill)?.Invoke(docked_, dockedCell_!));
}
