using System.Numerics;

namespace Engine;

/// <summary>
/// Gives its own object or its children their sizes and places. Widths are settled first, from the outside in,
/// then heights, which may follow from them: text wraps.
/// </summary>
public interface IArranger
{
    void ArrangeWidths();
    void ArrangeHeights();
}

/// <summary>A component that knows how large it would like to be.</summary>
public interface IMeasured
{
    Vector2 MinimumSize { get; }
    Vector2 PreferredSize { get; }
    /// <summary>The component's share in the space that is left over.</summary>
    Vector2 FlexibleSize { get; }
}

/// <summary>The measures that were worked out for an object on one axis, and when.</summary>
internal struct Settled
{
    public Extent Wish;
    public int MeasuredAt, ArrangedAt;
}

/// <summary>
/// Objects whose layout is out of date; they are arranged once, at the end of the frame.
/// A change marks all that stands around it, so that everything else keeps its measures and its place.
/// </summary>
public sealed class Layout
{
    private readonly HashSet<SceneObject> dirty_ = [], tops_ = [];
    private readonly List<(int Depth, SceneObject Item)> roots_ = [];
    private int time_ = 1;
    private bool hasChanges_;

    /// <summary>A number that is greater than that of every change so far.</summary>
    internal int Now
    {
        get
        {
            if (hasChanges_) time_++;
            hasChanges_ = false;
            return time_;
        }
    }

    public void MarkDirty(SceneObject item)
    {
        dirty_.Add(item);
        Touch(item);
    }

    /// <summary>Forgets the measures of an object and of all that stands around it.</summary>
    internal void Touch(SceneObject item)
    {
        hasChanges_ = true;
        for (var next = item; next != null && next.ChangedAt != time_; next = next.Parent) next.ChangedAt = time_;
    }

    public void Rebuild()
    {
        // A change may make another one necessary; two that fight over a size end here too.
        for (var round = 0; dirty_.Count > 0 && round < 8; round++)
        {
            foreach (var item in dirty_)
                if (item.IsActive && Top(item) is var top && tops_.Add(top)) roots_.Add((Depth(top), top));
            dirty_.Clear();
            tops_.Clear();
            if (roots_.Count > 1) roots_.Sort(static (a, b) => a.Depth - b.Depth);
            foreach (var (_, root) in roots_) Rebuild(root);
            roots_.Clear();
        }
        dirty_.Clear();
    }

    /// <summary>Arranges an object and everything below it now.</summary>
    public void Rebuild(SceneObject item)
    {
        if (!item.IsActive) return;
        Arrange(item, false);
        Arrange(item, true);
    }

    /// <summary>The outermost object whose layout depends on this one.</summary>
    private static SceneObject Top(SceneObject item)
    {
        while (item.Parent is { } parent && !item.Frame.IsFree && IsArranged(parent)) item = parent;
        return item;
    }

    private static bool IsArranged(SceneObject item)
    {
        for (var i = 0; i < item.Components.Count; i++)
            if (item.Components[i] is IArranger) return true;
        return false;
    }

    private void Arrange(SceneObject item, bool heights)
    {
        ref var settled = ref heights ? ref item.Heights : ref item.Widths;
        if (settled.ArrangedAt > item.ChangedAt) return;
        var start = Now;
        // An object takes its own size before it arranges its children in it.
        for (var i = 0; i < item.Components.Count; i++)
            if (item.Components[i] is Fitter { IsRunning: true } fitter) Arrange(fitter, heights);
        for (var i = 0; i < item.Components.Count; i++)
            if (item.Components[i] is { IsRunning: true } and IArranger arranger and not Fitter) Arrange(arranger, heights);
        for (var i = 0; i < item.Children.Count; i++)
            if (item.Children[i].IsActive) Arrange(item.Children[i], heights);
        settled.ArrangedAt = start;
    }

    private static void Arrange(IArranger arranger, bool heights)
    {
        try
        {
            if (heights) arranger.ArrangeHeights();
            else arranger.ArrangeWidths();
        }
        catch (Exception exception) { Log.Exception(exception); }
    }

    private static int Depth(SceneObject item) => item.Parent == null ? 0 : 1 + Depth(item.Parent);
}
