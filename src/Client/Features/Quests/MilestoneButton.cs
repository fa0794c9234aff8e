namespace Duzu;

/// <summary>The card of a milestone in a quest without a pass, and what it brings.</summary>
public sealed class MilestoneButton : EventPopupCardBase
{
    private const float Grown = 1.6f;

    [Bound] private EventRewardCard2 RewardCard = null!;

    protected override void OnCreated() => RewardCard.defaultAction_ = onButtonClicked;

    protected override void showRewardImage() => RewardCard.init(milestone_, QuestPart.FreeTier, isFinalLayer_);
    protected override void CheckAndAnimate() => ScalableLayer.Scale(isActive_ ? Grown : 1, ScaleTime).CompleteWhenStopped();
}
