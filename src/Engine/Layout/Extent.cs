using System.Numerics;

namespace Engine;

/// <summary>How long something wants to be on one axis, and its share in what is left over.</summary>
internal readonly record struct Extent(float Minimum, float Preferred, float Flexible)
{
    public static float Of(Vector2 size, int axis) => axis == 0 ? size.X : size.Y;

    /// <param name="axis">0 for widths, 1 for heights.</param>
    public static Extent Of(SceneObject item, int axis)
    {
        // What is hidden changes without notice.
        if (!item.IsActive) return Measure(item, axis);
        ref var settled = ref axis == 0 ? ref item.Widths : ref item.Heights;
        if (settled.MeasuredAt <= item.ChangedAt) (settled.Wish, settled.MeasuredAt) = (Measure(item, axis), Stage.Current.Layout.Now);
        return settled.Wish;
    }

    private static Extent Measure(SceneObject item, int axis)
    {
        var frame = item.Frame;
        LayoutItem? wishes = null;
        Extent? content = null;
        for (var i = 0; i < item.Components.Count; i++)
        {
            var component = item.Components[i];
            if (!component.Enabled) continue;
            if (component is LayoutItem found) { wishes = found; continue; }
            if (component is not IMeasured measured) continue;
            var extent = component switch
            {
                LayoutGroup group => group.Measure(axis),
                Picture picture => new(0, Length(picture, axis), 0),
                _ => new Extent(Of(measured.MinimumSize, axis), Of(measured.PreferredSize, axis), Of(measured.FlexibleSize, axis)),
            };
            content = content is { } other
                ? new(Math.Max(other.Minimum, extent.Minimum), Math.Max(other.Preferred, extent.Preferred), Math.Max(other.Flexible, extent.Flexible))
                : extent;
        }
        var flexible = wishes == null ? -1 : Of(wishes.Flexible, axis);
        if (axis == 0 ? frame.KeepsWidth : frame.KeepsHeight)
        {
            var length = Of(frame.Size, axis);
            content = new(length, length, 0);
        }
        else if (content == null)
        {
            // What measures nothing is as large as it is, unless its size comes from the room around it.
            var length = flexible > 0 ? 0 : Of(frame.Size, axis);
            content = new(length, length, 0);
        }
        var result = content.Value;
        if (wishes == null) return result;
        var minimum = Of(wishes.Minimum, axis);
        var preferred = Of(wishes.Preferred, axis);
        result = new(minimum >= 0 ? minimum : result.Minimum, preferred >= 0 ? preferred : result.Preferred, flexible >= 0 ? flexible : result.Flexible);
        return result with { Preferred = Math.Max(result.Preferred, result.Minimum) };
    }

    /// <summary>The length of a picture on one axis. Where the frame keeps its length on the other axis, this one follows the picture's shape.</summary>
    private static float Length(Picture picture, int axis)
    {
        var native = picture.NativeSize;
        if (native.X <= 0 || native.Y <= 0) return 0;
        var frame = picture.Frame;
        if (picture.KeepAspect && axis == 0 && frame.KeepsHeight) return frame.Height * native.X / native.Y;
        if (picture.KeepAspect && axis == 1 && frame.KeepsWidth) return frame.Width * native.Y / native.X;
        return Of(native, axis);
    }
}

/// <summary>Overrules what an object's content asks for in a row, column or grid. Negative values leave it as it is.</summary>
public sealed class LayoutItem : Component
{
    private Vector2 minimum_ = new(-1), preferred_ = new(-1), flexible_ = new(-1);

    public Vector2 Minimum { get => minimum_; set => Set(ref minimum_, value); }
    public Vector2 Preferred { get => preferred_; set => Set(ref preferred_, value); }
    /// <summary>Shares in the space that is left over.</summary>
    public Vector2 Flexible { get => flexible_; set => Set(ref flexible_, value); }
    public float MinWidth { get => minimum_.X; set => Minimum = minimum_ with { X = value }; }
    public float MinHeight { get => minimum_.Y; set => Minimum = minimum_ with { Y = value }; }
    public float PreferredHeight { get => preferred_.Y; set => Preferred = preferred_ with { Y = value }; }

    private void Set(ref Vector2 field, Vector2 value)
    {
        if (field == value) return;
        field = value;
        if (IsRunning) Stage.Layout.MarkDirty(Object);
    }
}
