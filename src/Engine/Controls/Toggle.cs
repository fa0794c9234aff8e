namespace Engine;

/// <summary>A switch. Its style's "selected" look shows that it is on.</summary>
public class Toggle : Control, IPointerClick
{
    [Bound(Optional = true)] public Label? Label { get; set; }

    public event Action<bool>? Changed;
    /// <summary>The toggle was pressed although it's on already, in a group that always keeps one on.</summary>
    public event Action? PressedAgain;

    public Toggle() => TakesBack = true;

    public bool IsOn
    {
        get => IsSelected;
        set
        {
            if (IsSelected == value) return;
            SetSilently(value);
            if (value && Group is { } group) group.Chosen(this);
            Log.Tell(Changed, value);
        }
    }

    /// <summary>Switches the toggle without telling anyone.</summary>
    public virtual void SetSilently(bool on) => IsSelected = on;

    /// <summary>The nearest group around the toggle.</summary>
    public ToggleGroup? Group => Object.Parent?.GetComponentInParent<ToggleGroup>();

    public virtual void OnPointerClick(Touch touch)
    {
        if (!IsInteractable) return;
        if (IsOn && Group is { AllowsNone: false }) Log.Tell(PressedAgain);
        else IsOn = !IsOn;
    }
}

/// <summary>Keeps one of the toggles below it on.</summary>
public sealed class ToggleGroup : Component
{
    public bool AllowsNone { get; set; }
    public event Action<Toggle>? Changed;

    public IEnumerable<Toggle> Toggles => Object.GetComponentsInChildren<Toggle>(true).Where(t => t.Group == this);
    public Toggle? Selected => Toggles.FirstOrDefault(t => t.IsOn);

    internal void Chosen(Toggle toggle)
    {
        foreach (var other in Toggles.ToArray())
            if (other != toggle) other.IsOn = false;
        Log.Tell(Changed, toggle);
    }
}
