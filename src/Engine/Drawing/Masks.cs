using System.Numerics;
using SkiaSharp;

namespace Engine;

/// <summary>Cuts what lies below it, its own object's graphics excepted.</summary>
public abstract class Mask : Component
{
    [NotCopied] internal int version_;
    protected void Changed()
    {
        version_++;
        if (IsRunning) Stage.Redraw();
    }

    protected internal override void OnEnabled() => Stage.Redraw();
    protected internal override void OnDisabled() => Stage.Redraw();
    protected internal abstract void Clip(SKCanvas canvas, SKRect rect);
    protected internal virtual bool Covers(Vector2 local) => Frame.Box.Contains(local);
}

public sealed class RectMask : Mask
{
    private float radius_;
    public float Radius { get => radius_; set { if (radius_ != value) { radius_ = value; Changed(); } } }

    protected internal override void Clip(SKCanvas canvas, SKRect rect)
    {
        if (radius_ > 0) canvas.ClipRoundRect(new SKRoundRect(rect, radius_), antialias: true);
        else canvas.ClipRect(rect);
    }
}

/// <summary>A round mask: an ellipse that fills the frame.</summary>
public sealed class RoundMask : Mask
{
    protected internal override void Clip(SKCanvas canvas, SKRect rect)
    {
        using var path = new SKPathBuilder();
        path.AddOval(rect);
        canvas.ClipPath(path.Detach(), antialias: true);
    }

    protected internal override bool Covers(Vector2 local)
    {
        var box = Frame.Box;
        return box.Width > 0 && box.Height > 0 && ((local - box.Center) / (box.Size / 2)).LengthSquared() <= 1;
    }
}

/// <summary>A dimming layer with holes over other frames; presses go through the holes.</summary>
public sealed class CutOut : Graphic
{
    private readonly List<(Frame Frame, float Radius, float Margin)> holes_ = [];

    public CutOut() => Color = new SKColor(0x1B, 0x08, 0x19, 204);

    /// <param name="radius">Corner radius; infinity makes a circle or a pill.</param>
    public void Add(Frame frame, float radius = 32, float margin = 8)
    {
        holes_.Add((frame, radius, margin));
        Changed();
    }

    public void Clear()
    {
        holes_.Clear();
        Changed();
    }

    protected internal override void OnFrame()
    {
        if (holes_.Count > 0 && Stage.NeedsDraw) version_++;
    }

    protected internal override void Draw(SKCanvas canvas, SKRect rect, float opacity)
    {
        canvas.Save();
        foreach (var hole in holes_)
        {
            var box = Local(hole.Frame, hole.Margin);
            using var round = new SKRoundRect(new SKRect(box.X, -box.Top, box.Right, -box.Y), Math.Min(hole.Radius, Math.Min(box.Width, box.Height) / 2));
            canvas.ClipRoundRect(round, SKClipOperation.Difference, true);
        }
        using var paint = new SKPaint { Color = Faded(Color, opacity) };
        canvas.DrawRect(rect, paint);
        canvas.Restore();
    }

    private Box Local(Frame hole, float margin)
    {
        var bounds = hole.WorldBounds;
        var a = Frame.ToLocal(new(bounds.X, bounds.Y)) - new Vector2(margin);
        var b = Frame.ToLocal(new(bounds.Right, bounds.Top)) + new Vector2(margin);
        return new(a.X, a.Y, b.X - a.X, b.Y - a.Y);
    }

    protected internal override bool Covers(Vector2 local) =>
        base.Covers(local) && !holes_.Exists(h => h.Frame.Object.Exists() && Local(h.Frame, h.Margin).Contains(local));
}
