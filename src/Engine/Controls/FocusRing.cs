/*
 * Draws a rounded frame around the control that Follow was last given. Create puts it on its own
 * topmost canvas among the permanent objects, so it isn't a child of the control and has to copy
 * its bounds. OnAfterFrame does that again after each frame, which keeps the ring on controls that
 * move or scroll.
 */
using System.Numerics;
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
        // The ring must let pointers through, or it would catch presses meant for the control
        // beneath.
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
        // A control that stops running hides the whole object; Follow has to be called with a
        // control to show it again.
        if (control_ is not { IsRunning: true } control)
        {
            Object.SetActive(false);
            return;
        }
        Place(control);
    }

    private void Place(Control control)
    {
        var (gap, bounds) = (new Vector2(Gap), control.Frame.WorldBounds);
        var (low, high) = (new Vector2(bounds.X, bounds.Y) - gap, new Vector2(bounds.Right, bounds.Top) + gap);
        // It ends where a list does.
        foreach (var view in ScrollView.Around(control))
        {
            var clear = view.Clear;
            // The visible area grows by the gap too, so a control flush with its edge keeps a
            // whole ring. One that has just scrolled out leaves exactly 20 units, which is not
            // enough to show.
            var (first, last) = (view.Frame.ToWorld(new(clear.X, clear.Y)) - gap, view.Frame.ToWorld(new(clear.Right, clear.Top)) + gap);
            if (view.Horizontal) (low.X, high.X) = (Math.Max(low.X, first.X), Math.Min(high.X, last.X));
            if (view.Vertical) (low.Y, high.Y) = (Math.Max(low.Y, first.Y), Math.Min(high.Y, last.Y));
        }
        // A popup over the control, or one that hides with it, hides the ring as well.
        ring_.Enabled = high.X - low.X > 2 * Gap && high.Y - low.Y > 2 * Gap && Stage.Pointers.IsReachable(control);
        // Adding the gap keeps the corners concentric: a radius of 20 gives a ring of 30.
        ring_.Radius = (control.Object.GetComponentInChildren<Shape>()?.Radius ?? 0) + Gap;
        (Frame.Size, Frame.Position) = (Vector2.Max(high - low, Vector2.Zero), (low + high) / 2);
    }
}
