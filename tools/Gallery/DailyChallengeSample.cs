/*
 * Shows the popups around the daily challenges. The full and the small popup share one Fill, which
 * gives the controller a day's tasks before it opens the view. The swap and rules popups need none
 * of that and open without a signed-in player.
 */
namespace Gallery;

/// <summary>A day with one task collected, one that is ready, and one that is open.</summary>
internal class DailyChallengeSample : ISample
{
    private const long Hour = 3_600_000;

    public virtual string View => "Popups/Lobby/Dailychallenges/DailyChallengePopup";

    public void Fill(SceneObject view)
    {
        SamplePlayer.SignIn();
        DuzuCache.dailyChallengeInfoShown = true;
        // Times are in milliseconds. The milestoneRewardId must be a key of rewardDefinitions.
        // Progress stands at 7 of 10, and the ready task's taskMilestone of 3 is just what is
        // missing.
        DailyChallengeController.Instance.OnDailyChallengeResponse(new()
        {
            freeReplace = true, newCost = 6, newType = "cash", endTimeDiff = 9 * Hour, progressResetTimeDiff = 77 * Hour,
            milestone = new() { milestoneProgress = [7, 10], milestoneLevel = 2, milestoneRewardId = "chest" },
            rewardDefinitions = new()
            {
                ["chest"] = new() { reward = JSONNode.Parse("""{ "coins": 200, "chests": { "reward": { "SILVER": { "count": 1 } } } }""") },
            },
            tasks =
            [
                new()
                {
                    // Full progress together with isCompleted makes the collected task. The next
                    // one also has 4 of 4 but lacks the flag, so it is ready, and the last is open
                    // with 1 of 2.
                    taskID = 10, taskName = [SampleTask.Text(QuestDeed.Out, 4)], taskProgress = [4, 4], isCompleted = true, taskIconKey = "out",
                    taskMilestone = 2, taskReward = 30, taskRewardType = "coins",
                },
                new()
                {
                    taskID = 11, taskName = [SampleTask.Text(QuestDeed.Home, 4, RuleType.BOLT)], taskProgress = [4, 4], taskIconKey = "home", taskMilestone = 3,
                    taskReward = 60, taskRewardType = "coins",
                },
                new()
                {
                    taskID = 12, taskName = [SampleTask.Text(QuestDeed.Win, 2, table: GameType.TYPE_4p, bet: 250)], taskProgress = [1, 2], taskIconKey = "win",
                    taskMilestone = 5, taskReward = 100, taskRewardType = "coins", hasAds = true, cta = "onlineGameStartPopUp.4p",
                    ctaToken = "FOOTER_PLAY",
                },
            ],
        });
        view.GetComponent<DailyChallengePopup>()!.OnPopupEnable();
    }
}

/// <summary>
/// Only the path differs, so this view too must carry a DailyChallengePopup, which the inherited
/// Fill looks for.
/// </summary>
internal sealed class DailyChallengeMiniSample : DailyChallengeSample
{
    public override string View => "Popups/Lobby/Dailychallenges/DailyChallengePopupMini";
}

internal sealed class DailyChallengeSwapSample : ISample
{
    public string View => "Popups/Lobby/Dailychallenges/DCGenericPopUp";

    /// <summary>
    /// The price comes in as arguments, 6 cash, the same as newCost and newType in the day above.
    /// </summary>
    public void Fill(SceneObject view) => view.GetComponent<DailyChallengeGenericPopup>()!.Setup(isTaskReplace: true, isFree: false, 0, 6, "cash");
}

internal sealed class DailyChallengeRulesSample : ISample
{
    public string View => "Popups/Lobby/Dailychallenges/DCRulesPopup";
    public void Fill(SceneObject view) => view.GetComponent<DailyChallengeInfoPopup>()!.OnPopupEnable();
}
