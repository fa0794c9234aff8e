using Duzu;
using Engine;

namespace Vantor;

/// <summary>
/// A kind of timed events, of which one runs at a time. It knows that event for everybody (<see cref="Config"/>), when it runs, what the player has
/// in it (<see cref="Player"/>), and which rewards wait.
/// </summary>
public abstract partial class BaseEventController : AbstractFeatureController
{
    private static readonly EventConfig noConfig_ = new();
    private static readonly EventFeatureInfo noInfo_ = new() { State = FeatureUserState.USER_NONE };

    private const long FriendEventPause = 10;

    private readonly Dictionary<string, long> quietUntil_ = [];
    private readonly Dictionary<string, EventConfig> configs_ = [];
    private readonly Dictionary<string, EventFeatureInfo> infos_ = [];

    /// <summary>Something of it has changed.</summary>
    public event Action? Changed;

    private static string Me => VantorController.Instance.Session?.PlayerId ?? "";

    /// <summary>The event that runs or comes next; empty without any.</summary>
    public string LiveEventId => infos_.Keys.FirstOrDefault("");
    public EventConfig Config => ConfigOf(LiveEventId);
    public EventFeatureInfo Info => InfoOf(LiveEventId);
    /// <summary>Parts of an event have several at once.</summary>
    public EventConfig ConfigOf(string id) => configs_.GetValueOrDefault(id, noConfig_);
    public EventFeatureInfo InfoOf(string id) => infos_.GetValueOrDefault(id, noInfo_);
    /// <summary>What the player has in it.</summary>
    public PlayerSpecificData Player => Info.PlayerFeatureInfoMap.GetValueOrDefault(Me) ?? noPlayer_;
    private static readonly PlayerSpecificData noPlayer_ = new();

    /// <summary>It runs, and the player is in it.</summary>
    public override bool IsActive => Info.State != FeatureUserState.USER_NONE && Info.Start <= VantorController.SecondsNow && VantorController.SecondsNow <= Info.Expiry;
    public override string GetCurrentEventState() => LiveEventId.Length == 0 ? "" : $"{LiveEventId}_{Info.State}";
    /// <summary>It will begin.</summary>
    public bool IsAnnounced => Info.Start > VantorController.SecondsNow;
    /// <summary>Until it ends or, when it's announced, begins.</summary>
    public long SecondsLeft => Math.Max(0, (IsAnnounced ? Info.Start : Info.Expiry) - VantorController.SecondsNow);

    public override Dictionary<string, FeatureVersionInfoPayload> GetFeatureMinorVersions() =>
        configs_.Concat(configs_.Values.SelectMany(config => config.FeatureMeta?.Collection?.Pages ?? [])).ToDictionary(config => config.Key, config => new FeatureVersionInfoPayload { VI = config.Value.MinorVersion });

    protected override void HandleFeatureConfig(string featureId, JSONNode config)
    {
        if (config.IsObject) configs_[featureId] = Records.Read<EventConfig>(config);
    }

    /// <summary>Either the whole season, or news of some players in it.</summary>
    protected override void HandleFeatureInfo(string featureId, JSONNode info)
    {
        if (!info.IsObject) return;
        var players = info["DT"];
        var isWhole = new[] { "SE", "STA", "EX", "CO", "UI" }.Any(key => info[key].Exists);
        if (isWhole && players.IsObject && !players.Has(Me) && !IsTeamFeature)
        {
            // What concerns this player alone.
            var own = JSONNode.Object();
            own[Me] = players;
            (info = info.Copy())["DT"] = players = own;
        }
        if (isWhole || !infos_.TryGetValue(featureId, out var known)) infos_[featureId] = Records.Read<EventFeatureInfo>(info);
        else
            foreach (var (pid, player) in players.Entries) known.PlayerFeatureInfoMap[pid] = Records.Read<PlayerSpecificData>(player);
        CountState(featureId);
    }

    /// <summary>Its data name all players, also when this one isn't among them.</summary>
    protected virtual bool IsTeamFeature => false;

    /// <summary>For the time without a connection, with what waits.</summary>
    private void Keep()
    {
        foreach (var (id, info) in infos_)
        {
            var details = Records.ToNode(info);
            details["RE"] = Records.ToNode(results_);
            AddToKept(details);
            SaveDetails(id, details);
        }
    }

    /// <summary>What the feature knows besides.</summary>
    protected virtual void AddToKept(JSONNode details) { }

    protected override void HandleSavedFeatureDetails(string featureId, JSONNode details)
    {
        infos_[featureId] = Records.Read<EventFeatureInfo>(details);
        HandleResultInfo(details["RE"], isAll: false);
    }

    protected override void Forget(string featureId)
    {
        infos_.Remove(featureId);
        configs_.Remove(featureId);
    }

    protected override long GetFeatureExpiryTimeInSec(string featureId) => infos_.GetValueOrDefault(featureId)?.Expiry ?? 0;

    /// <summary>Changes what the player has, as the server will tell it, too.</summary>
    protected void Update(Action<PlayerSpecificData> change)
    {
        if (!Info.PlayerFeatureInfoMap.TryGetValue(Me, out var player)) return;
        change(player);
        Info.State = player.State;
        RefreshView();
    }

    /// <summary>What bets count for it under: a name in <see cref="EventMultiplierEvents"/>. Empty for an event to which they are all the same.</summary>
    protected virtual string MultiplierEvent => "";
    /// <summary>The player can get on in it by such a game.</summary>
    public virtual bool CanProgressInThisGame(RuleType ruleType, GameType gameType) => IsActive;

    private void ShowAtBets()
    {
        if (MultiplierEvent.Length == 0) return;
        if (IsActive) EventsMultiplierController.Instance.RegisterHandlers(MultiplierEvent, new VantorMultiplierIntegration(this));
        else EventsMultiplierController.Instance.UnRegisterHandlers(MultiplierEvent);
    }

    protected override void RefreshView()
    {
        Keep();
        ShowAtBets();
        OfferUncollectedRewards();
        Engine.Log.Tell(Changed);
    }

    /// <summary>Tells friends what the player has reached. The same isn't said again for some seconds.</summary>
    protected void SendServerClevertapEventToFriends(string eventName, Dictionary<string, string> metadata)
    {
        var now = VantorController.SecondsNow;
        if (now < quietUntil_.GetValueOrDefault(eventName) || FriendController.People.All.Select(friend => friend.pid).ToArray() is not { Length: > 0 } friends) return;
        quietUntil_[eventName] = now + FriendEventPause;
        var name = (VantorController.Instance.Session?.Name ?? "").Split(' ', StringSplitOptions.RemoveEmptyEntries);
        (metadata["from_fn"], metadata["from_ln"]) = (name.FirstOrDefault(""), string.Join(' ', name.Skip(1)));
        Engine.Log.Watch(Server.Call<VantorActionResponse>(SendClevertapEvent.Path, new SendClevertapEvent { eventName = eventName, meta = metadata, triggerPids = string.Join(',', friends) }));
    }

    /// <summary>Once for each player, event and state.</summary>
    private void CountState(string eventId)
    {
        var state = infos_[eventId].State;
        var key = $"VantorFeatureStatus_{Me}_{FeatureName}_{eventId}_{state}";
        if (VantorController.Instance.VantorBridge is not { } game || game.CacheHelper.GetBoolFromCache(key, false)) return;
        game.StatsController.CountV2("events", 1, FeatureName, IsActive ? "eligible" : "not_eligible", $"{state}", "", $"season_{eventId}", false, false);
        game.CacheHelper.SaveBoolToCache(key, true);
    }
}
