using System.Numerics;

namespace Engine;

public enum PointerPhase { Down, Moved, Up, Wheel }
public enum Key
{
    None, Escape, Enter, Tab, Backspace, Delete, Left, Right, Up, Down, Home, End, PageUp, PageDown, Space, A, C, V, X, Z, F1, F2, F3, F4,
    F5, F6, F7, F8, F9, F10, F11, F12,
}

/// <param name="Finger">0 for the mouse.</param>
/// <param name="Position">In the world: canvas units from the middle of the screen, y upwards.</param>
public readonly record struct PointerInput(PointerPhase Phase, int Finger, Vector2 Position, Vector2 Wheel = default);
public readonly record struct KeyInput(Key Key, bool Shift = false, bool Control = false);
internal readonly record struct HoverInput(Vector2? Position);

/// <summary>What the window, a test or a driver did, in order; the stage deals with it in its next frame.</summary>
public sealed class InputQueue
{
    private readonly Queue<object> events_ = new();

    public void Down(Vector2 position, int finger = 0) => events_.Enqueue(new PointerInput(PointerPhase.Down, finger, position));
    public void Move(Vector2 position, int finger = 0) => events_.Enqueue(new PointerInput(PointerPhase.Moved, finger, position));
    public void Up(Vector2 position, int finger = 0) => events_.Enqueue(new PointerInput(PointerPhase.Up, finger, position));
    /// <summary>The mouse moves without a button pressed; null when it leaves the window.</summary>
    public void Hover(Vector2? position) => events_.Enqueue(new HoverInput(position));
    public void Wheel(Vector2 position, Vector2 amount) => events_.Enqueue(new PointerInput(PointerPhase.Wheel, 0, position, amount));
    public void Press(Key key, bool shift = false, bool control = false) => events_.Enqueue(new KeyInput(key, shift, control));
    public void Type(string text) => events_.Enqueue(text);

    /// <summary>Takes the oldest input: a <see cref="PointerInput"/>, a <see cref="KeyInput"/>, a <see cref="HoverInput"/> or typed text.</summary>
    public bool TryTake(out object? input) => events_.TryDequeue(out input);
}
