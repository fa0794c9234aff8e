namespace Duzu;

public static partial class RewardSources
{
    /// <summary>A stage of this quest that the player hasn't cleared yet brings it.</summary>
    public static readonly bool Quest = Add(DuzuFeature.QUEST_EVENT, (type, id) =>
        QuestController.Instance is var quests && quests.GetEventState() == QuestEventState.EVENT_STARTED
        && Array.Exists(quests.Event.milestones, stage => !stage.hasCollected && Holds(stage.reward, type, id) || !stage.hasCollectedPass && Holds(stage.passReward, type, id))
            ? new("Art/quest-scroll", quests.Event.name, ActionShowPopup.Create(POPUPS.QUEST_POPUP).RunAction) : null);
}
