using Vantor;

namespace Duzu;

/// <summary>Keeps what the server has told of team events: their configurations, the team's progress, and the rewards that wait.</summary>
public sealed class GlobalEventsController : AbstractController<GlobalEventsController>
{
    public Dictionary<string, GlobalEventConfig> EventConfigs { get; } = [];
    public Dictionary<string, GlobalEventData> EventData { get; } = [];
    /// <summary>What waits to be collected, by event and season.</summary>
    public Dictionary<string, GlobalEventResult> ResultData { get; } = [];

    private static long Now => VantorController.SecondsNow;

    /// <summary>Reads what the device has kept, before there is a connection.</summary>
    protected override void Initialize()
    {
        foreach (var (id, node) in ConfigurationController.Instance.LoadFeatureConfigs(CoOpController.EventType))
            EventConfigs[id] = GlobalEventConfig.Read(node, "");
    }

    /// <summary>Whether an id is a plain one: it becomes the name of a folder, and part of keys.</summary>
    private static bool IsSafe(string id) => id.Length > 0 && id.All(letter => char.IsAsciiLetterOrDigit(letter) || letter == '-');

    /// <summary>Stores what a server says of one event for a team.</summary>
    /// <returns>False when newer data is known already: a team's progress never goes back.</returns>
    internal bool Take(string teamId, string eventId, GlobalEventNode node)
    {
        if (!IsSafe(eventId)) return true;
        var isSameTeam = EventConfigs.GetValueOrDefault(eventId)?.TeamId == teamId;
        if (node.EC.IsObject)
        {
            var kept = node.EC.Copy();
            kept["teamId"] = teamId;
            foreach (var (key, value) in node.PE.Entries)
                if (!kept.Has(key)) kept[key] = value;
            var config = EventConfigs[eventId] = GlobalEventConfig.Read(kept, teamId);
            ConfigurationController.Instance.SaveFeatureConfigs(CoOpController.EventType, eventId, kept, config.EndTime);
        }
        if (!node.PE.IsObject) return true;
        if (EventConfigs.GetValueOrDefault(eventId) is { } known)
        {
            known.addDurationInfo(node.PE);
            known.TeamId = teamId;
        }
        var told = Records.Read<GlobalEventData>(node.PE);
        if (isSameTeam && EventData.GetValueOrDefault(eventId) is { } present && present.Season == told.Season && present.EventProgress > told.EventProgress)
            return false;
        EventData[eventId] = told;
        return true;
    }

    public GlobalEventConfig? GetEventConfig(string eventId) => EventConfigs.GetValueOrDefault(eventId);
    public GlobalEventData? GetGlobalEventData(string eventId) => EventData.GetValueOrDefault(eventId);
    public EventPlayerData? GetPlayerDataForEvent(string eventId, string pid) => GetGlobalEventData(eventId)?.playersData.GetValueOrDefault(pid);

    /// <summary>Stores the team's progress after a turn of the wheel.</summary>
    public void SetGlobalEventProgressData(string eventId, GlobalEventProgressData progress) => GetGlobalEventData(eventId)?.SetProgressData(progress);

    /// <param name="index">From 0, the lowest first.</param>
    public JSONNode GetRewardsForMilestoneTaarget(string eventId, int index) =>
        GetEventConfig(eventId) is { } config ? config.GetRewardsForMilestone(config.GetMilestoneTargets()[index]) : JSONNode.None;

    /// <summary>The id of the event that runs or, without one, comes next; empty when there is none.</summary>
    public string GetEventIdForEventType(string eventType) =>
        EventConfigs.Values.Where(config => config.FeatureSubType == eventType && Now < config.EndTime)
            .OrderBy(config => config.StartTime).FirstOrDefault()?.EventId
            ?? "";

    public TournamentState GetEventFeatureState(string eventId)
    {
        if (GetEventConfig(eventId) is not { } config) return TournamentState.START;
        return GetGlobalEventData(eventId) is { } data && (data.CurrentEventState == TournamentState.USER_COMPLETED || data.IsEventCompleted)
            ? TournamentState.USER_COMPLETED
            : config.GetConfigState(Now);
    }

    /// <summary>The version of each event's configuration that the client has, by the event's id; null when it has none.</summary>
    public Dictionary<string, FeatureVersionInfoPayload>? GetMinorVersions(string parentId) =>
        EventConfigs.Count == 0
            ? null
            : EventConfigs.ToDictionary(config => config.Key, config => new FeatureVersionInfoPayload { VI = config.Value.GetMinorVersion(parentId) });

    public GlobalEventResult? GetEventResultForFeature(string featureUniqueId) => ResultData.GetValueOrDefault(featureUniqueId);

    public void SetEventResults(GlobalEventResults? results)
    {
        foreach (var (key, result) in results?.CoOp ?? []) ResultData[key] = result;
    }

    /// <summary>Replaces the rewards that wait for the player.</summary>
    public GlobalEventResult UpdateGlobalEventRewards(string featureUniqueId, JSONNode[] MergedRewards)
    {
        if (!ResultData.TryGetValue(featureUniqueId, out var result)) result = ResultData[featureUniqueId] = new();
        result.MergedRewards = MergedRewards;
        return result;
    }

    /// <summary>The uncollected rewards of earlier seasons, by key. Those of the present season are collected in the event itself.</summary>
    internal IEnumerable<KeyValuePair<string, GlobalEventResult>> Left =>
        ResultData.Where(result => result.Value is { ClientMeta.EventType: CoOpController.EventType, MergedRewards.Length: > 0 } && IsOver(result.Key));

    /// <summary>Whether a season is over. Until the teams' events are told, nobody knows which one is present.</summary>
    private bool IsOver(string key) => GlobalTeamController.Instance.Teams.Count == 0
        || EventData.Count > 0 && !EventData.Any(known => key == $"{known.Key}_{known.Value.Season}" && Now < (GetEventConfig(known.Key)?.EndTime ?? 0));

    /// <summary>Forgets a result that has been collected.</summary>
    public void ClearResult(string featureUniqueId) => ResultData.Remove(featureUniqueId);
}
