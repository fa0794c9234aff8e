/*
 * Registers a check through Add that tells whether the running quest can still bring a given
 * reward. For each uncollected stage it looks at the free rewards, and at the pass rewards only if
 * the player is eligible, then gives null or a source that opens the quest popup.
 */
namespace Duzu;

public static partial class RewardSources
{
    /// <summary>A stage of this quest that the player hasn't cleared yet brings it.</summary>
    public static readonly bool Quest = Add(DuzuFeature.QUEST_EVENT, (type, id) =>
        QuestController.Instance is var quests && quests.Is(QuestEventState.EVENT_STARTED)
        && quests.GetEventData().Milestones.Any(stage => !stage.HasCollectedRewards && Has(stage.GetRewards(QuestPart.FreeTier), type, id) || quests.IsEligibleForEventPass && !stage.HasCollectedPremiumReward && Has(stage.GetRewards(QuestPart.PassTier), type, id))
            ? new("Art/quest-scroll", quests.GetEventData().Config.Name, ActionShowQuestPopup.Create("inventory").RunAction) : null);

    /// <summary>
    /// Type and id must both match; an empty list gives false.
    /// </summary>
    private static bool Has(IEnumerable<TokkaraPassReward> rewards, TokkaraPassReward.RewardType type, string id) => rewards.Any(item => item.type == type && item.GetId() == id);
}
