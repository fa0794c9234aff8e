/*
 * Lets the player pay cash to skip a task or open a milestone, or watch a clip instead. Both
 * payments go through Ask, which checks the balance and asks for consent, and then through Skip,
 * which calls the server and hands the new quest to the controller. The clip takes no cash and
 * ends in a refresh.
 */
using System.Collections;

namespace Duzu;

/// <summary>What goes faster in a quest: cash completes a task or opens a milestone, a clip brings it closer.</summary>
public static class QuestSkips
{
    private const string Clips = "event_early_unlock";

    private static QuestController Quest => QuestController.Instance;
    private static AdsController Ads => AdsController.Instance;

    public static bool HasClip => Ads.IsVideoAvailable(Clips);
    /// <summary>
    /// FormatOneTime takes seconds, so a placement of 30 minutes passes 1800.
    /// </summary>
    public static string ClipText => "−" + Utils.FormatOneTime(60 * Ads.GetPlacement(Clips).minutes);

    public static void SkipTask(int milestone, int task, int cash) => Ask("QUEST_SKIP_TITLE", "QUEST_SKIP_TEXT", "/user/skipQuestTask", new() { mile_id = milestone, task_id = task, cash = cash });
    public static void OpenMilestone(int milestone, int cash) => Ask("QUEST_OPEN_TITLE", "QUEST_OPEN_TEXT", "/user/skipEventMilestone", new() { mile_id = milestone, cash = cash });

    private static void Ask(string title, string text, string path, SkipInQuest request)
    {
        SoundManager.Instance.PlayClickSound();
        if (UserController.Instance.IsInsufficientCurrency("cash", request.cash))
        {
            ActionShowInsufficientFundsPopup.Create("cash", request.cash, false, "event_skip").RunAction();
            return;
        }
        // Fixed before the question appears, so a later consent still pays for the event that was
        // asked about.
        request.event_id = Quest.Event.id;
        TW.StatsController.CountV2("popup", 1, "skip_popup", request.event_id, $"{request.mile_id}", "", $"{request.task_id}");
        // Nothing is sent until the primary button is pressed.
        ActionShowGenericPopup.Create(title, text, () => Log.Watch(Skip(path, request)), primaryButtonText: "QUEST_PAY", secondaryButtonText: "PASS_NOT_NOW", twoButtons: true,
            bodyArgs: new() { ["NUM"] = $"<sprite name=\"cash\"> {request.cash}" }).RunAction();
    }

    private static async Task Skip(string path, SkipInQuest request)
    {
        TW.StatsController.CountV2("button", 1, "confirm_skip", request.event_id, $"{request.mile_id}", "", $"{request.task_id}");
        var answer = await Server.Call<QuestAnswer>(path, request);
        if (answer.Success)
        {
            SoundManager.Instance.PlaySound(SOUNDS.EVENT_MILESTONE_REWARD_GRANT, SOUNDPOOL.COMMON);
            Quest.Take(answer.Payload!.quest);
            return;
        }
        Claim.Explain(answer.ErrorCode, answer.ErrorMessage);
        // A refusal can mean that the quest shown is out of date, so it is fetched again.
        await Quest.Refresh();
    }

    public static IEnumerator WatchClip()
    {
        Ads.ShowRewardedVideo(Clips);
        // Refreshes once the ad popup is no longer active, without asking whether the clip was
        // watched to its end.
        yield return Wait.Until(() => !PopupController.Instance.IsActive(POPUPS.HOUSE_AD_POPUP));
        Log.Watch(Quest.Refresh());
    }
}
