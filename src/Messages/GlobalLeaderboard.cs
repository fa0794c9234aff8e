using static Duzu.PacketConstants;

namespace Duzu;

/// <summary>The reward for one or several places of a board.</summary>
public sealed class RankRewardMap
{
    /// <summary>One place, or the first and the last.</summary>
    [Key("range")] public int[] rankRange = [];
    /// <summary>The reward's id among all of the board's.</summary>
    public string rewardId = "";

    public bool Has(long rank) => rankRange.Length == 1 ? rankRange[0] == rank : rankRange.Length > 1 && rankRange[0] <= rank && rank <= rankRange[1];
}

public sealed class RewardsMeta
{
    [Key("rewards")] public RankRewardMap[] RewardMap = [];
}

/// <summary>What clients show of a board.</summary>
public sealed class GlobalLeaderboardClientMeta
{
    /// <summary>A <see cref="Duzu.LeaderboardType"/>.</summary>
    [Key("lbType")] public string LeaderboardType = "";
    [Key("progressData")] public string ProgressData = "";
    [Key("theme")] public TokkaraPassThemeData Theme = new();
    /// <summary>How many steps of the event a player must reach to come onto the board.</summary>
    [Key("lbMsUnlockLevel")] public int LeaderboardMsUnlock;
}

/// <summary>What the places of a board bring.</summary>
public abstract class GlobalLeaderboardRewards
{
    /// <summary>The rewards of places; only the first list counts.</summary>
    [Key("defs")] public RewardsMeta[] RewardsMeta = [];
    /// <summary>All rewards by their ids.</summary>
    public JSONNode allRewards = JSONNode.None;

    /// <summary>What a rank brings; none for the last places.</summary>
    public JSONNode GetRewardFor(long rank) =>
        RewardsMeta.FirstOrDefault()?.RewardMap.FirstOrDefault(reward => reward.Has(rank)) is { } found ? allRewards[found.rewardId] : JSONNode.None;
}

/// <summary>A board of one event. Times are seconds since 1970.</summary>
public sealed class GlobalLeaderboardConfig : GlobalLeaderboardRewards
{
    [Key("leaderboardId")] public string LeaderboardId = "";
    public FeatureVersionInfo? version;
    [Key("listType")] public string? ListType;
    /// <summary>The most seconds that a client waits before it asks. Each draws its own number, so that not all ask at once.</summary>
    [Key("bufferTime")] public int? BufferTime;
    [Key("playersPerDiv")] public long SizeApprox;
    [Key("eligiblePlayerLevel")] public int? EligiblePlayerLevel;
    [Key("eligibleGameSizes")] public Dictionary<int, bool>? GameTypes;
    [Key("eligibleGameModes")] public Dictionary<int, bool>? RuleTypes;
    [Key("eligibility")] public JSONNode eligiblity = JSONNode.None;
    [Key("clientMeta")] public GlobalLeaderboardClientMeta ClientMeta = new();

    /// <summary>The board's times, which the server may also send without the configuration.</summary>
    [NonSerialized] public GlobalLeaderboardDuration Duration = new();

    public string Type => ClientMeta.LeaderboardType;
}

/// <summary>When a board begins and ends, and the board's state for the player.</summary>
public sealed class GlobalLeaderboardDuration
{
    [Key("ST")] public TournamentState state;
    [Key("STA")] public long StartTime;
    [Key("EX")] public long EndTime;
    [Key("SE")] public int LbSeason;
    [Key("AT")] public long? ActvationTime;
    [Key("EL")] public long? EligibilityTime;
    [Key("period")] public long? SeasonDuration;
    /// <summary>When the places are final.</summary>
    [Key("CO")] public long CooldownDuration;
    [Key("DE")] public bool? DeleteInfo;
    /// <summary>The event's id.</summary>
    [Key("TI")] public string TournamentId = "";
}

/// <summary>The parts of one board that the client doesn't have yet.</summary>
public sealed class GlobalLeaderboardNode
{
    /// <summary>A <see cref="GlobalLeaderboardConfig"/>, and a <see cref="GlobalLeaderboardDuration"/>.</summary>
    public JSONNode LC = JSONNode.None, PL = JSONNode.None;
}

/// <summary>How a board has ended for the player. It waits until it's collected.</summary>
public sealed class GlobalLbResult
{
    [Key("RA")] public long myRank;
    [Key("PO")] public long myPoints;
    /// <summary>The reward's id; none for the last places.</summary>
    [Key("RE")] public string? RewardId;
    [Key("TI")] public string TournamentId = "";
    [Key("LC")] public GlobalLbResultConfig Config = new();
    [Key("PIS")] public GlobalLbWinner[] winningPlayerInfoList = [];

    public JSONNode Reward => RewardId is { Length: > 0 } id ? Config.allRewards[id] : JSONNode.None;
}

public sealed class GlobalLbResultConfig : GlobalLeaderboardRewards
{
    [Key("clientMeta")] public GlobalLeaderboardClientMeta ClientMeta = new();
    /// <summary>The mode, which is sent back with the claim.</summary>
    public string mode = "";
}

public sealed class GlobalLbWinner
{
    public string PID = "";
    public LeaguePlayerInfo PI = new();
    public long? PO;
}

/// <summary>Asks for the player's boards, and says which versions the client has.</summary>
public sealed class GlobalLeaderboardServiceConnectPacketParams
{
    public Dictionary<string, FeatureVersionInfoPayload>? LI;
    public int MV = 3;
    /// <summary>"3." and the client's version.</summary>
    public string NV = "";
}

/// <summary>Asks who is on the boards.</summary>
public sealed class GlobalLeaderboardFetchInfoPacketParams
{
    public Dictionary<string, GlobalLeaderboardConnectPlayerInfoParam> PIN = [];
}

public sealed class GlobalLeaderboardConnectPlayerInfoParam
{
    public long LU = 1;
    /// <summary>How many players the client has.</summary>
    public int PC;
}

/// <summary>The player's boards, by their ids, and how earlier ones have ended.</summary>
[RouterMessage(ROUTER_SERVICE.GLOBAL_LEADERBOARD, ROUTER_URI.SERVICE_CONNECT_ACK)]
public sealed class GlobalLeaderboardServiceConnectAck
{
    public Dictionary<string, GlobalLeaderboardNode> LBI = [];
    [Key("RE")] public Dictionary<string, GlobalLbResult> ResultData = [];
}

/// <summary>The players on each board, by the board's id and by theirs.</summary>
[RouterMessage(ROUTER_SERVICE.GLOBAL_LEADERBOARD, ROUTER_URI.GLOBAL_LEADERBOARD.FETCH)]
public sealed class GlobalLeaderboardInfoPacket
{
    public Dictionary<string, Dictionary<string, JSONNode>> PL = [];

    /// <summary>Reads the players of a board. Points under "points" are newer than those in <see cref="LeaguePlayerInfo.Standing"/>.</summary>
    public static List<LeaguePlayerInfo> Read(Dictionary<string, JSONNode> rows) => [.. rows.Select(row =>
    {
        var player = Records.Read<LeaguePlayerInfo>(row.Value);
        player.Pid = row.Key;
        if (row.Value.Has("points")) player.Points = row.Value["points"].Long;
        return player;
    })];
}

/// <summary>The points of all players on a board, in the order in which the players were told.</summary>
[RouterMessage(ROUTER_SERVICE.GLOBAL_LEADERBOARD, ROUTER_URI.GLOBAL_LEADERBOARD.UPDATE)]
public sealed class GlobalLeaderboardUpdatePacket
{
    [Key("PL")] public Dictionary<string, List<long>> PointList = [];
}

/// <summary>Collects what a place has brought.</summary>
public sealed class ClaimGlobalReward
{
    public const string Path = "/user/leaderboard/grantReward";

    public string client_version = "", lbDivId = "", mode = "", tid = "", rank = "", rewardId = "";
}
