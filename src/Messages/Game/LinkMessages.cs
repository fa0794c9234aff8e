/*
 * Builds the messages for returning to a match, leaving it and acknowledging a heartbeat. Each
 * parameterless constructor writes the packet's Id into MI; the longer ones run it first through
 * this() and then fill MP, so both are set when they finish.
 */
namespace Duzu;

/// <summary>Asks to come back into the match after the connection was lost.</summary>
public sealed class ReconnectPacket : WsGameMessage<ReconnectPacketParams>
{
    public const string Id = "rc";

    public ReconnectPacket() => MI = Id;

    /// <summary>
    /// All six arguments are strings and their order differs from that of the fields, so swapped
    /// ones still compile; pid goes into UI.
    /// </summary>
    public ReconnectPacket(string pid, string instanceId, string roomId, string sessionKey, string powerupId, string featurePayloadData) : this() =>
        MP = new() { UI = pid, SK = sessionKey, RI = roomId, II = instanceId, PT = powerupId, GFPD = featurePayloadData };
}

public sealed class ReconnectPacketParams
{
    public string UI = "";
    public string SK = "";
    public string RI = "";
    public string II = "";
    /// <summary>The power-up of the last predicted roll; "-1" without one.</summary>
    public string PT = "";
    public string GFPD = "";
}

/// <summary>How a game is left.</summary>
public enum GameExitType
{
    GAME_INTERNAL = 0,
    USER_SELECTION = 1,
    RECONNECT = 2,
    REJOIN = 3,
    FORCE_KICK = 4,
}

public sealed class ClosePacket : WsGameMessage<ClosePacketParams>
{
    public const string Id = "cl";

    public ClosePacket() => MI = Id;

    /// <summary>
    /// exitType is a plain int, so a GameExitType needs a cast: FORCE_KICK is stored in ETG as 4.
    /// </summary>
    public ClosePacket(string userId, string sessionKey, string roomId, int exitType, string surveyOptionId) : this() =>
        MP = new() { UI = userId, SK = sessionKey, RI = roomId, ETG = exitType, GSO = surveyOptionId };
}

public sealed class ClosePacketParams
{
    public string UI = "";
    public string SK = "";
    public string RI = "";
    public int ETG;
    public string GSO = "";
}

public sealed class HeartbeatClientAckPacket : WsGameMessage<HeartbeatAckParams>
{
    public const string Id = "HB";

    public HeartbeatClientAckPacket() => MI = Id;
}

public sealed class HeartbeatAckParams;
