using Vantor;

namespace Duzu;

/// <summary>The levels of a race event: each has a finish, prizes and racers of its own. One of them is the player's.</summary>
public sealed partial class RaceLevelController : BaseEventController, IRaceEventHandler
{
    private const float LastStretch = .7f;
    private static readonly TimeSpan longestWait_ = TimeSpan.FromSeconds(8);

    private readonly Dictionary<string, RacerDetails> playerDetailsMap = [];
    private string liveLevel = "";
    private TaskCompletionSource entering_ = new();
    private LobbyTurn? result_;
    private bool _reopenPopupAfterRefresh;

    public sealed record ActiveLevelParams
    {
        /// <summary>The id of the level: "raceHills-level2"; empty without one.</summary>
        public string LevelId { get; init; } = "";
        /// <summary>The id by which the race's result is collected; empty while the race goes on.</summary>
        public string FeatureSeasonId { get; init; } = "";
        public int Rank { get; init; }
        public JSONNode[] Rewards { get; init; } = [];
        /// <summary>How much further somebody has to come until the lobby shows the race by itself.</summary>
        public int PopupOpenDeltaGapPostGameEnd { get; init; } = int.MaxValue;
        /// <summary>The race invites at each visit whose number is a multiple of this, until the player has begun it; 0 for never.</summary>
        public int PromoPopupOpenPostGameEnd { get; init; }
    }

    public static RaceLevelController Instance => VantorController.Instance.GetFeatureHandler<RaceLevelController>(FEATURE_URI.MINIRACE)!;

    private static RaceEventController Parent => RaceEventController.Instance;

    public override string FeatureUri => FEATURE_URI.MINIRACE;
    public override string GetFeatureName() => "minirace-level";
    protected override string CountedAs => FEATURE_NAME.MINIRACE;
    protected override bool IsTeamFeature => true;

    public RaceEventViewData Event { get; private set; } = new();
    public RaceAssets Assets { get; } = new();
    private int PopupOpenDeltaGapPostGameEnd = int.MaxValue, PromoPopupOpenPostGameEnd;

    /// <summary>When a computer player comes further, in seconds since 1970; 0 for never.</summary>
    public long MovesAt { get; private set; }
    /// <summary>Visits of the lobby while there was a race.</summary>
    public int GameExitCount { get; private set; }

    public static bool IsMe(PlayerRaceEventData racer) => racer.Pid == UserController.GetCurrentUser()?.Pid;
    /// <summary>The player among the racers; null between two races.</summary>
    public PlayerRaceEventData? Me => Array.Find(Event.playersInfo, IsMe);

    public int GetSelfRank() => Me?.Rank ?? 0;
    public EventMileStoneMetaForView? GetCurrentMilestoneMeta() => Me is not { } me
        ? null
        : new(me.CurrentPoints, Event.WayLength) { Next = Event.target, rewardAvaliable = me.CurrentPoints >= Event.WayLength };

    /// <summary>Arguments for texts: the number of the level, and how many levels there are.</summary>
    public Dictionary<string, string> LevelArgs => new() { ["NUM"] = GetLevelNumber(), ["LAST"] = $"{Math.Max(Event.currentLevel, Parent.GameConfig.levels)}" };
    private string GetLevelNumber() => $"{Event.currentLevel}";
    /// <summary>Whether little is left of the way.</summary>
    public static bool IsLastStretch(int points, int target) => target > 0 && points >= target * LastStretch;

    public bool IsRaceEventActive() => Event.result != null || Parent.IsFeatureActive && liveLevel.Length > 0;
    /// <summary>Whether a result waits for the player, or a race that they haven't begun.</summary>
    public bool canShowRedDot() => Event.result != null || !HasSeenIntro();

    /// <summary>The nearest racer who was behind the player when they last looked, and is ahead now; null for nobody.</summary>
    public PlayerRaceEventData? OvertakenBy => Me is { } me && GetCachedLocalRank(me.Pid) is > 0 and var before
        ? Array.FindLast(Event.playersInfo, racer => racer.Rank < me.Rank && GetCachedLocalRank(racer.Pid) > before) : null;

    protected override void OnCreated()
    {
        base.OnCreated();
        VantorController.Instance.RegisterGameLifeCycleEventObserver(GameObserverEvents.LobbyLoaded, OnLobbyLoaded);
    }

    /// <summary>Stores the computer players' names and pictures, and when one of them next comes further. Those that aren't sent again stay.</summary>
    protected override void HandlePlayerDetailInfo(JSONNode players)
    {
        var field = Records.Read<RaceFieldInfo>(players);
        MovesAt = field.movesAt;
        foreach (var (pid, details) in field.bots) playerDetailsMap[pid] = details;
    }

    // The event shows them.
    protected override void RefreshView() => Keep();
    protected override void AddToKept(JSONNode details) => details["FCI"] = Records.ToNode(new RaceFieldInfo { bots = playerDetailsMap });

    protected override void HandleSavedFeatureDetails(string featureId, JSONNode details)
    {
        base.HandleSavedFeatureDetails(featureId, details);
        HandlePlayerDetailInfo(details["FCI"]);
    }

    /// <summary>Makes a level the present one, or one that is over.</summary>
    public void UpdateActiveLevel(ActiveLevelParams level)
    {
        (liveLevel, PopupOpenDeltaGapPostGameEnd, PromoPopupOpenPostGameEnd) =
            (level.LevelId, level.PopupOpenDeltaGapPostGameEnd, level.PromoPopupOpenPostGameEnd);
        Event = new(liveLevel, GetFeatureConfigForId(liveLevel), GetFeatureInfo(liveLevel), GetAllPlayersInfo(liveLevel))
        {
            rankRewardList = GetAllRankRewardAssets(liveLevel),
        };
        if (level.FeatureSeasonId.Length > 0) Event.result = new()
        {
            Key = level.FeatureSeasonId, rank = level.Rank, reward = level.Rewards, isTimeOver = !isMySeasonLive(liveLevel),
        };
        if (Event.result != null) (result_ ??= new(() => Event.result != null, CheckToSpawnRaceEventPopup)).Offer();
        if (liveLevel.Length > 0) CheckAndResetCache(liveLevel, Event.seasonId);
        foreach (var racer in Event.playersInfo) racer.CachedProgress = GetCachedProgress(racer.Pid, Event.target);
        Event.UpdateRanks(GetCachedLocalRank);
    }

    /// <param name="ready">Called each time that some of the level's assets have come.</param>
    public void LoadAssets(Action ready)
    {
        if (GetFeatureConfigForId(liveLevel).ClientMeta?.MainBundle is not { name: { Length: > 0 } name } bundle) return;
        if (!Assets.AssetBundleLoaded) CountAssets("loading_asset_bundle", name);
        Assets.Resolve(bundle, () =>
        {
            CountAssets("asset_bundle_complete", name);
            ready();
        });
    }

    private void CountAssets(string what, string bundle) => TW.StatsController.CountV2("debug", 1, FEATURE_NAME.MINIRACE, what, bundle, "", liveLevel);

    public bool isMySeasonLive(string levelId) => GetFeatureInfo(levelId).Expiry > VantorController.SecondsNow;

    // What shows itself

    private void OnLobbyLoaded()
    {
        if (liveLevel.Length > 0) GameExitCount++;
        // Whoever has come in, and hasn't heard what it brings.
        if (Event.result == null && Me is { } me && HasCompletedAllMilestones(me)) Parent.ForcedServiceConnect();
    }

    /// <summary>Opens the next race after a reward was collected.</summary>
    internal void ReopenPopupAfterRefresh()
    {
        if (!_reopenPopupAfterRefresh) return;
        _reopenPopupAfterRefresh = false;
        // It may stand otherwise by the time the lobby is free.
        LobbyTurn.ShowSoon(() =>
        {
            if (IsRaceEventActive()) CheckToSpawnRaceEventPopup();
        });
    }

    /// <summary>Whether the race invites: nobody has been invited to it yet, or it's time to ask again.</summary>
    internal bool IsIntroDue =>
        IsRaceEventActive() && Event.result == null && !HasSeenIntro()
            && (isNewLevel_ || PromoPopupOpenPostGameEnd > 0 && (GameExitCount - 1) % PromoPopupOpenPostGameEnd == 0);

    internal void CountAutoOpen(string popup) => TW.StatsController.CountV2("debug", 1, FEATURE_NAME.MINIRACE, popup, "game_exit", "autoOpen", liveLevel);

    public void QueueForRaceEventPopupShow()
    {
        if (liveLevel.Length > 0) CheckToSpawnRaceEventPopup();
    }

    /// <summary>Opens the popup that fits the player's state: in a race, before one, or at the end of one.</summary>
    public void CheckToSpawnRaceEventPopup()
    {
        if (Event is { result: not null, playersInfo: [] }) SpawnUncollectedRewardPopup();
        else if (Event.result != null
            || Event is { state: FeatureUserState.USER_ACTIVE or FeatureUserState.USER_COMPLETED, playersInfo.Length: > 0 } && HasSeenIntro())
            SpawnRaceEventPopup();
        else ActionShowPopup.Create(POPUPS.RACE_EVENT_PROMO_POPUP).RunAction();
    }

    private void SpawnRaceEventPopup()
    {
        TW.StatsController.CountV2("debug", 0, FEATURE_NAME.MINIRACE, "spawn_popup_attempt", "count", "False", liveLevel);
        Engine.Log.Watch(RequestFeatureProgress());
        ActionShowPopup.Create(POPUPS.RACE_EVENT_POPUP).RunAction();
    }

    /// <summary>Asks the server where all racers are at this moment.</summary>
    private async Task RequestFeatureProgress()
    {
        if (Event is not { result: null, eventId: { Length: > 0 } level, seasonId: var season, state: not FeatureUserState.USER_COMPLETED }) return;
        TW.StatsController.CountV2("debug", 1, FEATURE_NAME.MINIRACE, "featureProgress", FEATURE_NAME.MINIRACE, "", level);
        var answer = await Server.Call<VantorActionResponse>(FeatureApiRoutes.FeatureProgress(level), new CollectReward
        {
            fid = level, fname = FEATURE_NAME.MINIRACE, featureUri = FeatureUri,
        });
        // If the player has begun another race meanwhile, the answer is out of date.
        if (answer.Success && Event.seasonId == season) VantorController.Instance.OnActionResult(answer.Payload!.Data["VTR"]);
    }

    public void OnEventHubRaceButtonClicked()
    {
        TW.StatsController.CountV2("button", 1, "click", "race_event", "event_hub_button", "", liveLevel);
        CheckToSpawnRaceEventPopup();
        TW.StatsController.CountV2("button", 1, "race_event", "event_hub", "open");
    }

    public static void SpawnRaceEventInfoPopup()
    {
        SoundManager.Instance.PlayClickSound();
        ActionShowPopup.Create(POPUPS.RACE_EVENT_INFO_POPUP).RunAction();
    }

    /// <summary>Takes the player into the next race.</summary>
    public async Task OnStartRaceButtonClicked(Button button)
    {
        TW.StatsController.CountV2("button", 1, "start", "race_event", "promo", "", liveLevel);
        if (!RouterController.Instance.IsConnected())
        {
            Claim.ExplainSilence();
            return;
        }
        entering_ = new();
        Parent.OnFeatureGetCalled();
        await Utils.SpinUntil(button.Object, Task.WhenAny(entering_.Task, Task.Delay(longestWait_)));
        // Whoever has closed the invitation meanwhile finds the race where it always is.
        if (!PopupController.Instance.IsActive(POPUPS.RACE_EVENT_PROMO_POPUP)) return;
        if (Me == null)
        {
            Claim.Explain(entering_.Task.IsCompleted ? 0 : NetworkController.RETURN_CODE_HOST_UNREACHABLE, "OFFER_IS_OVER");
            return;
        }
        HidePromoPopup();
        CheckToSpawnRaceEventPopup();
    }

    private static void HidePromoPopup() => PopupController.Instance.HidePopup(POPUPS.RACE_EVENT_PROMO_POPUP);
}
