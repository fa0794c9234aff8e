/*
 * Turns three messages about moving into fields: a pawn move that was made, the cells that a move
 * could reach, and a change of autoplay. Each class's Deserialize takes one parsed message and
 * copies its parameters by key. The pawn move also fills members that it inherits through
 * TurnAckPacket, and puts its own reads between the inherited ReadPlayer and ReadResult.
 */
using Engine;
using static Duzu.PacketConstants.FID;

namespace Duzu;

/// <summary>Somebody moved a pawn.</summary>
[GameMessage("PPA")]
public sealed class PawnMoveAckPacket : TurnAckPacket
{
    public string InstanceId = "";
    /// <summary>The turn timed out and the server moved for the player.</summary>
    public bool ExplicitTimeout;

    public override void Deserialize(JSONNode mp)
    {
        ReadPlayer(mp);
        mp.Read(INSTANCE_ID, ref InstanceId);
        mp.Read(PAWN_COUNTER, ref Counter);
        PawnProgressArray = mp.Pick(PROGRESS_META, nameof(PawnProgressArray)).Movements<PawnProgressInfo>();
        CaptureInfoArray = mp.Pick(CAPTURE_META, nameof(CaptureInfoArray)).Movements<CaptureMetaInfo>();
        mp[PAWN_HIGHLIGHT].ReadHighlights(PawnHighlight, MoveIndexMap);
        mp.Read(EXPILICIT_TIMEOUT, ref ExplicitTimeout);
        ReadResult(mp);
    }
}

/// <summary>The cells that each value of the dice would lead to.</summary>
[GameMessage("MQR")]
public sealed class MoveQueryResponsePacket : InGamePacket
{
    public string RoomId = "";
    public int Index;
    public Dictionary<int, List<CellIdentifier>> MovePosMap = [];

    public override void Deserialize(JSONNode mp)
    {
        mp.Read(ROOM_ID, ref RoomId);
        mp.Read(INDEX, ref Index);
        // The keys are dice values as text: an entry "6" with one cell of userIdx 1 and cellId 20
        // gives MovePosMap[6] a single CellIdentifier(1, 20). Two keys with the same number would
        // leave the later list.
        foreach (var (value, cells) in mp[MOVE_POS].Entries)
            MovePosMap[value.NumberOr0()] = [.. cells.Select(cell => new CellIdentifier(cell["userIdx"].Int, cell["cellId"].Int))];
    }
}

/// <summary>The server plays for somebody, or no longer does.</summary>
[GameMessage("AP")]
public sealed class AutoplayPacket : InGamePacket
{
    public string InstanceId = "";
    public string RoomId = "";
    public string Pid = "";
    public int Index;
    public bool Autoplay;
    public DiceRollCheckPoint? DiceRollCheckPoint;

    public override void Deserialize(JSONNode mp)
    {
        mp.Read(ROOM_ID, ref RoomId);
        mp.Read(INSTANCE_ID, ref InstanceId);
        mp.Read(USER_ID, ref Pid);
        mp.Read(INDEX, ref Index);
        mp.Read(AUTOPLAY, ref Autoplay);
        // The checkpoint is given the whole message, not the value under this key; without the key
        // the field stays null.
        if (mp.Has(DICE_ROLL_CHECKPOINT)) DiceRollCheckPoint = new(mp);
    }
}
