using System.Numerics;

namespace Engine;

/// <summary>
/// Looks straight at the canvas that it stands in: decides which part of it the screen shows, and how large a unit is. Move, turn and zoom it like
/// anything else. To show a part of the world in another place, use a <see cref="Camera"/>.
/// </summary>
public sealed class CanvasCamera : Component
{
    private Canvas? canvas_;

    /// <summary>Half the height of what the camera sees, in the canvas's own units.</summary>
    public float Size { get; set; } = 11.38f;

    protected internal override void OnEnabled()
    {
        canvas_ = Object.GetComponentInParent<Canvas>();
        Look();
    }

    protected internal override void OnAfterFrame() => Look();

    private void Look()
    {
        if (canvas_ == null || Size <= 0) return;
        var (place, turn) = (Vector2.Zero, 0f);
        for (var frame = Frame; frame.Object != canvas_.Object; frame = frame.Parent!)
            (place, turn) = (Vector2.Transform(place, frame.Local), turn + frame.Rotation);
        canvas_.LookAt(place, turn, Stage.ScreenSize.Y / (2 * Size));
    }
}
