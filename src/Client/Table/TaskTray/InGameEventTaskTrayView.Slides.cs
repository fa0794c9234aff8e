namespace Duzu;

// Turning it: the card of the next task comes from the side, by itself or as a finger draws it. Between two events whole cards move, within
// one only what is on them.
public sealed partial class InGameEventTaskTrayView : IDraggable
{
    private const float traySlideDuration = .22f, ShortestSlide = .06f;
    private static readonly Ease traySlideEase = Ease.OutCubic;
    /// <summary>The part of its width by which a card must be drawn to turn.</summary>
    private const float dragCommitRatio = .22f;

    [Bound] private RectMask trayViewport = null!;

    private bool isTraySlideAnimating_, isTrayDragging_, dragIncludeLayoutChrome_;
    /// <summary>The way in which a finger draws the card: 1 when the next page comes in from the right.</summary>
    private int dragDirection_;
    private float dragAmount_;
    private HudPage dragTargetPage_;

    private float SlideWidth => trayViewport.Frame.Width;
    private bool CanDragTray => visiblePages_.Count > 1 && !isEntranceAnimating_ && !isTraySlideAnimating_;

    /// <summary>Lets the next page slide in.</summary>
    /// <param name="nextPage">The page that takes the place of the present one.</param>
    /// <param name="direction">1 from the right, -1 from the left.</param>
    /// <param name="landed">Called when the page has come to its place.</param>
    /// <returns>False when nothing moves.</returns>
    private bool TryPlayTraySlideTransition(HudPage nextPage, int direction, Action? landed = null)
    {
        if (isTraySlideAnimating_) return true;
        if (direction == 0 || GetPageIndex(nextPage) < 0 || !TrayPanel.Object.ActiveSelf) return false;
        PrepareTraySlide(nextPage, direction);
        AnimateTraySlide(true, traySlideDuration, landed);
        return true;
    }

    private void PrepareTraySlide(HudPage nextPage, int direction)
    {
        (dragTargetPage_, dragDirection_, dragIncludeLayoutChrome_) = (nextPage, direction, !ArePagesInSameGroup(nextPage, activePage_));
        ConfigureSwipeChrome(dragIncludeLayoutChrome_, true);
        incomingTaskStatusView.Render(CreateTaskStatusData(nextPage));
        incomingTaskStatusView.Object.SetActive(true);
        MoveTraySlide(0);
    }

    private void ConfigureSwipeChrome(bool includeLayoutChrome, bool isSlideInProgress, bool discardPendingProgress = false)
    {
        trayViewport.Enabled = isSlideInProgress;
        currentTaskStatusView.SetHeaderVisible(true);
        incomingTaskStatusView.SetHeaderVisible(includeLayoutChrome);
        foreach (var card in new[] { currentTaskStatusView, incomingTaskStatusView })
        {
            card.ResetSwipeContentPosition();
            card.Frame.AnchoredPosition = default;
            card.SetSlideInProgress(isSlideInProgress, discardPendingProgress);
        }
    }

    private Frame MotionRoot(InGameEventTaskStatusView card) => dragIncludeLayoutChrome_ ? card.Frame : card.SwipeContentRoot;

    private void MoveTraySlide(float amount)
    {
        dragAmount_ = amount;
        MotionRoot(currentTaskStatusView).AnchoredPosition = new(amount, 0);
        MotionRoot(incomingTaskStatusView).AnchoredPosition = new(amount + dragDirection_ * SlideWidth, 0);
    }

    /// <summary>Ends the slide that a finger has begun.</summary>
    /// <param name="commits">Whether the next page stays; else the present one comes back.</param>
    /// <param name="seconds">The time for the way that is left.</param>
    /// <param name="landed">Called when the next page is there.</param>
    private void AnimateTraySlide(bool commits, float seconds, Action? landed = null)
    {
        isTraySlideAnimating_ = true;
        var isLanded = false;
        Tween.Number(dragAmount_, commits ? -dragDirection_ * SlideWidth : 0, seconds, MoveTraySlide).Ease(traySlideEase).Target(trayViewport)
            .CompleteWhenStopped().OnComplete(() => isLanded = commits).OnKill(() =>
            {
                if (isLanded)
                {
                    (currentTaskStatusView, incomingTaskStatusView) = (incomingTaskStatusView, currentTaskStatusView);
                    activePage_ = dragTargetPage_;
                }
                RestoreSwipe(isInterrupted: commits && !isLanded);
                if (!isLanded) return;
                TrackVisibleTaskImpression();
                landed?.Invoke();
            });
    }

    /// <summary>Leaves one card, and at its place, however a slide has ended.</summary>
    private void RestoreSwipe(bool isInterrupted)
    {
        incomingTaskStatusView.Object.SetActive(false);
        ConfigureSwipeChrome(dragIncludeLayoutChrome_, false, isInterrupted);
        (isTraySlideAnimating_, isTrayDragging_, dragDirection_, dragAmount_, dragIncludeLayoutChrome_) = (false, false, 0, 0, false);
        UpdateTaskDots();
    }

    bool IDraggable.AcceptsDrag(System.Numerics.Vector2 direction) => CanDragTray && Math.Abs(direction.X) > Math.Abs(direction.Y);

    void IDraggable.OnDragBegin(Touch touch) => StopAutoRotationByUser();

    void IDraggable.OnDrag(Touch touch)
    {
        if (!CanDragTray) return;
        var way = Math.Clamp((touch.Position.X - touch.Start.X) * (currentTaskStatusView.Frame.IsMirrored ? -1 : 1), -SlideWidth, SlideWidth);
        var direction = way < 0 ? 1 : -1;
        if (!isTrayDragging_ || direction != dragDirection_)
        {
            if (isTrayDragging_) RestoreSwipe(isInterrupted: true);
            isTrayDragging_ = true;
            PrepareTraySlide(visiblePages_[(Math.Max(0, GetPageIndex(activePage_)) + direction + visiblePages_.Count) % visiblePages_.Count], direction);
        }
        MoveTraySlide(way);
    }

    void IDraggable.OnDragEnd(Touch touch)
    {
        if (!isTrayDragging_ || isTraySlideAnimating_) return;
        var part = Math.Abs(dragAmount_) / SlideWidth;
        var commits = part >= dragCommitRatio;
        if (commits) TrackTaskExplore(dragDirection_ == 1 ? TaskExploreSwipeLeftAction : TaskExploreSwipeRightAction);
        AnimateTraySlide(commits, Math.Max(ShortestSlide, traySlideDuration * (commits ? 1 - part : part)));
    }
}
