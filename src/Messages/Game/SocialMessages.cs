/*
 * Builds the messages about other people at the table, and the power-up help query. Every packet
 * sets its message id MI in the parameterless constructor, and the constructors with arguments
 * chain through it, so a new one must do the same or MI stays unset. Parameters are then either
 * written into the existing MP or replaced as a whole.
 */
namespace Duzu;

/// <summary>Removes a player from the table.</summary>
public sealed class PlayerKickPacket : WsGameMessage<PlayerKickPacketParams>
{
    public const string Id = "PK";

    public PlayerKickPacket() => MI = Id;
    public PlayerKickPacket(string userId) : this() => MP.PI = userId;
}

public sealed class PlayerKickPacketParams
{
    public string PI = "";
}

/// <summary>A chat line.</summary>
public sealed class SocialMessagePacket : WsGameMessage<SocialMessagePacketParams>
{
    public const string Id = "SO";

    public SocialMessagePacket() => MI = Id;

    /// <summary>
    /// The text passes through ChatText.Clean first and is then sent as the only entry of the SMS
    /// list.
    /// </summary>
    public SocialMessagePacket(string msg, bool isFastMsg, string userId, string roomId) : this() =>
        MP = new() { PI = userId, RI = roomId, FM = isFastMsg, SMS = [ChatText.Clean(msg)] };
}

public sealed class SocialMessagePacketParams
{
    public string PI = "";
    public string RI = "";
    public bool FM;
    public List<string> SMS = [];
}

/// <summary>What the player does about a friendship with somebody at the table.</summary>
public enum FriendRequestType { FRIEND_REQUEST_ADD = 1, FRIEND_REQUEST_REMOVE, FRIEND_REQUEST_ACCEPT, FRIEND_REQUEST_DENY, FRIEND_REQUEST_NUDGE_DENY }

public sealed class FriendRequestPacket : WsGameMessage<FriendRequestPacketParams>
{
    public const string Id = "fa";

    public FriendRequestPacket() => MI = Id;

    /// <summary>
    /// The request type is translated to the PlayerAction that goes into PT. The last arm takes
    /// FRIEND_REQUEST_DENY and also undefined numbers such as 0, so a new type without its own arm
    /// would be sent as a refusal.
    /// </summary>
    public FriendRequestPacket(string pid, string roomId, FriendRequestType type) : this() => MP = new()
    {
        PD = pid, RI = roomId,
        PT = type switch
        {
            FriendRequestType.FRIEND_REQUEST_ADD => PlayerAction.FriendAdd,
            FriendRequestType.FRIEND_REQUEST_REMOVE => PlayerAction.FriendRemove,
            FriendRequestType.FRIEND_REQUEST_ACCEPT => PlayerAction.FriendAccept,
            FriendRequestType.FRIEND_REQUEST_NUDGE_DENY => PlayerAction.FriendNudgeDeny,
            _ => PlayerAction.FriendDeny,
        },
    };
}

public sealed class FriendRequestPacketParams
{
    public PlayerAction PT;
    public string PD = "";
    public string RI = "";
}

public sealed class PowerupHelpQueryPacket : WsGameMessage<PowerupHelpQueryParams>
{
    public const string Id = "PowerupHelpQuery";

    public PowerupHelpQueryPacket() => MI = Id;
    public PowerupHelpQueryPacket(int userIdx) : this() => MP.IN = userIdx;
}

public sealed class PowerupHelpQueryParams
{
    public int IN;
}
