namespace Duzu;

/// <summary>How a quest's rewards come to the player: that of a task at once, what all of a milestone bring in a popup.</summary>
public static class QuestRewardGrantGratification
{
    private static QuestController Quest => QuestController.Instance;

    public static async Task CollectTask(Button button, Frame? from, EventMilestone milestone, EventTask task)
    {
        TW.StatsController.CountV2("button", 1, "events_task_collect", Quest.Event.Id, $"{milestone.Id}", "", task.Id);
        if (!await Quest.CollectReward(button, $"{Quest.Event.Id}_{milestone.Id}_{task.Id}", QuestPart.FreeTier, from, closes: false)) UserController.Instance.FetchPlayerReceipt(false);
    }

    /// <summary>One track after the other.</summary>
    public static void CollectMilestone(EventMilestone milestone)
    {
        var (tier, reward) = milestone.ReadyRewards(Quest.CurrentOwnedTier).First();
        var (quest, isLast) = (Quest.Event.Id, milestone == Quest.Event.Milestones[^1]);
        TW.StatsController.CountV2("button", 1, tier == QuestPart.FreeTier ? "events_milestone_reward" : "event_pass_milestone_collect", quest, $"{milestone.Id}");
        ActionShowUncollectedRewardPopup.Create(reward.Items, new() { descriptionToken = "QUEST_MILESTONE_DONE", descriptionArgs = new() { ["NUM"] = $"{milestone.Id}" } }, async button =>
        {
            if (!await Quest.CollectReward(button, $"{quest}_{milestone.Id}_{QuestPart.MilestoneReward}", tier)) return;
            SoundManager.Instance.PlaySound(SOUNDS.EVENT_UNLOCK_NEW_MILESTONE, SOUNDPOOL.COMMON);
            if (isLast && Quest is { IsEligibleForEventPass: true, HasOwnedEventPass: false }) OfferPass();
        }).RunAction();
    }

    /// <summary>Whoever has come to the end without it sees, back in the lobby, what the pass still brings.</summary>
    private static void OfferPass() =>
        ActionController.Instance.RunActionOnCondition(ActionShowPopup.Create(POPUPS.QUEST_PASS_PROMO), () => SceneController.Instance.IsLobbyLoaded() && PopupController.Instance.NoPopupToBeShown());
}
