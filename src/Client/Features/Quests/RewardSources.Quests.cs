namespace Duzu;

public static partial class RewardSources
{
    /// <summary>A stage of this quest that the player hasn't cleared yet brings it.</summary>
    public static readonly bool Quest = Add(DuzuFeature.QUEST_EVENT, (type, id) =>
        QuestController.Instance is var quests && quests.Is(QuestEventState.EVENT_STARTED)
        && quests.Event.Milestones.Any(stage => !stage.Reward.HasCollected && Has(stage.Reward, type, id) || quests.IsEligibleForEventPass && !stage.PassReward.HasCollected && Has(stage.PassReward, type, id))
            ? new("Art/quest-scroll", quests.Event.Config.name, ActionShowQuestPopup.Create("inventory").RunAction) : null);

    private static bool Has(QuestReward reward, TokkaraPassReward.RewardType type, string id) => reward.Items.Any(item => item.type == type && item.GetId() == id);
}
