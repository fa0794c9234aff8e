namespace Duzu;

/// <summary>The addresses of the live-ops library's features.</summary>
public static class FEATURE_URI
{
    /// <summary>The address of the library itself.</summary>
    public const string Vantor = "VTR";
    public const string Streak = "MSC", MINIRACE = "MMC", Album = "MAC", PUZZLE = "MPM", Referral = "MRC", MailBox = "MB",
        FriendRequest = "FR", GlobalTeam = "MGT";
}

/// <summary>Lists features whose data come with the library's own answer.</summary>
public static class ZeroPacketAggregatedServiceConnect
{
    public static readonly IReadOnlyList<string> Features = [FEATURE_URI.Album, FEATURE_URI.Streak, FEATURE_URI.MINIRACE];
}

/// <summary>Lists features that games move on: each asks how it stands when the player is back from one.</summary>
public static class GameEndServiceConnect
{
    public static readonly IReadOnlyList<string> Features =
        [FEATURE_URI.Streak, FEATURE_URI.MINIRACE, FEATURE_URI.Album, FEATURE_URI.PUZZLE, FEATURE_URI.Referral];
}

/// <summary>The names of features in paths and rewards.</summary>
public static class FEATURE_NAME
{
    public const string Streak = "streak", MINIRACE = "minirace", ALBUM = "album", PUZZLE = "puzzleMania";
}

/// <summary>A message on the router's service "VTR". <see cref="FUR"/> is the address of the feature that it's about.</summary>
public sealed class VantorWsRouterMessage<T> : WsRouterMessage<T>
{
    public string FUR = "";

    public VantorWsRouterMessage() { }
    public VantorWsRouterMessage(string featureUri, string uri, T payload) => (HD, FUR, UR, PY) = (FEATURE_URI.Vantor, featureUri, uri, payload);
}

/// <summary>Asks a feature to let the player begin.</summary>
public sealed class FeatureGetPayload
{
    /// <summary>The library's version and the client's: "22.55273".</summary>
    public string NV = "";
}

/// <summary>Asks for one feature, or for all.</summary>
public sealed class VANTORServiceConnectPacketParams
{
    /// <summary>The versions of a feature's configurations that the client has, by event; null in a request for all features.</summary>
    public Dictionary<string, FeatureVersionInfoPayload>? EI;
    public string NV = "";
    /// <summary>What the client has of features whose data come with the library's own answer.</summary>
    public Dictionary<string, FeatureServiceConnectRequestPayload>? FURD;
}

public sealed class FeatureServiceConnectRequestPayload
{
    public Dictionary<string, FeatureVersionInfoPayload> EI = [];
}

public sealed class FeatureVersionInfoPayload
{
    public int VI;
}

/// <summary>The features that there are for a player, with what they say.</summary>
public sealed class VANTORServiceConnectAckPacketParams
{
    /// <summary>Addresses of features, in the order in which clients ask for them.</summary>
    public List<string> FURS = [];
    public VantorPlayerMeta CI = new();
    /// <summary>
    /// The features' answers by address; a number says that there is nothing, and without an entry the client asks for that feature by itself.
    /// </summary>
    public Dictionary<string, JSONNode> FURD = [];
    /// <summary>The server's time, in seconds since 1970: clients' clocks may be wrong.</summary>
    [Key("now")] public long Now;
}

/// <summary>What the library's features know of a player together.</summary>
public sealed class VantorPlayerMeta
{
    [Key("economy")] public VantorPlayerEconomy Economy = new();
    /// <summary>The id of the player who has brought this one into the game.</summary>
    [Key("refereeId")] public string RefereeId = "";
}

public sealed class VantorPlayerEconomy
{
    public Economy blueOrbs = new(), goldOrbs = new();
}

public sealed class Economy
{
    public long free;
}

/// <summary>What a feature tells of its events, by their ids.</summary>
public sealed class FeaturePayload
{
    public Dictionary<string, FeatureNode> EVI = [];
    /// <summary>The rewards that wait, by season: "torchValley_4".</summary>
    public Dictionary<string, FeatureResultsInfo> RE = [];
}

public sealed class FeatureNode
{
    /// <summary>The configuration; absent when the client has it.</summary>
    public EventConfig? EC;
    /// <summary>An <see cref="EventFeatureInfo"/>, or { "DE": true } for an event that is no more.</summary>
    public JSONNode PE = JSONNode.None;
    /// <summary>Other players in the event.</summary>
    public JSONNode FCI = JSONNode.None;
    /// <summary>The event's parts that are features of their own, by kind and by id.</summary>
    public Dictionary<string, Dictionary<string, FeatureNode>>? embedded;

    public static readonly FeatureNode Deleted = new() { PE = JSONNode.Parse("""{ "DE": true }""") };
}
