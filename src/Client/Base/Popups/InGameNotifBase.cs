namespace Duzu;

/// <summary>A banner that comes down from the top edge, stays a while and goes back up.</summary>
public abstract class InGameNotifBase : PopupBase, IPopupDisable
{
    public override bool GoesByItself => true;

    private float? NotifFinalPos;
    private Tween? tween;

    /// <summary>Seconds; 0 waits for the player.</summary>
    protected virtual float Stay => 3;

    public abstract void Initialize(NotifcationUIInfo info);

    /// <param name="below">The height of another one that stands there already.</param>
    public void SlideIn(float below = 0)
    {
        // Its height counts from the first picture on.
        Object.LayoutRebuild();
        var rest = (NotifFinalPos ??= Frame.AnchoredPosition.Y) - below;
        Frame.AnchoredPosition = new(Frame.AnchoredPosition.X, rest + Frame.Height);
        tween = Frame.MoveAnchored(new(Frame.AnchoredPosition.X, rest), .4f).Ease(Ease.OutCubic).CompleteWhenStopped();
        if (Stay > 0) Schedule(GoUnanswered, Stay + .4f);
    }

    private void GoUnanswered()
    {
        OnTimeOver();
        HideSelf();
    }

    /// <summary>The player has let it pass.</summary>
    protected virtual void OnTimeOver() { }

    protected void HideSelf()
    {
        CancelAll();
        tween?.Kill();
        tween = Frame.MoveAnchored(new(Frame.AnchoredPosition.X, (NotifFinalPos ?? 0) + Frame.Height), .25f).CompleteWhenStopped().OnComplete(Hide);
    }

    public void OnPopupDisable()
    {
        tween?.Kill();
        CancelAll();
    }
}
