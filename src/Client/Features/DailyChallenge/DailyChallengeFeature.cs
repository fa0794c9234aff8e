/*
 * Joins the day's challenges to the rest of the client, while DailyChallengeController keeps their
 * state. Rows takes in whole days and steps told at the table, and describes the lobby cards and
 * the quests beside a game. The overrides pass on new rewards and progress from other answers, and
 * offer a card after a game. Cards and quests open the popup through ShowDailyChallengePopup,
 * which notes the source first.
 */
using System.Collections;

namespace Duzu;

public sealed class DailyChallengeFeature : Feature
{
    private const string Picture = "Art/daily-challenge", Title = "DAILY_CHALLENGES_TOKEN";

    private static DailyChallengeController Challenge => DailyChallengeController.Instance;

    /// <summary>
    /// At most one of the three lobby entries is there: the locked one needs a day without data,
    /// the other two need data and differ by IsDone. Conditions and texts are lambdas, so they read
    /// the controller's present Data even after a new day has replaced it.
    /// </summary>
    public override IEnumerable<object> Rows =>
    [
        new Told<DailyChallengeData>("dailyChallengeData", data => Challenge.OnDailyChallengeResponse(data)) { Needs = "tasks" },
        new Hears<ChallengeNews>(OnProgress),
        new AtTable<TaskProgressNotificationPacket>(news =>
        {
            // The packet names the player whose steps it tells, and only one's own count here. The
            // steps are added to the progress, they aren't totals.
            if (news.pid == UserController.GetCurrentUser()?.Pid && news.Progress.dailyChallengeProgress is { } added)
                Challenge.OnInGameTaskProgressionReceived(added);
        }),
        new EventHubUI
        {
            Name = "daily_challenge", Place = LobbyPlace.Event, Priority = 10, Colour = "teal", FeatureSprite = Picture, TitleText = Title,
            IsThere = () => Challenge.ShouldShowInEventHub && !Challenge.IsDone, Badge = () => Challenge.ReadyCount,
            CanShowRedDot = () => DuzuCache.dailyChallengeRedDot, SecondsLeft = () => Challenge.GetRefreshEndTime(), OnCardClick = OpenFromCard,
            Feature = DuzuFeature.DAILY_CHALLENGE,
            GetCardProgress = () => Challenge.GetEventHubCardProgress(),
            News = () => Challenge.Data.tasks.All(task => task.Progress == 0)
                // The computed end of the day varies by a second. Rounded, it gives one name for the whole day.
                ? new($"daily_challenge_{(Utils.SecondsNow() + Challenge.GetRefreshEndTime() + TIME_IN_SECONDS.DAY / 2) / TIME_IN_SECONDS.DAY}", "DAILY_NEWS")
                : null,
        },
        // When all of today is done, the card leaves its place to others.
        new EventHubUI
        {
            Name = "daily_challenge_done", Place = LobbyPlace.Hub, FeatureSprite = Picture, TitleText = Title,
            IsThere = () => Challenge.ShouldShowInEventHub && Challenge.IsDone, OnCardClick = OpenFromCard,
            Note = () => LanguageManager.Instance.GetText("DAILY_NEW_IN", ("TIME", Utils.FormatOneTime(Challenge.GetRefreshEndTime()))),
        },
        LobbyEntries.Locked("daily_challenge", Picture, Title, () => Challenge.Data.unlockLevel, () => Challenge.IsLocked),
        new InGameEvent
        {
            Name = "daily_challenge", IsDaily = true, Picture = () => Picture, Header = () => LanguageManager.Instance.GetText(Title), Priority = 3,
            IsThere = () => Challenge.ShouldShowInGameScene && !BoardIntroItemController.Instance.IsDailyChallengeSafeTileEntrancePending(),
            Tasks = () => Challenge.Data.tasks.OrderByDescending(task => task.showInGameHud).Select(Challenge.CreateDailyTaskStatusData),
            Open = () => ShowDailyChallengePopup(DailyChallengeController.PopupSourceGameScene),
        },
    ];

    /// <summary>
    /// The hub popup being open decides only the source that is tracked; both sources open the full
    /// popup.
    /// </summary>
    private static void OpenFromCard() =>
        ShowDailyChallengePopup(PopupController.Instance.IsActive(POPUPS.Hash("EventHubPopup"))
            ? DailyChallengeController.PopupSourceEventHub
            : DailyChallengeController.PopupSourceLobby);

    /// <summary>
    /// The source is set before the popup runs, since the popup reads it for tracking as it opens.
    /// A game scene gets the mini popup.
    /// </summary>
    internal static void ShowDailyChallengePopup(string source)
    {
        TW.StatsController.CountV2("button", 1, "daily_challenge", "open");
        Challenge.SetPopupTrackingSource(source);
        ActionShowPopup.Create(source == DailyChallengeController.PopupSourceGameScene ? POPUPS.DAILY_CHALLENGE_POPUP_MINI : POPUPS.DAILY_CHALLENGE_POPUP)
            .RunAction();
    }

    /// <summary>
    /// Without a user the comparison with null gives false, so no dot is set. Opening the popup
    /// clears the dot, too.
    /// </summary>
    public override void OnSettled(UserGetResponse answer) =>
        DuzuCache.dailyChallengeRedDot = UserController.GetCurrentUser()?.Level < Challenge.Data.unlockLevel;

    /// <summary>
    /// Changes the rewards of the present tasks in place; their progress stays.
    /// </summary>
    public override void OnRefreshedRewards(RefreshRewardsResponse answer)
    {
        if (answer.Part<DailyChallengeRefresh>().dailyChallengeData is { } refresh) Challenge.MergeRefreshRewardData(refresh);
    }

    /// <summary>
    /// These entries carry totals, unlike the steps from the table, so they take the controller's
    /// other path, which during a game keeps the higher progress.
    /// </summary>
    public override void OnTaskProgress(TaskProgress progress)
    {
        if (progress.dailyChallenge is { } told) Challenge.OnTaskProgressionReceived(told);
    }

    /// <summary>
    /// The news tells a total, but the controller adds steps, so the difference is passed: 5 told
    /// while the task stands at 3 gives 2. News that comes twice gives 0, and older news less than
    /// 0, which the controller skips. News for another task than the one in that place is dropped.
    /// </summary>
    private static void OnProgress(ChallengeNews news)
    {
        if (Challenge.Data.tasks.ElementAtOrDefault(news.bucket_id) is { } task && task.taskID == news.task_id)
            Challenge.OnInGameTaskProgressionReceived(new Dictionary<int, int> { [news.task_id] = news.progress - task.Progress });
    }

    /// <summary>
    /// Hands over the present Data, so that the routine can tell when another day object has taken
    /// its place.
    /// </summary>
    public override IEnumerator? Show(FinishedGame game) =>
        Challenge.ShouldShowResultPopupEvent && !GameController.Instance.IsOffline() ? ShowChallenge(game, Challenge.Data) : null;

    /// <summary>
    /// Compares references: only a whole new answer replaces Data, while progress and reward
    /// updates change the same object and don't end this wait.
    /// </summary>
    private static IEnumerator ShowChallenge(FinishedGame game, DailyChallengeData before)
    {
        // What a game counts as a whole comes with the receipt.
        yield return game.Until(() => Challenge.Data != before);
        // Ready tasks come first, then those with the largest share done: 4 of 5 goes before 6 of
        // 10. Without the cast, whole-number division would make both 0.
        var added = Challenge.AddedByGame.OrderByDescending(added => added.Task.IsReady)
            .ThenByDescending(added => (float)added.Task.Progress / added.Task.Target).FirstOrDefault();
        // When the game has brought no task further, FirstOrDefault gives a pair without a task,
        // and no card is offered.
        if (added.Task is { } task)
            game.Offer(new(task.IsReady ? 10 : 30, "Widgets/DailyResultCard", card => card.GetComponent<DailyResultCard>()!.Show(task, added.Added)));
    }
}

public static partial class ExperimentNames
{
    /// <summary>The experiment with a new day: until the new tasks have come, 2 hides the cards of all tasks, 3 only those of completed ones.</summary>
    public const string DUZU_DAILY_CHALLENGES = "duzu_daily_challenges";
    /// <summary>The experiment with clips: above 1 they bring tasks further.</summary>
    public const string DUZU_ADS_DAILY_CHALLENGES = "duzu_ads_daily_challenges";
}
