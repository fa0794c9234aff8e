/*
 * Builds the requests that a player sends about a room: start, reload, rematch, bot takeover and
 * invitation. Each request is a pair: a packet, and a parameter class that passes its own
 * PlayerAction to the base constructor, so the parameter type alone decides which action is sent.
 * Constructors with arguments put a new parameter object into MP, while requests without data have
 * nothing to fill in.
 */
namespace Duzu;

public sealed class GameStartActionPacket : InGameAction<GameStartPacketParams>
{
    public GameStartActionPacket() { }
    public GameStartActionPacket(bool isRematch, int botCount) => MP = new() { IR = isRematch, NB = botCount };
}

public sealed class GameStartPacketParams() : InGameActionParams(PlayerAction.GameStart)
{
    public bool IR;
    /// <summary>Computer players to add.</summary>
    public int NB;
}

/// <summary>Asks for the whole state of the room.</summary>
public sealed class ReinitializePacket : InGameAction<ReinitializePacketParams>;

public sealed class ReinitializePacketParams() : InGameActionParams(PlayerAction.Reinitialize);

public sealed class RematchRequestPacket : InGameAction<RematchRequestPacketParams>
{
    public RematchRequestPacket() { }
    /// <summary>
    /// VC is derived from the add-on, so the two can't disagree: 1 (AUDIO_CHAT) gives VC true,
    /// while 0 or any other number gives false and still travels in CAO.
    /// </summary>
    public RematchRequestPacket(string roomId, int communicationAddOn) =>
        MP = new() { RI = roomId, VC = communicationAddOn == (int)InGameCommunicationAddOn.AUDIO_CHAT, CAO = communicationAddOn };
}

public sealed class RematchRequestPacketParams() : InGameActionParams(PlayerAction.RematchRequest)
{
    public string RI = "";
    public bool VC;
    public int CAO;
}

public sealed class RematchAcceptPacket : InGameAction<RematchAcceptPacketParams>;

public sealed class RematchAcceptPacketParams() : InGameActionParams(PlayerAction.RematchAccept);

public sealed class RematchDeclinePacket : InGameAction<RematchDeclinePacketParams>;

public sealed class RematchDeclinePacketParams() : InGameActionParams(PlayerAction.RematchDecline);

public sealed class ReplaceWithBotPacket : InGameAction<ReplaceWithBotPacketParams>
{
    public ReplaceWithBotPacket() { }
    public ReplaceWithBotPacket(string pid, bool replace) => MP = new() { PI = pid, RWB = replace };
}

public sealed class ReplaceWithBotPacketParams() : InGameActionParams(PlayerAction.ReplaceWithBot)
{
    public string PI = "";
    public bool RWB;
}

/// <summary>Asks friends to the player's private table.</summary>
public sealed class InviteSendPacket : InGameAction<InviteSendPacketParams>
{
    public InviteSendPacket() { }
    /// <summary>
    /// The ids travel as one text: "a" and "b" become "a,b", and an empty sequence becomes "". An
    /// id must not contain a comma itself, or it would read as two.
    /// </summary>
    public InviteSendPacket(IEnumerable<string> pids, string roomId, string instanceId, int communicationAddOn) => MP = new()
    {
        II = instanceId, RI = roomId, UI = string.Join(",", pids), VC = communicationAddOn == (int)InGameCommunicationAddOn.AUDIO_CHAT,
        CAO = communicationAddOn,
    };
}

public sealed class InviteSendPacketParams() : InGameActionParams(PlayerAction.InviteSend)
{
    public string II = "";
    public string RI = "";
    public string UI = "";
    public bool VC;
    public int CAO;
}
