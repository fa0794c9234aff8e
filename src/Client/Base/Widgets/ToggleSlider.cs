namespace Duzu;

/// <summary>A switch whose knob slides to the right for on and to the left for off. A word beside it can say which.</summary>
public sealed class ToggleSlider : Toggle
{
    private const float SlideTime = .14f;

    [Bound] private Frame Face = null!, ToggleButtonTransform = null!;
    [Bound(Optional = true)] private Label? StatusText = null;

    /// <summary>How far the knob stands from the middle.</summary>
    public float ButtonOffset { get; set; }

    protected override void OnCreated()
    {
        base.OnCreated();
        OnValuChanged(IsOn);
    }

    // It is drawn in one size.
    protected override void OnRectChanged() => Face.Scale = new(Frame.Height / Face.Height);

    public override void SetSilently(bool on)
    {
        base.SetSilently(on);
        if (ToggleButtonTransform != null) OnValuChanged(on);
    }

    private void OnValuChanged(bool isOn)
    {
        Tweens.Kill(ToggleButtonTransform);
        ToggleButtonTransform.X = isOn ? ButtonOffset : -ButtonOffset;
        if (StatusText == null) return;
        StatusText.Frame.X = -ToggleButtonTransform.X;
        StatusText.UpdateTokenAndRefresh(isOn ? "ON_SETTINGS" : "OFF_SETTINGS");
    }

    public override void OnPointerClick(Touch touch)
    {
        var from = ToggleButtonTransform.X;
        base.OnPointerClick(touch);
        var to = ToggleButtonTransform.X;
        if (from == to) return;
        ToggleButtonTransform.X = from;
        ToggleButtonTransform.MoveAnchoredX(to, SlideTime).RealTime();
    }
}
