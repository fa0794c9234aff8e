/*
 * Sizes an object's own frame, either from the preferred extent of its content or from a ratio of
 * width to height. Setters and OnEnabled only mark the object dirty. The frame changes in
 * ArrangeWidths and ArrangeHeights.
 */
using System.Numerics;

namespace Engine;

/// <summary>Makes its object as large as its content asks for.</summary>
public sealed class Fitter : Component, IArranger
{
    private bool width_, height_;

    public bool Width { get => width_; set { width_ = value; Changed(); } }
    public bool Height { get => height_; set { height_ = value; Changed(); } }

    /// <summary>
    /// While the component isn't running a change is only stored; OnEnabled marks the object
    /// without that condition.
    /// </summary>
    private void Changed()
    {
        if (IsRunning) Stage.Layout.MarkDirty(Object);
    }

    protected internal override void OnEnabled() => Stage.Layout.MarkDirty(Object);

    public void ArrangeWidths()
    {
        if (width_) Frame.Width = Extent.Of(Object, 0).Preferred;
    }

    public void ArrangeHeights()
    {
        if (height_) Frame.Height = Extent.Of(Object, 1).Preferred;
    }
}

public enum AspectMode { HeightFollows, WidthFollows, Inside, Around }

/// <summary>Keeps its object's ratio of width to height.</summary>
public sealed class AspectFitter : Component, IArranger
{
    private AspectMode mode_;
    private float ratio_ = 1;

    public AspectMode Mode { get => mode_; set { mode_ = value; Changed(); } }
    public float Ratio { get => ratio_; set { ratio_ = value; Changed(); } }

    private void Changed()
    {
        if (IsRunning) Stage.Layout.MarkDirty(Object);
    }

    protected internal override void OnEnabled() => Stage.Layout.MarkDirty(Object);

    public void ArrangeWidths()
    {
        // A ratio of 0 or less leaves the frame untouched, and keeps the divisions below from
        // dividing by 0.
        if (ratio_ <= 0) return;
        if (mode_ == AspectMode.WidthFollows) Frame.Width = Frame.Height * ratio_;
        if (mode_ is not (AspectMode.Inside or AspectMode.Around) || Frame.Parent is not { } parent) return;
        var room = parent.Size;
        var byWidth = new Vector2(room.X, room.X / ratio_);
        var byHeight = new Vector2(room.Y * ratio_, room.Y);
        // In a room of 200 by 100 with ratio 1, byWidth is 200 by 200 and too high: Inside takes
        // byHeight, 100 by 100, and Around takes byWidth.
        Frame.Size = byWidth.Y <= room.Y == (mode_ == AspectMode.Inside) ? byWidth : byHeight;
    }

    public void ArrangeHeights()
    {
        if (ratio_ <= 0) return;
        // Inside and Around set both axes again, from the parent's size at this point.
        if (mode_ == AspectMode.HeightFollows) Frame.Height = Frame.Width / ratio_;
        else if (mode_ != AspectMode.WidthFollows) ArrangeWidths();
    }
}
