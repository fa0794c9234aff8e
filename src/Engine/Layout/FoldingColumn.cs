using System.Numerics;

namespace Engine;

/// <summary>
/// A column that adapts when a broad window isn't high enough for it. First the items that have a least height become lower, then the gaps. At last
/// it stands in two or three parts beside each other, with its buttons at the foot of the last part.
/// </summary>
public sealed class FoldingColumn : Column
{
    private const float Between = 48, TightBetween = 24, TightGap = 16, TightTop = 92, TightFoot = 60, ButtonHeight = 200;

    // While it is folded: how many items stand before the end of each part but the last. Its own size comes back when there is room for it.
    private int[] folds_ = [];
    private bool isTight_;
    private float ownWidth_, ownHeight_, moved_;
    private Vector2 arrangedFor_;
    // What stands alone in the first part fills it.
    private (SceneObject Item, float Own, float Given)? grown_;

    /// <summary>The room left free around the column in a broad window: left, top, right, bottom.</summary>
    public Vector4 Distance { get; set; }

    /// <summary>The width in a broad window of a column that is never parted there. 0 for a column that keeps its width, and may be parted.</summary>
    public float BroadWidth { get; set; }

    private Vector2 Room => Frame.Parent!.Size - new Vector2(Both(Distance, 0), Both(Distance, 1));
    private bool IsBroad => Frame.Parent is { } parent && Stage.IsBroad(parent.Size);

    /// <summary>What stays free between the items, above and below them.</summary>
    private readonly record struct Gaps(float Between, float Top, float Foot);

    private Gaps Own => new(Spacing, Padding.Y, Padding.W);
    private Gaps Tight => new(Math.Min(Spacing, TightGap), Math.Min(Padding.Y, TightTop), Math.Min(Padding.W, TightFoot));

    protected internal override void OnFrame()
    {
        if (Frame.Parent is not { } parent || parent.Size == arrangedFor_) return;
        arrangedFor_ = parent.Size;
        Stage.Layout.MarkDirty(Object);
    }

    private protected override Extent Wish(SceneObject child, int axis)
    {
        if (axis == 1 && grown_ is var (item, own, given) && item == child && given == child.Frame.Height) return new(own, own, 0);
        var wish = base.Wish(child, axis);
        return axis == 1 && !GivesWay(child) ? wish with { Minimum = wish.Preferred } : wish;
    }

    private static bool GivesWay(SceneObject child) => child.GetComponent<LayoutItem>() is { MinHeight: >= 0 };

    internal override Extent Measure(int axis)
    {
        var items = Items;
        if (axis == 0) return Measure(axis, items, Spacing);
        var gaps = isTight_ ? Tight : Own;
        var wish = Parts(items, folds_).Select(part => Height(part, gaps))
            .Aggregate((a, b) => new(Math.Max(a.Minimum, b.Minimum), Math.Max(a.Preferred, b.Preferred), 0));
        return IsBroad ? wish with { Preferred = Math.Max(wish.Minimum, Math.Min(wish.Preferred, Room.Y)) } : wish;
    }

    private Extent Height(List<SceneObject> items, Gaps gaps)
    {
        var (wish, saved) = (Measure(1, items, gaps.Between), Both(Padding, 1) - gaps.Top - gaps.Foot);
        return new(wish.Minimum - saved, wish.Preferred - saved, 0);
    }

    private float Length(List<SceneObject> items, Gaps gaps) => Height(items, gaps).Preferred - gaps.Top - gaps.Foot;

    private static List<List<SceneObject>> Parts(List<SceneObject> items, params int[] folds)
    {
        if (folds.Length == 0 || folds[^1] >= items.Count) return [items];
        return [.. folds.Prepend(0).Zip(folds.Append(items.Count), (from, to) => items[from..to])];
    }

    protected override void Arrange(int axis)
    {
        if (axis == 1)
        {
            Fold();
            Stay();
        }
        var parts = Parts(Items, folds_);
        if (axis == 0)
        {
            var between = parts.Count > 2 ? TightBetween : Between;
            var width = (Frame.Width - Both(Padding, 0) - (parts.Count - 1) * between) / parts.Count;
            for (var i = 0; i < parts.Count; i++) Arrange(0, parts[i], Padding.X + i * (width + between), width, Spacing);
            return;
        }
        var gaps = isTight_ ? Tight : Own;
        var height = Frame.Height - gaps.Top - gaps.Foot;
        if (parts.Count == 1)
        {
            Arrange(1, parts[0], gaps.Top, height, gaps.Between);
            return;
        }
        for (var i = 0; i < parts.Count - 1; i++)
            if (i > 0 || !Grow(parts[i], gaps.Top, height)) Fill(parts[i], gaps.Top, height, gaps);
        var last = parts[^1];
        var buttons = ButtonsOf(last);
        var foot = buttons == 0 ? -gaps.Between : Math.Min(height, Length(last[^buttons..], gaps));
        Arrange(1, last[^buttons..], gaps.Top + height - foot, foot, gaps.Between);
        Fill(last[..^buttons], gaps.Top, height - foot - gaps.Between, gaps);
    }

    private bool Grow(List<SceneObject> items, float start, float height)
    {
        if (items is not [{ Frame.KeepsHeight: true } alone]) return false;
        var own = Wish(alone, 1).Preferred;
        Place(alone, 1, start, Math.Max(own, height));
        grown_ = (alone, own, alone.Frame.Height);
        return true;
    }

    /// <summary>
    /// Places items one below the other. An item that can become lower also takes the room that is left; without such an item all of them begin at
    /// the top.
    /// </summary>
    private void Fill(List<SceneObject> items, float start, float room, Gaps gaps)
    {
        var wished = Length(items, gaps);
        if (room <= wished || items.FindIndex(GivesWay) is not (>= 0 and var at))
        {
            Arrange(1, items, start, Math.Min(room, wished), gaps.Between);
            return;
        }
        var (before, after) = (items[..at], items[(at + 1)..]);
        float Beside(List<SceneObject> others) => others.Count == 0 ? 0 : Length(others, gaps) + gaps.Between;
        var (above, below) = (Beside(before), Beside(after));
        Arrange(1, before, start, above - gaps.Between, gaps.Between);
        Place(items[at], 1, start + above, room - above - below);
        Arrange(1, after, start + room - below + gaps.Between, below - gaps.Between, gaps.Between);
    }

    /// <summary>
    /// Keeps a high panel within <see cref="Distance"/> of the room's edges. It stands lower than the middle then: its title needs room above it.
    /// </summary>
    private void Stay()
    {
        var (own, moved) = (Frame.AnchoredPosition.Y - moved_, 0f);
        if (IsBroad && Frame is { AnchorMin.Y: .5f, AnchorMax.Y: .5f, Pivot.Y: .5f })
        {
            var least = -Frame.Parent!.Height / 2 + Distance.W + Frame.Height / 2;
            var most = Frame.Parent.Height / 2 - Distance.Y - Frame.Height / 2;
            moved = Math.Min(most, Math.Max(least, own)) - own;
        }
        if (moved == moved_) return;
        moved_ = moved;
        Frame.AnchoredPosition = Frame.AnchoredPosition with { Y = own + moved };
    }

    private void Fold()
    {
        if (BroadWidth > 0)
        {
            if (ownWidth_ == 0) ownWidth_ = Frame.Width;
            if (Frame.Width != (IsBroad ? BroadWidth : ownWidth_))
            {
                Frame.Width = IsBroad ? BroadWidth : ownWidth_;
                Stage.Layout.MarkDirty(Object);
            }
        }
        if (Frame.KeepsHeight)
        {
            if (IsBroad && Frame.Height > Room.Y) (ownHeight_, Frame.Height) = (Math.Max(ownHeight_, Frame.Height), Room.Y);
            else if (ownHeight_ > 0) Frame.Height = IsBroad ? Math.Min(ownHeight_, Room.Y) : ownHeight_;
            return;
        }
        var wasWide = Frame.Width;
        var (folds, isTight) = Best(Items);
        if (BroadWidth == 0)
        {
            if (folds_.Length == 0) ownWidth_ = Frame.Width;
            Frame.Width = folds.Length == 0
                ? ownWidth_
                : Math.Min(Room.X, (folds.Length + 1) * (ownWidth_ - Both(Padding, 0) + Between) - Between + Both(Padding, 0));
        }
        if (isTight_ == isTight && Frame.Width == wasWide && folds.AsSpan().SequenceEqual(folds_)) return;
        (folds_, isTight_) = (folds, isTight);
        Stage.Layout.MarkDirty(Object);
    }

    /// <summary>Where to fold the column so that it fits the room, and whether its gaps have to be tight for that.</summary>
    private (int[] Folds, bool IsTight) Best(List<SceneObject> items)
    {
        if (!IsBroad || Height(items, Own).Minimum <= Room.Y) return ([], false);
        if (Height(items, Tight).Minimum <= Room.Y || BroadWidth > 0 || items.Count == 1) return ([], true);
        var once = Middle(items);
        if (once.Height > Room.Y && items.Count > 2 && Middles(items) is var twice && twice.Height < once.Height) return (twice.Folds, true);
        return (once.Folds, Highest(items, Own, once.Folds) > Room.Y);
    }

    private float Highest(List<SceneObject> items, Gaps gaps, params int[] folds) => Parts(items, folds).Max(part => Height(part, gaps).Minimum);

    /// <summary>The folds that make the column lowest, with tight gaps and something to read above the buttons.</summary>
    private (int[] Folds, float Height) Middle(List<SceneObject> items) =>
        Enumerable.Range(1, Math.Max(1, items.Count - ButtonsOf(items) - 1)).Select(fold => (Folds: new[] { fold }, Height: Highest(items, Tight, fold)))
            .MinBy(way => way.Height);

    private (int[] Folds, float Height) Middles(List<SceneObject> items) =>
        Enumerable.Range(1, items.Count - 2)
            .SelectMany(first => Enumerable.Range(first + 1, items.Count - first - 1)
                .Select(second => (Folds: new[] { first, second }, Height: Highest(items, Tight, first, second))))
            .MinBy(way => way.Height);

    /// <summary>How many buttons, or rows of buttons, stand at the column's end. A list of things to press doesn't count: it gives way.</summary>
    private static int ButtonsOf(List<SceneObject> items)
    {
        var count = 0;
        while (count < items.Count && items[^(count + 1)] is var item && !GivesWay(item) && IsButton(item)) count++;
        return count;
    }

    private static bool IsButton(SceneObject item)
    {
        if (item.GetComponent<Button>() != null) return item.Frame.Height <= ButtonHeight && item.GetComponent<Shape>() != null;
        var parts = item.Children.Where(part => part.ActiveSelf && !part.Frame.IsFree).ToArray();
        return parts.Length > 0 && item.GetComponent<Line>() switch
        {
            // What belongs to the buttons goes with them.
            Column => IsButton(parts[^1]),
            null => IsButton(parts[0]) && parts[0].Frame.Size == item.Frame.Size,
            _ => Array.TrueForAll(parts, IsButton),
        };
    }
}
