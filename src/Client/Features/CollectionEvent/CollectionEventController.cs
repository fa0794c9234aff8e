namespace Duzu;

/// <summary>What has brought tokens outside games.</summary>
public enum LbRefreshSource { None = 0, Iap = 1, Ads = 2, Free = 3, Unlock = 4 }

/// <summary>How far a refresh of the leaderboard is.</summary>
public enum LbSyncState { Start = 0, InProgress = 1, End = 2 }

/// <summary>The event whose tokens lie on the boards of online games, as the server has last told it.</summary>
public sealed partial class CollectionEventController : AbstractController<CollectionEventController>, IEventMultiplierHandler, IGlobalLeaderboardCallbacks
{
    /// <summary>Seconds between two looks at the clock.</summary>
    private const float Beat = 1;
    /// <summary>Seconds after which a refresh of the leaderboard is given up.</summary>
    private const float LongestCount = 10;

    private readonly ScheduleEventData eventSchedule = new();
    private EventScheduleState lastState_;
    private PointsModifierPerkMeta? cePointsModifierMeta;
    private long modifierEnd_;
    private LobbyTurn result_ = null!;
    private bool scheduleEventEndPopupForLobby, lbUnlockInProgress;

    private JsonConfigHandler<TKCollectionEventsClientConfig> ConfigHandler { get; } = JsonConfigHandler<TKCollectionEventsClientConfig>.CreateSingleton(
        new("collectible"), new Parser());

    private sealed class Parser : IConfigParser<TKCollectionEventsClientConfig>
    {
        public TKCollectionEventsClientConfig ParseConfig(JSONNode node) => Records.Read<TKCollectionEventsClientConfig>(node);
    }

    /// <summary>The event's configuration; null until the server has told one.</summary>
    public TKCollectionEventsClientConfig? Config => ConfigHandler.Config;
    public TKCollectionEventsModel Model { get; private set; } = new();
    public SingleTrackProgressionRewardHandler progressionRewardHandler { get; private set; } = new([]);
    public News Changed { get; } = new();

    private static GlobalLeaderboardController Leaderboard => GlobalLeaderboardController.Instance;

    protected override void Initialize()
    {
        Leaderboard.RegisterToDataRefreshCallback(LeaderboardType.COLLECTIONEVENT, this);
        result_ = new(() => Leaderboard.IsResultDataAvailable(LeaderboardType.COLLECTIONEVENT), () => ActionShowCollectionResultPopup.Create().RunAction());
        Schedule(FollowTime, Beat, Beat);
        _ = new Renewal(this, () => State == EventScheduleState.ENDED && SecondsToResults <= 0, AskForNext);
    }

    internal void AddExtendedParams(Dictionary<string, string> form) => form["collection_version"] = ConfigHandler.LastLoadedVersion();

    /// <param name="featureData">The extended login's part; none where there are no such events.</param>
    public void OnLogin(JSONNode featureData)
    {
        if (!featureData.IsObject) return;
        Model = Records.Read<TKCollectionEventsModel>(featureData);
        // Another player's modifier may still be set.
        (cePointsModifierMeta, modifierEnd_) = (Model.pointsModifier, Model.pointsModifierLeft is { } left ? Utils.MillisecondsNow() + left : long.MaxValue);
        Cancel(nameof(OnModifierEnd));
        if (modifierEnd_ != long.MaxValue) Schedule(OnModifierEnd, Utils.ConvertMsTimestampToDate(modifierEnd_ + 1000));
        if (Model.eventId.Length > 0)
        {
            DuzuCache.CollectionEventId = Model.eventId;
            ConfigHandler.Take(Model.config);
            eventSchedule.eventId = Model.eventId;
            eventSchedule.ProcessTimestamps(featureData);
            progressionRewardHandler = new(Config?.tiers ?? []);
            progressionRewardHandler.HandleLoginData(Model);
            if (Config?.iapPack is { pkgId.Length: > 0, prices.Length: > 0 } pack)
                PaymentController.Instance.AddNewProduct(new() { packs = [new()
                {
                    pkg_id = pack.pkgId, price = [.. pack.prices], image = TokenArt,
                    description_text = LanguageManager.Instance.GetText("COLLECTION_EVENT_NAME"),
                }] });
        }
        lastState_ = State;
        OnScheduleUpdate();
        CheckAndShowUncollectedFlow();
    }

    private static void OnModifierEnd() => EventsMultiplierController.Instance.UpdateOnlinePopupv3State();

    // Where it stands

    public EventScheduleState State => Model.eventId.Length == 0 || Config is not { tiers.Length: > 0 } ? EventScheduleState.NONE : eventSchedule.GetState();
    /// <summary>Seconds until the event begins, or until new games have no tokens any more.</summary>
    public long SecondsLeft => eventSchedule.GetSecondsLeft();
    /// <summary>Seconds until the places are final.</summary>
    public long SecondsToResults =>
        Math.Max(0, (Leaderboard.GetLeaderboardConfig(LeaderboardType.COLLECTIONEVENT)?.Duration.CooldownDuration ?? 0) - Vantor.VantorController.SecondsNow);

    public LbState CurrentLbState => Leaderboard.GetLbState(LeaderboardType.COLLECTIONEVENT);
    /// <summary>Whether the event is over, and its places are still to be settled.</summary>
    public bool IsLeaderboardEndFlowActive =>
        State != EventScheduleState.STARTED && CurrentLbState is LbState.COOLDOWN_ASSIGNED or LbState.RESULT or LbState.RESULT_AWAITED;

    private static int Level => UserController.GetCurrentUser()?.Level ?? 0;
    public bool isLevelLocked => Config is not { unlockLevel: not -1 and var level } || Level < level;
    public bool canMakeProgress => State == EventScheduleState.STARTED && !isLevelLocked;
    /// <summary>Whether the player can take part, and has taken the free tokens to begin with.</summary>
    public bool canShowProgress => canMakeProgress && !Model.FreeRewardPresent;
    public bool IsAnnounced => !isLevelLocked && State == EventScheduleState.PROMOTION || Model.ShowComingSoon;
    public bool CanShowCollectionEventUI => canMakeProgress || IsLeaderboardEndFlowActive;

    /// <summary>Whether the event can be opened, also before it begins and by players who can't take part yet.</summary>
    public bool CanLookAtIt => CanShowCollectionEventUI || State is EventScheduleState.PROMOTION or EventScheduleState.STARTED;

    public SingleTrackProgressionState Progress => progressionRewardHandler.GetCurrentState();
    public bool HasUncollectedRewards => Model.FreeRewardPresent || Progress.Claimable > 0;
    public bool CanShowRedDot => canMakeProgress && HasUncollectedRewards;
    /// <summary>Whether the lobby is still to tell that the event has begun.</summary>
    public bool CanShowCollectionEventLiveSlide => canMakeProgress && DuzuCache.ShowNewCollectionLiveUi;
    public bool CanShowTaskTray => CanShowRedDot && (Model.FreeRewardPresent || Progress.ShowTaskTray);
    /// <summary>The number of rewards that can be collected, with the free tokens that everybody begins with.</summary>
    public int Claimable => CanShowRedDot ? Progress.Claimable + (Model.FreeRewardPresent ? 1 : 0) : 0;

    /// <summary>The way to the next reward, from 0 to 1, and the tokens that reach it.</summary>
    public EventMileStoneMetaForView GetMilestoneCardProgress() =>
        Progress is { HasTiersToComplete: true } state
            ? new(state.progressInCurrentMS, state.Target) { Next = state.progress + state.remainingProgressForCurrentMs, rewardAvaliable = Claimable > 0 }
            : new(Progress.progress, -1) { Next = Progress.progress, rewardAvaliable = Claimable > 0 };

    private void FollowTime()
    {
        if (State == lastState_) return;
        scheduleEventEndPopupForLobby |= lastState_ == EventScheduleState.STARTED && State == EventScheduleState.ENDED && !isLevelLocked;
        lastState_ = State;
        OnScheduleUpdate();
        if (State == EventScheduleState.ENDED) Leaderboard.RefreshGlobalLeaderboardData();
    }

    /// <summary>Asks for the login's data again, as only a login tells of the next event.</summary>
    private static Task AskForNext()
    {
        UserController.Instance.StartExtendedUserDataGet();
        Leaderboard.RefreshGlobalLeaderboardData();
        return Task.CompletedTask;
    }

    private void OnScheduleUpdate()
    {
        if (canMakeProgress) EventsMultiplierController.Instance.RegisterHandlers(EventMultiplierEvents.COLLECTIONEVENT, this);
        else if (State != EventScheduleState.STARTED) EventsMultiplierController.Instance.UnRegisterHandlers(EventMultiplierEvents.COLLECTIONEVENT);
        CheckTriggerEventEndedPopup();
        UpdateNotification();
        Changed.Tell();
    }

    private void CheckTriggerEventEndedPopup()
    {
        if (!scheduleEventEndPopupForLobby) return;
        scheduleEventEndPopupForLobby = false;
        LobbyTurn.ShowWhenCalm(
            ActionShowGenericPopup.Create("EVENT_ENDED_TITLE", "EVENT_END_REWARD_BODY", primaryButtonText: "PRIVACY_OKAY", bodyArgs: EventName).RunAction,
            () => State == EventScheduleState.ENDED);
    }

    private Dictionary<string, string> EventName => new() { ["Event_name"] = LanguageManager.Instance.GetText(TextOf("TITLE")) };

    /// <summary>
    /// Plans reminders for while the game is in the background: when the event begins, and at its end when rewards are still to be collected.
    /// </summary>
    private void UpdateNotification()
    {
        _TWSDK.NotificationHelper.QueueLocalNotification(TextOf("TITLE"), TextOf("NEWS"),
            State == EventScheduleState.PROMOTION && !isLevelLocked ? _TWSDK.NotificationHelper.UntilPolite(SecondsLeft) : 0, "collection_event_start",
            CollectionEventFeature.Entry);
        _TWSDK.NotificationHelper.QueueUnclaimedRewardNotification("EXCITING_TREASURE", "UNCOLLECTED_FROM_EVENT", "collection_in_event_reminder_notification",
            canMakeProgress && Progress.Claimable > 0 ? 1000 * SecondsLeft : 0, "CollectionEvent", Model.eventId,
            CollectionEventFeature.Entry, EventName);
    }

    // Its look

    private readonly Dictionary<string, CollectionTheme> themes_ = [];
    public CollectionTheme ThemeOf(TokkaraPassThemeData theme) =>
        themes_.TryGetValue(theme.themeName, out var known) ? known : themes_[theme.themeName] = new(theme, () =>
        {
            // A theme that is on the device calls back at once: nothing else has been shown by then.
            if (themes_.ContainsKey(theme.themeName)) Changed.Tell();
        });
    /// <summary>The theme of a leaderboard that is still to be settled, whatever event comes next; null when there is none.</summary>
    private TokkaraPassThemeData? LeaderboardThemeData => !IsLeaderboardEndFlowActive ? null
        : Leaderboard.GetLeaderboardResultsTheme(LeaderboardType.COLLECTIONEVENT) ?? Leaderboard.GetLeaderboardCurrentTheme(LeaderboardType.COLLECTIONEVENT);
    private CollectionTheme Theme => ThemeOf(LeaderboardThemeData is { themeName.Length: > 0 } own ? own : Config?.theme ?? new());
    public string TokenArt => Theme.Token;
    public string Scene => Theme.Scene;
    public string TextOf(string part) => Theme.TextOf(part);

    // What the bet and boosters make of tokens

    public string Art => TokenArt;

    /// <summary>The factor by which a modifier multiplies the player's tokens, apart from the bet.</summary>
    public int CEPointsModifierMetaActivated =>
        cePointsModifierMeta is { operation: "multiply", qty: > 1 and var times } && Utils.MillisecondsNow() < modifierEnd_ ? times : 1;
    /// <summary>Seconds for which tokens still count for more; 0 when nobody knows.</summary>
    public long ModifierSecondsLeft => modifierEnd_ == long.MaxValue ? 0 : Math.Max(0, Utils.GetTimeRemaining(modifierEnd_)) / 1000;

    public bool CheckEventIsActive(int ruleType, int gameType) => canMakeProgress;

    public bool CheckForDoubleUp(out float boosterMultiplier)
    {
        boosterMultiplier = CEPointsModifierMetaActivated;
        return boosterMultiplier > 1;
    }

    public void IncrementUpdate(int points) => IncrementProgression(points);

    // Places

    /// <summary>How far the leaderboard is with the refresh that follows new tokens.</summary>
    public LbSyncState LeaderboardSyncState { get; private set; } = LbSyncState.End;

    void IGlobalLeaderboardCallbacks.OnLeaderboardRefreshStarted()
    {
        if (LeaderboardSyncState == LbSyncState.Start) LeaderboardSyncState = LbSyncState.InProgress;
    }

    void IGlobalLeaderboardCallbacks.OnLeaderboardRefreshEnded()
    {
        if (LeaderboardSyncState == LbSyncState.InProgress) EndSync();
        else OnLeaderboardDataRefreshed();
    }

    private void OnLeaderboardDataRefreshed()
    {
        result_.Offer();
        Changed.Tell();
    }

    /// <summary>Refreshes the leaderboard. The server counts tokens that were bought only a little later.</summary>
    private void RefreshLeaderboardData(LbRefreshSource source)
    {
        if (CurrentLbState == LbState.LOADING) return;
        LeaderboardSyncState = LbSyncState.Start;
        Changed.Tell();
        Cancel(nameof(EndSync));
        Schedule(EndSync, LongestCount);
        Cancel(nameof(AskForPlaces));
        Schedule(AskForPlaces, source switch { LbRefreshSource.Iap => 2, LbRefreshSource.Ads or LbRefreshSource.Unlock => 5, _ => 0 });
    }

    private void EndSync()
    {
        Cancel(nameof(EndSync));
        LeaderboardSyncState = LbSyncState.End;
        OnLeaderboardDataRefreshed();
    }

    private void AskForPlaces() => Leaderboard.RefreshGlobalLeaderboardData();

    /// <summary>Asks the server to put the player on the leaderboard, once they have reached enough milestones.</summary>
    public async Task CheckToUnlockLeaderboard()
    {
        if (lbUnlockInProgress || CurrentLbState != LbState.UNASSIGNED || Leaderboard.GetLeaderboardConfig(LeaderboardType.COLLECTIONEVENT) is not { } config
            || Progress.completedTier + 1 < config.ClientMeta.LeaderboardMsUnlock)
            return;
        lbUnlockInProgress = true;
        try
        {
            if (await Server.Insist<DummyPayload>("/user/collectible/unlockLeaderboard") is { Success: true }) RefreshLeaderboardData(LbRefreshSource.Unlock);
        }
        finally { lbUnlockInProgress = false; }
    }

    /// <summary>Goes on after a result was collected: after a long absence there may be another one.</summary>
    internal void LeaderboardClaimRewardCallback(bool isCollected)
    {
        if (isCollected)
        {
            TW.StatsController.CountV2("events", 1, "collectionEventLb", "claimReward");
            result_.GoOn();
        }
        Changed.Tell();
    }

    /// <summary>Opens the event by its card, whether it runs or is only announced.</summary>
    /// <param name="source">The place of the card, for statistics.</param>
    public void OnLobbyButtonClick(string source = "")
    {
        if (!Model.ShowComingSoon)
        {
            ShowCollectionUI(source);
            return;
        }
        TW.StatsController.CountV2("button", 1, "collectionEvent", "lobby", "coming_soon");
        ActionShowGenericPopup.Create("EXCITING_SURPRISE", "CE_COMING_SOON", primaryButtonText: "PRIVACY_OKAY", showClose: true).RunAction();
    }

    /// <summary>Opens the event from another place than its card, unless it's over by then.</summary>
    /// <param name="source">The place from where, for statistics.</param>
    public void ShowCollectionEventUI(string source = "")
    {
        if (CanShowCollectionEventUI) OnLobbyButtonClick(source);
    }

    public void ShowCollectionUI(string source = "")
    {
        var state = GetStateStat();
        TW.StatsController.CountV2("button", state.Count, "collection_event_lobby_load", state.Phylum,
            isLevelLocked ? $"levelLocked_{Config?.unlockLevel}_{UserController.GetCurrentUser()?.Level}" : "", $"{CurrentLbState}");
        ActionShowPopup.Create(POPUPS.COLLECTION_EVENT_POPUP, source: source).RunAction();
    }

    private (int Count, string Phylum) GetStateStat() =>
        canMakeProgress && Model.FreeRewardPresent ? (1, "ftue") : CanShowRedDot ? (Progress.Claimable, "jewel_notif") : (1, $"{State}");
}

public static partial class DuzuCache
{
    /// <summary>The event that the player has last heard of.</summary>
    public static string CollectionEventId { get => collectionEventId_.Value; set => collectionEventId_.Value = value; }
    private static readonly CacheValue<string> collectionEventId_ = Text(PerPlayer(CacheKeys.COLLECTION_EVENT_ID, wasShared: true));

    /// <summary>The last step of this event that the lobby has told of.</summary>
    public static int CCompletedTier { get => cCompletedTier_.Value; set => cCompletedTier_.Value = value; }
    private static readonly CacheValue<int> cCompletedTier_ = Number(
        new(CacheKeys.COLLECTION_COMPLETED_TIER + "_", static () => $"{CollectionEventId}_{Pid}",
            static () => $"{CacheKeys.COLLECTION_COMPLETED_TIER}_{CollectionEventId}"), -1, When.Changed);

    /// <summary>Whether it's still to be said that this event has begun.</summary>
    public static bool ShowNewCollectionLiveUi { get => showNewCollectionLiveUi_.Value; set => showNewCollectionLiveUi_.Value = value; }
    private static readonly CacheValue<bool> showNewCollectionLiveUi_ = Flag(
        new(CacheKeys.COLLECTION_LIVE_SLIDER + "_", static () => $"{Pid}_{CollectionEventId}"), true, When.Changed);
}
