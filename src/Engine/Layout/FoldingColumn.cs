using System.Numerics;

namespace Engine;

/// <summary>
/// In a broad window a column that would be higher than the room around it stands in two halves beside each other.
/// Before that, what has a least height becomes lower: lists and other things that scroll.
/// </summary>
public sealed class FoldingColumn : Column
{
    private const float Between = 48;

    // While it is folded: how many stand in the first half. Its own size comes back when there is room for it.
    private int first_;
    private float ownWidth_, ownHeight_;
    private Vector2 arrangedFor_;

    /// <summary>Left free beside it, and above and below.</summary>
    public Vector2 Distance { get; set; }

    /// <summary>For a list that has nothing beside it: its width in a broad window; 0 for the same as ever.</summary>
    public float BroadWidth { get; set; }

    private Vector2 Room => Frame.Parent!.Size - 2 * Distance;
    private bool IsBroad => Frame.Parent is { } parent && parent.Width > 1.2f * parent.Height;

    protected internal override void OnFrame()
    {
        if (Frame.Parent is not { } parent || parent.Size == arrangedFor_) return;
        arrangedFor_ = parent.Size;
        Stage.Layout.MarkDirty(Object);
    }

    private protected override Extent Wish(SceneObject child, int axis)
    {
        var wish = base.Wish(child, axis);
        return axis == 1 && child.GetComponent<LayoutItem>() is not { MinHeight: >= 0 } ? wish with { Minimum = wish.Preferred } : wish;
    }

    internal override Extent Measure(int axis)
    {
        var items = Items;
        var wish = axis == 0 || Halves(items) is not var (first, second) ? Measure(axis, items) : Higher(Measure(axis, first), Measure(axis, second));
        return axis == 1 && IsBroad ? wish with { Preferred = Math.Max(wish.Minimum, Math.Min(wish.Preferred, Room.Y)) } : wish;
    }

    private static Extent Higher(Extent a, Extent b) => new(Math.Max(a.Minimum, b.Minimum), Math.Max(a.Preferred, b.Preferred), 0);

    private (List<SceneObject> First, List<SceneObject> Second)? Halves(List<SceneObject> items) =>
        first_ > 0 && first_ < items.Count ? (items[..first_], items[first_..]) : null;

    protected override void Arrange(int axis)
    {
        if (axis == 1) Fold();
        var (start, room) = (Start(Padding, axis), Extent.Of(Frame.Size, axis) - Both(Padding, axis));
        if (Halves(Items) is not var (first, second))
        {
            base.Arrange(axis);
            return;
        }
        if (axis == 0)
        {
            var half = (room - Between) / 2;
            Arrange(0, first, start, half);
            Arrange(0, second, start + half + Between, half);
            return;
        }
        foreach (var part in new[] { first, second })
        {
            var height = Math.Min(room, Measure(1, part).Preferred - Both(Padding, 1));
            Arrange(1, part, start + (room - height) / 2, height);
        }
    }

    private void Fold()
    {
        var items = Items;
        if (BroadWidth > 0)
        {
            if (ownWidth_ == 0) ownWidth_ = Frame.Width;
            if (Frame.Width != (IsBroad ? BroadWidth : ownWidth_))
            {
                Frame.Width = IsBroad ? BroadWidth : ownWidth_;
                Stage.Layout.MarkDirty(Object);
            }
            if (!Frame.KeepsHeight) return;
        }
        if (Frame.KeepsHeight)
        {
            if (IsBroad && Frame.Height > Room.Y) (ownHeight_, Frame.Height) = (Math.Max(ownHeight_, Frame.Height), Room.Y);
            else if (ownHeight_ > 0) Frame.Height = IsBroad ? Math.Min(ownHeight_, Room.Y) : ownHeight_;
            return;
        }
        var first = IsBroad && items.Count > 1 && Measure(1, items).Minimum > Room.Y ? Middle(items) : 0;
        if (first == first_) return;
        if (first_ == 0) ownWidth_ = Frame.Width;
        first_ = first;
        Frame.Width = first == 0 ? ownWidth_ : Math.Min(Room.X, 2 * ownWidth_ - Both(Padding, 0) + Between);
        Stage.Layout.MarkDirty(Object);
    }

    /// <summary>Where to fold it so that it becomes as low as it can.</summary>
    private int Middle(List<SceneObject> items)
    {
        var (best, lowest) = (1, float.MaxValue);
        for (var i = 1; i < items.Count; i++)
        {
            var height = Math.Max(Measure(1, items[..i]).Preferred, Measure(1, items[i..]).Preferred);
            if (height < lowest) (best, lowest) = (i, height);
        }
        return best;
    }
}
