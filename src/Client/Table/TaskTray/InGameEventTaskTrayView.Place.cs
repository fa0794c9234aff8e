using System.Numerics;

namespace Duzu;

// Where the tray stands, and how it comes there.
public sealed partial class InGameEventTaskTrayView
{
    private const float entranceDelay = 1.5f, entranceDuration = .28f, entranceStartScale = .96f;
    private const float entranceWorldOriginDuration = 1, entranceWorldOriginStartScale = .68f, UnseenPart = .22f;
    private const float Gap = 6, UprightWidth = 912, UprightHeight = 92, BesideHeight = 212, HeaderHeight = 64, CornerWidth = 84;
    private static readonly Vector2 entranceOffset = new(0, 18);

    [Bound] private Frame TrayPanel = null!;
    [Bound] private CanvasGroup animationRoot = null!;

    private ComponentHolder holder_ = null!;
    private string enteredGame_ = "";
    private Tween? entranceTween_;
    private bool isEntranceAnimating_;

    /// <summary>Whether there is room for the tray: a banner above the table brings the player's seat nearer to the foot.</summary>
    private bool CanShowInGameEventTaskHud => holder_.InGameHudComponent.Layout.IsOwnSeatFreeFor(TrayPanel)
        && (IsBeside || OwnSeat.Y - Foot.Top >= UprightHeight + 2 * Gap);

    private Box OwnSeat => holder_.PlayerController.playerComponents_[0].Frame.WorldBounds;
    private Box Foot => holder_.InGameHudComponent.Layout.Advice.WorldBounds;
    private bool IsBeside => OwnSeat.Right <= holder_.boardComponent.Frame.WorldBounds.X;

    public void SetVisible(bool visible)
    {
        if (visible == TrayPanel.Object.ActiveSelf) return;
        TrayPanel.Object.SetActive(visible);
        StopEntranceAnimation();
        StopAutoRotation();
        if (!visible)
        {
            gain_?.Stop();
            Tweens.Kill(trayViewport);
            if (isTrayDragging_) RestoreSwipe(isInterrupted: true);
            lastTrackedTaskId_ = "";
            return;
        }
        Arrange();
        PlayEntranceAnimation(enteredGame_ == game_ ? 0 : entranceDelay);
        enteredGame_ = game_;
        StartAutoRotation();
    }

    private void PlayEntranceAnimation(float delay) =>
        Enter(entranceOffset, entranceStartScale, entranceDuration, Ease.OutCubic, delay, part => (entranceOffset * (1 - part), part));

    private void OnItemTaken(BoardIntroItemType type, Vector2 place)
    {
        if (type == BoardIntroItemType.SafeTileIntro) PlayDailyChallengeHudEntranceFromSafeTile(place);
    }

    /// <summary>Lets the tray fly in from a safe cell in a curve, with the first of the day's tasks; what that has just reached is seen afterwards.</summary>
    private void PlayDailyChallengeHudEntranceFromSafeTile(Vector2 sourceWorldPosition)
    {
        RefreshInGameEventTaskHud();
        if (!TrayPanel.Object.ActiveSelf) return;
        if (TrySelectFirstDailyPage()) PrepareEntranceProgressFill();
        var from = sourceWorldPosition - TrayPanel.Position;
        var corner = new Vector2(0, from.Y);
        Enter(from, entranceWorldOriginStartScale, entranceWorldOriginDuration, Ease.InOutSine, 0, part =>
        {
            var seen = Math.Clamp((part - UnseenPart) / (1 - UnseenPart), 0, 1);
            return (Vector2.Lerp(Vector2.Lerp(from, corner, part), Vector2.Lerp(corner, default, part), part), seen * seen * (3 - 2 * seen));
        });
    }

    private bool TrySelectFirstDailyPage()
    {
        if (visiblePages_.FindIndex(page => page.Group.IsDaily) is not (>= 0 and var daily)) return false;
        ShowPage(visiblePages_[daily]);
        return true;
    }

    /// <summary>Lets the task's bar grow by the last step when the tray has come.</summary>
    private void PrepareEntranceProgressFill()
    {
        taskSnapshots_[activePage_.TaskKey] = Math.Max(0, activePage_.Task.CurrentProgress - 1);
        ShowPage(activePage_);
    }

    /// <param name="start">The place from where it comes.</param>
    /// <param name="path">Where it is by then, and how much of it is seen.</param>
    private void Enter(Vector2 start, float scale, float seconds, Ease ease, float delay, Func<float, (Vector2 Place, float Opacity)> path)
    {
        StopEntranceAnimation();
        isEntranceAnimating_ = true;
        // The tray may come over the board; once it's there, the hand at the die lies in front of it.
        TrayPanel.Object.GetComponent<Canvas>()!.OverridesOrder = true;
        // Nothing is there yet: presses go to what lies below.
        animationRoot.BlocksPointer = false;
        (animationRoot.Frame.AnchoredPosition, animationRoot.Frame.Scale, animationRoot.Opacity) = (start, new(scale), 0);
        entranceTween_ = Tween.Number(0f, 1, seconds, part =>
        {
            (animationRoot.Frame.AnchoredPosition, animationRoot.Opacity) = path(part);
            animationRoot.Frame.Scale = new(float.Lerp(scale, 1, part));
        }).Ease(ease).Delay(delay).OnKill(RestoreEntranceVisualState).Target(animationRoot).CompleteWhenStopped();
    }

    private void StopEntranceAnimation() => entranceTween_?.Kill();

    /// <summary>Shows the tray as it is at rest, however its entrance has ended.</summary>
    private void RestoreEntranceVisualState()
    {
        isEntranceAnimating_ = false;
        TrayPanel.Object.GetComponent<Canvas>()!.OverridesOrder = false;
        animationRoot.BlocksPointer = true;
        (animationRoot.Frame.AnchoredPosition, animationRoot.Frame.Scale, animationRoot.Opacity) = (default, new(1), 1);
        TrackVisibleTaskImpression();
    }

    protected override void OnFrame()
    {
        if (TrayPanel.Object.ActiveSelf) Arrange();
    }

    /// <summary>
    /// Places the tray between the seats and the line that tells what to do or, in a broad window, between the two seats on the player's side.
    /// </summary>
    private void Arrange()
    {
        var seats = holder_.PlayerController.playerComponents_;
        var (own, above, isBeside) = (OwnSeat, seats[1].Frame.WorldBounds, IsBeside);
        var scale = isBeside ? own.Width / seats[0].Frame.Width : 1;
        TrayPanel.Scale = new(scale);
        TrayPanel.Size = isBeside ? new(own.Width / scale, BesideHeight) : new(UprightWidth, UprightHeight);
        currentTaskStatusView.Arrange(isBeside, HeaderHeight, CornerWidth);
        incomingTaskStatusView.Arrange(isBeside, HeaderHeight, CornerWidth);
        var dots = dragIncludeLayoutChrome_ ? dragAmount_ : 0;
        taskDotsView.Frame.AnchoredPosition = isBeside ? new(dots - CornerWidth, TrayPanel.Height - HeaderHeight / 2 - 7) : new(dots - 14, 12);
        TrayPanel.Position = isBeside ? new(own.Center.X, above.Y - (4 * Gap + BesideHeight / 2) * scale) : new(0, Foot.Top + Gap + TrayPanel.Height / 2);
    }
}
