/*
 * Reads two messages about friendship within a game, a change to a request between two players and
 * the server's hint to make one, by copying their values into fields.
 */
using Engine;
using static Duzu.PacketConstants.FID;

namespace Duzu;

/// <summary>A friend request between players of the game: 26 sent, 27 accepted (1) or ended (-1).</summary>
[GameMessage("FU")]
public sealed class FriendRequestUpdatePacket : InGamePacket
{
    public string RoomId = "";
    public string Pid = "";
    public string Pid2 = "";
    public string Snuid = "";
    public string Snuid2 = "";
    public int Packet;
    /// <summary>
    /// Must be read together with Packet: 27 alone doesn't tell an accepted friendship (1) from an
    /// ended one (-1).
    /// </summary>
    public int Delta;

    public override void Deserialize(JSONNode mp)
    {
        mp.Read(ROOM_ID, ref RoomId);
        mp.Read(PID, ref Pid);
        mp.Read(PACKET_TYPE, ref Packet);
        mp.Read(PacketConstants.FID.SNUID, ref Snuid);
        mp.Read(SNUID2, ref Snuid2);
        mp.Read(PID2, ref Pid2);
        mp.Read(DELTA, ref Delta);
    }
}

/// <summary>The server suggests befriending a player of the game.</summary>
[GameMessage("FRN")]
public sealed class FriendRequestNudgePacket : InGamePacket
{
    public string RoomId = "";
    public string Pid = "";
    public string ConditionStr = "";
    /// <summary>
    /// Comes from INSTANCE_ID, the key that BootCollectPacket reads into InstanceId.
    /// </summary>
    public string GameInstanceId = "";

    public override void Deserialize(JSONNode mp)
    {
        mp.Read(ROOM_ID, ref RoomId);
        mp.Read(PID, ref Pid);
        mp.Read(ADD_FRIEND_NUDGE_CONDITION, ref ConditionStr);
        mp.Read(INSTANCE_ID, ref GameInstanceId);
    }
}
