namespace Duzu;

/// <summary>How a quest's rewards come to the player: that of a task at once, all of a milestone together in a popup.</summary>
public static class QuestRewardGrantGratification
{
    private static QuestController Quest => QuestController.Instance;

    public static async Task CollectTask(Button button, Frame? from, int milestone, int task)
    {
        TW.StatsController.CountV2("button", 1, "events_task_collect", Quest.Event.id, $"{milestone}", "", $"{task}");
        if (!await Collect(button, milestone, task, from, closes: false)) await Quest.Refresh();
    }

    public static void CollectMilestone(int milestone)
    {
        TW.StatsController.CountV2("button", 1, "events_milestone_reward", Quest.Event.id, $"{milestone}");
        var (rewards, number) = (Quest.Event.milestones[milestone - 1].UncollectedRewards, new Dictionary<string, string> { ["NUM"] = $"{milestone}" });
        ActionShowUncollectedRewardPopup.Create(rewards.SelectMany(TokkaraPassReward.DeserializeBulk), new() { descriptionToken = "QUEST_MILESTONE_DONE", descriptionArgs = number },
            async button =>
            {
                if (await Collect(button, milestone, 0) && milestone == Quest.Event.milestones.Length && !Quest.Event.hasPass) OfferPass();
            }).RunAction();
    }

    /// <summary>Whoever has come to the end without it sees, back in the lobby, what the pass still brings.</summary>
    private static void OfferPass() =>
        ActionController.Instance.RunActionOnCondition(ActionShowPopup.Create(POPUPS.QUEST_PASS_PROMO), () => SceneController.Instance.IsLobbyLoaded() && PopupController.Instance.NoPopupToBeShown());

    private static async Task<bool> Collect(Button button, int milestone, int task, Frame? from = null, bool closes = true)
    {
        var request = new CollectQuestReward { event_id = Quest.Event.id, mile_id = milestone, task_id = task };
        if (await InGameRewardCollectionController.Instance.Collect<QuestAnswer>("quest", button, "/user/collectQuestReward", request, from, closes) is not { } answer) return false;
        Quest.Take(answer.quest);
        return true;
    }
}
