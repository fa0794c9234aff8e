/*
 * Builds the messages that remove a player, chat, handle friend requests and ask about power-up
 * help. Each packet's parameterless constructor sets the code in MI. The other constructor runs it
 * first through this(), then fills MP, so both ways give the same code.
 */
namespace Duzu;

/// <summary>Removes a player from the table.</summary>
public sealed class PlayerKickPacket : WsGameMessage<PlayerKickPacketParams>
{
    public PlayerKickPacket() => MI = "PK";
    public PlayerKickPacket(string userId) : this() => MP.PI = userId;
}

public sealed class PlayerKickPacketParams
{
    public string PI = "";
}

/// <summary>A chat line.</summary>
public sealed class SocialMessagePacket : WsGameMessage<SocialMessagePacketParams>
{
    public SocialMessagePacket() => MI = "SO";

    /// <summary>
    /// Only this constructor passes the text through ChatText.Clean; a line put into SMS directly
    /// stays as given.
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

public enum FriendRequestType
{
    FRIEND_REQUEST_ADD = 1,
    FRIEND_REQUEST_REMOVE = 2,
    FRIEND_REQUEST_ACCEPT = 3,
    FRIEND_REQUEST_DENY = 4,
    FRIEND_REQUEST_NUDGE_DENY = 5,
}

public sealed class FriendRequestPacket : WsGameMessage<FriendRequestPacketParams>
{
    public FriendRequestPacket() => MI = "fa";

    public FriendRequestPacket(string pid, string roomId, FriendRequestType type) : this() =>
        MP = new() { PT = Code(type), PD = pid, RI = roomId };

    /// <summary>
    /// PT carries these numbers, not the enum's own: ADD is 1 but becomes 22. DENY gets 25 from the
    /// default arm, as would a new enum value without an arm.
    /// </summary>
    private static int Code(FriendRequestType type) => type switch
    {
        FriendRequestType.FRIEND_REQUEST_ADD => 22,
        FriendRequestType.FRIEND_REQUEST_REMOVE => 23,
        FriendRequestType.FRIEND_REQUEST_ACCEPT => 24,
        FriendRequestType.FRIEND_REQUEST_NUDGE_DENY => 49,
        _ => 25,
    };
}

public sealed class FriendRequestPacketParams
{
    public int PT;
    public string PD = "";
    public string RI = "";
}

public sealed class PowerupHelpQueryPacket : WsGameMessage<PowerupHelpQueryParams>
{
    public PowerupHelpQueryPacket() => MI = "PowerupHelpQuery";
    /// <summary>
    /// IN starts at 0, so a packet made without an index looks like one for index 0.
    /// </summary>
    public PowerupHelpQueryPacket(int userIdx) : this() => MP.IN = userIdx;
}

public sealed class PowerupHelpQueryParams
{
    public int IN;
}
