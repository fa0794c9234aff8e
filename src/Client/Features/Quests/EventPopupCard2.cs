namespace Duzu;

/// <summary>A milestone of the ladder: its number on the way, and what it brings for everybody and for the owners of the pass.</summary>
public sealed class EventPopupCard2 : Component
{
    [Bound] private EventRewardCard2 FreeCard = null!, PaidCard = null!;
    [Bound] private Picture Badge = null!;
    [Bound] private Label mileText = null!;
    [Bound] private SceneObject Selected = null!;
    [Bound] private Frame CompletedBar = null!;
    private int milestoneNum_;

    public Action<int>? mileStoneChangeAction { get; set; }

    protected override void OnCreated() => FreeCard.defaultAction_ = PaidCard.defaultAction_ = Choose;

    public void UpdateUI(EventMilestone milestone, int mileId)
    {
        milestoneNum_ = milestone.Id;
        var isFinalLayer = milestone == QuestController.Instance.GetEventData().GetFinalMilestoneData();
        FreeCard.init(milestone, QuestPart.FreeTier, isFinalLayer: false);
        PaidCard.init(milestone, QuestPart.PassTier, isFinalLayer);
        mileText.Text = $"{milestone.Id}";
        Selected.SetActive(milestone.Id == mileId);
        UpdateBarState(milestone, Badge, CompletedBar);
    }

    /// <summary>The way runs from the middle between two milestones to the next.</summary>
    internal static void UpdateBarState(EventMilestone milestone, Picture badge, Frame bar)
    {
        var state = QuestController.Instance.GetEventData().GetMilestoneState(milestone);
        badge.Art = state switch { MilestoneState.COMPLETED => "Art/tier-reached", MilestoneState.CURRENT => "Art/tier-now", _ => "Art/tier-next" };
        var part = state == MilestoneState.COMPLETED ? 1 : !milestone.IsAvailable ? 0 : .5f;
        bar.Object.SetActive(part > 0);
        bar.AnchorMax = bar.AnchorMax with { X = part };
    }

    public void PlayerEventPassUnlockAnimation(float delay) => PaidCard.PlayUnLockAnimationOnce(delay);

    private void Choose() => mileStoneChangeAction?.Invoke(milestoneNum_);
}
