using SkiaSharp;

namespace Engine;

/// <summary>Something that draws itself in its object's frame.</summary>
public abstract class Graphic : Component
{
    private SKColor color_ = SKColors.White;

    /// <summary>Tint, or the colour itself for shapes and text.</summary>
    public SKColor Color { get => color_; set { if (color_ != value) { color_ = value; Changed(); } } }

    /// <summary>Whether a press stops here instead of reaching what lies behind.</summary>
    public bool CatchesPointer { get; set; } = true;

    /// <summary>Draws into the rectangle; the canvas already stands in the frame's place, y downwards.</summary>
    protected internal abstract void Draw(SKCanvas canvas, SKRect rect);

    /// <summary>Called when the look changed, so that the next frame is drawn.</summary>
    protected void Changed()
    {
        if (IsRunning) Stage.Redraw();
    }

    protected internal override void OnEnabled() => Stage.Redraw();
    protected internal override void OnDisabled() => Stage.Redraw();
}
