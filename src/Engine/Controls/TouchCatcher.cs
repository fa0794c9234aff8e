using SkiaSharp;

namespace Engine;

/// <summary>Shows nothing, keeps presses on its frame from what lies behind, and tells of taps.</summary>
public sealed class TouchCatcher : Graphic, IPointerDown, IPointerClick
{
    public event Action? Pressed;
    public event Action? Clicked;

    protected internal override void Draw(SKCanvas canvas, SKRect rect, float opacity) { }
    public void OnPointerDown(Touch touch) => Log.Tell(Pressed);
    public void OnPointerClick(Touch touch) => Log.Tell(Clicked);
}

/// <summary>Shows nothing, but lets drags and wheels reach the controls around it.</summary>
public sealed class TouchArea : Graphic
{
    protected internal override void Draw(SKCanvas canvas, SKRect rect, float opacity) { }
}
