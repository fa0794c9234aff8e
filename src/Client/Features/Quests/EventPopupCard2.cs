namespace Duzu;

/// <summary>A milestone of the ladder: its number on the way, and what it brings for everybody and for the owners of the pass.</summary>
public sealed class EventPopupCard2 : Component
{
    [Bound] private EventRewardCard2 FreeCard = null!, PaidCard = null!;
    [Bound] private Picture ScalableLayer = null!;
    [Bound] private Label mileText = null!;
    [Bound] private SceneObject Selected = null!;
    [Bound] private Frame CompletedBar = null!;
    private EventMilestone milestone_ = null!;
    private bool isFinalLayer_;

    public Action<int>? mileStoneChangeAction { get; set; }

    protected override void OnCreated() => FreeCard.defaultAction_ = PaidCard.defaultAction_ = onButtonClicked;

    /// <param name="milestone">Its own.</param>
    /// <param name="isFinalLayer">The one with the greatest reward.</param>
    public void initChildren(EventMilestone milestone, bool isFinalLayer)
    {
        (milestone_, isFinalLayer_) = (milestone, isFinalLayer);
        mileText.Text = $"{milestone.Id}";
    }

    /// <param name="mileId">The milestone that is chosen.</param>
    public void UpdateUI(int mileId)
    {
        showRewardImage();
        Selected.SetActive(milestone_.Id == mileId);
        UpdateBarState(milestone_, ScalableLayer, CompletedBar);
    }

    private void showRewardImage()
    {
        FreeCard.init(milestone_, QuestPart.FreeTier, isFinalLayer: false);
        PaidCard.init(milestone_, QuestPart.PassTier, isFinalLayer_);
    }

    /// <summary>The way runs from the middle between two milestones to the next.</summary>
    internal static void UpdateBarState(EventMilestone milestone, Picture badge, Frame bar)
    {
        var (isDone, isCurrent) = (milestone.HasCompletedAllTasks, QuestController.Instance.GetEventData().GetMilestoneState(milestone) == MilestoneState.CURRENT);
        badge.Art = isDone ? "Art/tier-reached" : isCurrent ? "Art/tier-now" : "Art/tier-next";
        var part = isDone ? 1 : !milestone.IsAvailable ? 0 : .5f;
        bar.Object.SetActive(part > 0);
        bar.AnchorMax = bar.AnchorMax with { X = part };
    }

    public void SetLocked() => PaidCard.SetLockState();
    public void PlayerEventPassUnlockAnimation(float delay) => PaidCard.PlayUnLockAnimationOnce(delay);

    private void onButtonClicked() => mileStoneChangeAction?.Invoke(milestone_.Id);
}
