namespace Duzu;

/// <summary>The result of a change that a player wanted to make to a team.</summary>
public enum TeamUpdateStatusCode
{
    TeamUpdateSuccess, TeamNotFoundError, TeamFull, TeamInviteInvalid, TeamInviteAlreadySent, TeamInviteNotFound, TeamInviteExpired,
    TeamParticipantAlreadyExists,
    TeamUpdateFailed, TeamParticipantNotFound, TeamServerError,
}

/// <summary>How players change their teams.</summary>
public static class GlobalTeamUpdateType
{
    public const string ACCEPT_INVITE = "accept", REJECT_INVITE = "reject", SEND_INVITE = "invite";
}

/// <summary>What is known of one team, besides its players.</summary>
public sealed class GlobalTeamBase
{
    [Key("TN")] public string TeamName = "";
    [Key("MTS")] public int maxTeamSize;
    [Key("HP")] public string HostPid = "";
    [Key("UI")] public string UniqueId = "";
}

/// <summary>A player who is in a team, has an open invitation, or could be invited.</summary>
public sealed class TeamPlayer
{
    [Key("NM")] public string Name = "";
    /// <summary>The number of the player's avatar.</summary>
    [Key("AV"), AsText] public int Avatar;
    /// <summary>The id of the player's social account.</summary>
    [Key("SU")] public string Snuid = "";
    /// <summary>The name of the player's own picture.</summary>
    [Key("CP")] public string? CustomPicUrl;

    /// <summary>The player's id, which is also the key of this entry.</summary>
    [NonSerialized] public string Pid = "";
}

/// <summary>The players in and around a team, by their ids, in the order in which the server tells them.</summary>
public sealed class TeamParticipantInfo : ISerializationCallbacks
{
    [Key("PAR")] public Dictionary<string, TeamPlayer> Participants = [];
    /// <summary>Who have invited the player.</summary>
    [Key("PIV")] public Dictionary<string, TeamPlayer> PendingInvitations = [];
    /// <summary>Whom the player may like to invite.</summary>
    [Key("IS")] public Dictionary<string, TeamPlayer> InviteSuggestions = [];

    public void OnBeforeSerialize() { }

    public void OnAfterDeserialize()
    {
        foreach (var (pid, player) in Participants.Concat(PendingInvitations).Concat(InviteSuggestions))
        {
            player.Pid = pid;
            if (!string.IsNullOrEmpty(player.CustomPicUrl)) player.Avatar = ChangeProfile.OwnPicture;
        }
    }
}

/// <summary>Asks for one team.</summary>
public sealed class GlobalTeamVantorPacketPayload
{
    [Key("TI")] public string TeamId = "";
    /// <summary>The configurations that the client has, by event.</summary>
    public Dictionary<string, FeatureVersionInfoPayload>? EI;
    public string NV = "";
}

/// <summary>Changes a team.</summary>
public sealed class GlobalTeamUpdatePacketParams
{
    [Key("TI")] public string TeamId = "";
    /// <summary>A <see cref="GlobalTeamUpdateType"/>.</summary>
    [Key("UT")] public string UpdateType = "";
    /// <summary>The players whom the change concerns. When the player has followed a link, the event's id comes after them.</summary>
    [Key("PI")] public string[] PlayerIds = [];
}

/// <summary>The player's teams, and what earlier seasons have left.</summary>
public sealed class GlobalTeamServiceConnectAck
{
    [Key("TES")] public Dictionary<string, GlobalTeamBase> Teams = [];
    [Key("RE")] public GlobalEventResults? Results;
}

/// <summary>One team with its events.</summary>
public sealed class GlobalTeamInfoPacket
{
    [Key("TI")] public string TeamId = "";
    [Key("TPI")] public TeamParticipantInfo? TeamParticipantInfo;
    /// <summary>The events by their kind, and by their id.</summary>
    [Key("FD")] public Dictionary<string, Dictionary<string, GlobalEventNode>> Features = [];
    [Key("RE")] public GlobalEventResults? Results;
}

public sealed class GlobalEventNode
{
    /// <summary>A <see cref="GlobalEventConfig"/>; absent when the client has it.</summary>
    public JSONNode EC = JSONNode.None;
    /// <summary>A <see cref="GlobalEventData"/> with its <see cref="EventDuration"/>.</summary>
    public JSONNode PE = JSONNode.None;
}

public sealed class GlobalEventResults
{
    /// <summary>The results by event and season: "treetop_4".</summary>
    public Dictionary<string, GlobalEventResult>? CoOp;
}

/// <summary>The result of a change to a team.</summary>
public sealed class GlobalTeamUpdateAckPacket
{
    [Key("TI")] public string TeamId = "";
    /// <summary>The number of a <see cref="TeamUpdateStatusCode"/>; null for a success.</summary>
    [Key("SC")] public string? Code;
    /// <summary>The change that was asked for, and its players. Not every server repeats them.</summary>
    [Key("UT")] public string? UpdateType;
    [Key("PI")] public string[]? PlayerIds;
    [Key("TPI")] public TeamParticipantInfo? TeamParticipantInfo;

    public TeamUpdateStatusCode StatusCode => Code == null ? TeamUpdateStatusCode.TeamUpdateSuccess
        : int.TryParse(Code, out var code) && Enum.IsDefined((TeamUpdateStatusCode)code) ? (TeamUpdateStatusCode)code : TeamUpdateStatusCode.TeamUpdateFailed;
}

/// <summary>The messages to and from the teams' service, besides those that all services have.</summary>
public static class GlobalTeamUri
{
    public const string Update = "UP", UpdateAck = "UPA";
}

/// <summary>What a game has brought for a team's event.</summary>
public sealed class CoOpCurrencyProgress
{
    public int progress;
}

/// <summary>What players tell their teammates and friends of a team's event.</summary>
public static class CoOpNews
{
    public const string Milestone = "Unlocked Co-Op Event Milestone", FriendsMilestone = "Friend Unlocked Co-op Event Milestone",
        Nudge = "Nudged to complete coop event";
}
