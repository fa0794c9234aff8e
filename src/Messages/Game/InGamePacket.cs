using static Duzu.PacketConstants.FID;

namespace Duzu;

/// <summary>A message from a game server. Its fields are the message's parameters; features add theirs in files beside this folder.</summary>
public abstract class InGamePacket
{
    /// <summary>Data for features that have no message of their own, by the feature's key.</summary>
    [Key(GAME_FEATURE_DATA)] public JSONNode? FeatureData;

    /// <summary>What has changed in live events, by feature id: any message can bring it.</summary>
    [Key("VTR")] public JSONNode? actionResult;

    /// <summary>What the logs show of the message.</summary>
    [NonSerialized] public JSONNode debugData = JSONNode.Object();

    public virtual void Deserialize(JSONNode mp) => Records.Fill(this, mp);
}

/// <summary>The message id of a packet class. This attribute is its row in the decoder's table.</summary>
[AttributeUsage(AttributeTargets.Class, Inherited = false)]
public sealed class GameMessageAttribute(string id) : Attribute
{
    public string Id => id;
    /// <summary>Tells apart the messages that share an id; 0 for one that has it alone.</summary>
    public int PacketType { get; init; }
}

/// <summary>A message about one room. When the player is in another room by now, it changes nothing.</summary>
public abstract class RoomPacket : InGamePacket
{
    [Key(ROOM_ID)] public string RoomId = "";
}
