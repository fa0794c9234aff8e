/*
 * Turns the JSON text of a client's message into a typed packet in two steps: the id in "MI" picks
 * the record, and for in-game actions the number in "MP"."PT" picks it among the player's actions.
 */
namespace Duzu;

/// <summary>Reads what a client says to a room.</summary>
public static class LocalServerInMessageFactory
{
    /// <summary>The message, or null for one that rooms don't know.</summary>
    public static WsGameMessage? Decode(string text)
    {
        var node = JSONNode.ParseOrNone(text);
        // An in-game action counts only when "MP" is an object; otherwise it falls through to the
        // last arm and gives null, like an unknown id.
        return node["MI"].Text switch
        {
            RoomJoinPacket.Id => Records.Read<RoomJoinPacket>(node),
            ClosePacket.Id => Records.Read<ClosePacket>(node),
            PlayerKickPacket.Id => Records.Read<PlayerKickPacket>(node),
            PowerupHelpQueryPacket.Id => Records.Read<PowerupHelpQueryPacket>(node),
            InGameAction.Id when node["MP"].IsObject => (PlayerAction)node["MP"]["PT"].Int switch
            {
                PlayerAction.PawnMove => Records.Read<PawnMoveActionPacket>(node),
                PlayerAction.DiceRoll => Records.Read<DiceRollActionPacket>(node),
                PlayerAction.GameStart => Records.Read<GameStartActionPacket>(node),
                PlayerAction.DebugDice => Records.Read<DebugDicePacket>(node),
                PlayerAction.Reroll => Records.Read<RerollAction>(node),
                _ => null,
            },
            _ => null,
        };
    }
}
