using System.Numerics;
using System.Reflection;

namespace Engine;

public class Button : Control, IPointerClick
{
    public event Action? Clicked;

    /// <summary>The name of the method that a tap calls. It belongs to a class around the button.</summary>
    public string Tap { get; set; } = "";

    [Bound(Optional = true)] public Label? Label { get; set; }
    [Bound(Optional = true)] public Picture? Icon { get; set; }

    /// <summary>The <see cref="Clock.RealTime"/> from which presses count: an earlier press was meant for what stood here before.</summary>
    public double CountsFrom { get; set; }

    public void RemoveListeners() => Clicked = null;

    public virtual void OnPointerClick(Touch touch)
    {
        if (touch.StartTime >= CountsFrom) Click();
    }

    /// <summary>Does what a tap does.</summary>
    public void Click()
    {
        if (!IsInteractable || !IsRunning) return;
        Log.Tell(Clicked);
        if (Tap.Length > 0 && !IsDestroyed) Log.Guard(Call);
    }

    private void Call()
    {
        if (FindTap(Tap, Object) is not var (target, method)) throw new MissingMethodException($"No class around {Object} has a method {Tap}()");
        if (method.Invoke(target, BindingFlags.DoNotWrapExceptions, null, method.GetParameters().Length == 0 ? null : [this], null) is Task work)
            Log.Watch(work);
    }

    private static (Component Target, MethodInfo Method)? FindTap(string name, SceneObject item)
    {
        for (var around = item; around != null; around = around.Parent)
            foreach (var component in around.Components)
                if (TapOf(component.GetType(), name) is { } method) return (component, method);
        return null;
    }

    /// <summary>A method that a tap can call: with nothing, or with the button.</summary>
    internal static MethodInfo? TapOf(Type type, string name)
    {
        for (var level = type; level != null && level != typeof(Component); level = level.BaseType)
            foreach (var method in level.GetMethods(BindingFlags.Instance | BindingFlags.Public | BindingFlags.NonPublic | BindingFlags.DeclaredOnly))
                if (method.Name == name && method.GetParameters() is [] or [{ ParameterType.Name: nameof(Button) }]) return method;
        return null;
    }
}

/// <summary>A button that shrinks while it's pressed: for pictures and cards, which have no other look for that.</summary>
public sealed class ScalableButton : Button
{
    private Vector2 m_InitialScale, pressed_;

    public float PressedScale { get; set; } = .9f;

    protected override void OnStateChanged(SelectionState state)
    {
        if (state == SelectionState.Pressed)
        {
            m_InitialScale = Frame.Scale;
            Frame.Scale = pressed_ = m_InitialScale * PressedScale;
        }
        // Somebody else may have given it another size meanwhile.
        else if (pressed_ != default)
        {
            if (Frame.Scale == pressed_) Frame.Scale = m_InitialScale;
            pressed_ = default;
        }
    }
}
