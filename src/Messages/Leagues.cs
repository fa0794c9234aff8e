namespace Duzu;

public enum LeagueTier { None, Bronze, Silver, Gold, Master, Epic, Legend, Mythic, Hero }

/// <summary>The groups of a season's rewards: for players who go down, stay or go up.</summary>
public static class LeagueRewardGroup
{
    public const string Demotion = "demotion", Stay = "stay", Promotion = "promotion";

    public static string Of(int change) => change switch { > 0 => Promotion, < 0 => Demotion, _ => Stay };
}

/// <summary>One of the leagues; the lowest is number 1. The login has long keys for its fields, the router short ones.</summary>
public sealed class LeagueDef
{
    /// <summary>The token of the league's name: "Gold".</summary>
    [Key("name", "NM")] public string Name = "";
    /// <summary>The picture of the league's badge.</summary>
    [Key("icon", "IC")] public string Icon = "";
    /// <summary>The last rank that goes up; 0 in the highest league.</summary>
    [Key("promotionIndex", "PI")] public int PromotionIndex;
    /// <summary>The first rank that goes down; behind the last one in the lowest league.</summary>
    [Key("demotionIndex", "DI")] public int DemotionIndex;
    [Key("rewards", "LRW")] public List<long> Rewards = [];
    /// <summary>The coins for each rank, from the first on.</summary>
    [Key("topRewards", "TRW")] public List<long> TopRewards = [];
    /// <summary>The rewards by <see cref="LeagueRewardGroup"/>, each with names.</summary>
    [Key("rewardsV2", "LRW2")] public JSONNode RewardsV2Map = JSONNode.None;
    /// <summary>The most rewards that a player can get, by group.</summary>
    [Key("rewardsV2MaxCap", "LRW2MC")] public JSONNode RewardsV2MaxCapMap = JSONNode.None;

    /// <summary>The coins that a rank brings; 0 for the last ranks.</summary>
    public long RewardFor(long rank) => rank is > 0 and < int.MaxValue ? TopRewards.ElementAtOrDefault((int)rank - 1) : 0;

    /// <summary>The first reward of a group; none when there is nothing in it.</summary>
    public JSONNode GetRewardsForGroup(string key) =>
        Find(RewardsV2Map, key).Entries.Select(entry => entry.Value).FirstOrDefault(reward => reward.IsObject && reward.Count > 0) ?? JSONNode.None;

    /// <summary>The most that a player can get of a group's rewards; 0 when it isn't told.</summary>
    public int GetRewardGroupMaxLimit(string key) => Find(RewardsV2MaxCapMap, key) is { Kind: JSONKind.Number } most ? most.Int : 0;

    private static JSONNode Find(JSONNode groups, string key) =>
        groups.Entries.FirstOrDefault(group => group.Key.Equals(key, StringComparison.OrdinalIgnoreCase)).Value ?? JSONNode.None;
}

public enum LeagueZoneType { PromotedZone, SafeZone, DemotedZone, None }

/// <summary>All leagues, and how long their seasons are. Only the leagues' service sends all of it.</summary>
public sealed class LeagueConfig
{
    [Key("ST")] public long StartTime;
    /// <summary>How many seconds a season lasts.</summary>
    [Key("PE")] public long Period;
    [Key("LC")] public int LeagueCount;
    [Key("PD")] public int PlayersPerDiv;
    /// <summary>The <see cref="LeagueDef.PromotionIndex"/> of the highest league.</summary>
    [Key("PI")] public int PromotionIndex;
    /// <summary>The <see cref="LeagueDef.DemotionIndex"/> of the lowest league.</summary>
    [Key("DI")] public int DemotionIndex;
    /// <summary>The configuration's version.</summary>
    [Key("LU")] public long LastUpdated;
    /// <summary>The leagues, from the lowest on.</summary>
    [Key("DF")] public List<LeagueDef> Defs = [];
}

/// <summary>Somebody on a board.</summary>
public sealed class LeaguePlayerInfo : ISerializationCallbacks
{
    [Key("PID")] public string Pid = "";
    [Key("AV"), AsText] public int Avatar;
    [Key("NM")] public string Name = "";
    [Key("SU")] public string Snuid = "";
    [Key("SI")] public int Snid;
    [Key("ILU")] public long LastUpdated;
    [Key("CP")] public string? CustomPicUrl;
    [Key("PP")] public PlayerPoints? Standing;
    /// <summary>The name that the player wants to be called by.</summary>
    [Key("LN")] public string? Lname;
    [Key("FL")] public string Flag = "GLO";
    /// <summary>The player's rank. It counts rather than the one in <see cref="Standing"/>.</summary>
    [Key("RN", "Rank")] public long? Place;
    /// <summary>"gold" or "diamond", for a name that shines.</summary>
    public string? nameLook;
    /// <summary>The frame around the player's picture; only told of those on the podium.</summary>
    public string? frame;
    public int? frameLevel;

    /// <summary>Whether this is a computer player.</summary>
    public bool isComputer => Pid.Contains("BOT", StringComparison.Ordinal);
    public string DisplayName => string.IsNullOrWhiteSpace(Lname) ? Name : Lname;
    public long Points { get => Standing?.PO ?? 0; set => (Standing ??= new()).PO = value; }
    public long Rank { get => Place ?? Standing?.RK ?? 1; set => Place = value; }

    public void OnBeforeSerialize() { }

    public void OnAfterDeserialize()
    {
        if (!string.IsNullOrEmpty(CustomPicUrl)) Avatar = ChangeProfile.OwnPicture;
    }

    /// <summary>Gives players their ranks by their places in the list, which begins with the best.</summary>
    public static LeaguePlayerInfo[] Ranked(IEnumerable<LeaguePlayerInfo> players)
    {
        LeaguePlayerInfo[] all = [.. players];
        for (var i = 0; i < all.Length; i++) all[i].Rank = i + 1;
        return all;
    }
}

public sealed class PlayerPoints
{
    public long PO;
    public long? RK;
}

/// <summary>How a season has ended for the player.</summary>
public class LeagueResults
{
    /// <summary>The division's id.</summary>
    public string leagueId = "";
    /// <summary>Whether the player changes leagues: 1 for up, -1 for down, 0 for staying.</summary>
    public int change;
    public int newLeague;
    public long rank, points;
    /// <summary>Coins for the rank.</summary>
    public long chips;
    /// <summary>The reward for going up, staying or going down; none when there is no such reward.</summary>
    public JSONNode rewardsV2 = JSONNode.None;
    public LeaguePlayerResult[] players = [];
}

/// <summary>A player's result in a division. Only our own server also says who it is.</summary>
public sealed class LeaguePlayerResult
{
    [Key("pid")] public string Pid = "";
    public int change;
    [Key("rank")] public long Rank;
    [Key("points")] public long Points;
    [Key("name")] public string? Name;
    [Key("avatar")] public int? Avatar;
    public string? frame;
    public int? frameLevel;
}

/// <summary>The player's division. Times are seconds from now: clients' clocks may be wrong.</summary>
public sealed class UserGetLeagueObject
{
    /// <summary>The division's id; empty until the player is placed.</summary>
    public string id = "";
    public int league;
    /// <summary>Seconds until the season ends.</summary>
    public long expiry;
    /// <summary>The result of the last season, which waits until it's collected.</summary>
    public LeagueResults? result;
}

public sealed class LeagueHistoryStats
{
    public int bestLeague;
    /// <summary>How often the player has come up into each league.</summary>
    public Dictionary<int, int> promoteCount = [];
}

/// <summary>The leagues' part of the login.</summary>
public sealed class LeagueLogin
{
    public bool isRankingPointsLeague;
    public int league_enable_level;
    /// <summary>Whether the player has played, and may be placed.</summary>
    public bool canJoinLeagues;
    /// <summary>Whether there are more leagues than there were at first.</summary>
    public bool additionalTiersExpOn;
    /// <summary>Whether the player didn't play in the last season: its result needs no popup.</summary>
    public bool wasUserInactive;
    public bool league_in_cooldown;
    /// <summary>
    /// Seconds until the present cooldown ends or, while there is none, how long the next one lasts; and seconds until the next cooldown begins.
    /// </summary>
    public long league_cooldown_timer, league_season_timer;
    public UserGetLeagueObject leagues = new();
    public List<LeagueDef> leagueDefs = [];
    public LeagueHistoryStats leagueHistoryStats = new();
}

/// <summary>The answer when the player collects the result of a season.</summary>
[Grants("rewardsV2")]
public sealed class LeagueResultResponse : GenericReceiptGetResponse
{
    /// <summary>The coins and the cash that the player has got, not their balances.</summary>
    public long chips, cash;
    public LeagueHistoryStats leagueHistoryStats = new();
}

/// <summary>What the client has, for the service to send what is newer.</summary>
public sealed class LeagueServiceConnectPacketParams
{
    public long ILU, CLU;
    /// <summary>The division's id.</summary>
    public string LI = "";
    public long CV;
}

/// <summary>The service's answer to a client that connects. It has the configuration only when the client's is outdated.</summary>
[RouterMessage(PacketConstants.ROUTER_SERVICE.LEAGUES, PacketConstants.ROUTER_URI.SERVICE_CONNECT_ACK)]
public sealed class LeagueServiceConnectAck
{
    [Key("LC")] public LeagueConfig? Config;
}

/// <summary>Who is in the division.</summary>
[RouterMessage(PacketConstants.ROUTER_SERVICE.LEAGUES, PacketConstants.ROUTER_URI.LEAGUES.INFO)]
public sealed class LeagueInfoPacket : ISerializationCallbacks
{
    [Key("ILU")] public long InfoLastUpdated;
    [Key("IN")] public Dictionary<string, LeaguePlayerInfo> InfoMap = [];

    public void OnBeforeSerialize() { }

    public void OnAfterDeserialize()
    {
        foreach (var (pid, player) in InfoMap)
            if (player.Pid.Length == 0) player.Pid = pid;
    }
}

/// <summary>The points of all players in the division, in the ordinal order of the players' ids.</summary>
[RouterMessage(PacketConstants.ROUTER_SERVICE.LEAGUES, PacketConstants.ROUTER_URI.LEAGUES.UPDATE)]
public sealed class LeagueUpdatePacket
{
    [Key("LI")] public string LeagueId = "";
    [Key("PL")] public List<long> PointList = [];
}

/// <summary>
/// Says that the player comes into a division, or that a season has ended. <see cref="LeagueExpiry"/> are the seconds until the season ends, <see
/// cref="Timeout"/> those until the client asks again; below 0 for never.
/// </summary>
[RouterMessage(PacketConstants.ROUTER_SERVICE.LEAGUES, PacketConstants.ROUTER_URI.LEAGUES.CHANGE)]
public sealed class LeagueChangePacket
{
    [Key("LI")] public string LeagueId = "";
    [Key("LTX")] public long LeagueExpiry;
    [Key("LE")] public int League;
    [Key("TM")] public long Timeout;
    public LeagueResults? RS;
}

/// <summary>Tells the client to ask again, in so many seconds.</summary>
[RouterMessage(PacketConstants.ROUTER_SERVICE.LEAGUES, PacketConstants.ROUTER_URI.LEAGUES.RETRY)]
public sealed class LeagueRetryPacket { public long TM; }

/// <summary>Says that places are final; the next season begins in so many seconds.</summary>
[RouterMessage(PacketConstants.ROUTER_SERVICE.LEAGUES, PacketConstants.ROUTER_URI.LEAGUES.LEAGUE_COOLDOWN)]
public sealed class LeagueCooldownPacket { public long TM; }

/// <summary>A division of an earlier season.</summary>
[RouterMessage(PacketConstants.ROUTER_SERVICE.LEAGUES, PacketConstants.ROUTER_URI.LEAGUES.LEAGUE_DETAILS)]
public sealed class LeagueDetailsPacket
{
    [Key("LD")] public LeagueDetails Details = new();

    public sealed class LeagueDetails
    {
        [Key("DD")] public Division division = new();
        [Key("PD")] public Dictionary<string, LeaguePlayerInfo> playerInfoMap = [];
    }

    public sealed class Division { [Key("LE")] public int League; }
}
