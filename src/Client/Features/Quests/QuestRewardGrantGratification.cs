using System.Collections;

namespace Duzu;

/// <summary>Collects a quest's rewards, for a task or for a whole milestone, and shows them.</summary>
public static class QuestRewardGrantGratification
{
    private static QuestController Quest => QuestController.Instance;

    public static async Task CollectTask(Button button, Frame? from, EventMilestone milestone, EventTask task)
    {
        var quest = Quest.GetEventId();
        TW.StatsController.CountV2("button", 1, "events_task_collect", quest, $"{milestone.Id}", "", task.Id);
        if (!await Quest.CollectReward(button, $"{quest}_{milestone.Id}_{task.Id}", QuestPart.FreeTier, from, closes: false))
            UserController.Instance.FetchPlayerReceipt(false);
    }

    public static async Task CollectMilestone(Button button, string eventId, int milestoneId, string tier, bool isLast, bool closes = true)
    {
        if (!await Quest.CollectReward(button, $"{eventId}_{milestoneId}_{QuestPart.MilestoneReward}", tier, closes: closes)) return;
        SoundManager.Instance.PlaySound(SOUNDS.EVENT_UNLOCK_NEW_MILESTONE, SOUNDPOOL.COMMON);
        // Whoever has come to the end without it sees, back in the lobby, what the pass still brings.
        if (isLast && Quest.GetEventId() == eventId && Quest.CanBuyEventPass) Quest.StartRoutine(OfferPass());
    }

    private static IEnumerator OfferPass()
    {
        yield return Wait.Until(() => SceneController.Instance.IsLobbyLoaded() && PopupController.Instance.NoPopupToBeShown());
        Quest.ShowPromoPopup("auto_pop_milestone7_complete");
    }
}
