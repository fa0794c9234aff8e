namespace Duzu;

/// <summary>How much further the last game has brought a task.</summary>
public readonly record struct QuestGain(EventMilestone Milestone, EventTask Task, int Added);

/// <summary>The quest that the player is on or that comes next, as the server has last told it.</summary>
public sealed partial class QuestController : AbstractController<QuestController>
{
    private const long Day = TIME_IN_SECONDS.DAY * 1000L;
    private const string ConfigName = "EventsConfiguration";

    private readonly LeftRewards<QuestAPIResponse> eventEndReward_ = new(EndRewards, answer => Instance.TakeLeft(answer), EventEndCollect);
    private QuestPart told_ = new();
    private DuzuEvent event_ = new();
    private long serverTimeDiff_;
    /// <summary>Whether the next milestone's time was still to come when the server last spoke.</summary>
    private bool awaitsNext_;

    /// <summary>All quests that the server has described; null before that.</summary>
    private EventsConfiguration? config_;

    // The client's clock may be wrong: what the server has told to begin has begun.
    private string CurrentEventId => told_.eventData?.Keys.FirstOrDefault() ?? "";
    private string FutureEventId => told_.futureEventIds?.FirstOrDefault() ?? "";
    private StarterQuestStatus? StarterQuest => told_.starterQuest;

    /// <summary>The quest that is played or, before it, the one that comes; without any it has no id.</summary>
    public DuzuEvent GetEventData() => event_;
    public string GetEventId() => event_.Id;
    /// <summary>The quest's look.</summary>
    public EventAssetConfig Assets { get; } = new();
    public News Changed { get; } = new();

    protected override void Initialize()
    {
        _ = new Renewal(this, () => IsBehind, NewMilestoneReached);
        Follow(GameController.Instance.GameStarted, OnGameStarted);
        Follow(GameController.Instance.GameStartMissed, OnGameStarted);
        Follow(LanguageManager.OnLanguageSet, Tell);
    }

    private Task NewMilestoneReached()
    {
        awaitsNext_ = false;
        TW.StatsController.CountV2("debug", 1, "quest_debug", "NewMilestoneReached");
        UserController.Instance.FetchPlayerReceipt(false);
        return Task.CompletedTask;
    }

    private IEnumerable<(EventMilestone Milestone, EventTask Task)> Tasks =>
        event_.Milestones.SelectMany(milestone => milestone.TasksData, (milestone, task) => (milestone, task));

    public void OnGameStarted(Game? game) =>
        DuzuCache.QuestBeforeGame = new() { Quest = event_.Id, Tasks = Tasks.ToDictionary(task => task.Task.Id, task => task.Task.Progress) };

    public IEnumerable<QuestGain> AddedByGame => DuzuCache.QuestBeforeGame is not { } before || before.Quest != event_.Id ? [] :
        from task in Tasks
        let added = task.Task.Progress - before.Tasks.GetValueOrDefault(task.Task.Id)
        where added > 0
        select new QuestGain(task.Milestone, task.Task, added);

    internal static string VersionAtHand =>
        DuzuCache.QuestConfigVersion.Value is var version && ConfigurationController.Instance.IsAtHand(ConfigName, version) ? version : "";

    public void updateEventDataWithRewards(SharedAnswer answer) => updateEventDataWithRewards(answer.Part<QuestPart>());

    /// <summary>Updates the quest after the last quest's rewards were paid: they don't wait any more, even when the answer doesn't say so.</summary>
    private void TakeLeft(SharedAnswer answer)
    {
        told_.questEndResult = JSONNode.None;
        TakeAnswer(answer);
    }

    /// <summary>
    /// Updates the quest from the answer to a request of the player's. When it names no time saved until the next milestone, the player has saved
    /// none.
    /// </summary>
    private void TakeAnswer(SharedAnswer answer)
    {
        var part = answer.Part<QuestPart>();
        told_.questEarlyUnlock = part.questEarlyUnlock;
        updateEventDataWithRewards(part);
    }

    /// <summary>Stores what a login says of quests, in place of all that was known before.</summary>
    public void setQuestData(QuestPart part)
    {
        told_ = new();
        updateEventDataWithRewards(part);
        DuzuCache.QuestEventId = event_.Id;
    }

    /// <summary>Updates what is known of quests; what the server leaves out stays as it was.</summary>
    /// <param name="part">What the server has said of quests; when it's empty, nothing changes.</param>
    /// <param name="isRefreshCall">Whether their rewards have changed while the game was open.</param>
    public void updateEventDataWithRewards(QuestPart part, bool isRefreshCall = false)
    {
        var said = Records.ToNode(part);
        // An empty map is no news, unless another quest is to come.
        foreach (var map in new[] { nameof(part.eventData), nameof(part.questSkipObj), nameof(part.newQuestRewards), nameof(part.premiumRewards) })
            if (said[map] is { IsObject: true, Count: 0 } && (map != nameof(part.eventData) || part.futureEventIds is not { Count: > 0 })) said.Remove(map);
        if (said.Count == 0) return;
        Records.Fill(told_, said);
        if (part.serverTimeForQuest is { } now) serverTimeDiff_ = Utils.MillisecondsNow() - now;
        // Whoever has it already is told its version alone.
        var (document, version) = part.questConfig is { tolviVersion.Length: > 0 } config ? (config.config, config.tolviVersion) : (JSONNode.None, "");
        if (document.IsObject || config_ == null)
            ConfigurationController.Instance.TakeConfiguration(ConfigName, document, version, DuzuCache.QuestConfigVersion, Take);
        if (document.IsObject) CountInvisible("config_loaded", version);
        var before = event_;
        CountRewards("start", isRefreshCall);
        updateConfigAndEvent();
        if (part.eventData == null || GameController.Instance.IsActive()) event_.PreserveLiveProgress(before);
        awaitsNext_ = event_.GetTimeToUnlockNextMilestone() > 0;
        CheckAndDownloadAssets();
        ShowGame(before);
        eventEndReward_.Offer(TokkaraPassReward.FromMap(told_.questEndResult), "QUEST_LEFT_FOR_YOU");
        if (event_.PassIAPPack is { } pack) PaymentController.Instance.AddNewProduct(new() { packs = [new()
        {
            pkg_id = pack.pkgId, price = [.. pack.amount], image = "Art/crown",
            description_text = LanguageManager.Instance.GetText("QUEST_PASS"),
        }] });
        QueueQuestNotifications();
        Tell();
        CountRewards("success", isRefreshCall);
    }

    private void Take(JSONNode document)
    {
        LanguageManager.AddToDynamicTable(document["localization"]);
        config_ = Records.Read<EventsConfiguration>(document);
    }

    private static void CountRewards(string step, bool isRefreshCall) =>
        TW.StatsController.CountV2("debug", 1, "quest_debug", "update_rewards", step, $"{isRefreshCall}");

    /// <summary>Counts, for statistics, why a player sees no quest though there is one.</summary>
    internal static void CountInvisible(string why, string id = "", string more = "") =>
        TW.StatsController.CountV2("debug", 1, "quest_debug", "event_invisible", why, id, more);

    private void updateConfigAndEvent()
    {
        var (isCurrent, id) = (CurrentEventId.Length > 0, CurrentEventId.Length > 0 ? CurrentEventId : FutureEventId);
        event_ = new();
        if (id.Length == 0) CountInvisible("no_event_yet");
        else CountInvisible(isCurrent ? "current_event_init" : "future_event_init", id);
        if (id.Length > 0 && !isCurrent) CountInvisible("no_eventdata_yet");
        if (config_ is not { } known) CountInvisible("no_config_yet");
        else if (id.Length > 0 && CanSurfaceQuestEvent(id))
        {
            if (DuzuEvent.From(id, told_, known, serverTimeDiff_) is { } found) event_ = found;
            CountConfig(event_.Id == id, "eventConfig", "event_id_missing_config", id, DuzuCache.QuestConfigVersion.Value);
            CountConfig(told_.newQuestRewards?.ContainsKey(id) == true, "rewardData", "reward_data_missing", id);
            CountConfig(told_.questSkipObj?.ContainsKey(id) == true, "skipData", "skip_data_missing", id);
        }
        TW.StatsController.CountV2("debug", 1, "event_icon_visible", event_.Id, Is(QuestEventState.UNDEFINED, QuestEventState.EVENT_END) ? "false" : "true");
    }

    private static void CountConfig(bool isThere, string update, string missing, string id, string version = "")
    {
        if (isThere) TW.StatsController.CountV2("debug", 1, "quest_debug", "config_update", update, id);
        else CountInvisible(missing, id, version);
    }

    /// <summary>For statistics, the quest or the next one, and what it lacks to be shown.</summary>
    internal (string Id, string Lacks) Missing => (CurrentEventId.Length > 0 ? CurrentEventId : FutureEventId) is not { Length: > 0 } id ? ("NULL", "DEFAULT")
        : (id, config_ == null ? "config" : event_.Config.UseStaticAsset ? "not_required" : Assets.BgTop.Length > 0 ? "none"
            : $"{event_.Config.Assets.ZipName}_{event_.Config.Assets.Version}");

    private void CheckAndDownloadAssets()
    {
        Assets.Load(event_.Config, Tell);
        AssetController.Instance.ItemsForQuest = event_.getInventoryAssetUsedForQuest;
    }

    private void Tell()
    {
        Changed.Tell();
        StoreController.Instance.Tell();
    }

    /// <summary>Whether a quest may be shown. A newcomer's first quest isn't before it has begun, nor when its time is over.</summary>
    private bool CanSurfaceQuestEvent(string id) =>
        StarterQuest is not { State: StarterQuestLifecycleState.PENDING or StarterQuestLifecycleState.EXPIRED } starter || starter.EventId != id;

    public bool IsStarterQuestPending => StarterQuest?.State == StarterQuestLifecycleState.PENDING;
    public bool IsCurrentEventStarterQuest =>
        event_.Id.Length > 0 && StarterQuest is { State: StarterQuestLifecycleState.ACTIVE or StarterQuestLifecycleState.COMPLETED } starter
            && starter.EventId == event_.Id;
    public bool IsInGameSurfacingAllowed => told_.questEventMeta?.GetValueOrDefault(event_.Id)?.InGameSurfacingAllowed == true;

    /// <summary>Whether there is a pass for the player; whoever is offered none has only one track of rewards.</summary>
    public bool IsEligibleForEventPass => event_.PassIAPPack != null;
    public bool HasOwnedEventPass => IsEligibleForEventPass && told_.eventPass?.currentOwnedTier == QuestPart.PassTier;
    /// <summary>Whether the pass can be bought, also before the player has begun the quest.</summary>
    public bool CanBuyEventPass => IsEligibleForEventPass && !HasOwnedEventPass && IsEventLive();
    public bool ShouldShowEventPassPurchase() => CanBuyEventPass && CurrentEventIdUnlocked();

    /// <summary>Returns the pass's price, its usual price and the discount. Without a discount the last two are empty, and without a pass all.</summary>
    public void GetPriceForEventPass(out string priceString, out string cutPriceString, out string offerPercent)
    {
        priceString = cutPriceString = offerPercent = "";
        if (event_.PassIAPPack is { } pack) Utils.GetPriceInfoForPack(pack, out priceString, out cutPriceString, out offerPercent);
    }

    public string GetCurrentOwnedTier() => HasOwnedEventPass ? QuestPart.PassTier : QuestPart.FreeTier;

    public QuestEventState GetEventState() => event_.GetEventState();
    public bool Is(params QuestEventState[] states) => states.Contains(GetEventState());
    public bool IsEventLive() => Is(QuestEventState.SHOW_FIRST_UNLOCK, QuestEventState.EVENT_STARTED);
    /// <summary>Whether the quest has been announced, and hasn't begun.</summary>
    public bool IsFutureEventValid() => Is(QuestEventState.PROMOTION_STAGE);
    public bool IsQuestRunning() => IsEventLive() || IsFutureEventValid();
    /// <summary>Whether the player has begun the quest.</summary>
    public bool CurrentEventIdUnlocked() => Is(QuestEventState.EVENT_STARTED);
    public long SecondsLeft => Math.Max(0, event_.GetStartTimeLeft() > 0 ? event_.GetStartTimeLeft() : event_.GetEndTimeLeft()) / 1000;
    /// <summary>How much earlier the next milestone opens thanks to clips and cash, and when each of these can be used again.</summary>
    public QuestEarlyUnlock? QuestEarlyUnlockData => told_.questEarlyUnlock;

    /// <summary>What makes the next milestone open earlier; null when there is nothing.</summary>
    public EarlyUnlockPack? GetEarlyUnlockPack(EventMilestone milestone, PurchaseType type) =>
        config_?.earlyUnlockPacks.GetValueOrDefault(milestone.Config.earlyUnlockPackId)?.GetValueOrDefault((int)type);
    public long GetEarlyCoolDownTimeLeft(PurchaseType type) =>
        Math.Max(0, (told_.questEarlyUnlock?.CoolDuration.GetValueOrDefault((int)type) ?? 0) + serverTimeDiff_ - Utils.MillisecondsNow());

    /// <summary>Lets the next milestone open earlier. Servers tell it with their next answer.</summary>
    public void ReduceUnlockTime(EarlyUnlockPack pack, PurchaseType type)
    {
        (told_.questEarlyUnlock ??= new()).ReducedDur += 1000 * pack.ReduceDuration;
        BeginPause(pack, type);
    }

    private void BeginPause(EarlyUnlockPack pack, PurchaseType type)
    {
        (told_.questEarlyUnlock ??= new()).CoolDuration[(int)type] = Utils.MillisecondsNow() - serverTimeDiff_ + 1000 * pack.CoolDownDuration;
        Tell();
    }

    public int ReadyCount => event_.Milestones.Sum(milestone => milestone.ReadyCount);
    /// <summary>
    /// The milestone where there is something to collect or to do; before the player begins the quest, the last one with all that it promises.
    /// </summary>
    public EventMilestone GetLowestUncollectedMilestone() => event_.HasUnlocked ? event_.GetLowestUncollectedMilestone() : event_.GetFinalMilestoneData()!;

    /// <summary>
    /// Plans reminders for the time while the game is in the background: a day later of rewards that wait, or of tasks that are left, or else of the next
    /// milestone when it opens; and on the last day, as long as there is something to do.
    /// </summary>
    private void QueueQuestNotifications()
    {
        var isOn = Is(QuestEventState.EVENT_STARTED);
        var id = isOn ? $"{event_.Id}_{event_.GetCurrentMilestone()?.Id}" : "";
        long Within(long wait) => wait < event_.GetEndTimeLeft() ? wait : 0;
        if (!isOn) _TWSDK.NotificationHelper.DeleteInGameRemonderNotification();
        else if (ReadyCount > 0) _TWSDK.NotificationHelper.QueueEventUnClaimedRewardNotification(Within(Day), id);
        else if (event_.GetCurrentMilestone() is { HasCompletedAllTasks: false }) _TWSDK.NotificationHelper.QueueEventNoProgressNotification(Within(Day), id);
        else if (event_.Next is { } next)
            _TWSDK.NotificationHelper.QueueEventMilestoneUnlockNotification(Within(event_.GetTimeToUnlockNextMilestone()), $"{event_.Id}_{next.Id}");
        else _TWSDK.NotificationHelper.DeleteInGameRemonderNotification();
        _TWSDK.NotificationHelper.QueueEventEndRemainderNotification(
            isOn && !event_.GetFinalMilestoneData()!.HasCompletedAllTasks ? _TWSDK.NotificationHelper.UntilLastDay(event_.GetEndTimeLeft() / 1000) : 0, id);
    }

    /// <summary>Whether the server has to be asked anew, because the quest has begun or ended, or the time of a milestone has come.</summary>
    private bool IsBehind => Is(QuestEventState.EVENT_END) || event_.Id.Length > 0 && event_.GetStartTimeLeft() <= 0 && told_.eventData?.Count is null or 0
        || Is(QuestEventState.EVENT_STARTED)
            && (event_.GetCurrentMilestone() == null || event_.Next is { } next && next.GetTimeLeftForStart() <= 0 && (awaitsNext_ || event_.CanUnlock(next)));

    /// <summary>Updates the progress of one task, made in a game or by something that the player does elsewhere.</summary>
    internal void CheckForViralUpdate(string id, int progress)
    {
        if (event_.GetCurrentMilestone()?.GetTask(id) is not { } task || task.Progress >= progress) return;
        var before = task.Progress;
        task.Progress = progress;
        Changed.Tell();
        ShowQuestNotif(task, before);
    }

    private static void ShowQuestNotif(EventTask task, int before)
    {
        if (PlayedTask.ShowProgress(StatusOf(task), before, task.Progress - before))
            TW.StatsController.CountV2("events", 1, "task_notif_shown", "", "", task.Id);
    }

    /// <summary>Counts a clip that is watched for its task, when it ends. A server that tells of it, too, says the same number.</summary>
    internal Action CountClip()
    {
        if (event_.GetCurrentMilestone()?.TasksData.FirstOrDefault(task => task.Config.CTAType == "ADS" && !task.HasCompleted) is not { } task)
            return () => { };
        var next = task.Progress + 1;
        return () => CheckForViralUpdate(task.Id, next);
    }

    /// <summary>Shows what the last game has added to tasks that count whole games, which is known only after the game.</summary>
    private void ShowGame(DuzuEvent before)
    {
        // The result has a card for it.
        if (before.Id != event_.Id || PopupController.Instance.IsActive(POPUPS.QUEST_POPUP) || ResultPopups.IsShown) return;
        var was = before.Milestones.SelectMany(milestone => milestone.TasksData).ToDictionary(task => task.Id, task => task.Progress);
        foreach (var (_, now) in Tasks)
            if (now.Config.Type is "play" or "win" && was.TryGetValue(now.Id, out var progress) && now.Progress > progress) ShowQuestNotif(now, progress);
    }

    /// <summary>The name of a game's rule; empty for any.</summary>
    public static string GetGameModeNameFromType(RuleType ruleType) =>
        ruleType > RuleType.NONE ? LanguageManager.Instance.GetText(ruleType == RuleType.DASH_DEATH ? "DASH" : $"{ruleType}") : "";

    public static InGameEventTaskStatusData StatusOf(EventTask task) => new()
    {
        TaskId = task.Id, CurrentProgress = Math.Min(task.Progress, task.GetMaxQtyToConsider()), TargetProgress = task.GetMaxQtyToConsider(),
        Icon = TaskIconCatalog.GetSprite(task.Config.TaskIconKey), Text = task.GetDescription(),
        ShowInGameHud = task.ShowInGameHud && Instance.IsInGameSurfacingAllowed,
        Rewards = [.. task.GetRewards().Take(2).Select(InGameEventTaskRewardData.Of)],
    };
}
