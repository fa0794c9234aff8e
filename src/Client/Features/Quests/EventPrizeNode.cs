namespace Duzu;

/// <summary>What the last milestone brings, above the quest's name. Whoever sets out sees it jump there from the first tasks.</summary>
public sealed class EventPrizeNode : Component
{
    private const float JumpTime = 1, JumpHeight = 120, From = .4f;

    [Bound] private Picture dice = null!;

    public void SetEvent()
    {
        var prize = QuestController.Instance.GetFinalMilestoneRewardsForDisplay();
        dice.Object.SetActive(prize.Count > 0);
        if (prize.Count > 0) dice.Art = BundleItemCard.Heap(prize[0]) ?? RewardRendererHelper.GetRenderValues(prize[0]).Art;
    }

    public void JumpFrom(Frame place)
    {
        var to = dice.Frame.Position;
        (dice.Frame.Position, dice.Frame.Scale) = (place.ToWorld(place.Box.Center), new(From));
        new Sequence().Append(dice.Frame.Jump(to, JumpHeight, 1, JumpTime)).Join(dice.Frame.Scale(1, JumpTime).Ease(Ease.OutExpo)).CompleteWhenStopped();
    }

    private void OnDiceClicked()
    {
        TW.StatsController.CountV2("button", 1, "event_prize", QuestController.Instance.GetEventData().Id);
        QuestController.Instance.ShowPreviewForFinalReward();
    }
}
