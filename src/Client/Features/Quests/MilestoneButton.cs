namespace Duzu;

/// <summary>A milestone of a quest without a pass, and what it brings.</summary>
public sealed class MilestoneButton : Component
{
    private const float ScaleTime = .3f, Grown = 1.6f;

    [Bound] private EventRewardCard2 RewardCard = null!;
    [Bound] private Picture ScalableLayer = null!;
    [Bound] private Label dayIndicatorText = null!;
    [Bound] private Frame CompletedBar = null!;
    private EventMilestone milestone_ = null!;

    public Action<int>? Pressed { get; set; }

    protected override void OnCreated() => RewardCard.defaultAction_ = OnPressed;

    /// <param name="milestone">Its own.</param>
    /// <param name="mileId">The one that is chosen.</param>
    public void UpdateUI(EventMilestone milestone, int mileId)
    {
        milestone_ = milestone;
        dayIndicatorText.Text = $"{milestone.Id}";
        RewardCard.init(milestone, QuestPart.FreeTier, isFinalLayer: milestone == QuestController.Instance.GetEventData().GetFinalMilestoneData());
        EventPopupCard2.UpdateBarState(milestone, ScalableLayer, CompletedBar);
        ScalableLayer.Frame.Scale(milestone.Id == mileId ? Grown : 1, ScaleTime).CompleteWhenStopped();
    }

    private void OnPressed() => Pressed?.Invoke(milestone_.Id);
}
