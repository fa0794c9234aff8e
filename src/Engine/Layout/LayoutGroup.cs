using System.Numerics;

namespace Engine;

public enum Align { TopLeft, Top, TopRight, Left, Center, Right, BottomLeft, Bottom, BottomRight }

public static class Aligns
{
    /// <summary>The point of a frame, as fractions of it, y upwards.</summary>
    public static Vector2 Point(this Align align) => new((int)align % 3 / 2f, 1 - (int)align / 3 / 2f);
}

/// <summary>Places its object's active children; those whose frame is free stay where they are.</summary>
public abstract class LayoutGroup : Component, IMeasured, IArranger
{
    private Vector4 padding_;
    private Align align_;
    private bool reversed_, expandsWidth_;
    private List<SceneObject> items_ = [];

    protected LayoutGroup() { }

    /// <summary>Left, top, right, bottom.</summary>
    public Vector4 Padding { get => padding_; set => Set(ref padding_, value); }
    /// <summary>Where the children stand when there is room left.</summary>
    public Align Align { get => align_; set => Set(ref align_, value); }
    public bool IsReversed { get => reversed_; set => Set(ref reversed_, value); }
    /// <summary>Whether all children share in the width that is left over.</summary>
    public bool ExpandsWidth { get => expandsWidth_; set => Set(ref expandsWidth_, value); }

    protected void Set<T>(ref T field, T value)
    {
        if (EqualityComparer<T>.Default.Equals(field, value)) return;
        field = value;
        if (IsRunning) Stage.Layout.MarkDirty(Object);
    }

    protected internal override void OnEnabled() => Stage.Layout.MarkDirty(Object);

    /// <summary>The children that take part, in the order they are placed.</summary>
    protected List<SceneObject> Items
    {
        get
        {
            items_ ??= [];
            items_.Clear();
            for (var i = 0; i < Object.Children.Count; i++)
                if (Object.Children[i] is { ActiveSelf: true, Frame.IsFree: false } child) items_.Add(child);
            if (reversed_) items_.Reverse();
            return items_;
        }
    }

    protected static float Start(Vector4 padding, int axis) => axis == 0 ? padding.X : padding.Y;
    protected static float Both(Vector4 padding, int axis) => axis == 0 ? padding.X + padding.Z : padding.Y + padding.W;

    internal abstract Extent Measure(int axis);
    protected abstract void Arrange(int axis);

    /// <summary>What a child asks for on one axis.</summary>
    private protected virtual Extent Wish(SceneObject child, int axis) => Extent.Of(child, axis);

    /// <summary>Whether a child takes more room when there is some, rather than standing in it.</summary>
    private protected bool Grows(SceneObject child, int axis) => Expands(axis) && !child.Frame.KeepsWidth;

    private protected bool Expands(int axis) => axis == 0 && expandsWidth_;

    /// <param name="start">From the left or the top edge.</param>
    protected static void Place(SceneObject child, int axis, float start, float length)
    {
        var frame = child.Frame;
        var (min, max, size, place) = (frame.AnchorMin, frame.AnchorMax, frame.SizeDelta, frame.AnchoredPosition);
        if (axis == 0)
        {
            frame.AnchorMin = min with { X = 0 };
            frame.AnchorMax = max with { X = 0 };
            frame.SizeDelta = size with { X = length };
            frame.AnchoredPosition = place with { X = start + length * frame.Pivot.X };
        }
        else
        {
            frame.AnchorMin = min with { Y = 1 };
            frame.AnchorMax = max with { Y = 1 };
            frame.SizeDelta = size with { Y = length };
            frame.AnchoredPosition = place with { Y = -start - length * (1 - frame.Pivot.Y) };
        }
    }

    public virtual void ArrangeWidths() => Arrange(0);
    public virtual void ArrangeHeights() => Arrange(1);

    public Vector2 MinimumSize => new(Measure(0).Minimum, Measure(1).Minimum);
    public Vector2 PreferredSize => new(Measure(0).Preferred, Measure(1).Preferred);
    public Vector2 FlexibleSize => default;
}
