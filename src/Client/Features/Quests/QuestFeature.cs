using System.Collections;

namespace Duzu;

public sealed class QuestFeature : Feature
{
    private const string Picture = "Art/quest-scroll", Title = "QUEST_TITLE";
    private const float UntilItIsTold = 4;

    private static QuestController Quest => QuestController.Instance;

    public override IEnumerable<object> Rows =>
    [
        new Hears<QuestTaskNews>(OnProgress),
        new AtTable<QuestNotificationPacket>(news => { if (news.Pid == UserController.GetCurrentUser()?.Pid) Quest.OnTaskProgress(news.TaskId, news.TaskProgress); }),
        new AtTable<CloseConnectionAckPacket>(OnLeft),
        new LobbyEntry
        {
            Name = "quest", Place = LobbyPlace.Event, Priority = 10, Colour = "teal", Picture = Picture, Token = Title, Title = () => LanguageManager.Instance.GetText(Quest.Event.Config.useStaticAsset ? Quest.Event.Config.name : Title), Feature = DuzuFeature.QUEST_EVENT,
            IsThere = () => Quest.Is(QuestEventState.PROMOTION_STAGE, QuestEventState.SHOW_FIRST_UNLOCK, QuestEventState.EVENT_STARTED),
            Badge = () => Quest.ReadyCount, SecondsLeft = () => Quest.SecondsLeft, Face = FindGrandPrize, Progress = TellProgress, Note = TellTime, News = TellNews, Open = () => ActionShowQuestPopup.Create("lobby").RunAction(),
        },
        LobbyEntries.Locked("quest", Picture, Title, () => Quest.Event.LevelToUnlock, () => Quest.Is(QuestEventState.NOT_ELIGIBLE)),
        new InGameEvent
        {
            Name = "quest", Picture = () => Picture, Colour = "berry", Priority = 2, IsThere = () => Quest.Is(QuestEventState.EVENT_STARTED) && Quest.IsInGameSurfacingAllowed && Quest.Event.GetCurrentMilestone() != null,
            Header = () => LanguageManager.Instance.GetText("QUEST_DAY_PROGRESS_TOKEN", new Dictionary<string, string> { ["CURRENT"] = $"{Quest.Event.GetCurrentMilestone()!.Id}", ["TOTAL"] = $"{Quest.Event.Milestones.Count}" }),
            Tasks = () => Quest.Event.GetCurrentMilestone()!.Tasks.Where(task => task.ShowInGameHud).Select(QuestController.StatusOf), Open = () => ActionShowQuestPopup.Create("gamescene").RunAction(),
        },
        new StoreSection { Name = "event_pass", Tab = StoreTab.Coins, Order = 2, View = "Widgets/EventPassStoreCard", Height = 276, IsAtTheTable = true, IsThere = () => BuyPopupEventPassCard.IsOffered },
    ];

    /// <summary>What the last milestone brings: that of the pass, where there is one to be had.</summary>
    private static string FindGrandPrize()
    {
        // What the device has kept from before the server answers may be older, and have none.
        if (Quest.Event.Milestones.LastOrDefault() is not { } last) return Picture;
        var prizes = (Quest.IsEligibleForEventPass && last.PassReward.Items.Count > 0 ? last.PassReward : last.Reward).Items;
        return prizes.Count > 0 ? RewardRendererHelper.GetRenderValues(prizes[^1]).Art : Picture;
    }

    private static (float Part, int Next) TellProgress() => Quest.Event.GetCurrentMilestone() is { } current ? ((float)current.CompletedTasks / current.Tasks.Count, current.Id) : (0, 1);

    private static string TellTime() => Quest.Is(QuestEventState.PROMOTION_STAGE)
        ? LanguageManager.Instance.GetText("START_TIMER_TOKEN", new Dictionary<string, string> { ["NUM"] = Utils.FormatOneTime(Quest.SecondsLeft) }) : LobbyCard.TimeText(Quest.SecondsLeft);

    /// <summary>Each is said once: a new quest, rewards that wait, a milestone that has opened.</summary>
    private static LobbyNews? TellNews()
    {
        var quest = Quest.Event;
        if (Quest.Is(QuestEventState.SHOW_FIRST_UNLOCK)) return new($"quest_{quest.Id}", "QUEST_NEWS") { SecondsLeft = () => Quest.SecondsLeft };
        if (!Quest.Is(QuestEventState.EVENT_STARTED) || quest.GetCurrentMilestone() is not { } current) return null;
        if (Quest.ReadyCount > 0) return new($"quest_{quest.Id}_ready_{current.Id}", "QUEST_REMIND_READY");
        return current.Id > 1 && current.CompletedTasks == 0 ? new($"quest_{quest.Id}_open_{current.Id}", "QUEST_REMIND_OPEN") : null;
    }

    private static void OnLeft(CloseConnectionAckPacket left)
    {
        foreach (var (task, progress) in left.QuestProgress?.GetValueOrDefault(Quest.Event.Id)?.Values.SelectMany(tasks => tasks) ?? []) Quest.OnTaskProgress(task, progress);
    }

    private static void OnProgress(QuestTaskNews news)
    {
        if (news.event_id == Quest.Event.Id) Quest.OnTaskProgress(news.task_id, news.progress);
    }

    public override void AddLoginParams(Dictionary<string, string> form) => form["tolviQuestConfigVersion"] = QuestController.ConfigVersion;

    public override void OnLogin(UserGetResponse answer)
    {
        if (!answer.OfflineUser) Quest.OnLogin(answer.user.Part<QuestPart>());
    }

    public override void OnReceipt(ReceiptGetResponse receipt) => Quest.Take(receipt);

    /// <summary>The pass was bought, or an offer has finished a milestone.</summary>
    public override void OnGranted(DuzuRewards rewards)
    {
        if (rewards.quest.Exists) Quest.Take(Records.Read<QuestPart>(rewards.quest));
    }

    public override IEnumerator? Show(DuzuRewards rewards) => QuestPassCongratsPopup.ShowFor(rewards);

    public override int ResultOrder => 2;

    public override IEnumerator? Show(FinishedGame game) => Quest.Is(QuestEventState.EVENT_STARTED) && Quest.Event.Config.showInResultPopup && Quest.IsInGameSurfacingAllowed && !GameController.Instance.IsOffline() ? ShowQuest(game, Quest.Event) : null;

    private static IEnumerator ShowQuest(FinishedGame game, DuzuEvent before)
    {
        // What a game counts as a whole comes with the receipt.
        var until = Clock.Time + UntilItIsTold;
        yield return Wait.Until(() => Quest.Event != before || Clock.Time > until);
        var hasRoom = game.Result.RewardsMeta.Count <= 2 && game.Cards == 0;
        if (!Quest.AddedByGame.Any() || game.AddCard("Widgets/QuestResultCard") is not { } card) yield break;
        var quest = card.GetComponent<QuestResultCard>()!;
        quest.HasRoom = hasRoom;
        quest.Refresh();
    }
}
