using System.Numerics;

namespace Duzu;

/// <summary>A card that comes to the place which the present screen keeps free, stays a while and goes.</summary>
public abstract class InGameNotifBase : PopupBase, IPopupDisable
{
    internal const float Goes = .14f;
    private const float Comes = .4f, Opens = .28f, Small = .86f;
    /// <summary>The least width of a card in its usual looks, in units of the world. A card that has less room gets its narrow looks.</summary>
    private const float LeastUsual = 1000;

    public override bool GoesByItself => true;

    private Tween? tween;

    /// <summary>Seconds that the card stays; 0 waits for the player.</summary>
    protected virtual float Stay => 3;

    public abstract void Initialize(NotifcationUIInfo info);

    /// <summary>Whether the card has gone by itself or was answered; false when something else has taken it away.</summary>
    internal bool IsSaid { get; private set; }

    /// <summary>The card's place in the world, while it shows.</summary>
    internal Box Room { get; private set; }

    private double goesAt_;
    /// <summary>Seconds for which the card would still stay.</summary>
    internal float Left => (float)(goesAt_ - Clock.Time);

    /// <param name="spot">The place for the card.</param>
    /// <param name="left">Seconds that the card had left when something covered it.</param>
    public void SlideIn(NewsPlace.Spot spot, float left = float.MaxValue)
    {
        IsSaid = false;
        GetComponent<CanvasGroup>()!.Opacity = 1;
        Stand(spot);
        var stay = Math.Min(Stay, left);
        goesAt_ = stay > 0 ? Clock.Time + stay + Comes : double.MaxValue;
        if (stay > 0) Schedule(GoUnanswered, stay + Comes);
    }

    private void Stand(NewsPlace.Spot spot)
    {
        Room = spot.Room;
        Fit(spot.Room.Width < LeastUsual);
        tween = Bring(Frame, spot);
    }

    protected override void OnEnabled() => Follow(Stage.Reshaped, StandAnew);

    /// <summary>Moves the card to the place that is free since the window has got another shape.</summary>
    private void StandAnew()
    {
        if (IsSaid || Room == default || NewsPlace.Find() is not { } spot) return;
        tween?.Kill(complete: true);
        Stand(spot);
        tween?.Kill(complete: true);
    }

    /// <summary>Chooses the looks of the card: at an upright table there is less room than over the lobby and popups.</summary>
    protected virtual void Fit(bool isNarrow)
    {
        foreach (var looks in Object.GetComponentsInChildren<Looks>(true)) looks.Set("narrow", isNarrow);
    }

    /// <summary>Brings a card in: from the top edge, or, where its place is lower, by letting it grow there.</summary>
    internal static Tween Bring(Frame card, NewsPlace.Spot spot)
    {
        var (parent, room) = (card.Parent!, spot.Room);
        var (low, high) = (parent.ToLocal(new(room.X, room.Y)), parent.ToLocal(new(room.Right, room.Top)));
        (card.AnchorMin, card.AnchorMax, card.Pivot) = (new(.5f), new(.5f), new(.5f, spot.Rises ? 0 : 1));
        card.Width = high.X - low.X;
        // Its height counts from the first picture on.
        card.Object.LayoutRebuild();
        // What is too high for its place is drawn smaller, in longer lines.
        var scale = spot.Rises ? Math.Min(1, (high.Y - low.Y) / card.Height) : 1;
        if (scale < 1)
        {
            card.Width /= scale;
            card.Object.LayoutRebuild();
        }
        var rest = new Vector2((low.X + high.X) / 2, spot.Rises ? low.Y : high.Y);
        card.LocalPosition = spot.Rises ? rest : rest with { Y = parent.Box.Top + card.Height };
        card.Scale = new(spot.Rises ? Small * scale : 1);
        return (spot.Rises ? card.Scale(scale, Opens).Ease(Ease.OutBack) : card.MoveLocal(rest, Comes).Ease(Ease.OutCubic)).CompleteWhenStopped();
    }

    private void GoUnanswered()
    {
        OnTimeOver();
        HideSelf();
    }

    /// <summary>Called when the card's time is over and the player hasn't answered it.</summary>
    protected virtual void OnTimeOver() { }

    /// <summary>Fades the card out: its time is over, the player has answered it, or it makes way for something else.</summary>
    internal void HideSelf()
    {
        IsSaid = true;
        CancelAll();
        tween?.Kill();
        tween = GetComponent<CanvasGroup>()!.Fade(0, Goes).CompleteWhenStopped().OnComplete(Hide);
    }

    public void OnPopupDisable()
    {
        Room = default;
        tween?.Kill();
        CancelAll();
    }
}
