namespace Engine;

/// <summary>Keeps presses on its graphic from what lies behind, and tells of taps.</summary>
public sealed class TouchCatcher : Component, IPointerDown, IPointerClick
{
    public event Action? Pressed;
    public event Action? Clicked;

    public void OnPointerDown(Touch touch) => Pressed?.Invoke();
    public void OnPointerClick(Touch touch) => Clicked?.Invoke();
}
