using static Duzu.PacketConstants.FID;

namespace Duzu;

/// <summary>
/// What a game server says: the fields are the message's parameters, for who writes them and for who reads them. A packet takes parts
/// from features, each in its own file beside this folder.
/// </summary>
public abstract class InGamePacket
{
    /// <summary>What features that have no message of their own are told, by their keys.</summary>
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

/// <summary>A message that means one room. One for another room comes late, and changes nothing.</summary>
public abstract class RoomPacket : InGamePacket
{
    [Key(ROOM_ID)] public string RoomId = "";
}
