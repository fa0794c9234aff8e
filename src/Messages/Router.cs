using System.Text.RegularExpressions;

namespace Duzu;

/// <summary>The service of the router to which a message belongs, and the message's name there.</summary>
[AttributeUsage(AttributeTargets.Class)]
public sealed class RouterMessageAttribute(string service, string uri) : Attribute
{
    public string Service => service;
    public string Uri => uri;

    public static RouterMessageAttribute Of(Type message) =>
        (RouterMessageAttribute?)GetCustomAttribute(message, typeof(RouterMessageAttribute))
            ?? throw new ArgumentException($"{message.Name} names no service of the router");
}

/// <summary>The form of a message on the line: JSON in plain ASCII, so that nothing in it can be taken for the end.</summary>
public static partial class RouterText
{
    public const char EndMessageCode = '`';
    /// <summary>The text with which either side ends the connection.</summary>
    public const string EndConnectionCode = "\u0004";
    public const string HEART_BEAT = "HB";

    public static string Of(object message) => Unsafe().Replace(Records.WriteWithNulls(message), letter => $"\\u{(int)letter.Value[0]:x4}");

    [GeneratedRegex("[^ -_a-~]")]
    private static partial Regex Unsafe();
}

/// <summary>A message over the router's link, in either direction. Its public fields are written in their order.</summary>
public class WsRouterMessage<T>
{
    public string HD = "";
    public string UR = "";
    /// <summary>The receipt that proves who joins.</summary>
    public string? AT;
    public string? OS;
    public string PID = "";
    public int SQ;
    public T? PY;

    public WsRouterMessage() { }
    public WsRouterMessage(string routerHeader, string payloadURI, int seqId, string pid, T payload) =>
        (HD, UR, SQ, PID, PY) = (routerHeader, payloadURI, seqId, pid, payload);
}

public sealed class JoinRouterPacketParams
{
    public int CV = 59999;
    public string IO = "gplay";
    public string DU = "";
    /// <summary>Whether it's the first join since the game was started.</summary>
    public bool AL;
    public SequenceMapping? SSQ, CSQ;
}

/// <summary>The number of the last message from or to the presence service before the link was lost.</summary>
public sealed class SequenceMapping
{
    public int ST;
}

public sealed class DummyPayload;

/// <summary>The answer when the link is open; the services listed begin to count anew.</summary>
[RouterMessage(PacketConstants.ROUTER_SERVICE.ROUTER, PacketConstants.ROUTER_URI.JOIN_ACK)]
public sealed class RouterJoinAckPacket
{
    [Key("SE")] public List<string> RouterServices = [];
}

/// <summary>Says that the player has signed in on another device.</summary>
[RouterMessage(PacketConstants.ROUTER_SERVICE.ROUTER, PacketConstants.ROUTER_URI.REJECT_CONNECTION)]
public sealed class ConnectionRejectPacket;
