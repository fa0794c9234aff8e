namespace Duzu;

/// <summary>Light that passes over its parent again and again, from beyond one side to beyond the other.</summary>
public sealed class ShineMover : Component
{
    private float startX, endX;
    private Tween? moveTween;

    /// <summary>Seconds for one pass.</summary>
    public float Duration { get; set; } = 1.25f;
    /// <summary>Seconds before the first pass.</summary>
    public float Delay { get; set; }
    /// <summary>Seconds between two passes.</summary>
    public float Rest { get; set; }

    // What it passes over has its size after the first layout.
    protected override void OnEnabled()
    {
        this.WaitForFrameToEnd(Play);
        Follow(Stage.Reshaped, Play);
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
        var (room, own) = (Frame.Parent?.Width ?? 0, Frame.Width * Frame.Scale.X);
        endX = (room + own) / 2;
        startX = -endX;
        return room > 0 && own > 0;
    }

    private void SnapToStart() => Frame.AnchoredPosition = Frame.AnchoredPosition with { X = startX };
}
