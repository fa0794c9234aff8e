using System.Numerics;

namespace Engine;

public enum GridConstraint { None, Columns, Rows }

/// <summary>Children in cells of one size, row by row.</summary>
public class Grid : LayoutGroup
{
    private Vector2 cell_, spacing_;
    private GridConstraint constraint_;
    private int count_ = 1;

    /// <summary>The size of a cell. A width of 0 shares the room between the columns, a height of 0 follows the highest child.</summary>
    public Vector2 Cell { get => cell_; set => Set(ref cell_, value); }
    public Vector2 Spacing { get => spacing_; set => Set(ref spacing_, value); }
    public GridConstraint Constraint { get => constraint_; set => Set(ref constraint_, value); }
    /// <summary>How many columns or rows the constraint asks for.</summary>
    public int Count { get => count_; set => Set(ref count_, Math.Max(1, value)); }
    public int Columns { get => constraint_ == GridConstraint.Columns ? count_ : 0; set => (Constraint, Count) = (GridConstraint.Columns, value); }
    public int Rows { get => constraint_ == GridConstraint.Rows ? count_ : 0; set => (Constraint, Count) = (GridConstraint.Rows, value); }

    /// <summary>The least width of a cell: there are as many columns as have room for it. 0 leaves their number to the constraint.</summary>
    public float LeastWidth { get; set => Set(ref field, value); }

    private int ColumnsFor(int items, float room) => constraint_ switch
    {
        _ when LeastWidth > 0 => Math.Max(1, (int)((room + spacing_.X + .01f) / (LeastWidth + spacing_.X))),
        GridConstraint.Columns => count_,
        GridConstraint.Rows => Math.Max(1, (items + count_ - 1) / count_),
        _ => cell_.X <= 0 ? Math.Max(1, items) : Math.Max(1, (int)((room + spacing_.X + .01f) / (cell_.X + spacing_.X))),
    };

    private float CellHeight(IReadOnlyList<SceneObject> items) => cell_.Y > 0 ? cell_.Y : items.Count == 0 ? 0 : items.Max(i => Extent.Of(i, 1).Preferred);

    internal override Extent Measure(int axis)
    {
        var items = Items;
        var around = Both(Padding, axis);
        if (items.Count == 0) return new(around, around, 0);
        if (axis == 0)
        {
            var width = cell_.X > 0 ? cell_.X : items.Max(i => Extent.Of(i, 0).Preferred);
            // With no constraint the grid wraps, so it is content with one column but likes a square.
            var most = constraint_ == GridConstraint.None ? (int)MathF.Ceiling(MathF.Sqrt(items.Count)) : ColumnsFor(items.Count, 0);
            var least = constraint_ == GridConstraint.None ? 1 : most;
            // Columns that share the room can be as narrow as their content allows.
            var narrow = cell_.X > 0 ? width : items.Max(i => Extent.Of(i, 0).Minimum);
            return new(around + least * (narrow + spacing_.X) - spacing_.X, around + most * (width + spacing_.X) - spacing_.X, 0);
        }
        var columns = ColumnsFor(items.Count, Frame.Width - Both(Padding, 0));
        var height = around + (items.Count + columns - 1) / columns * (CellHeight(items) + spacing_.Y) - spacing_.Y;
        return new(height, height, 0);
    }

    /// <param name="free">What a last row that isn't full leaves of the room.</param>
    private protected virtual float StartOfLastRow(float start, float free) => start;

    protected override void Arrange(int axis)
    {
        var items = Items;
        if (items.Count == 0) return;
        var room = Frame.Width - Both(Padding, 0);
        var columns = ColumnsFor(items.Count, room);
        var point = Align.Point();
        if (axis == 0)
        {
            var width = cell_.X > 0 ? cell_.X : (room - (columns - 1) * spacing_.X) / columns;
            var step = width + spacing_.X;
            var start = Padding.X + (room - Math.Min(columns, items.Count) * step + spacing_.X) * point.X;
            var last = items.Count % columns;
            var lastStart = constraint_ == GridConstraint.Columns || LeastWidth > 0 ? StartOfLastRow(start, room - last * step + spacing_.X) : start;
            for (var i = 0; i < items.Count; i++) Place(items[i], 0, (i < items.Count - last ? start : lastStart) + i % columns * step, width);
            return;
        }
        var height = CellHeight(items);
        var rows = (items.Count + columns - 1) / columns;
        var top = Padding.Y + (Frame.Height - Both(Padding, 1) - rows * (height + spacing_.Y) + spacing_.Y) * (1 - point.Y);
        for (var i = 0; i < items.Count; i++) Place(items[i], 1, top + i / columns * (height + spacing_.Y), height);
    }
}

/// <summary>A grid whose last row stands in the middle when it isn't full, where the columns are given.</summary>
public sealed class CenterLastRowGridLayoutGroup : Grid
{
    private protected override float StartOfLastRow(float start, float free) => Padding.X + free / 2;
}
