namespace Duzu;

/// <summary>Light that passes over its parent again and again, from beyond one side to beyond the other.</summary>
public sealed class ShineMover : Component
{
    private float startX, endX, room_;
    private Tween? moveTween;

    /// <summary>Seconds for one pass.</summary>
    public float Duration { get; set; } = 1.25f;
    /// <summary>Seconds before the first pass.</summary>
    public float Delay { get; set; }
    /// <summary>Seconds between two passes.</summary>
    public float Rest { get; set; }

    // What it passes over has its size after the first layout.
    protected override void OnEnabled() => this.WaitForFrameToEnd(Play);

    // A button may get its width later, also from others beside it.
    protected override void OnFrame()
    {
        if (moveTween != null && Frame.Parent!.Width != room_) Play();
    }

    protected override void OnDisabled()
    {
        TweenUtils.CleanupTween(ref moveTween);
    }

    private void Play()
    {
        if (!RecalculateBounds()) return;
        moveTween?.Kill();
        SnapToStart();
        moveTween = new Sequence().Append(Frame.MoveAnchoredX(endX, Duration).Ease(Ease.Linear)).Wait(Rest).Loop().Delay(Delay).RealTime().Target(this);
    }

    private bool RecalculateBounds()
    {
        room_ = Frame.Parent?.Width ?? 0;
        var own = Frame.Width * Frame.Scale.X;
        endX = (room_ + own) / 2;
        startX = -endX;
        return room_ > 0 && own > 0;
    }

    private void SnapToStart() => Frame.AnchoredPosition = Frame.AnchoredPosition with { X = startX };
}
