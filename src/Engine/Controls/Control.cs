using System.Numerics;

namespace Engine;

public enum SelectionState { Normal, Highlighted, Pressed, Selected, Disabled }

/// <summary>
/// Something that can be pressed, and shows it: its style's "hover", "pressed", "selected" and "disabled" looks, or a <see cref="UIComponent"/>.
/// Tab goes from one to the next; Enter and the space bar press it.
/// </summary>
public abstract class Control : Component, IPointerDown, IPointerUp, IPointerEnter, IPointerExit, IPointerHover, IKeyboard
{
    private bool interactable_ = true, selected_, waiting_;
    private bool hovered_;
    private SelectionState state_;
    private Looks? looks_;

    public bool Interactable { get => interactable_; set { interactable_ = value; Refresh(); } }

    /// <summary>Whether the control waits for an answer. Until it comes, the control can't be pressed, and a list keeps it with its item.</summary>
    public bool IsWaiting { get => waiting_; set { waiting_ = value; Refresh(); } }

    /// <summary>Whether the control can be pressed: it and the groups around it are switched on, and it waits for no answer.</summary>
    public bool IsInteractable
    {
        get
        {
            if (!interactable_ || waiting_) return false;
            for (var item = Object; item != null; item = item.Parent)
                if (item.GetComponent<CanvasGroup>() is { } group)
                {
                    if (!group.Interactable) return false;
                    if (group.IgnoresParent) return true;
                }
            return true;
        }
    }

    /// <summary>
    /// Whether a press takes back what the press before has done, as on a button that opens and closes a list. A double click counts as one press
    /// there.
    /// </summary>
    public bool TakesBack { get; set; }

    public bool IsSelected { get => selected_; set { selected_ = value; Refresh(); } }
    protected bool IsDown { get; private set; }
    protected bool IsInside { get; private set; }

    public SelectionState State => state_;

    /// <summary>Works out in which state the control is, and shows it.</summary>
    public void Refresh()
    {
        if (!IsRunning) return;
        var state = !IsInteractable ? SelectionState.Disabled
            : IsDown && IsInside ? SelectionState.Pressed
            : selected_ ? SelectionState.Selected
            : hovered_ ? SelectionState.Highlighted
            : SelectionState.Normal;
        if (looks_ == null) looks_ = GetComponent<Looks>();
        looks_?.Set("selected", selected_);
        looks_?.Set("hover", hovered_ && state != SelectionState.Disabled);
        looks_?.Set("pressed", state == SelectionState.Pressed);
        looks_?.Set("disabled", state == SelectionState.Disabled);
        if (state == state_) return;
        state_ = state;
        GetComponent<UIComponent>()?.DoStateTransition(state);
        OnStateChanged(state);
    }

    /// <summary>Whether any control on an object waits for an answer.</summary>
    public static bool WaitsOn(SceneObject item) => item.GetComponentsInChildren<Control>(true).Any(control => control.IsWaiting);

    protected virtual void OnStateChanged(SelectionState state) { }

    protected internal override void OnEnabled() => Refresh();

    protected internal override void OnDisabled()
    {
        (IsDown, IsInside, hovered_) = (false, false, false);
        looks_?.Set("hover", false);
        looks_?.Set("pressed", false);
        if (Stage.Pointers.Focus == this) Stage.Pointers.Focus = null;
    }

    /// <summary>Whether the Tab key stops at this control.</summary>
    public bool TakesFocus { get; set; } = true;
    public bool HasFocus => IsRunning && Stage.Pointers.Focus == this;

    public void Focus()
    {
        if (IsInteractable) Stage.Pointers.Focus = this;
    }

    public virtual bool OnKey(KeyInput key)
    {
        if (key.Key is not (Key.Enter or Key.Space)) return false;
        Stage.Pointers.Click(this);
        return true;
    }

    public virtual void OnText(string text) { }
    public virtual void OnFocus(bool focused) { }

    public virtual void OnPointerDown(Touch touch) { IsDown = true; Refresh(); }
    public virtual void OnPointerUp(Touch touch) { IsDown = false; Refresh(); }
    public virtual void OnPointerEnter(Touch touch) { IsInside = true; Refresh(); }
    public virtual void OnPointerExit(Touch touch) { IsInside = false; Refresh(); }
    public void OnPointerHover(bool over) { hovered_ = over; Refresh(); }
    // What lies behind a popup closes it, but isn't a button to the eye.
    public virtual PointerShape ShapeAt(Vector2 world) => IsInteractable && GetComponent<TouchCatcher>() == null ? PointerShape.Hand : PointerShape.Arrow;
}
