using Vantor;

namespace Duzu;

/// <summary>Where a team's event stands.</summary>
public enum TournamentState
{
    /// <summary>Not begun, or over.</summary>
    START = -1,
    ELIGIBLE = 0, ELIGIBLITY_MET = 1, ASSIGNED = 2, PUBLISHED = 3, ACTIVE = 4, TOURNAMENT_STARTED = 5, TOURNAMENT_END = 7,
    /// <summary>Nothing counts any more, and all see what has become of it.</summary>
    COOLDOWN = 9,
    REWARD_COLLECT = 13, DELETED = 15,
    /// <summary>The team has reached the last milestone.</summary>
    USER_COMPLETED = 50,
}

/// <summary>A team's event for all who play it.</summary>
public sealed class GlobalEventConfig
{
    [Key("teamId")] public string? TeamId;
    /// <summary>Its kind: "CoOp".</summary>
    [Key("fSubType")] public string FeatureSubType = "";
    [Key("version")] public FeatureVersionInfo? EventVersion;
    [Key("featureId", "eventId")] public string EventId = "";
    [Key("clientMeta")] public EventClientMeta? ClientMeta;
    /// <summary>Milestones, and games within the event.</summary>
    [Key("featureMeta")] public GlobalEventMeta? FeatureMeta;
    /// <summary>The rewards by their id.</summary>
    [Key("allRewards")] public JSONNode AllRewards = JSONNode.None;

    /// <summary>Is told with how the team stands.</summary>
    [NonSerialized] public EventDuration Duration = new();

    public long StartTime => Duration.StartTime;
    public long EndTime => Duration.EndTime;
    public long PublishTime => Duration.PublishTime;
    public string EventUniqueId => Duration.EventUniqueId;
    public string EventName => ClientMeta?.EventName ?? "";

    /// <summary>The version that the client has; 0 of another team's.</summary>
    public int GetMinorVersion(string parentId) => parentId.Length == 0 || parentId == TeamId ? EventVersion?.MinorVersion ?? 0 : 0;

    /// <summary>The steps from the lowest on; of two with the same target the later counts.</summary>
    private IEnumerable<MileStoneDef> Milestones =>
        (FeatureMeta?.Milestones ?? []).GroupBy(milestone => milestone.Target).Select(same => same.Last()).OrderBy(milestone => milestone.Target);

    public int[] GetMilestoneTargets() => [.. Milestones.Select(milestone => milestone.Target)];
    /// <summary>None for a target that isn't there.</summary>
    public JSONNode GetRewardsForMilestone(int target) =>
        Milestones.FirstOrDefault(milestone => milestone.Target == target) is { } found ? AllRewards[$"{found.RewardId}"] : JSONNode.None;

    /// <summary>A game within the event: where it's asked for. Empty without one of that name.</summary>
    public string ApiPathOf(string game) =>
        FeatureMeta?.Embedded.mg.GetValueOrDefault(game)?.FirstOrDefault() is { Length: > 0 } config ? $"user/mg/{game}/{EventId}-{config}" : "";

    /// <summary>The clock's part in how it stands.</summary>
    /// <param name="now">Seconds since 1970.</param>
    public TournamentState GetConfigState(long now)
    {
        if (now < StartTime) return TournamentState.START;
        if (now < StartTime + Duration.SeasonDuration) return TournamentState.TOURNAMENT_STARTED;
        return now < StartTime + Duration.SeasonDuration + Duration.CooldownDuration ? TournamentState.COOLDOWN : TournamentState.START;
    }

    public static GlobalEventConfig Read(JSONNode node, string teamId)
    {
        var config = Records.Read<GlobalEventConfig>(node);
        config.TeamId ??= teamId;
        config.addDurationInfo(node);
        return config;
    }

    public void addDurationInfo(JSONNode node)
    {
        Records.Fill(Duration, node);
        if (!node.Has("period")) Duration.SeasonDuration = EndTime - StartTime;
        if (!node.Has("CO")) Duration.CooldownDuration = 0;
    }
}

/// <summary>When an event is told, begins and ends: seconds since 1970, and how long its parts are.</summary>
public sealed class EventDuration
{
    [Key("PT")] public long PublishTime;
    [Key("STA")] public long StartTime;
    /// <summary>When it ends, with the time in which only its end is shown.</summary>
    [Key("EX")] public long EndTime;
    [Key("period")] public long SeasonDuration;
    [Key("CO")] public long CooldownDuration;
    [Key("UI")] public string EventUniqueId = "";
}

/// <summary>What clients show of a team's event.</summary>
public sealed class EventClientMeta
{
    [Key("featureSubType")] public string EventType = "";
    [Key("featureName")] public string EventName = "";
    [Key("assetBundle")] public AssetBundleDetails? ThemeAssetDetails;
    [Key("baseBundle")] public AssetBundleDetails? BaseAssetDetails;
}

public sealed class GlobalEventMeta
{
    [Key("milestones")] public List<MileStoneDef> Milestones = [];
    [Key("embedded")] public EmbeddedGames Embedded = new();
}

public sealed class EmbeddedGames
{
    /// <summary>The mini games' configurations by the game's name; the first of each counts.</summary>
    public Dictionary<string, string[]> mg = [];
}

/// <summary>What one player has put in, and has left to spend.</summary>
public sealed class EventPlayerData
{
    [Key("points")] public double Progress;
    [Key("currency")] public double BalanceCurrency;
}

/// <summary>How far a team is.</summary>
public class GlobalEventProgressData
{
    /// <summary>The entry for the whole team.</summary>
    public const string All = "all";

    [Key("EP")] public int? Told;
    /// <summary>What players have in it, by player and for <see cref="All"/>.</summary>
    [Key("DT")] public Dictionary<string, EventPlayerData> playersData = [];
    /// <summary>How the team stands.</summary>
    [Key("state")] public TournamentState? State;

    public int EventProgress => Told ?? (int)(playersData.GetValueOrDefault(All)?.Progress ?? 0);
    public bool IsEventCompleted => State == TournamentState.USER_COMPLETED;
}

/// <summary>A team in the present season of an event.</summary>
public sealed class GlobalEventData : GlobalEventProgressData
{
    [Key("ST")] public TournamentState CurrentEventState = TournamentState.START;
    [Key("SE")] public int Season = -1;

    public void SetProgressData(GlobalEventProgressData progress)
    {
        (Told, playersData) = (progress.EventProgress, progress.playersData);
        if (progress.IsEventCompleted) CurrentEventState = TournamentState.USER_COMPLETED;
    }
}

/// <summary>What waits for the player.</summary>
public class GlobalEventRewardData
{
    /// <summary>All that isn't collected yet; null for nothing.</summary>
    [Key("RW")] public JSONNode[]? MergedRewards;
    /// <summary>The number of milestones whose rewards have been put there.</summary>
    public int? CRI;
}

/// <summary>What a season has brought.</summary>
public sealed class GlobalEventResult : GlobalEventRewardData
{
    /// <summary>The id of the team whose it was.</summary>
    [Key("HI")] public string hostId = "";
    [Key("clientMeta")] public EventClientMeta? ClientMeta;
}
