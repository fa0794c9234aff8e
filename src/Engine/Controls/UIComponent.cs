/*
 * Shows a control's state on a graphic or an animator. A change of state goes through
 * DoStateTransition, which asks the matching record for its colour, art or trigger, applies it,
 * and hands the state on to the UIComponents below. OnEnabled runs it at once, and changed
 * settings run it again through Set. Tint and art both start from what the graphic had of its own,
 * so that is remembered beside what was last put there.
 */
using SkiaSharp;

namespace Engine;

public enum TransitionKind { None, ColorTint, SpriteSwap, Animation }

internal static class OfState
{
    public static T Choose<T>(this SelectionState state, T normal, T highlighted, T pressed, T selected, T disabled) =>
        state switch
        {
            SelectionState.Highlighted => highlighted,
            SelectionState.Pressed => pressed,
            SelectionState.Selected => selected,
            SelectionState.Disabled => disabled,
            _ => normal,
        };
}

/// <summary>Tints for the states of a control.</summary>
public sealed record ColorBlock(SKColor Normal, SKColor Highlighted, SKColor Pressed, SKColor Selected, SKColor Disabled, float Multiplier = 1,
    float FadeDuration = .1f)
{
    public static readonly ColorBlock Default = new(SKColors.White, new(0xFFF5F5F5), new(0xFFC8C8C8), new(0xFFF5F5F5), new(0x80C8C8C8));

    public SKColor For(SelectionState state)
    {
        var color = state.Choose(Normal, Highlighted, Pressed, Selected, Disabled);
        // Clamped before the cast, so that bright parts stop at 255: 200 at a multiplier of 1.5
        // gives 255, not 300 cut to a byte. Alpha is scaled as well.
        byte Times(byte part) => (byte)Math.Clamp(part * Multiplier, 0, 255);
        return Multiplier == 1 ? color : new(Times(color.Red), Times(color.Green), Times(color.Blue), Times(color.Alpha));
    }
}

/// <summary>Art for the states of a control; empty leaves the picture's own.</summary>
public sealed record SpriteState(string Highlighted = "", string Pressed = "", string Selected = "", string Disabled = "")
{
    public string For(SelectionState state) => state.Choose("", Highlighted, Pressed, Selected, Disabled);
}

/// <summary>Triggers of the animator on the control's object.</summary>
public sealed record AnimationTriggers(string Normal = "Normal", string Highlighted = "Highlighted", string Pressed = "Pressed", string Selected = "Selected",
    string Disabled = "Disabled")
{
    public string For(SelectionState state) => state.Choose(Normal, Highlighted, Pressed, Selected, Disabled);

    internal IEnumerable<string> All => [Normal, Highlighted, Pressed, Selected, Disabled];
}

/// <summary>
/// Shows the state of the control on its object by a tint, other art or a trigger, where the looks of a style are too much. A UIComponent within another
/// follows its state.
/// </summary>
public sealed class UIComponent : Component
{
    /// <summary>
    /// The graphic's colour before tinting, and the colour last put on it. A difference between the
    /// graphic and shown_ means that other code has coloured it.
    /// </summary>
    private SKColor own_, shown_;
    private string ownArt_ = "", shownArt_ = "";

    public TransitionKind Transition { get; set => Set(ref field, value); } = TransitionKind.ColorTint;
    public ColorBlock Colors { get; set => Set(ref field, value); } = ColorBlock.Default;
    public SpriteState SpriteState { get; set => Set(ref field, value); } = new();
    public AnimationTriggers AnimationTriggers { get; set => Set(ref field, value); } = new();

    /// <summary>The graphic that is tinted or gets other art; the one on the same object unless another is set.</summary>
    public Graphic? TargetGraphic { get => field ??= GetComponent<Graphic>(); set => Set(ref field, value); }

    private void Set<T>(ref T currentValue, T newValue)
    {
        if (EqualityComparer<T>.Default.Equals(currentValue, newValue)) return;
        currentValue = newValue;
        RefreshVisualState();
    }

    private SelectionState CurrentSelectionState =>
        (OverRideParentState ? GetComponent<Control>() : Object.GetComponentInParent<Control>())?.State ?? SelectionState.Normal;
    private void RefreshVisualState() => DoStateTransition(CurrentSelectionState);

    /// <summary>Whether it has a state of its own, instead of following the UIComponent around it.</summary>
    public bool OverRideParentState { get; set; }

    /// <summary>
    /// Without a fade, as the state may have changed unseen while the component was off.
    /// </summary>
    protected internal override void OnEnabled() => DoStateTransition(CurrentSelectionState, true);

    public void DoStateTransition(SelectionState state, bool instant = false)
    {
        // A component that isn't running skips the change; OnEnabled catches up.
        if (!IsRunning) return;
        switch (Transition)
        {
            case TransitionKind.ColorTint when TargetGraphic is { } graphic:
                StartColorTween(graphic, Colors.For(state), instant ? 0 : Colors.FadeDuration); break;
            case TransitionKind.SpriteSwap when TargetGraphic is Picture picture: DoSpriteSwap(picture, SpriteState.For(state)); break;
            case TransitionKind.Animation when GetComponent<Animator>() is { IsRunning: true } animator
                && AnimationTriggers.For(state) is { Length: > 0 } trigger:
                foreach (var other in AnimationTriggers.All) animator.ResetTrigger(other);
                animator.SetTrigger(trigger);
                break;
        }
        TellChildren(Object, state, instant);
    }

    /// <summary>
    /// Goes down past objects without a UIComponent and stops at the first that has one: that one
    /// tells those below it itself, or, with a state of its own, shields them.
    /// </summary>
    private static void TellChildren(SceneObject parent, SelectionState state, bool instant)
    {
        foreach (var child in parent.Children)
            if (child.GetComponent<UIComponent>() is not { } nested) TellChildren(child, state, instant);
            else if (!nested.OverRideParentState) nested.DoStateTransition(state, instant);
    }

    private void StartColorTween(Graphic graphic, SKColor tint, float seconds)
    {
        Tweens.Kill(this);
        // Somebody else may have coloured it meanwhile.
        if (graphic.Color != shown_) own_ = graphic.Color;
        static byte Times(byte a, byte b) => (byte)(a * b / 255);
        // Tints own_ and not the colour on show, so tints don't pile up. 255 leaves a part as it
        // is; 200 under 128 gives 200 * 128 / 255 = 100.
        var goal = new SKColor(Times(own_.Red, tint.Red), Times(own_.Green, tint.Green), Times(own_.Blue, tint.Blue), Times(own_.Alpha, tint.Alpha));
        // shown_ goes along with each step of the fade, so a fade stopped halfway isn't taken for
        // a colour set by other code.
        if (seconds <= 0) graphic.Color = shown_ = goal;
        else Tween.To(() => graphic.Color, color => graphic.Color = shown_ = color, goal, seconds).RealTime().Target(this).CompleteWhenStopped();
    }

    private void DoSpriteSwap(Picture picture, string art)
    {
        // With own art "a" and pressed art "b", "b" is shown while pressed and "a" comes back
        // after. If other code sets "c" meanwhile, it differs from shownArt_ and becomes the own
        // art.
        if (picture.Art != shownArt_ || ownArt_.Length == 0) ownArt_ = picture.Art;
        picture.Art = shownArt_ = art.Length > 0 ? art : ownArt_;
    }
}
