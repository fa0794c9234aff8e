/*
 * Places the tray at the table and brings it into sight. SetVisible switches it on or off and
 * starts the entrance, and while it's on Arrange runs each frame. Arrange moves TrayPanel, whereas
 * the entrances move, scale and fade Body, so that the two don't disturb each other. An entrance
 * is either a short slide or a flight from where the safe tile was taken.
 */
using System.Collections;
using System.Numerics;

namespace Duzu;

// Where the tray stands, and how it comes there.
public sealed partial class InGameEventTaskTrayView
{
    private const float EntranceDelay = 1.5f, EntranceDuration = .28f, EntranceOffset = 18, EntranceStartScale = .96f;
    private const float FlightDuration = 1, FlightStartScale = .68f, FlightUnseen = .22f;
    private const float Gap = 6, UprightWidth = 912, UprightHeight = 92, BesideHeight = 176, HeaderHeight = 64, CornerWidth = 84;

    [Bound] private Frame TrayPanel = null!;
    [Bound] private CanvasGroup Body = null!;

    private ComponentHolder holder_ = null!;
    /// <summary>
    /// The game in which the tray last came in. Only the first entrance of a game waits 1.5
    /// seconds; later ones start at once.
    /// </summary>
    private string enteredGame_ = "";

    private bool MayShow => holder_.InGameHudComponent.Layout.IsOwnSeatFreeFor(TrayPanel);

    public void SetVisible(bool visible)
    {
        // The tray calls this on every beat, so without this return the entrance would start over
        // five times a second.
        if (visible == TrayPanel.Object.ActiveSelf) return;
        TrayPanel.Object.SetActive(visible);
        Tweens.Kill(Body.Object);
        Cancel(nameof(AutoRotate));
        if (!visible)
        {
            // The routine may be stopped halfway through a card's animation, so the pages are
            // filled again.
            follow_?.Stop();
            Pages.Refill();
            return;
        }
        // Placed before the entrance starts, so that the tray doesn't appear at its old place for
        // a frame.
        Arrange();
        PlayEntrance(enteredGame_ == game_ ? 0 : EntranceDelay);
        enteredGame_ = game_;
        Schedule(AutoRotate, AutoRotateInterval, AutoRotateInterval);
    }

    /// <summary>
    /// Opacity is 0 from the start, so during the delay the tray is active but can't be seen.
    /// </summary>
    private void PlayEntrance(float delay)
    {
        (Body.Opacity, Body.Frame.AnchoredPosition, Body.Frame.Scale) = (0, new(0, EntranceOffset), new(EntranceStartScale));
        Body.Fade(1, EntranceDuration).Delay(delay).CompleteWhenStopped();
        Body.Frame.MoveAnchored(default, EntranceDuration).Ease(Ease.OutCubic).Delay(delay).CompleteWhenStopped();
        Body.Frame.Scale(1, EntranceDuration).Ease(Ease.OutCubic).Delay(delay).CompleteWhenStopped();
    }

    private void OnItemTaken(BoardIntroItemType type, Vector2 place)
    {
        if (type == BoardIntroItemType.SafeTileIntro) PlayEntranceFromSafeTile(place);
    }

    /// <summary>Flies in from there in a curve.</summary>
    private void PlayEntranceFromSafeTile(Vector2 place)
    {
        Refresh();
        if (!TrayPanel.Object.ActiveSelf) return;
        // Refresh may just have started the usual entrance, which would pull Body about during the
        // flight.
        Tweens.Kill(Body.Object);
        // Seen from the panel: a place of (100, 300) with the panel at (0, 50) gives (100, 250),
        // and the flight ends at 0.
        var from = place - TrayPanel.Position;
        Tween.Number(0f, 1, FlightDuration, part =>
        {
            var (across, down) = (Vector2.Lerp(from, new(0, from.Y), part), Vector2.Lerp(new(0, from.Y), default, part));
            // Blending the two lines gives a curve that sets out sideways and arrives straight.
            // From (100, 250), halfway is (25, 187.5), between (50, 250) and (0, 125).
            Body.Frame.AnchoredPosition = Vector2.Lerp(across, down, part);
            Body.Frame.Scale = new(float.Lerp(FlightStartScale, 1, part));
            // Unseen for the first .22 of the way, then eased in: at .61 this is .5, and so is the
            // opacity.
            var seen = Math.Clamp((part - FlightUnseen) / (1 - FlightUnseen), 0, 1);
            Body.Opacity = seen * seen * (3 - 2 * seen);
        }).Ease(Ease.InOutSine).Target(Body).CompleteWhenStopped();
    }

    protected override void OnFrame()
    {
        if (TrayPanel.Object.ActiveSelf) Arrange();
    }

    /// <summary>Between the seats and the line that tells what to do or, in a broad window, between the two seats on the player's side.</summary>
    private void Arrange()
    {
        var (seats, foot) = (holder_.PlayerController.playerComponents_, holder_.InGameHudComponent.Layout.Advice.WorldBounds);
        var (own, above) = (seats[0].Frame.WorldBounds, seats[1].Frame.WorldBounds);
        // There is room beside the board when the own seat ends at or before its left edge.
        var isBeside = own.Right <= holder_.boardComponent.Frame.WorldBounds.X;
        var scale = isBeside ? own.Width / seats[0].Frame.Width : 1;
        TrayPanel.Scale = new(scale);
        // Divided by the scale that is applied to the panel, so the tray ends up as wide as the
        // seat: 300 at a scale of .75 gives 400.
        TrayPanel.Size = isBeside ? new(own.Width / scale, BesideHeight) : new(UprightWidth, UprightHeight);
        var header = HeaderLook.Frame;
        header.Size = isBeside ? new(TrayPanel.Width, HeaderHeight) : new(TrayPanel.Height);
        HeaderText.Object.SetActive(isBeside);
        if (isBeside) Pages.Frame.Stretch(top: HeaderHeight);
        else Pages.Frame.Stretch(left: header.Width, right: CornerWidth);
        Dots.Frame.AnchoredPosition = isBeside ? new(-CornerWidth, TrayPanel.Height - HeaderHeight / 2 - 7) : new(-14, 12);
        // Y grows upwards. Beside the board at scale 1 the centre is 4 * 6 + 88 = 112 below the
        // upper seat, which leaves a gap of 24; otherwise it's 6 + 46 = 52 above the advice line.
        TrayPanel.Position = isBeside ? new(own.Center.X, above.Y - (4 * Gap + BesideHeight / 2) * scale) : new(0, foot.Top + Gap + TrayPanel.Height / 2);
    }
}
