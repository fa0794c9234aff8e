using Vantor;
using static Duzu.PacketConstants;

namespace Duzu;

/// <summary>
/// Some players and the computer race for the finish by what their games bring, level after level. This is the event; <see cref="RaceLevelController"/>
/// has the race.
/// </summary>
public sealed class RaceEventController : BaseEventController
{
    /// <summary>Seconds between two looks at the clock.</summary>
    private const float Beat = 2;

    private long askedFor_;

    public static RaceEventController Instance => VantorController.Instance.GetFeatureHandler<RaceEventController>(FEATURE_URI.MINIRACE)!;

    public RaceLevelController LevelController { get; private set; } = null!;
    /// <summary>What holds for all levels.</summary>
    public RaceEventGameConfig GameConfig { get; private set; } = new();

    public override SkiaSharp.SKImage? GetSprite(string name) => LevelController.Assets.GetSprite(name);

    /// <summary>Seconds left of the event; 0 when none runs.</summary>
    public long EventSecondsLeft => IsAnnounced ? 0 : SecondsLeft;
    public bool IsLocked => LevelController.Event.result == null && EventSecondsLeft > 0 && !IsFeatureActive;
    public bool HasCompletedAll => LevelController.Event.result == null && IsFeatureActive && GetCurrentPlayerData().State == FeatureUserState.USER_COMPLETED;
    public long Games => Config.Eligibility?.GetValueOrDefault("games")?.targetVal ?? 0;

    protected override void OnCreated()
    {
        base.OnCreated();
        LevelController = AddEmbeddedFeature<RaceLevelController>(FEATURE_NAME.MINIRACE);
        Schedule(FollowTime, Beat, Beat);
        Follow(ProfileServiceController.Instance.ProfileUpdated, OnProfiles);
        Follow(LanguageManager.OnLanguageSet, OnLanguage);
    }

    /// <summary>Names racers anew: whoever has no name is called "Player 4".</summary>
    private void OnLanguage()
    {
        if (Array.Exists(LevelController.Event.playersInfo, racer => racer.isUnnamed)) RefreshView();
    }

    /// <summary>Shows the racers anew when names that were missing have come.</summary>
    private void OnProfiles(IReadOnlyCollection<string> pids)
    {
        if (Array.Exists(LevelController.Event.playersInfo, racer => racer.isUnnamed && pids.Contains(racer.Pid))) RefreshView();
    }

    public override Dictionary<string, FeatureVersionInfoPayload> GetFeatureMinorVersions() =>
        base.GetFeatureMinorVersions().Concat(LevelController.GetFeatureMinorVersions()).ToDictionary();

    // They are shown where the race has ended.
    public override IEnumerable<string> Uncollected => [];

    protected override void RefreshView()
    {
        // Servers write it as an object, or as its text.
        var rules = Config.GameConfigs[RaceEventGameConfig.Key];
        GameConfig = Records.Read<RaceEventGameConfig>(rules.IsObject ? rules : JSONNode.ParseOrNone(rules.Text));
        if (twFeatureDataWrapper.FeatureResultInfos.FirstOrDefault(one => one.Key != GetIdWithSeason() && one.Value.ClaimedRewardIndices < 1)
            is (var key, { } result))
        {
            Count("lobby", "init_view", "pending_rewards", key);
            if (!IsFeatureActive) Count("autoOpen", "refresh_view", "pending_rewards", key);
            LevelController.UpdateActiveLevel(new()
            {
                LevelId = key[..key.LastIndexOf('_')], FeatureSeasonId = key, Rank = result.Rank ?? 0,
                Rewards = result.RewardsJson.IsObject ? [result.RewardsJson] : [.. result.RewardsJson],
            });
        }
        else OnActiveEmbededFeatureIdResolved(GetLiveEventId(), ExtractActiveEmbedefFeatureFromPlayer(GetCurrentPlayerData()));
        LevelController.LoadAssets(base.RefreshView);
        _TWSDK.NotificationHelper.QueueLocalNotification("RACE_EVENT", "RACE_NEWS", IsAnnounced ? _TWSDK.NotificationHelper.UntilPolite(SecondsLeft) : 0,
            "race_start_notification", "race_event");
        _TWSDK.NotificationHelper.RemindOfLastDay("race_end_notification", "RACE_EVENT", IsFeatureActive && !HasCompletedAll ? SecondsLeft : 0, "race_event");
        base.RefreshView();
    }

    /// <summary>Makes a level the player's present one.</summary>
    /// <param name="levelId">The one that the player is in, or goes into next; empty for none.</param>
    private void OnActiveEmbededFeatureIdResolved(string featureId, string levelId)
    {
        if (levelId.Length > 0) Count("lobby", "init_view", "live_event", ResolveFeatureId(featureId, levelId));
        LevelController.UpdateActiveLevel(levelId.Length == 0 ? new() : new()
        {
            LevelId = ResolveFeatureId(featureId, levelId), PopupOpenDeltaGapPostGameEnd = GameConfig.OpenPopupAfterDeltaProgress,
            PromoPopupOpenPostGameEnd = GameConfig.OpenPromoPopupAfterGames,
        });
    }

    private static void Count(string phylum, string class_, string family, string key) =>
        TW.StatsController.CountV2("debug", 1, FEATURE_NAME.MINIRACE, phylum, class_, family, key);

    /// <summary>The level's id with the event's id before it, which some servers leave out.</summary>
    private static string ResolveFeatureId(string parentFeatureId, string levelId) =>
        levelId.StartsWith(parentFeatureId, StringComparison.Ordinal) ? levelId : BuildFeatureKey(parentFeatureId, levelId);

    private static string BuildFeatureKey(string parentFeatureId, string levelId) => $"{parentFeatureId}-{levelId}";

    protected override void HandleServiceConnect(JSONNode payload)
    {
        base.HandleServiceConnect(payload);
        LevelController.ReopenPopupAfterRefresh();
    }

    /// <summary>Handles a message of the server: the event's news, or the answer to a player who wants to begin a race.</summary>
    public override void HandleFeatureMessage(string uri, JSONNode payload)
    {
        base.HandleFeatureMessage(uri, payload);
        if (uri == ROUTER_URI.URI_FEATURE_GET_ACK) LevelController.MarkIntroSeen();
    }

    /// <summary>Asks the server for the race when a computer player is due to come further, as the server doesn't tell of that by itself.</summary>
    private void FollowTime()
    {
        if (LevelController.MovesAt == askedFor_ || VantorController.SecondsNow < LevelController.MovesAt || NetworkController.Instance.IsUserOffline()) return;
        askedFor_ = LevelController.MovesAt;
        ForcedServiceConnect();
    }

    internal void ForcedServiceConnect() => VantorController.Instance.SendFeatureServiceConnectForced(FeatureUri);

    /// <summary>Asks for a race: the player wants to begin.</summary>
    internal void OnFeatureGetCalled() => SendFetchDetails(new FeatureGetPayload { NV = VantorController.Instance.VANTOR_CLIENT_VERSION });

    public override void Open() => LevelController.CheckToSpawnRaceEventPopup();
}
