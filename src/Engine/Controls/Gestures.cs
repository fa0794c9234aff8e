using System.Numerics;

namespace Engine;

/// <summary>Tells code of drags on its object.</summary>
public sealed class DragEvents : Component, IDraggable
{
    public event Action<Touch>? Began;
    public event Action<Touch>? Moved;
    public event Action<Touch>? Finished;

    /// <summary>Leaves drags in other directions to what lies around it.</summary>
    public Func<Vector2, bool>? Accepts { get; set; }

    public bool AcceptsDrag(Vector2 direction) => Accepts?.Invoke(direction) ?? true;
    public void OnDragBegin(Touch touch) => Began?.Invoke(touch);
    public void OnDrag(Touch touch) => Moved?.Invoke(touch);
    public void OnDragEnd(Touch touch) => Finished?.Invoke(touch);
}

/// <summary>Tells code that its object is being held down, until it is let go.</summary>
public sealed class HoldEvents : Component, IPointerHold, IPointerUp
{
    private bool held_;

    public event Action<Touch>? Held;
    public event Action? Released;

    public void OnPointerHold(Touch touch)
    {
        held_ = true;
        Held?.Invoke(touch);
    }

    public void OnPointerUp(Touch touch)
    {
        if (held_) Released?.Invoke();
        held_ = false;
    }
}
