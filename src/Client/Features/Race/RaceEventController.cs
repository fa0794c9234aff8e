using System.Collections;
using Vantor;
using static Duzu.PacketConstants;

namespace Duzu;

/// <summary>Some players and the computer race for the finish by what their games bring, level after level.</summary>
public sealed class RaceEventController : BaseEventController
{
    /// <summary>Seconds between two looks at the clock.</summary>
    private const float Beat = 2, LastStretch = .7f;
    private static readonly TimeSpan longestWait_ = TimeSpan.FromSeconds(8);

    public RaceLevelController LevelController { get; private set; } = null!;
    private TaskCompletionSource entering_ = new();
    private long askedFor_;
    private Routine? result_;
    private bool _reopenPopupAfterRefresh;

    public static RaceEventController Instance => VantorController.Instance.GetFeatureHandler<RaceEventController>(FEATURE_URI.MINIRACE)!;

    public RaceEventViewData Event { get; private set; } = new();
    public RaceAssets Assets { get; } = new();

    public override SkiaSharp.SKImage? GetSprite(string name) => Assets.GetSprite(name);

    public static bool IsMe(PlayerRaceEventData racer) => racer.Pid == UserController.GetCurrentUser()?.Pid;
    /// <summary>Null between two races.</summary>
    public PlayerRaceEventData? Me => Array.Find(Event.playersInfo, IsMe);

    /// <summary>From 1; 0 between two races.</summary>
    public int GetSelfRank() => Me?.Rank ?? 0;
    /// <summary>How much of the way lies behind the player, and how long it is.</summary>
    public EventMileStoneMetaForView GetCurrentMilestoneMeta() => new(Me?.CurrentPoints ?? 0, Event.target) { Next = Event.target };

    /// <summary>Which race it is, and of how many: for the text.</summary>
    public Dictionary<string, string> LevelArgs => new() { ["NUM"] = $"{Event.currentLevel}", ["LAST"] = $"{Math.Max(Event.currentLevel, Event.rules.levels)}" };
    /// <summary>Little is left of that way.</summary>
    public static bool IsLastStretch(int points, int target) => points >= target * LastStretch;

    /// <summary>Of the event; 0 when none runs.</summary>
    public long EventSecondsLeft => IsAnnounced ? 0 : SecondsLeft;
    /// <summary>The player takes part, and there is still something to win.</summary>
    public bool IsRaceEventActive => Event.result != null || IsFeatureActive && Event.eventId.Length > 0;
    public bool IsLocked => Event.result == null && EventSecondsLeft > 0 && !IsFeatureActive;
    public bool HasCompletedAll => Event.result == null && IsFeatureActive && GetCurrentPlayerData().State == FeatureUserState.USER_COMPLETED;
    public long Games => Config.Eligibility?.GetValueOrDefault("games")?.targetVal ?? 0;

    protected override void OnCreated()
    {
        base.OnCreated();
        LevelController = AddEmbeddedFeature<RaceLevelController>(FEATURE_NAME.MINIRACE);
        Schedule(FollowTime, Beat, Beat);
        VantorController.Instance.RegisterGameLifeCycleEventObserver(GameObserverEvents.LobbyLoaded, OnLobbyLoaded);
        ProfileServiceController.Instance.ProfileUpdated += OnProfiles;
    }

    protected override void OnDestroyed()
    {
        if (ProfileServiceController.NullableInstance is { } profiles) profiles.ProfileUpdated -= OnProfiles;
        base.OnDestroyed();
    }

    /// <summary>Visits of the lobby while there was a race.</summary>
    public int GameExitCount { get; private set; }

    private void OnLobbyLoaded()
    {
        if (Event.eventId.Length > 0) GameExitCount++;
        result_?.Stop();
        result_ = StartRoutine(ShowResult());
    }

    /// <summary>How a race has ended is told once a visit, when the lobby has shown what else it wanted to.</summary>
    private IEnumerator ShowResult()
    {
        yield return Wait.Until(() => Event.result != null && LobbyAction.IsLobbyFree());
        PopupAction.RunAction();
    }

    /// <summary>Somebody's name was asked for.</summary>
    private void OnProfiles(IReadOnlyCollection<string> pids)
    {
        if (Array.Exists(Event.playersInfo, racer => racer.Name == racer.Pid && pids.Contains(racer.Pid))) RefreshView();
    }

    public override Dictionary<string, FeatureVersionInfoPayload> GetFeatureMinorVersions() => base.GetFeatureMinorVersions().Concat(LevelController.GetFeatureMinorVersions()).ToDictionary();

    // They are shown where the race has ended.
    public override IEnumerable<string> Uncollected => [];

    protected override void RefreshView()
    {
        var (key, over) = twFeatureDataWrapper.FeatureResultInfos.FirstOrDefault(one => one.Value.ClaimedRewardIndices < 1);
        Event = LevelController.UpdateActiveLevel(over != null ? key[..key.LastIndexOf('_')] : ExtractActiveEmbedefFeatureFromPlayer(GetCurrentPlayerData()) is { Length: > 0 } level ? ResolveFeatureId(level) : "");
        if (over != null) Event.result = new() { Key = key, rank = over.Rank ?? 0, reward = [.. over.RewardsJson], isTimeOver = !LevelController.isMySeasonLive(Event.eventId) };
        // Servers write it as an object, or as its text.
        var rules = Config.GameConfigs[RaceEventGameConfig.Key];
        Event.rules = Records.Read<RaceEventGameConfig>(rules.IsObject ? rules : JSONNode.ParseOrNone(rules.Text));
        Assets.Resolve(LevelController.GetFeatureConfigForId(Event.eventId).ClientMeta?.MainBundle, base.RefreshView);
        _TWSDK.NotificationHelper.QueueLocalNotification("RACE_EVENT", "RACE_NEWS", IsAnnounced ? _TWSDK.NotificationHelper.UntilPolite(SecondsLeft) : 0, "race_start_notification", "race_event");
        _TWSDK.NotificationHelper.RemindOfLastDay("race_end_notification", "RACE_EVENT", IsFeatureActive && !HasCompletedAll ? SecondsLeft : 0, "race_event");
        base.RefreshView();
    }

    /// <summary>Some servers say the event's id before the level's, and some don't.</summary>
    private string ResolveFeatureId(string level) => level.StartsWith(GetLiveEventId(), StringComparison.Ordinal) ? level : $"{GetLiveEventId()}-{level}";

    protected override void HandleServiceConnect(JSONNode payload)
    {
        base.HandleServiceConnect(payload);
        if (!_reopenPopupAfterRefresh) return;
        _reopenPopupAfterRefresh = false;
        StartRoutine(Reopen());
    }

    /// <summary>It may stand otherwise by the time the lobby is free.</summary>
    private IEnumerator Reopen()
    {
        yield return Wait.Until(LobbyAction.IsLobbyFree);
        if (IsRaceEventActive) PopupAction.RunAction();
    }

    /// <summary>Besides how all stands there is the answer to whoever wants to race.</summary>
    public override void HandleFeatureMessage(string uri, JSONNode payload)
    {
        base.HandleFeatureMessage(uri, payload);
        if (uri != ROUTER_URI.URI_FEATURE_GET_ACK) return;
        LevelController.MarkIntroSeen();
        entering_.TrySetResult();
    }

    /// <summary>Computer players come further, and nobody says so.</summary>
    private void FollowTime()
    {
        if (LevelController.MovesAt == askedFor_ || VantorController.SecondsNow < LevelController.MovesAt || NetworkController.Instance.IsUserOffline()) return;
        askedFor_ = LevelController.MovesAt;
        ForcedServiceConnect();
    }

    private void ForcedServiceConnect() => VantorController.Instance.SendFeatureServiceConnectForced(FeatureUri);

    /// <summary>Where all are at this moment.</summary>
    internal async Task RequestFeatureProgress()
    {
        if (Event is not { result: null, eventId: { Length: > 0 } level, seasonId: var season }) return;
        TW.StatsController.CountV2("debug", 1, GetFeatureName(), "featureProgress", GetFeatureName(), "", level);
        var answer = await Server.Call<VantorActionResponse>(FeatureApiRoutes.FeatureProgress(level), new CollectReward { fid = level, fname = GetFeatureName(), featureUri = FeatureUri });
        // Whoever has taken off meanwhile is further than an answer from before.
        if (answer.Success && Event.seasonId == season) VantorController.Instance.OnActionResult(answer.Payload!.Data["VTR"]);
    }

    /// <summary>Into the next race.</summary>
    public async Task<bool> OnStartRaceButtonClicked(Button button)
    {
        Utils.ShowSpinner(button.Object);
        entering_ = new();
        OnFeatureGetCalled();
        await Task.WhenAny(entering_.Task, Task.Delay(longestWait_));
        Utils.HideSpinner(button.Object);
        if (Me == null) Claim.Explain(entering_.Task.IsCompleted ? 0 : NetworkController.RETURN_CODE_HOST_UNREACHABLE, "OFFER_IS_OVER");
        return Me != null;
    }

    private void OnFeatureGetCalled() => SendFetchDetails(new FeatureGetPayload { NV = VantorController.Instance.VANTOR_CLIENT_VERSION });

    /// <summary>The player has seen how a race has ended. Then comes the next one.</summary>
    public async Task ClaimReward(Button button, RaceResult result)
    {
        await CollectReward(button, result.Key, closes: true);
        // Whoever has it already, from another device, isn't kept here either.
        _reopenPopupAfterRefresh = true;
        ForcedServiceConnect();
    }

    /// <summary>Who was behind the player when they last looked, and is ahead now; the nearest of them. Null for nobody.</summary>
    public PlayerRaceEventData? OvertakenBy => Me is { } me && LevelController.GetCachedLocalRank(me.Pid) is > 0 and var before
        ? Array.FindLast(Event.playersInfo, racer => racer.Rank < me.Rank && LevelController.GetCachedLocalRank(racer.Pid) > before) : null;

    public bool HasSeenIntro => LevelController.HasSeenIntro();

    /// <summary>Where the player stands: in a race, before one, or at the end of one.</summary>
    internal ActionShowPopup PopupAction => ActionShowPopup.Create(Event is { result: not null, playersInfo: [] } ? POPUPS.VANTOR_END_RESULT_POPUP
        : Event.result != null || Event.state == FeatureUserState.USER_ACTIVE && HasSeenIntro ? POPUPS.RACE_EVENT_POPUP : POPUPS.RACE_EVENT_PROMO_POPUP);

    internal void CountAutoOpen(string popup) => TW.StatsController.CountV2("debug", 1, GetFeatureName(), popup, "game_exit", "autoOpen", Event.eventId);

    public void OnEventHubRaceButtonClicked()
    {
        TW.StatsController.CountV2("button", 1, "click", "race_event", "event_hub_button", "", Event.eventId);
        Open();
        TW.StatsController.CountV2("button", 1, "race_event", "event_hub", "open");
    }

    public static void SpawnRaceEventInfoPopup()
    {
        SoundManager.Instance.PlayClickSound();
        ActionShowPopup.Create(POPUPS.RACE_EVENT_INFO_POPUP).RunAction();
    }

    public override void Open()
    {
        TW.StatsController.CountV2("debug", 0, GetFeatureName(), "spawn_popup_attempt", "count", "False", Event.eventId);
        Engine.Log.Watch(RequestFeatureProgress());
        PopupAction.RunAction();
    }
}
