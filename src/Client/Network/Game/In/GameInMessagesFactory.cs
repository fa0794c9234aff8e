using System.Collections.Frozen;
using System.Reflection;
using Engine;

namespace Duzu;

/// <summary>Decodes game messages. A packet class joins by its <see cref="GameMessageAttribute"/>.</summary>
public static class GameInMessagesFactory
{
    private static readonly FrozenDictionary<string, Func<InGamePacket>> packets_ = typeof(InGamePacket).Assembly.GetTypes()
        .Where(type => type.IsSubclassOf(typeof(InGamePacket)))
        .Select(type => (type, row: type.GetCustomAttribute<GameMessageAttribute>(inherit: false)))
        .Where(entry => entry.row != null)
        .ToFrozenDictionary(entry => entry.row!.Id, entry => Maker(entry.type));

    /// <summary>Live-ops results that came with a game message, by feature id.</summary>
    public static event Action<JSONNode>? ActionResult;

    public static InGamePacket? Decode(string msgData) => Decode(msgData, out _);

    /// <summary>The packet with its parameters; neither for an unknown id or a text that is no message.</summary>
    public static InGamePacket? Decode(string msgData, out JSONNode? msgParams)
    {
        msgParams = null;
        var message = JSONNode.ParseOrNone(msgData);
        if (!packets_.TryGetValue(message[PacketConstants.HEADER.MESSAGE_ID].Text, out var make)) return null;
        msgParams = message[PacketConstants.HEADER.MESSAGE_PARAMS];
        var packet = make();
        packet.Deserialize(msgParams);
        RaiseActionResult(msgParams["VTR"]);
        return packet;
    }

    internal static void RaiseActionResult(JSONNode results)
    {
        if (results.Exists) ActionResult?.Invoke(results);
    }

    private static Func<InGamePacket> Maker(Type type) => () => (InGamePacket)Activator.CreateInstance(type)!;
}
