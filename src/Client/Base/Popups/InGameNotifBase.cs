using System.Numerics;

namespace Duzu;

/// <summary>A card that comes to the place which the present screen keeps free, stays a while and goes.</summary>
public abstract class InGameNotifBase : PopupBase, IPopupDisable
{
    private const float Comes = .4f, Goes = .14f, Opens = .28f, Small = .86f;

    public override bool GoesByItself => true;

    private Tween? tween;

    /// <summary>Seconds; 0 waits for the player.</summary>
    protected virtual float Stay => 3;

    public abstract void Initialize(NotifcationUIInfo info);

    /// <summary>From the top edge, or out of itself where it stands lower.</summary>
    public void SlideIn(NewsPlace.Spot spot)
    {
        var (parent, room) = (Frame.Parent!, spot.Room);
        var (low, high) = (parent.ToLocal(new(room.X, room.Y)), parent.ToLocal(new(room.Right, room.Top)));
        (Frame.AnchorMin, Frame.AnchorMax, Frame.Pivot) = (new(.5f), new(.5f), new(.5f, spot.Rises ? 0 : 1));
        Frame.Width = high.X - low.X;
        // Its height counts from the first picture on.
        Object.LayoutRebuild();
        var rest = new Vector2((low.X + high.X) / 2, spot.Rises ? low.Y : high.Y);
        GetComponent<CanvasGroup>()!.Opacity = 1;
        Frame.LocalPosition = spot.Rises ? rest : rest with { Y = parent.Box.Top + Frame.Height };
        Frame.Scale = new(spot.Rises ? Small : 1);
        tween = (spot.Rises ? Frame.Scale(1, Opens).Ease(Ease.OutBack) : Frame.MoveLocal(rest, Comes).Ease(Ease.OutCubic)).CompleteWhenStopped();
        if (Stay > 0) Schedule(GoUnanswered, Stay + Comes);
    }

    private void GoUnanswered()
    {
        OnTimeOver();
        HideSelf();
    }

    /// <summary>The player has let it pass.</summary>
    protected virtual void OnTimeOver() { }

    /// <summary>Answered, over, or letting others speak.</summary>
    internal void HideSelf()
    {
        CancelAll();
        tween?.Kill();
        tween = GetComponent<CanvasGroup>()!.Fade(0, Goes).CompleteWhenStopped().OnComplete(Hide);
    }

    public void OnPopupDisable()
    {
        tween?.Kill();
        CancelAll();
    }
}
