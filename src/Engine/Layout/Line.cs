/*
 * Lays children out along a main axis, 0 across or 1 down, and aligns them on the other. Measure
 * sums the children's lengths on the main axis and takes the largest on the cross axis; Arrange
 * then shares out the room at hand and calls Place for each child. Both count gaps the same way,
 * so that a group given its preferred length fits exactly. Row and Column only choose the axis and
 * the first Align.
 */
namespace Engine;

/// <summary>Children one after another.</summary>
public abstract class Line(int main) : LayoutGroup
{
    private float spacing_, lowered_;

    /// <summary>The gap between two children.</summary>
    public float Spacing { get => spacing_; set => Set(ref spacing_, value); }
    /// <summary>How much lower all children stand than they would, as on the face of a button that is pressed.</summary>
    public float Lowered { get => lowered_; set => Set(ref lowered_, value); }

    internal override Extent Measure(int axis) => Measure(axis, Items, spacing_);

    private protected Extent Measure(int axis, List<SceneObject> items, float gap)
    {
        float least = 0, wished = 0;
        var gaps = 0;
        foreach (var child in items)
        {
            var wish = Wish(child, axis);
            if (TakesRoom(wish)) gaps++;
            if (axis == main) (least, wished) = (least + wish.Minimum, wished + wish.Preferred);
            else (least, wished) = (Math.Max(least, wish.Minimum), Math.Max(wished, wish.Preferred));
        }
        // Gaps lie between children that take room: of three with one empty, two count, which
        // makes one gap.
        var around = Both(Padding, axis) + (axis == main ? Math.Max(0, gaps - 1) * gap : 0);
        return new(least + around, wished + around, 0);
    }

    protected override void Arrange(int axis) =>
        Arrange(axis, Items, Start(Padding, axis) + (axis == 1 ? lowered_ : 0), Extent.Of(Frame.Size, axis) - Both(Padding, axis), spacing_);

    private protected void Arrange(int axis, List<SceneObject> items, float start, float room, float gap)
    {
        var point = Align.Point();
        // Offsets on axis 1 grow downwards while point.Y grows upwards, hence the flip.
        var side = axis == 0 ? point.X : 1 - point.Y;
        if (axis != main)
        {
            foreach (var child in items)
            {
                var wish = Wish(child, axis);
                // A child that may grow fills the room; another stops at its preferred length.
                // Neither goes below its minimum, even if it then sticks out.
                var length = wish.Flexible > 0 || Grows(child, axis) ? Math.Max(room, wish.Minimum) : Math.Clamp(room, wish.Minimum, wish.Preferred);
                Place(child, axis, start + (room - length) * side, length);
            }
            return;
        }

        float least = 0, wished = 0, firm = 0, shares = 0;
        var gaps = 0;
        foreach (var child in items)
        {
            var wish = Wish(child, axis);
            (least, wished) = (least + wish.Minimum, wished + wish.Preferred);
            if (wish.Flexible > 0) shares += wish.Flexible;
            else firm += wish.Preferred;
            if (TakesRoom(wish)) gaps++;
        }
        room -= Math.Max(0, gaps - 1) * gap;

        // Those with shares divide what the others leave. Without any, all can grow; and all shrink when they must.
        var pool = shares > 0 ? Math.Max(0, room - firm) : 0;
        // The surplus is split evenly over all items, empty ones included.
        var extra = shares == 0 && Expands(axis) && items.Count > 0 ? Math.Max(0, room - wished) / items.Count : 0;
        if (shares > 0) wished = firm;
        // Example: room 100 and two children of minimum 20, preferred 80 give (100 - 40) / (160 -
        // 40) = .5, so each gets 20 + 60 * .5 = 50. The tolerance keeps rounding errors from
        // shrinking anything.
        var squeeze = room - wished < -.01f && wished > least ? Math.Clamp((room - least) / (wished - least), 0, 1) : 1;
        // Shares or extra use up the slack, so only without them is the whole line shifted by the
        // alignment.
        var at = start + (shares > 0 || extra > 0 ? 0 : (room - least - (wished - least) * squeeze) * side);
        foreach (var child in items)
        {
            var wish = Wish(child, axis);
            var slot = wish.Flexible > 0 ? Math.Max(wish.Minimum, pool * wish.Flexible / shares)
                : wish.Minimum + (wish.Preferred - wish.Minimum) * squeeze + extra;
            // A child that doesn't grow keeps its length and is aligned within its wider slot.
            var length = extra == 0 || Grows(child, axis) ? slot : slot - extra;
            Place(child, axis, at + (slot - length) * side, length);
            at += slot + (TakesRoom(wish) ? gap : 0);
        }
    }

    /// <summary>Whether a child takes room: an empty label leaves no gap.</summary>
    private static bool TakesRoom(Extent wish) => wish.Preferred > 0 || wish.Flexible > 0;
}

/// <summary>Children from left to right.</summary>
public class Row : Line
{
    public Row() : base(0) => Align = Align.Left;
}

/// <summary>Children from the top down.</summary>
public class Column : Line
{
    public Column() : base(1) => Align = Align.Top;
}
