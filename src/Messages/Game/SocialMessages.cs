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

public sealed class PowerupHelpQueryPacket : WsGameMessage<PowerupHelpQueryParams>
{
    public PowerupHelpQueryPacket() => MI = "PowerupHelpQuery";
    public PowerupHelpQueryPacket(int userIdx) : this() => MP.IN = userIdx;
}

public sealed class PowerupHelpQueryParams
{
    public int IN;
}
