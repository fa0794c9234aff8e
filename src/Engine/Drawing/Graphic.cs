using System.Numerics;
using SkiaSharp;

namespace Engine;

/// <summary>Something that draws itself in its object's frame.</summary>
public abstract class Graphic : Component
{
    private SKColor color_ = SKColors.White;
    [NotCopied] internal int version_;

    /// <summary>Tint, or the colour itself for shapes and text.</summary>
    public SKColor Color { get => color_; set { if (color_ != value) { color_ = value; Changed(); } } }

    /// <summary>Whether a press stops here instead of reaching what lies behind.</summary>
    public bool CatchesPointer { get; set; } = true;

    /// <summary>
    /// Draws into the rectangle, y downwards; the canvas already stands in the frame's place.
    /// The opacity is that of the groups around it.
    /// </summary>
    protected internal abstract void Draw(SKCanvas canvas, SKRect rect, float opacity);

    /// <summary>How far shadows and the like reach beyond the rectangle.</summary>
    protected internal virtual float Overflow => 0;

    /// <summary>Whether a point of the frame, seen from its pivot, belongs to the graphic.</summary>
    protected internal virtual bool Covers(Vector2 local) => Frame.Box.Contains(local);

    /// <summary>To be called when the look changed, so that the next frame is drawn.</summary>
    protected void Changed()
    {
        version_++;
        if (IsRunning) Stage.Redraw();
    }

    protected internal override void OnEnabled() => Stage.Redraw();
    protected internal override void OnDisabled() => Stage.Redraw();

    protected static byte Alpha(byte alpha, float opacity) => (byte)Math.Clamp(alpha * opacity + .5f, 0, 255);
    protected static SKColor Faded(SKColor color, float opacity) => opacity >= 1 ? color : color.WithAlpha(Alpha(color.Alpha, opacity));
}
