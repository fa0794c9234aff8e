using System.Numerics;

namespace Engine;

/// <summary>A finger on the screen, from the moment it touches until it leaves.</summary>
public sealed class Touch
{
    public int Finger { get; internal init; }
    public PointerPhase Phase { get; internal set; }
    /// <summary>Where the finger is, in the world.</summary>
    public Vector2 Position { get; internal set; }
    public Vector2 Start { get; internal init; }
    /// <summary>How far it moved since it was last reported.</summary>
    public Vector2 Delta { get; internal set; }
    /// <summary>Seconds of real time since the finger came down.</summary>
    public double Age => Clock.RealTime - StartTime;
    /// <summary>Whether the pointer went too far for a tap.</summary>
    public bool HasMoved { get; internal set; }

    internal double StartTime;
    internal SceneObject? Target, DragTarget;
    internal bool IsInside, WasHeld;
}

// What a component can be told about presses on its object, or on graphics below it that don't want them.
public interface IPointerDown { void OnPointerDown(Touch touch); }
public interface IPointerUp { void OnPointerUp(Touch touch); }
/// <summary>Told when a pressed finger comes onto the object. When it leaves, or is lifted, <see cref="IPointerExit"/> is told.</summary>
public interface IPointerEnter { void OnPointerEnter(Touch touch); }
public interface IPointerExit { void OnPointerExit(Touch touch); }
/// <summary>Told when a finger is let go on the object that it pressed, unless it was a hold, or something else has taken it for a drag.</summary>
public interface IPointerClick { void OnPointerClick(Touch touch); }
/// <summary>Pressed for half a second without moving. No click follows.</summary>
public interface IPointerHold { void OnPointerHold(Touch touch); }
public enum PointerShape { Arrow, Hand, Text }
/// <summary>Hears of a mouse that is over it and not pressed.</summary>
public interface IPointerHover
{
    /// <summary>What the pointer looks like at a point of the world: a hand where a press does something now.</summary>
    PointerShape ShapeAt(Vector2 world);
    void OnPointerHover(bool over) { }
}
public interface IWheel
{
    /// <summary>The wheel was turned or tilted, or fingers went over a touchpad: sideways, or up and down. To the right and upwards is positive.</summary>
    void OnWheel(Vector2 amount);
}

/// <summary>Can be dragged, or moves its content when that is dragged.</summary>
public interface IDraggable
{
    /// <summary>Whether it takes a drag in that direction. One that is refused goes to the next draggable object around this one.</summary>
    bool AcceptsDrag(Vector2 direction) => true;
    void OnDragBegin(Touch touch);
    void OnDrag(Touch touch);
    void OnDragEnd(Touch touch);
}

/// <summary>Takes keys and text while it has the focus.</summary>
public interface IKeyboard
{
    /// <summary>Handles a key; returns false to leave it to the game.</summary>
    bool OnKey(KeyInput key);
    void OnText(string text);
    void OnFocus(bool focused);
}
