namespace Engine;

/// <summary>Gives its object also the room that a wide window has beside the canvas. The object stretches between its parent's edges.</summary>
public class WideArea : Component
{
    private float side_;

    protected internal override void OnCreated() => OnFrame();

    protected internal override void OnFrame()
    {
        var by = (Object.Parent?.GetComponentInParent<WideArea>() == null ? Stage.SideWidth : 0) - side_;
        if (by == 0) return;
        side_ += by;
        Frame.SizeDelta += new System.Numerics.Vector2(2 * by, 0);
    }
}
