using System.Numerics;

namespace Engine;

public class Slider : Control, IDraggable
{
    private float value_, min_, max_ = 1;
    /// <summary>The value that was set, which may lie outside the range: a view may set the value before <see cref="Min"/> and <see cref="Max"/>.</summary>
    private float wanted_;

    [Bound(Optional = true)] public Frame? Fill { get; set; }
    [Bound(Optional = true)] public Frame? Knob { get; set; }

    public float Min { get => min_; set { min_ = value; SetSilently(wanted_); } }
    public float Max { get => max_; set { max_ = value; SetSilently(wanted_); } }
    /// <summary>Whether the slider knows only whole numbers.</summary>
    public bool Steps { get; set; }

    public event Action<float>? Changed;

    public float Value
    {
        get => value_;
        set
        {
            var before = value_;
            SetSilently(value);
            if (value_ != before) Log.Tell(Changed, value_);
        }
    }

    public float Normalized => max_ > min_ ? (value_ - min_) / (max_ - min_) : 0;

    public void SetSilently(float value)
    {
        wanted_ = value;
        value = Math.Clamp(value, Math.Min(min_, max_), Math.Max(min_, max_));
        value_ = Steps ? MathF.Round(value) : value;
        Arrange();
    }

    private void Arrange()
    {
        if (Knob != null) (Knob.AnchorMin, Knob.AnchorMax) = (new(Normalized, .5f), new(Normalized, .5f));
        if (Fill != null) Fill.AnchorMax = new(Normalized, Fill.AnchorMax.Y);
    }

    protected internal override void OnEnabled()
    {
        base.OnEnabled();
        Arrange();
    }

    public override void OnPointerDown(Touch touch)
    {
        base.OnPointerDown(touch);
        Follow(touch);
    }

    public override bool OnKey(KeyInput key)
    {
        if (key.Key is not (Key.Left or Key.Right)) return false;
        Value += (Steps ? 1 : (max_ - min_) / 20) * (key.Key == Key.Left == IsMirrored ? 1 : -1);
        return true;
    }

    public bool AcceptsDrag(Vector2 direction) => MathF.Abs(direction.X) > MathF.Abs(direction.Y);
    public void OnDragBegin(Touch touch) { }
    public void OnDrag(Touch touch) => Follow(touch);
    public void OnDragEnd(Touch touch) { }

    private bool IsMirrored => (Knob ?? Fill)?.IsMirrored == true;

    private void Follow(Touch touch)
    {
        if (!IsInteractable || Frame.Width <= 0) return;
        var part = Math.Clamp((Frame.ToLocal(touch.Position).X - Frame.Box.X) / Frame.Width, 0, 1);
        Value = min_ + (max_ - min_) * (IsMirrored ? 1 - part : part);
    }
}

/// <summary>Shows how much of something there is.</summary>
public class ProgressBar : Component
{
    private float value_, max_ = 1;

    [Bound] public Frame Fill { get; set; } = null!;

    public float Value { get => value_; set { value_ = value; Arrange(); } }
    public float Max { get => max_; set { max_ = value; Arrange(); } }
    /// <summary>The part of the bar that is filled, from 0 to 1; 0 when there is nothing to reach.</summary>
    public float Normalized => max_ > 0 ? Math.Clamp(value_ / max_, 0, 1) : 0;

    /// <summary>Lets the bar grow or shrink to a value.</summary>
    public Tween Run(float value, float seconds)
    {
        Tweens.Kill(this);
        return Tween.Number(value_, value, seconds, v => Value = v).Target(this);
    }

    protected internal override void OnEnabled() => Arrange();
    protected internal override void OnRectChanged() => Arrange();

    private void Arrange()
    {
        if (Fill == null || !IsRunning) return;
        Fill.Object.SetActive(Normalized > 0);
        // Round ends need their room: a little is shown as a dot.
        var edge = Fill.OffsetMin.X;
        Fill.AnchorMax = new(0, Fill.AnchorMax.Y);
        Fill.OffsetMax = new(edge + Math.Max(Fill.Height, (Frame.Width - 2 * edge) * Normalized), Fill.OffsetMax.Y);
    }
}
