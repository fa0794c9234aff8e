namespace Duzu;

/// <summary>A milestone on the way: its mark says how far the player is with it. Below stands what it brings.</summary>
public abstract class EventPopupCardBase : Component
{
    protected const float ScaleTime = .3f;

    // One of each: what is done, what the player is at, and what is still to come.
    [Bound] private SceneObject GreenLayer = null!, BlueLayer = null!, DisabledLayer = null!;
    [Bound] private SceneObject CompletedBar = null!, CurrentBar = null!, EmptyBar = null!;
    [Bound] private Label mileTextGreen = null!, mileTextBlue = null!, mileTextGray = null!;
    [Bound] private SceneObject RedDot1 = null!;
    [Bound] protected Frame ScalableLayer = null!;

    protected EventMilestone milestone_ { get; private set; } = null!;
    protected bool isFinalLayer_ { get; private set; }
    protected MilestoneState buttonState_ { get; private set; }
    /// <summary>Whether the milestone is chosen: the player sees its tasks.</summary>
    protected bool isActive_ { get; private set; }

    /// <summary>Called with the milestone's number when it's chosen.</summary>
    public Action<int>? mileStoneChangeAction { get; set; }
    /// <summary>The part of the card at which the list of the milestone's tasks points.</summary>
    public Frame DayPointer => ScalableLayer;

    /// <param name="milestone">The milestone that it shows.</param>
    /// <param name="isFinalLayer">Whether that is the one with the greatest reward.</param>
    public void initChildren(EventMilestone milestone, bool isFinalLayer)
    {
        (milestone_, isFinalLayer_) = (milestone, isFinalLayer);
        mileTextGreen.Text = mileTextBlue.Text = mileTextGray.Text = $"{milestone.Id}";
    }

    /// <param name="mileId">The milestone that is chosen; 0 for none.</param>
    public void UpdateUI(int mileId)
    {
        isActive_ = milestone_.Id == mileId;
        showRewardImage();
        updateButtonState();
        CheckAndAnimate();
        checkAndShowRedDot();
    }

    protected abstract void showRewardImage();
    /// <summary>Shows whether the milestone is chosen.</summary>
    protected abstract void CheckAndAnimate();

    private void updateButtonState()
    {
        buttonState_ = QuestController.Instance.GetEventData().GetMilestoneState(milestone_);
        var (isDone, isCurrent) = (milestone_.HasCompletedAllTasks, buttonState_ == MilestoneState.CURRENT);
        ShowOne(isDone, isCurrent, GreenLayer, BlueLayer, DisabledLayer);
        UpdateBarState(isDone, isCurrent);
    }

    private void UpdateBarState(bool isDone, bool isCurrent) => ShowOne(isDone, isCurrent, CompletedBar, CurrentBar, EmptyBar);

    protected static void ShowOne(bool isDone, bool isCurrent, SceneObject done, SceneObject current, SceneObject later)
    {
        done.SetActive(isDone);
        current.SetActive(!isDone && isCurrent);
        later.SetActive(!isDone && !isCurrent);
    }

    /// <summary>Marks the milestone when its reward waits, and another one is chosen.</summary>
    private void checkAndShowRedDot() => RedDot1.SetActive(milestone_.CanShowRedDot && !isActive_);

    private void PlaySound() =>
        SoundManager.Instance.PlaySound(buttonState_ is MilestoneState.LOCKED or MilestoneState.NOT_COMPLETED ? SOUNDS.EVENT_MILESTONE_LOCKED : SOUNDS.CLICK_1,
            SOUNDPOOL.COMMON);

    protected void onButtonClicked()
    {
        PlaySound();
        mileStoneChangeAction?.Invoke(milestone_.Id);
    }
}
