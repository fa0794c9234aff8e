namespace Duzu;

/// <summary>Bobs up and down from when it is told to until it is hidden.</summary>
public sealed class VerticalJumpAnimation : Component
{
    private Tween? jump_;
    private float ground_;

    public float Distance { get; set; }
    /// <summary>Seconds for one way.</summary>
    public float JumpTime { get; set; } = .5f;

    public void StartAnimation()
    {
        if (jump_ != null) return;
        ground_ = Frame.AnchoredPosition.Y;
        jump_ = Frame.MoveAnchoredY(ground_ + Distance, JumpTime).Ease(Ease.OutQuad).Yoyo();
    }

    protected override void OnDisabled()
    {
        if (jump_ == null) return;
        TweenUtils.CleanupTween(ref jump_);
        Frame.AnchoredPosition = Frame.AnchoredPosition with { Y = ground_ };
    }
}
