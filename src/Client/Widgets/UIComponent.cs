/*
 * Picks one of five control states from a few flags, shows it through the ControlTransition on the
 * same object and hands that state down to the components gathered at creation. Setters of the
 * look and of interactable compare first and refresh only on a real change. The pointer and
 * selection flags are plain values, so whoever sets them must call RefreshVisualState afterwards.
 */
namespace Duzu;

/// <summary>
/// Lets any part of a view look normal, pressed, selected or disabled without being a control. The same components below it follow its state.
/// </summary>
public class UIComponent : Component
{
    /// <summary>Keeps a state of its own whatever happens above it.</summary>
    public bool overRideParentState;

    /// <summary>
    /// Filled in OnCreated with the nearest followers only; each of those passes the state on to
    /// its own.
    /// </summary>
    private readonly List<UIComponent> mChildrenUIComponent = [];
    private bool m_Interactable = true;

    public UIComponent? pParentUIComponent { get; private set; }
    public bool isPointerInside { get; set; }
    public bool isPointerDown { get; set; }
    public bool hasSelection { get; set; }

    /// <summary>
    /// Adds the transition when there is none, so even reading a property such as colors can give
    /// the object a new component.
    /// </summary>
    private ControlTransition Look => GetComponent<ControlTransition>() ?? AddComponent<ControlTransition>();

    public bool interactable
    {
        get => m_Interactable;
        set { if (SetStructProperty(ref m_Interactable, value)) RefreshVisualState(); }
    }

    public TransitionKind transition
    {
        get => Look.Kind;
        set
        {
            // A property can't be passed by ref, so the comparison works on a copy that is written
            // back afterwards.
            var kind = Look.Kind;
            if (!SetStructProperty(ref kind, value)) return;
            Look.Kind = kind;
            RefreshVisualState();
        }
    }

    public ColorBlock colors { get => Look.Colors; set => Change(Look.Colors, value, colors => Look.Colors = colors!); }
    public SpriteState spriteState { get => Look.Sprites; set => Change(Look.Sprites, value, sprites => Look.Sprites = sprites!); }
    public AnimationTriggers animationTriggers { get => Look.Triggers; set => Change(Look.Triggers, value, triggers => Look.Triggers = triggers!); }
    public Graphic? targetGraphic { get => Look.TargetGraphic; set => Change(Look.TargetGraphic, value, graphic => Look.TargetGraphic = graphic); }

    /// <summary>
    /// The first match wins: disabled, pressed, selected, highlighted. Pressed while selected shows
    /// Pressed.
    /// </summary>
    public ControlState currentSelectionState =>
        !m_Interactable ? ControlState.Disabled : isPointerDown ? ControlState.Pressed : hasSelection ? ControlState.Selected : isPointerInside ? ControlState.Highlighted : ControlState.Normal;

    protected override void OnCreated()
    {
        FindUIComponentInChildren(Object);
        // A control on the same object has its say first.
        if (GetComponent<Control>() is { } control) m_Interactable = control.Interactable;
    }

    private void FindUIComponentInChildren(SceneObject parent)
    {
        foreach (var child in parent.Children)
        {
            // A branch is searched only down to its first UIComponent, so nothing deeper is told
            // twice. One that overrides its parent ends the branch as well.
            if (child.GetComponent<UIComponent>() is not { } own) FindUIComponentInChildren(child);
            else if (!own.overRideParentState && !mChildrenUIComponent.Contains(own))
            {
                mChildrenUIComponent.Add(own);
                own.pParentUIComponent = this;
            }
        }
    }

    public void RefreshVisualState() => DoStateTransition(currentSelectionState, false);

    public virtual void DoStateTransition(ControlState state, bool instant)
    {
        // An inactive object drops the state for its children too, and nothing is kept for later:
        // refresh once it is active again.
        if (!Object.IsActive) return;
        Look.Show(state, instant);
        // Children show the state given here, not the one their own flags would yield.
        foreach (var child in mChildrenUIComponent) child.DoStateTransition(state, instant);
    }

    private void Change<T>(T? currentValue, T? newValue, Action<T?> set) where T : class
    {
        // The ref reaches only the local parameter; the real property is written by set.
        if (!SetClassProperty(ref currentValue, newValue)) return;
        set(newValue);
        RefreshVisualState();
    }

    /// <summary>Whether the value is another one; then it is stored.</summary>
    public static bool SetClassProperty<T>(ref T? currentValue, T? newValue) where T : class
    {
        if (Equals(currentValue, newValue)) return false;
        currentValue = newValue;
        return true;
    }

    public static bool SetStructProperty<T>(ref T currentValue, T newValue) where T : struct
    {
        if (EqualityComparer<T>.Default.Equals(currentValue, newValue)) return false;
        currentValue = newValue;
        return true;
    }
}
