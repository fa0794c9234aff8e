namespace Duzu;

/// <summary>Reads what a client says to a room.</summary>
public static class LocalServerInMessageFactory
{
    /// <summary>The message, or null for one that rooms don't know.</summary>
    public static WsGameMessage? Decode(string text)
    {
        var node = JSONNode.ParseOrNone(text);
        return node["MI"].Text switch
        {
            "jr" => Records.Read<RoomJoinPacket>(node),
            "cl" => Records.Read<ClosePacket>(node),
            "PK" => Records.Read<PlayerKickPacket>(node),
            "PowerupHelpQuery" => Records.Read<PowerupHelpQueryPacket>(node),
            "ia" when node["MP"].IsObject => node["MP"]["PT"].Int switch
            {
                0 => Records.Read<PawnMoveActionPacket>(node),
                1 => Records.Read<DiceRollActionPacket>(node),
                33 => Records.Read<GameStartActionPacket>(node),
                35 => Records.Read<DebugDicePacket>(node),
                47 => Records.Read<RerollAction>(node),
                _ => null,
            },
            _ => null,
        };
    }
}
