using Vantor;
using static Duzu.PacketConstants;

namespace Duzu;

/// <summary>One of the player's teams.</summary>
public sealed class GlobalTeam(string id, GlobalTeamBase info)
{
    public string TeamId => id;
    public int maxTeamSize => info.maxTeamSize;
    public string UniqueId => info.UniqueId;
    public TeamParticipantInfo teamParticipantInfo = new();
    /// <summary>The ids of the team's events, by the kind of event.</summary>
    public Dictionary<string, string[]> EmbeddedFeatureIdMap = [];
}

/// <summary>Knows the player's teams, their members, and who would like to join them. Every change is asked of the server.</summary>
public sealed class GlobalTeamController : AbstractFeatureController
{
    private static readonly TimeSpan patience_ = TimeSpan.FromSeconds(8);

    public static GlobalTeamController Instance => VantorController.Instance.GetFeatureHandler<GlobalTeamController>(FEATURE_URI.GlobalTeam)!;

    /// <summary>The player's teams, in the order in which the server has told them.</summary>
    public Dictionary<string, GlobalTeam> Teams { get; } = [];

    /// <summary>Told when a team's members or its progress have changed.</summary>
    public News<string> OnTeamUpdated { get; } = new();
    /// <summary>
    /// Told the server's answer to a change that the player has asked for. Listeners show failures to the player; without any, a popup does.
    /// </summary>
    public News<string, TeamUpdateStatusCode> OnTeamUpdateResponse { get; } = new();

    private static bool IsOn => ExperimentController.Variant(ExperimentNames.DUZU_COOP_CONTROL) >= 2;
    private static GlobalEventsController Events => GlobalEventsController.Instance;

    protected override void OnCreated() => Follow(VantorController.Instance.PlayerMetaChanged, HandleTeamUpdateOnEventTrigger);


    /// <summary>Asks for the teams: a game or another device may have changed them.</summary>
    public void HandleTeamUpdateOnEventTrigger()
    {
        if (!IsOn) return;
        if (Teams.Count == 0) SendServiceConnect();
        foreach (var team in Teams.Keys.ToArray()) SendFetchInfo(team);
    }

    public override void SendServiceConnect()
    {
        TW.StatsController.CountV2("championship", 1, "global_leaderboard_fetch", "send_service_connect");
        Send(ROUTER_URI.SERVICE_CONNECT, new VANTORServiceConnectPacketParams { NV = VantorController.Instance.VANTOR_CLIENT_VERSION });
    }

    public void SendFetchInfo(string teamId) => Send(ROUTER_URI.URI_FEATURE_GET,
        new GlobalTeamVantorPacketPayload { TeamId = teamId, EI = Events.GetMinorVersions(teamId), NV = VantorController.Instance.VANTOR_CLIENT_VERSION });

    /// <summary>Sends a message; keys without a value are left out.</summary>
    private void Send<T>(string uri, T payload) => VantorController.Instance.Send(FeatureUri, uri, Records.ToNode(payload));

    private sealed record Wish(string Type, string[] Whom)
    {
        public TaskCompletionSource<TeamUpdateStatusCode> Answer { get; } = new();
        public string? AskedAt { get; } = Match.Here;
    }

    /// <summary>Teams that weren't in the server's list, and for which it was fetched once more.</summary>
    private readonly HashSet<string> strangers_ = [];

    /// <summary>Wishes that the server hasn't answered yet.</summary>
    private readonly List<Wish> asked_ = [];

    /// <param name="teamId">The player's team.</param>
    /// <param name="playerIds">The players whom the change concerns.</param>
    /// <param name="updateType">A <see cref="GlobalTeamUpdateType"/>.</param>
    /// <returns>The server's answer; null when none has come, of which the player has been told.</returns>
    public async Task<TeamUpdateStatusCode?> SendTeamUpdate(string teamId, string[] playerIds, string updateType)
    {
        var (session, wish) = (PlayerSession.Current, new Wish(updateType, playerIds));
        if (RouterController.Instance.IsConnected())
        {
            asked_.Add(wish);
            Send(GlobalTeamUri.Update, new GlobalTeamUpdatePacketParams { TeamId = teamId, UpdateType = updateType, PlayerIds = playerIds });
            // A line can be dead for long before that is known.
            await Task.WhenAny(wish.Answer.Task, Task.Delay(patience_));
            asked_.Remove(wish);
            if (session.HasEnded) throw new OperationCanceledException("The player has gone");
        }
        if (wish.Answer.Task.IsCompleted) return await wish.Answer.Task;
        LobbyTurn.ShowUnlessPlaying(Claim.ExplainSilence, wish.AskedAt);
        return null;
    }

    public override void HandleFeatureMessage(string uri, JSONNode payload)
    {
        if (!IsOn) return;
        switch (uri)
        {
            case ROUTER_URI.SERVICE_CONNECT_ACK: HandleServiceConnectAck(Records.Read<GlobalTeamServiceConnectAck>(payload)); break;
            case ROUTER_URI.URI_FEATURE_GET_ACK: HandleTeamInfoAck(Records.Read<GlobalTeamInfoPacket>(payload)); break;
            case GlobalTeamUri.UpdateAck: HandleTeamUpdateAck(Records.Read<GlobalTeamUpdateAckPacket>(payload)); break;
        }
    }

    /// <summary>Tells the player what teammates and friends have done in the event.</summary>
    public override void OnFriendsEvent(FriendEventNews news) => CoOpController.Instance.OnFriendsEvent(news);

    private void HandleServiceConnectAck(GlobalTeamServiceConnectAck told)
    {
        var before = Teams.ToDictionary();
        Teams.Clear();
        foreach (var (id, info) in told.Teams)
        {
            // The team's members and events stay as they were until the server tells them anew.
            Teams[id] = new(id, info)
            {
                teamParticipantInfo = before.GetValueOrDefault(id)?.teamParticipantInfo ?? new(),
                EmbeddedFeatureIdMap = before.GetValueOrDefault(id)?.EmbeddedFeatureIdMap ?? [],
            };
            SendFetchInfo(id);
        }
        Events.SetEventResults(told.Results);
        CoOpController.Instance.OnTeamsTold();
    }

    private void HandleTeamInfoAck(GlobalTeamInfoPacket told)
    {
        if (!Teams.TryGetValue(told.TeamId, out var team))
        {
            // A new event may have begun while there was no connection. A team that the new list lacks, too, isn't the player's.
            if (strangers_.Add(told.TeamId)) SendServiceConnect();
            return;
        }
        var invitations = team.teamParticipantInfo.PendingInvitations;
        if (told.TeamParticipantInfo != null) team.teamParticipantInfo = told.TeamParticipantInfo;
        var isNews = true;
        foreach (var events in told.Features.Values)
            foreach (var (id, node) in events) isNews &= Events.Take(told.TeamId, id, node);
        team.EmbeddedFeatureIdMap = told.Features.ToDictionary(kind => kind.Key, kind => kind.Value.Keys.ToArray());
        if (isNews) Events.SetEventResults(told.Results);
        CoOpController.Instance.CheckAndInitCoOpEvent();
        OnTeamUpdated.Tell(told.TeamId);
        CoOpController.Instance.TellInvitations(team, invitations);
        FireTeamStats(team);
    }

    private void HandleTeamUpdateAck(GlobalTeamUpdateAckPacket told)
    {
        // Some requests are answered after they were given up, and some never. A server that doesn't say which one it answers keeps to their order.
        var wish = asked_.Find(one => told.PlayerIds == null || one.Type == told.UpdateType && one.Whom.SequenceEqual(told.PlayerIds));
        if (OnTeamUpdateResponse.IsHeard) OnTeamUpdateResponse.Tell(told.TeamId, told.StatusCode);
        else if (told.StatusCode != TeamUpdateStatusCode.TeamUpdateSuccess)
            LobbyTurn.ShowUnlessPlaying(() => Claim.Explain(0, TokenOf(told.StatusCode)), wish?.AskedAt);
        if (told.TeamParticipantInfo != null && Teams.TryGetValue(told.TeamId, out var team))
        {
            team.teamParticipantInfo = told.TeamParticipantInfo;
            OnTeamUpdated.Tell(told.TeamId);
            // Whoever has joined has brought points, too.
            SendFetchInfo(told.TeamId);
        }
        if (wish == null) return;
        asked_.Remove(wish);
        wish.Answer.SetResult(told.StatusCode);
    }

    public static string TokenOf(TeamUpdateStatusCode code) => code == TeamUpdateStatusCode.TeamFull ? "COOP_JOINED_ANOTHER_TEAM_GENERIC" : $"{code}";

    private static void FireTeamStats(GlobalTeam team)
    {
        var info = team.teamParticipantInfo;
        TW.StatsController.CountV2("team_mapping", info.Participants.Count, "friends_teammates", "", "", team.TeamId, team.UniqueId);
        TW.StatsController.CountV2("team_mapping", info.PendingInvitations.Count, "friends_invitations", "", "", team.UniqueId);
        TW.StatsController.CountV2("team_mapping", info.InviteSuggestions.Count, "friends_suggestions", "", "", team.TeamId, team.UniqueId);
    }

    public GlobalTeam? GetTeam(string teamId) => Teams.GetValueOrDefault(teamId);
    public bool IsTeamCompleted(string teamId) => GetTeam(teamId) is { } team && team.teamParticipantInfo.Participants.Count == team.maxTeamSize;
    public int MaxTeamSize(string teamId) => GetTeam(teamId)?.maxTeamSize ?? 0;

    /// <summary>The team that plays an event; empty when none of the player's does.</summary>
    public string GetTeamIdForEvent(string eventId) =>
        Teams.Values.FirstOrDefault(team => team.EmbeddedFeatureIdMap.GetValueOrDefault(CoOpController.EventType)?.Contains(eventId) == true)?.TeamId ?? "";

    /// <param name="teamId">The team's id; without such a team there is nobody.</param>
    /// <param name="addMySelfInFront">Whether the player comes first.</param>
    public List<TeamPlayer> GetTeammates(string teamId, bool addMySelfInFront)
    {
        List<TeamPlayer> players = [.. (GetTeam(teamId)?.teamParticipantInfo.Participants ?? []).Values];
        if (addMySelfInFront && players.Find(player => player.Pid == CoOpController.Me) is { } me) Utils.MoveToFirst(players, me);
        return players;
    }

    public List<TeamPlayer> GetPendingInvites(string teamId) => Visible(GetTeam(teamId)?.teamParticipantInfo.PendingInvitations);
    public List<TeamPlayer> GetSuggestions(string teamId) => Visible(GetTeam(teamId)?.teamParticipantInfo.InviteSuggestions);

    /// <summary>The players, without those whom the signed-in player has blocked.</summary>
    private static List<TeamPlayer> Visible(Dictionary<string, TeamPlayer>? players) =>
        [.. (players ?? []).Values.Where(player => !FriendController.People.IsBlocked(player.Pid))];

    public void RemoveFromPendingInvites(string teamId, string pid) => GetTeam(teamId)?.teamParticipantInfo.PendingInvitations.Remove(pid);
}

public static partial class ExperimentNames
{
    /// <summary>The experiment with events for teams: they are there from 2 on.</summary>
    public const string DUZU_COOP_CONTROL = "duzu_coop_control";
}
