/*
 * Checks the client's daily challenge against documented server answers, picked by the name that
 * the base class is given. One test only parses those answers and lists what the client's types
 * would drop. The others tap through the window, or call controllers directly, and wait for
 * DailyChallengeController's Data to follow. Before the tap that sends a call, a test can replace
 * its answer by setting said or nodded for the path.
 */
namespace Duzu.Tests;

public sealed class DailyChallengeDocumentTests() : DocumentedLobby("DailyChallenge")
{
    private static DailyChallengeController Challenge => DailyChallengeController.Instance;

    [Fact]
    public void Nothing_that_servers_say_is_lost()
    {
        // Lost names what T has no place for. The pattern below is anchored only at its start, so
        // whatever lies beneath duzuBets or newRewards is let through as well.
        static IEnumerable<string> Of<T>(string path) where T : new() => Documents.Calls("DailyChallenge", path).Answers.SelectMany(Documents.Lost<T>);
        // Bets belong to all receipts, and rewards to those who show them.
        Assert.All<string>([.. Of<DailyChallengeWithReceipt>("/user/getDailyChallengeData"),
            .. Of<DailyChallengeTaskReward>("/user/collectDailyChallengeTaskReward"),
            .. Of<MilestoneReward>("/user/collectDailyChallengeMilestone"), .. Of<DailyChallengeNewTask>("/user/assignNewDailyChallengeTask")],
            lost => Assert.Matches("^(duzuBets|newRewards)", lost));
        Assert.Empty(Documents.Lost<DailyChallengeRefreshData>(Documents.Calls("DailyChallenge", "/user/refreshRewardsConfig").Answers[0]["dailyChallengeData"]));
    }

    [Fact]
    public void For_an_answer_without_a_word_nothing_is_taken_from_its_place()
    {
        DuzuCache.dailyChallengeInfoShown = true;
        nodded = "/user/collectDailyChallengeTaskReward";
        Tap("daily_challenge");
        Tap("collectBtn");
        // The message marks the moment when the empty answer has been dealt with. Checked earlier,
        // the three tasks would still be there in any case.
        Await(() => play.Texts.Contains(LanguageManager.Instance.GetText("SOMETHING_WENT_WRONG")));
        // A receipt's progress is newer.
        Assert.Equal((3, true), (Challenge.Data.tasks.Length, Challenge.Data.milestone.milestoneProgress[0] is 14 or 40));
    }

    [Fact]
    public void A_day_is_played_as_servers_tell_it()
    {
        DuzuCache.dailyChallengeInfoShown = true;
        Tap("daily_challenge");
        // Assert.Subset takes the superset first: the window may show more, but these texts must
        // be among it.
        Assert.Subset(play.Texts.ToHashSet(), new HashSet<string> { "Stage 3", "14/40", "2,500", "Capture 5 pawns", "300", "Watch 3 videos" });
        Tap("collectBtn");
        Await(() => play.Texts.Contains("22/40") && UserController.Instance.User!.Coins == 48550);
        // The next one costs cash.
        Await(() => play.Find("nextChallengeLayerState") != null);
        Tap("nextChallengeLayerState");
        Tap("cashLayerObj");
        Await(() => play.Texts.Contains("Play 4 games"));
        UserController.Instance.FetchPlayerReceipt(false);
        // The receipt's progress is newer than its tasks.
        Await(() => Challenge.Data.tasks.Select(task => task.Progress).SequenceEqual([2, 5, 2]));
        play.Tap("milestoneCollectBtn");
        // The first chest needed 40 stars, so 55 can only come from the one that follows it.
        Await(() => Challenge.Data.milestone.Needed == 55);
        Assert.Empty(Differences);
    }

    [Fact]
    public void A_task_is_done_when_all_that_it_takes_is_and_one_without_a_word_of_it_isnt()
    {
        (int, int, bool) Shown(params int[] told) => Challenge.CreateDailyTaskStatusData(new() { taskProgress = told }) is var task
            ? (task.CurrentProgress, task.TargetProgress, task.IsCompleted) : default;
        // A missing pair and a target of 0 both become 0 of 1, so an empty task never counts as
        // done. Progress beyond the target is cut: 7 of 5 is shown as 5 of 5.
        Assert.Equal([(0, 1, false), (0, 1, false), (5, 5, true), (2, 5, false)], [Shown(), Shown(0, 0), Shown(7, 5), Shown(2, 5)]);
    }

    [Fact]
    public void Guests_are_offered_a_link_for_a_task_with_friends_while_it_brings_something()
    {
        bool LeadsTo(int popup)
        {
            ChallengeRoute.Follow("onlineGameStartPopUp.generic.friend", 0, mayInterrupt: false);
            stage.Advance(1);
            return PopupController.Instance.Foremost == PopupController.Instance.GetPopup(popup, true);
        }
        Assert.True(LeadsTo(POPUPS.GET_CONNECTED_POPUP));
        PopupController.Instance.HidePopup(POPUPS.GET_CONNECTED_POPUP);
        // Once the link's reward has been given, the same route has to lead to the game's own
        // popup.
        LoginAccountController.Instance.Take(new() { rewardedProviders = [LoginAccountProviders.Facebook] });
        Assert.True(LeadsTo(OnlineGameStartPopupResolver.GetPopupHash()));
    }

    [Fact]
    public void The_next_chest_may_be_told_beside_the_days_times()
    {
        DuzuCache.dailyChallengeInfoShown = true;
        UserController.Instance.FetchPlayerReceipt(false);
        Await(() => Challenge.Data.milestone.collect);
        Tap("daily_challenge");
        // Splits the next chest over two places: its progress stands beside dailyChallengeData,
        // its level and reward id inside. Waiting for 55 proves that the first was read, the
        // comparison after it the second.
        said["/user/collectDailyChallengeMilestone"] = """
            { "milestone": { "milestoneProgress": [0, 55] },
              "dailyChallengeData": { "milestone": { "milestoneLevel": 3, "milestoneRewardId": "dc_tier_4" } } }
            """;
        Tap("milestoneCollectBtn");
        Await(() => Challenge.Data.milestone.Needed == 55);
        Assert.Equal((3, "dc_tier_4"), (Challenge.Data.milestone.milestoneLevel, Challenge.Data.milestone.milestoneRewardId));
    }
}
