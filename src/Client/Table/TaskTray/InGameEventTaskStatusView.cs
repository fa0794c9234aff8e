namespace Duzu;

/// <summary>A task in the tray: what it asks, how far it has come, and what it brings.</summary>
public sealed class InGameEventTaskStatusView : Component
{
    private const float GrowTime = .16f, FillTime = .5f, StayTime = .5f, ShrinkTime = .18f, Grown = 1.08f;
    private const float TickGrown = 1.18f, TickTime = .1f, UprightHeader = 216;

    [Bound] private Looks headerFillImage = null!;
    [Bound] private Picture headerIconImage = null!, taskIconImage = null!;
    [Bound] private Label headerText = null!, taskNameText = null!, progressText = null!;
    [Bound] private ProgressBar sliderRef = null!;
    [Bound] private Frame contentRoot = null!, contentViewport = null!, tickmark = null!;
    [Bound] private SceneObject headerRoot = null!, rewardsRoot = null!;
    [Bound] private InGameEventTaskStatusRewardItemView reward1 = null!, reward2 = null!;
    [Bound] private ParticleEmitter Sparks = null!;

    /// <summary>What was last seen of the tasks, by their keys. Both cards of the tray share it.</summary>
    private Dictionary<string, (int Progress, int Target)> taskProgress_ = [];
    private string renderedTaskKey_ = "";
    private bool isSlideInProgress_;
    /// <summary>Lets the bar grow once the card has come: with true in an animation, with false at once.</summary>
    private Action<bool>? pendingProgressAnimation_;

    /// <summary>The part that moves when the next task of the same event comes.</summary>
    public Frame SwipeContentRoot => contentRoot;
    public Frame EventIcon => headerIconImage.Frame;
    public bool IsAnimating => pendingProgressAnimation_ != null || Tweens.IsRunning(this);

    /// <summary>Notes how far the tasks have come when the game begins: the bar isn't seen to grow up to there.</summary>
    /// <param name="tasks">All tasks that the game begins with.</param>
    /// <param name="sharedHistorySource">The tray's other card, which has been told.</param>
    public void InitializeProgressHistory(IEnumerable<HudPage> tasks, InGameEventTaskStatusView? sharedHistorySource = null)
    {
        CancelProgressAnimation();
        renderedTaskKey_ = "";
        taskProgress_ = sharedHistorySource?.taskProgress_ ?? tasks.ToDictionary(page => page.TaskKey, page => ProgressOf(page.Task));
    }

    private static (int Progress, int Target) ProgressOf(InGameEventTaskStatusData task) =>
        (Math.Clamp(task.CurrentProgress, 0, Math.Max(task.TargetProgress, 1)), Math.Max(task.TargetProgress, 1));

    /// <summary>Shows a task; its bar grows from where the task was last seen.</summary>
    public void Render(HudPage page)
    {
        var task = page.Task;
        var (to, target) = ProgressOf(task);
        var from = taskProgress_.TryGetValue(page.TaskKey, out var seen) && seen.Target == target ? seen.Progress : to;
        headerIconImage.Art = page.Group.Picture();
        headerText.UpdateTextAndRefresh(page.Group.Header());
        headerFillImage.Set("berry", page.Group.Colour == "berry");
        headerFillImage.Set("plum", page.Group.Colour == "plum");
        taskIconImage.Art = task.Icon;
        TaskNameFormatter.UpdateTextAndRefresh(taskNameText, task.Text);
        foreach (var (i, item) in new[] { reward1, reward2 }.Index())
        {
            item.SetVisible(i < task.Rewards.Count);
            if (i < task.Rewards.Count) item.Render(task.Rewards[i]);
        }

        if (page.TaskKey == renderedTaskKey_ && IsAnimating)
        {
            if (from == to) return;
            // It goes on from where the bar is.
            from = Math.Clamp((int)MathF.Round(sliderRef.Value), 0, target);
        }
        CancelProgressAnimation();
        (renderedTaskKey_, taskProgress_[page.TaskKey]) = (page.TaskKey, (to, target));
        if (from >= to || !Object.IsActive && !isSlideInProgress_) ShowProgress(to, target, task.IsCompleted);
        else if (!isSlideInProgress_) PlayProgressAnimation(from, to, target, task.IsCompleted);
        else
        {
            ShowProgress(from, target, false);
            pendingProgressAnimation_ = isSeen =>
            {
                if (isSeen) PlayProgressAnimation(from, to, target, task.IsCompleted);
                else ShowProgress(to, target, task.IsCompleted);
            };
        }
    }

    private void ShowProgress(int progress, int target, bool isComplete)
    {
        UpdateProgressSlider(progress, target);
        SetCompletionVisual(isComplete);
    }

    private void UpdateProgressSlider(float progress, int target) =>
        (sliderRef.Max, sliderRef.Value, progressText.Text) = (target, progress, $"{MathF.Round(progress)}/{target}");

    private void SetCompletionVisual(bool isComplete)
    {
        rewardsRoot.SetActive(!isComplete);
        tickmark.Object.SetActive(isComplete);
    }

    private void PlayProgressAnimation(int from, int to, int target, bool isComplete)
    {
        ShowProgress(from, target, false);
        new Sequence().Append(Frame.Scale(Grown, GrowTime).Ease(Ease.OutCubic))
            .Append(Tween.Number((float)from, to, FillTime, value => UpdateProgressSlider(value, target)).Ease(Ease.OutCubic))
            .Wait(StayTime).Append(Frame.Scale(1, ShrinkTime).Ease(Ease.InOutSine)).Target(this).CompleteWhenStopped()
            .OnKill(() =>
            {
                Frame.Scale = new(1);
                ShowProgress(to, target, isComplete);
            }).OnComplete(() => { if (isComplete) PlayTickAnimation(); });
    }

    /// <summary>Puts a tick in the place of what the task brings: it's done.</summary>
    private void PlayTickAnimation()
    {
        SetCompletionVisual(true);
        SoundManager.Instance.PlaySound(SOUNDS.EVENT_MILESTONE_REWARD_GRANT, SOUNDPOOL.COMMON);
        Sparks.Burst();
        tickmark.Scale = default;
        new Sequence().Append(tickmark.Scale(TickGrown, GrowTime).Ease(Ease.OutBack)).Append(tickmark.Scale(1, TickTime).Ease(Ease.OutQuad)).Target(this)
            .CompleteWhenStopped().OnKill(() => tickmark.Scale = new(1));
    }

    private void CancelProgressAnimation()
    {
        pendingProgressAnimation_ = null;
        Tweens.Kill(this);
    }

    /// <summary>Holds the card while it moves: until it has come it shows what was, and then its bar grows.</summary>
    /// <param name="inProgress">Whether the card moves.</param>
    /// <param name="discardPendingProgress">Whether the card didn't get to its place: its bar then doesn't move.</param>
    public void SetSlideInProgress(bool inProgress, bool discardPendingProgress = false)
    {
        isSlideInProgress_ = inProgress;
        if (inProgress || pendingProgressAnimation_ is not { } pending) return;
        pendingProgressAnimation_ = null;
        pending(!discardPendingProgress && IsRunning);
    }

    public void SetHeaderVisible(bool isVisible) => headerRoot.SetActive(isVisible);

    public void ResetSwipeContentPosition() => contentRoot.AnchoredPosition = default;

    /// <summary>Places the card's parts: the event stands at the left, in two lines, or in a broad window in one at the top; then the task has two.</summary>
    public void Arrange(bool isBeside, float header, float corner)
    {
        headerFillImage.Frame.Size = isBeside ? new(Frame.Width, header) : new(UprightHeader, Frame.Height);
        (headerText.Wraps, headerText.FontSize, headerText.SmallestSize) = isBeside ? (false, 34, 24) : (true, 27, 18);
        (taskNameText.Wraps, taskNameText.Frame.Height, taskNameText.SmallestSize) = isBeside ? (true, 84, 28) : (false, 42, 22);
        if (isBeside) contentViewport.Stretch(top: header);
        else contentViewport.Stretch(left: UprightHeader, right: corner);
    }

    protected override void OnDisabled()
    {
        SetSlideInProgress(false, true);
        CancelProgressAnimation();
    }
}

/// <summary>A part of what a task brings, as the card shows it.</summary>
public sealed class InGameEventTaskStatusRewardItemView : Component
{
    [Bound] private Picture iconImage = null!;
    [Bound] private Label amountText = null!;

    public void Render(InGameEventTaskRewardData reward) => (iconImage.Art, amountText.Text) = (reward.Art, reward.Amount);
    public void SetVisible(bool isVisible) => Object.SetActive(isVisible);
}
