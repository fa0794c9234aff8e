/*
 * Ties the quest to the lobby, the table, the store and the server's answers. The quest's state
 * lives in QuestController; this class only routes to it and reads from it. Rows registers the
 * packet handlers and the places where the quest appears, while the overrides take in logins,
 * receipts, purchases and grants. Progress on a single task ends in CheckForViralUpdate whichever
 * way it arrives, and larger pieces of quest data go through the controller's set, update and
 * grant methods. After a game, ShowQuest waits for fresh quest data before it offers a card.
 */
using System.Collections;

namespace Duzu;

public sealed class QuestFeature : Feature
{
    /// <summary>
    /// Title is a text key, not a text: the hub card looks it up unless the quest uses static
    /// assets and so brings its own name.
    /// </summary>
    private const string Picture = "Art/quest-scroll", Title = "EVENTHUB_WEEKLY";

    private static QuestController Quest => QuestController.Instance;

    public override void OnLobby(LobbyComponent lobby)
    {
        if (Quest.IsQuestRunning()) TW.StatsController.CountV2("debug", 1, "quest_debug", "Button_instantiate", "Visible");
        else
        {
            var (id, lacks) = Quest.Missing;
            TW.StatsController.CountV2("debug", 1, "quest_debug", "no_asset", id, lacks);
        }
    }

    /// <summary>
    /// The lambdas read the controller when they are called, so the rows follow a change of quest
    /// without being rebuilt. Header and Tasks of the in-game entry use the current milestone
    /// without a null check and rely on its IsThere having been true. The reward source answers
    /// null unless the quest has started. It looks at the free and pass parts of a milestone
    /// separately: one whose free part is collected still offers its pass part, provided that the
    /// player is eligible for the pass.
    /// </summary>
    public override IEnumerable<object> Rows =>
    [
        new Hears<QuestTaskNews>(OnProgress),
        new AtTable<QuestNotificationPacket>(ProcessQuestNotification),
        new AtTable<CloseConnectionAckPacket>(ApplyQuestProgressFromCloseAck),
        new EventHubUI
        {
            Name = "quest", Place = LobbyPlace.Event, Priority = 10, Colour = "teal", FeatureSprite = Picture, TitleText = Title,
            Shines = () => QuestController.UnlockVariant == 3,
            Title = () => LanguageManager.Instance.GetText(Quest.GetEventData().Config.UseStaticAsset ? Quest.GetEventData().NameToken : Title),
            Feature = DuzuFeature.QUEST_EVENT,
            IsThere = () => Quest.IsQuestRunning() && !Quest.ShouldHideCurrentStarterQuestEventHubCard(),
            Badge = () => Quest.ReadyCount, CanShowRedDot = () => Quest.Is(QuestEventState.SHOW_FIRST_UNLOCK) && QuestController.UnlockVariant == 3,
            SecondsLeft = () => Quest.SecondsLeft, Face = FindFinalReward, GetCardProgress = () => Quest.GetEventData().MileStoneProgress(), Note = TellTime,
            News = TellNews, GetTaskMetaOnCard = () => Quest.GetEventHubTaskMeta(), OnCardClick = () => Quest.onEventButtonClicked(),
        },
        LobbyEntries.Locked("quest", Picture, Title, () => Quest.GetEventData().LevelToUnlock, () => Quest.Is(QuestEventState.NOT_ELIGIBLE),
            () => Quest.onEventButtonClicked()),
        new InGameEvent
        {
            Name = "quest", Picture = () => Picture, Colour = "berry", Priority = 2,
            IsThere = () => Quest.Is(QuestEventState.EVENT_STARTED) && Quest.IsInGameSurfacingAllowed && Quest.GetEventData().GetCurrentMilestone() != null,
            Header = () => LanguageManager.Instance.GetText("QUEST_DAY_PROGRESS_TOKEN",
                ("CURRENT", $"{Quest.GetEventData().GetCurrentMilestone()!.Id}"), ("TOTAL", $"{Quest.GetEventData().Milestones.Count}")),
            Tasks = () => Quest.GetEventData().GetCurrentMilestone()!.TasksData.Where(task => task.ShowInGameHud).Select(QuestController.StatusOf),
            Open = () => ActionShowQuestPopup.Create("gamescene").RunAction(),
        },
        new StoreSection
        {
            Name = "event_pass", Tab = StoreSectionType.Coins, Order = 2, View = "Widgets/EventPassStoreCard", Height = 276,
            IsAtTheTable = true, IsThere = () => Quest.ShouldShowEventPassPurchase(),
        },
        // Items can be won with the milestones that the player hasn't cleared yet.
        new GivesRewards(DuzuFeature.QUEST_EVENT, (type, id) =>
            QuestController.Instance is var quests && quests.Is(QuestEventState.EVENT_STARTED)
                ? RewardSources.Among(quests.GetEventData().Milestones.SelectMany(stage =>
                    (stage.HasCollectedRewards ? [] : stage.GetRewards(QuestPart.FreeTier))
                        .Concat(!quests.IsEligibleForEventPass || stage.HasCollectedPremiumReward ? [] : stage.GetRewards(QuestPart.PassTier))), type, id,
                    new("Art/quest-scroll", quests.GetEventData().NameToken, ActionShowQuestPopup.Create(RewardSources.FromItem(type, id)).RunAction))
                : null),
    ];

    /// <summary>
    /// Takes the first that exists: the quest's own button art, the art of the first final reward,
    /// the general picture. Null and empty both fall through to the next.
    /// </summary>
    private static string FindFinalReward() =>
        Quest.Assets.LobbyButton is { Length: > 0 } own ? own
        : Quest.GetFinalMilestoneRewardsForDisplay() is [var first, ..] ? RewardRendererHelper.GetRenderValues(first).Art : Picture;

    /// <summary>
    /// For a quest still to come the time is wrapped in a start text; otherwise it stands alone as
    /// the time left.
    /// </summary>
    private static string TellTime() => Quest.IsFutureEventValid()
        ? LanguageManager.Instance.GetText("START_TIMER_TOKEN", ("NUM", LobbyCard.TimeText(Quest.SecondsLeft)))
        : LobbyCard.TimeText(Quest.SecondsLeft);

    /// <summary>The quest's news, each of which is said once: a new quest, rewards that wait, a milestone that has opened.</summary>
    private static LobbyNews? TellNews()
    {
        var (id, milestone) = (Quest.GetEventId(), Quest.GetEventData().GetCurrentMilestone()?.Id);
        // The first match wins, so waiting rewards are told before an opened milestone. The keys
        // hold the quest and, for the last two, the milestone: quest "q7" at milestone 3 gives
        // "quest_q7_ready_3", which differs from the key for milestone 4. Each OnShowAction saves
        // that its own kind was shown.
        return Quest.CanShowQuestLiveSlide()
            ? new LobbyNews($"quest_{id}", "QUEST_NEWS") { SecondsLeft = () => Quest.SecondsLeft, OnShowAction = Quest.SaveLiveSlideShown }
            : Quest.CanShowTaskTray()
                ? new EventHubTaskTryMeta($"quest_{id}_ready_{milestone}", "REWARDS_WAITING_TOKEN") { OnShowAction = Quest.SaveMileStoneTaskShown }
            : Quest.CanShowDayWiseSlider()
                ? new EventHubTaskTryMeta($"quest_{id}_open_{milestone}", "EVENTHUB_DAYS_AVAILABLE")
                {
                    buttonCta = "EVENTHUB_LETS_GO", Args = new() { ["NUMS"] = $"{milestone}" }, OnShowAction = Quest.SaveMileStoneShown,
                }
            : null;
    }

    private static void ProcessQuestNotification(QuestNotificationPacket news)
    {
        // A notification without a Pid counts as meant for this player. With no current user, only
        // such a one gets through.
        if (news.Pid.Length == 0 || news.Pid == UserController.GetCurrentUser()?.Pid) Quest.CheckForViralUpdate(news.TaskId, news.TaskProgress);
    }

    private static void ApplyQuestProgressFromCloseAck(CloseConnectionAckPacket left)
    {
        // Takes only the entry of the current quest and flattens its lists of tasks. If the packet
        // has no progress, or none for this quest, the loop runs over nothing.
        foreach (var (task, progress) in left.QuestProgress?.GetValueOrDefault(Quest.GetEventId())?.Values.SelectMany(tasks => tasks) ?? [])
            Quest.CheckForViralUpdate(task, progress);
    }

    private static void OnProgress(QuestTaskNews news)
    {
        // News that belongs to another quest is dropped, so it can't count towards the current
        // one.
        if (news.event_id == Quest.GetEventId()) Quest.CheckForViralUpdate(news.task_id, news.progress);
    }

    public override void AddLoginParams(Dictionary<string, string> form) => form["tolviQuestConfigVersion"] = QuestController.VersionAtHand;
    // An answer with the quest may have been lost.
    public override void AddReceiptParams(Dictionary<string, string> form) => AddLoginParams(form);

    public override void OnLogin(UserGetResponse answer)
    {
        // Counted for offline answers too, but only an online one may set the quest data; offline
        // the controller keeps what it has.
        QuestController.CountInvisible("event_data_loaded", $"{answer.OfflineUser}");
        if (!answer.OfflineUser) Quest.setQuestData(answer.user.Part<QuestPart>());
    }

    public override void OnReceipt(ReceiptGetResponse receipt) => Quest.updateEventDataWithRewards(receipt);

    public override void OnRefreshedRewards(RefreshRewardsResponse answer)
    {
        // An answer without a "quest" object leaves the quest as it is.
        if (answer.Node["quest"] is { IsObject: true } refresh) Quest.updateEventDataWithRewards(Records.Read<QuestPart>(refresh), isRefreshCall: true);
    }

    public override void OnPurchase(PurchaseResult result)
    {
        var told = result.Node;
        // One purchase can bring both task progress and a pass tier, so the two are checked
        // independently.
        if (told["questNotifData"] is { IsObject: true } news) Quest.CheckForViralUpdate(news["taskId"].Text, news["value"].Int);
        if (told["eventPassOwnedTier"].Text is { Length: > 0 } tier) Quest.OnEventPassPurchaseResponse(tier);
    }

    /// <summary>
    /// A reward with its own "quest" reaches the same grant method through OnGranted, so applying
    /// this part as well would grant it twice.
    /// </summary>
    public override void OnPurchaseSeen(PurchaseResult result)
    {
        // Where the grant has the whole quest, it's here already.
        if (result.Node["featurePurchaseResponse"]["weeklyEvents"] is { IsObject: true } part && !result.Node["rewards"].Any(reward => reward.Has("quest")))
            Quest.ApplyWeeklyEventsBundleGrant(part);
    }

    public override void OnGameLeft() => UserController.Instance.FetchStarterQuestReceiptAfterGameEnd();

    public override void OnTaskProgress(TaskProgress progress)
    {
        // The full answer goes in before the single counts, so that these are applied to the
        // newest data.
        if (progress.Answer is { } answer) Quest.updateEventDataWithRewards(answer);
        foreach (var (task, count) in progress.QuestTasks) Quest.CheckForViralUpdate(task, count);
    }

    public override void OnGranted(DuzuRewards rewards)
    {
        if (rewards.quest.Exists) Quest.ApplyWeeklyEventsBundleGrant(rewards.quest);
    }

    public override IEnumerator? Show(DuzuRewards rewards) => QuestPassCongratsPopup.ShowFor(rewards);

    /// <summary>
    /// The quest data is taken here, not inside ShowQuest: an iterator's body first runs when it is
    /// stepped, and by then the receipt could have replaced the data, leaving the wait without a
    /// change to see.
    /// </summary>
    public override IEnumerator? Show(FinishedGame game) =>
        Quest.ShouldShowResultPopupEventHubCard() && !GameController.Instance.IsOffline() ? ShowQuest(game, Quest.GetEventData()) : null;

    /// <summary>
    /// Offers a card that leads to the quest, for the place below a game's result. The more the game has done for tasks, the sooner the card gets it.
    /// </summary>
    private static IEnumerator ShowQuest(FinishedGame game, DuzuEvent before)
    {
        // What a game counts as a whole comes with the receipt.
        yield return game.Until(() => Quest.GetEventData() != before);
        // Looks for a task that this game moved on and that is complete with its reward still to
        // collect.
        var isDone = Quest.AddedByGame.Any(added => added.Task is { HasCompleted: true, HasCollectedReward: false });
        // The lower number stands for the sooner place: 11 with a reward to collect, 31 with mere
        // progress, 40 when the game added nothing.
        game.Offer(new(isDone ? 11 : Quest.AddedByGame.Any() ? 31 : 40, "Widgets/QuestResultCard"));
    }
}
