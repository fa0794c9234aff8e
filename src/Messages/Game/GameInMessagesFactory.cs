using System.Collections.Frozen;
using System.Reflection;

namespace Duzu;

/// <summary>Reads and writes what game servers say. A packet class joins by its <see cref="GameMessageAttribute"/>.</summary>
public static class GameInMessagesFactory
{
    private static readonly FrozenDictionary<Type, GameMessageAttribute> rows_ = typeof(InGamePacket).Assembly.GetTypes()
        .Where(type => type.IsSubclassOf(typeof(InGamePacket)) && type.IsDefined(typeof(GameMessageAttribute), false))
        .ToFrozenDictionary(type => type, type => type.GetCustomAttribute<GameMessageAttribute>(false)!);

    private static readonly FrozenDictionary<(string, int), Type> packets_ = rows_.ToFrozenDictionary(
        row => (row.Value.Id, row.Value.PacketType), row => row.Key);

    public static InGamePacket? Decode(string msgData) => Decode(msgData, out _);

    /// <summary>Returns a message's packet and parameters; null for both when the id is unknown, or the text is no message.</summary>
    public static InGamePacket? Decode(string msgData, out JSONNode? msgParams)
    {
        var message = JSONNode.ParseOrNone(msgData);
        msgParams = null;
        if (Make(message[PacketConstants.HEADER.MESSAGE_ID].Text) is not { } packet) return null;
        msgParams = message[PacketConstants.HEADER.MESSAGE_PARAMS];
        packet.Deserialize(msgParams);
        return packet;
    }

    internal static InGamePacket? Make(string id, int packetType = 0) =>
        packets_.TryGetValue((id, packetType), out var type) ? (InGamePacket)Activator.CreateInstance(type)! : null;

    /// <summary>The text of the message that carries a packet.</summary>
    public static string Encode(InGamePacket packet)
    {
        var (row, message, mp) = (rows_[packet.GetType()], JSONNode.Object(), Records.ToNode(packet));
        if (row.PacketType > 0) mp[PacketConstants.FID.PACKET_TYPE] = row.PacketType;
        message[PacketConstants.HEADER.MESSAGE_ID] = row.Id;
        message[PacketConstants.HEADER.MESSAGE_PARAMS] = mp;
        return message.ToString();
    }
}
