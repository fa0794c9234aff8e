using Vantor;

namespace Duzu;

/// <summary>Where a team's event stands.</summary>
public enum TournamentState
{
    /// <summary>Not begun, or over.</summary>
    START = -1,
    ELIGIBLE = 0, ELIGIBLITY_MET = 1, ASSIGNED = 2, PUBLISHED = 3, ACTIVE = 4, TOURNAMENT_STARTED = 5, TOURNAMENT_END = 7,
    /// <summary>The event is over: nothing counts any more, and players see its result.</summary>
    COOLDOWN = 9,
    REWARD_COLLECT = 13, DELETED = 15,
    /// <summary>The team has reached the last milestone.</summary>
    USER_COMPLETED = 50,
}

/// <summary>The configuration of a team's event.</summary>
public sealed class GlobalEventConfig
{
    [Key("teamId")] public string? TeamId;
    /// <summary>The event's kind: "CoOp".</summary>
    [Key("fSubType")] public string FeatureSubType = "";
    [Key("version")] public FeatureVersionInfo? EventVersion;
    [Key("featureId", "eventId")] public string EventId = "";
    [Key("clientMeta")] public EventClientMeta? ClientMeta;
    /// <summary>Milestones, and games within the event.</summary>
    [Key("featureMeta")] public GlobalEventMeta? FeatureMeta;
    /// <summary>The rewards by their id.</summary>
    [Key("allRewards")] public JSONNode AllRewards = JSONNode.None;

    /// <summary>The event's times. They come with the team's progress, not with the configuration.</summary>
    [NonSerialized] public EventDuration Duration = new();

    public long StartTime => Duration.StartTime;
    public long EndTime => Duration.EndTime;
    public long PublishTime => Duration.PublishTime;
    public string EventUniqueId => Duration.EventUniqueId;
    public string EventName => ClientMeta?.EventName ?? "";

    /// <summary>The version of this configuration; 0 when it belongs to another team than the given one.</summary>
    public int GetMinorVersion(string parentId) => parentId.Length == 0 || parentId == TeamId ? EventVersion?.MinorVersion ?? 0 : 0;

    /// <summary>The steps from the lowest on; of two with the same target the later counts.</summary>
    private IEnumerable<MileStoneDef> Milestones =>
        (FeatureMeta?.Milestones ?? []).GroupBy(milestone => milestone.Target).Select(same => same.Last()).OrderBy(milestone => milestone.Target);

    public int[] GetMilestoneTargets() => [.. Milestones.Select(milestone => milestone.Target)];
    /// <summary>The rewards of the milestone with this target; none when there is no such milestone.</summary>
    public JSONNode GetRewardsForMilestone(int target) =>
        Milestones.FirstOrDefault(milestone => milestone.Target == target) is { } found ? AllRewards[$"{found.RewardId}"] : JSONNode.None;

    /// <summary>The path at which a mini game of the event is asked for; empty when the event has no game of that name.</summary>
    public string ApiPathOf(string game) =>
        FeatureMeta?.Embedded.mg.GetValueOrDefault(game)?.FirstOrDefault() is { Length: > 0 } config ? $"user/mg/{game}/{EventId}-{config}" : "";

    /// <summary>The event's state by the clock alone.</summary>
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
    /// <summary>When the event ends, after the time in which only its result is shown.</summary>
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

/// <summary>What one player has added to the team's progress, and has left to spend.</summary>
public sealed class EventPlayerData
{
    [Key("points")] public double Progress;
    [Key("currency")] public double BalanceCurrency;
}

/// <summary>How far a team is in its event.</summary>
public class GlobalEventProgressData
{
    /// <summary>The key for the whole team in <see cref="playersData"/>.</summary>
    public const string All = "all";

    [Key("EP")] public int? Told;
    /// <summary>The progress of each player, by their id, and of the whole team under <see cref="All"/>.</summary>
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

/// <summary>Rewards of a team's event that wait for the player.</summary>
public class GlobalEventRewardData
{
    /// <summary>All that isn't collected yet; null for nothing.</summary>
    [Key("RW")] public JSONNode[]? MergedRewards;
    /// <summary>How many milestones the team had reached when the rewards were put together.</summary>
    public int? CRI;
}

/// <summary>What the player has left uncollected of a season that is over.</summary>
public sealed class GlobalEventResult : GlobalEventRewardData
{
    /// <summary>The id of the player's team in that season.</summary>
    [Key("HI")] public string hostId = "";
    [Key("clientMeta")] public EventClientMeta? ClientMeta;
}
