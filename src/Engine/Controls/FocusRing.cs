using SkiaSharp;

namespace Engine;

/// <summary>Shows which control Enter would press. Text fields have a caret instead.</summary>
internal sealed class FocusRing : Component
{
    private const float Gap = 10;
    private Control? control_;
    private Shape ring_ = null!;

    public static FocusRing Create(Stage stage)
    {
        var item = SceneObject.Detached("FocusRing");
        item.MoveTo(stage.Scenes.Permanent);
        item.AddComponent<Canvas>().Layer = CanvasLayer.TopMost;
        // It follows controls beside the canvas, too.
        item.AddComponent<WideArea>();
        return item.AddComponent<FocusRing>();
    }

    protected internal override void OnCreated()
    {
        ring_ = AddComponent<Shape>();
        (ring_.Color, ring_.Border, ring_.BorderColor, ring_.CatchesPointer) = (SKColors.Transparent, 8, new SKColor(0xFF, 0x92, 0x36), false);
    }

    public void Follow(Control? control)
    {
        control_ = control;
        Object.SetActive(control != null);
        if (control != null) Place(control);
    }

    protected internal override void OnAfterFrame()
    {
        if (control_ is not { IsRunning: true } control)
        {
            Object.SetActive(false);
            return;
        }
        // A popup over it, or one that hides with it, hides the ring as well.
        ring_.Enabled = Stage.Pointers.IsReachable(control);
        Place(control);
    }

    private void Place(Control control)
    {
        var bounds = control.Frame.WorldBounds;
        ring_.Radius = (control.Object.GetComponentInChildren<Shape>()?.Radius ?? 0) + Gap;
        Frame.Size = bounds.Size + new System.Numerics.Vector2(2 * Gap);
        Frame.Position = bounds.Center;
    }
}
