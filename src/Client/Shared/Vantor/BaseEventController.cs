using Duzu;

namespace Vantor;

/// <summary>
/// A kind of timed events, of which one runs at a time. It knows that event for everybody (<see cref="Config"/>), when it runs (<see cref="Info"/>),
/// what the player has in it, and which rewards wait.
/// </summary>
public abstract partial class BaseEventController : AbstractFeatureController
{
    private static readonly EventConfig noConfig_ = new();
    private static readonly EventFeatureInfo noInfo_ = new() { State = FeatureUserState.USER_NONE };
    private static readonly PlayerSpecificData noPlayer_ = new();

    private const long ClevertapEventCooldownSec = 10;

    private readonly Dictionary<string, long> _clevertapEventCooldowns = [];

    protected TWFeatureDataWrapper twFeatureDataWrapper { get; } = new();

    /// <summary>Told when something of the event has changed.</summary>
    public News Changed { get; } = new();

    private static string Me => VantorSharedData.Instance.Pid;

    /// <summary>The event that runs or comes next; empty without any.</summary>
    public string GetLiveEventId() => twFeatureDataWrapper.FeatureInfos.Keys.FirstOrDefault("");
    public EventConfig Config => GetFeatureConfigForId(GetLiveEventId());
    public EventFeatureInfo Info => GetFeatureInfo(GetLiveEventId());
    /// <summary>The configuration of an event, or of a part of one, by its id.</summary>
    public EventConfig GetFeatureConfigForId(string featureId) => twFeatureDataWrapper.FeatureConfigs.GetValueOrDefault(featureId, noConfig_);
    public EventFeatureInfo GetFeatureInfo(string featureId) => twFeatureDataWrapper.FeatureInfos.GetValueOrDefault(featureId, noInfo_);
    /// <summary>What the player has in the live event.</summary>
    public PlayerSpecificData GetCurrentPlayerData() => Info.PlayerFeatureInfoMap.GetValueOrDefault(Me) ?? noPlayer_;

    /// <summary>The id of the event's part that is in play, which servers name after the feature or by its kind; empty for none.</summary>
    protected string ExtractActiveEmbedefFeatureFromPlayer(PlayerSpecificData playerData)
    {
        var active = playerData.ActiveEmbeddedFeatures ?? [];
        return active.Where(part => part.Key.Equals(GetFeatureName(), StringComparison.OrdinalIgnoreCase)).Concat(active).SelectMany(part => part.Value.Set)
            .FirstOrDefault(id => id.Length > 0, "");
    }

    /// <summary>Whether the event runs, and the player is in it.</summary>
    public override bool IsFeatureActive =>
        Info.State != FeatureUserState.USER_NONE && Info.Start <= VantorController.SecondsNow && VantorController.SecondsNow <= Info.Expiry;
    public override string GetCurrentEventState() => GetLiveEventId().Length == 0 ? "" : $"{GetLiveEventId()}_{Info.State}";
    /// <summary>Whether the player takes part in the event now. Players who wait to be let in, or have done all of it, don't.</summary>
    public bool IsFeatureElgibile => Info.State == FeatureUserState.USER_ACTIVE;
    /// <summary>Whether the player has done all that there is to do in the event.</summary>
    public bool isFeatureCompleted => Info.State == FeatureUserState.USER_COMPLETED;
    /// <summary>Whether the event is known, and hasn't begun yet.</summary>
    public bool IsAnnounced => Info.Start > VantorController.SecondsNow;
    /// <summary>When the live event runs, by the device's clock; null without one.</summary>
    public ScheduleEventData? GetStateModel()
    {
        DateTime Of(long seconds) => Utils.ConvertTimestampToDate(seconds - DuzuCache.ServerSecondsAhead);
        return GetLiveEventId().Length == 0 ? null : new() { eventId = GetLiveEventId(), startTime = Of(Info.Start), endTime = Of(Info.Expiry) };
    }
    /// <summary>Seconds until the event ends or, when it's announced, begins.</summary>
    public long SecondsLeft => Math.Max(0, (IsAnnounced ? Info.Start : Info.Expiry) - VantorController.SecondsNow);

    public override Dictionary<string, FeatureVersionInfoPayload> GetFeatureMinorVersions()
    {
        var versions = new Dictionary<string, FeatureVersionInfoPayload>();
        // Two events may have a page of the same name.
        foreach (var (id, config) in twFeatureDataWrapper.FeatureConfigs
            .Concat(twFeatureDataWrapper.FeatureConfigs.Values.SelectMany(config => config.FeatureMeta?.Collection?.Pages ?? [])))
            versions[id] = new() { VI = config.MinorVersion };
        return versions;
    }

    protected override void HandleFeatureConfig(string featureId, JSONNode config)
    {
        if (config.IsObject) twFeatureDataWrapper.FeatureConfigs[featureId] = Records.Read<EventConfig>(config);
    }

    /// <summary>Stores either the whole season, or news of some players in it.</summary>
    protected override void HandleFeatureInfo(string featureId, JSONNode info)
    {
        if (!info.IsObject) return;
        var players = info["DT"];
        var isWhole = new[] { "SE", "STA", "EX", "CO", "UI" }.Any(key => info[key].Exists);
        if (isWhole && players.IsObject && !players.Has(Me) && !IsTeamFeature)
        {
            // The data are those of this player alone, without their id.
            var own = JSONNode.Object();
            own[Me] = players;
            (info = info.Copy())["DT"] = players = own;
        }
        if (isWhole || !twFeatureDataWrapper.FeatureInfos.TryGetValue(featureId, out var known))
            twFeatureDataWrapper.FeatureInfos[featureId] = Records.Read<EventFeatureInfo>(info);
        else
            foreach (var (pid, player) in players.Entries) known.PlayerFeatureInfoMap[pid] = Records.Read<PlayerSpecificData>(player);
        VantorController.Instance.RegisterGameLifeCycleEvent(GameEventState.FeaturePlayerInfoLoaded(featureId));
    }

    /// <summary>Whether the event's data list players by id, also when this player isn't among them.</summary>
    protected virtual bool IsTeamFeature => false;

    /// <summary>Keeps what is known of the event for the time without a connection, with the rewards that wait.</summary>
    protected void Keep()
    {
        foreach (var (id, info) in twFeatureDataWrapper.FeatureInfos)
        {
            var details = Records.ToNode(info);
            details["RE"] = Records.ToNode(twFeatureDataWrapper.FeatureResultInfos);
            AddToKept(details);
            SaveFeatureData(id, details, StoredDataTypes.DETAILS);
        }
    }

    /// <summary>Adds a feature's own data to what the device keeps of the event.</summary>
    protected virtual void AddToKept(JSONNode details) { }

    protected override void HandleSavedFeatureDetails(string featureId, JSONNode details)
    {
        twFeatureDataWrapper.FeatureInfos[featureId] = Records.Read<EventFeatureInfo>(details);
        HandleResultInfo(details["RE"], isAll: false);
    }

    protected override void ClearFeatureInfo(string featureId)
    {
        twFeatureDataWrapper.FeatureInfos.Remove(featureId);
        twFeatureDataWrapper.FeatureConfigs.Remove(featureId);
    }

    protected override long GetFeatureExpiryTimeInSec(string featureId) => twFeatureDataWrapper.FeatureInfos.GetValueOrDefault(featureId)?.Expiry ?? 0;

    /// <summary>Changes the player's state in the event before the server says so.</summary>
    protected void Update(Action<PlayerSpecificData> change)
    {
        if (!Info.PlayerFeatureInfoMap.TryGetValue(Me, out var player)) return;
        change(player);
        Info.State = player.State;
        RefreshView();
    }

    /// <summary>A picture that came with the event; null without one.</summary>
    public virtual SkiaSharp.SKImage? GetSprite(string name) => null;

    /// <summary>
    /// The name in <see cref="EventMultiplierEvents"/> under which higher bets bring more of the event; empty when all bets bring the same.
    /// </summary>
    protected virtual string MultiplierEvent => "";
    /// <summary>Whether a game of this kind can bring the player further in the event.</summary>
    public virtual bool CanProgressInThisGame(RuleType ruleType, GameType gameType) => IsFeatureActive;

    private void ShowAtBets()
    {
        if (MultiplierEvent.Length == 0) return;
        if (IsFeatureActive) EventsMultiplierController.Instance.RegisterHandlers(MultiplierEvent, new VantorMultiplierIntegration(this));
        else EventsMultiplierController.Instance.UnRegisterHandlers(MultiplierEvent);
    }

    protected override void RefreshView()
    {
        Keep();
        ShowAtBets();
        HandleUncollectedRewards();
        Changed.Tell();
    }

    /// <summary>Tells friends what the player has reached; what has just been told isn't repeated for some seconds.</summary>
    protected void SendServerClevertapEventToFriends(string eventName, Dictionary<string, string> metadata)
    {
        var now = VantorController.SecondsNow;
        if (now < _clevertapEventCooldowns.GetValueOrDefault(eventName)) return;
        _clevertapEventCooldowns[eventName] = now + ClevertapEventCooldownSec;
        var name = VantorSharedData.Instance.Name.Split(' ', StringSplitOptions.RemoveEmptyEntries);
        metadata.TryAdd("from_fn", name.FirstOrDefault(""));
        metadata.TryAdd("from_ln", string.Join(' ', name.Skip(1)));
        VantorController.Instance.VantorBridge?.CleverTapController.SendServerClevertapEventToFriends(eventName, metadata);
    }

    private string GetStatusStatCacheKey(string eventId, FeatureUserState state) => $"VantorFeatureStatus_{Me}_{GetFeatureName()}_{eventId}_{state}";

    protected virtual string CountedAs => GetFeatureName();

    /// <summary>Counts the player's state in an event, once for each player, event and state.</summary>
    protected override void HandleStats(string eventId)
    {
        if (!twFeatureDataWrapper.FeatureInfos.TryGetValue(eventId, out var info) || VantorController.Instance.VantorBridge is not { } game) return;
        var key = GetStatusStatCacheKey(eventId, info.State);
        if (game.CacheHelper.GetBoolFromCache(key, false)) return;
        game.StatsController.CountV2("events", 1, CountedAs, IsFeatureActive ? "eligible" : "not_eligible", $"{info.State}", "",
            $"season_{eventId}", false, false);
        game.CacheHelper.SaveBoolToCache(key, true);
    }
}
