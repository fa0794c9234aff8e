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
    private bool isFinalLayer_;

    public Action<int>? Pressed { get; set; }

    protected override void OnCreated() => RewardCard.defaultAction_ = onButtonClicked;

    /// <param name="milestone">Its own.</param>
    /// <param name="isFinalLayer">The one with the greatest reward.</param>
    public void initChildren(EventMilestone milestone, bool isFinalLayer)
    {
        (milestone_, isFinalLayer_) = (milestone, isFinalLayer);
        dayIndicatorText.Text = $"{milestone.Id}";
    }

    /// <param name="mileId">The milestone that is chosen.</param>
    public void UpdateUI(int mileId)
    {
        RewardCard.init(milestone_, QuestPart.FreeTier, isFinalLayer_);
        EventPopupCard2.UpdateBarState(milestone_, ScalableLayer, CompletedBar);
        CheckAndAnimate(mileId);
    }

    private void CheckAndAnimate(int mileId) => ScalableLayer.Frame.Scale(milestone_.Id == mileId ? Grown : 1, ScaleTime).CompleteWhenStopped();

    private void onButtonClicked() => Pressed?.Invoke(milestone_.Id);
}
