namespace Duzu;

/// <summary>The names of the boards in messages.</summary>
public static class LeaderboardType
{
    public const string COUNTRY = "COUNTRY", FRIEND = "FRIENDS", RANKING = "RANKING", COLLECTIONEVENT = "collectionevent";
}

/// <summary>What a season counts.</summary>
public static class LeaderboardEventType
{
    public const string PAWNKILL = "PAWNKILL", VICTORYCOIN = "VICTORYCOIN", VICTORYCHEST = "VICTORYCHEST", COINSWON = "COINSWON", CHESTOPENS = "CHESTOPENS",
        MATCHESWON = "MATCHESWON", FIRSTKILL = "FIRSTKILL",
        SIXROLLED = "SIXROLLED", FIVEROLLED = "FIVEROLLED", ONEROLLED = "ONEROLLED", ODDROLLS = "ODDROLLS", EVENROLLS = "EVENROLLS",
        ROLLTWOXSIX = "ROLLTWOXSIX", ROLLTHREEXSIX = "ROLLTHREEXSIX",
        TILESMOVED = "TILESMOVED", KEYSUSED = "KEYSUSED", KEYSSENT = "KEYSSENT", ADDFRIENDS = "ADDFRIENDS", GIFTSENT = "GIFTSENT",
        CASHUSED = "CASHUSED", WINSTREAK = "WINSTREAK";
    /// <summary>Power-ups that were used. The word isn't a slip: servers say so.</summary>
    public const string POWERUPUSED = "RANKING";
}

public enum LeaderboardConfigState { RUNNING = 1, COOLDOWN = 2, FUTURE = 3, PAST = 4 }

/// <summary>What a board has to show.</summary>
public enum LbState { LOADING, UNASSIGNED, ASSIGNED, RUNNING, COOLDOWN_ASSIGNED, COOLDOWN_UNASSIGNED, RESULT, PROMOTION, EXPIRED, RESULT_AWAITED }

/// <summary>The reward for a range of places.</summary>
public sealed class LeaderboardReward
{
    [Key("gems")] public long Cash;
    [Key("coins")] public long Coin;
    /// <summary>The best and the worst place that get this reward.</summary>
    [Key("rank")] public long[] Ranks = [];

    public long MinRank => Ranks.ElementAtOrDefault(0);
    public long MaxRank => Ranks.ElementAtOrDefault(1);
    public bool Has(long rank) => MinRank <= rank && rank <= MaxRank;
}

/// <summary>One season of a board. Times are milliseconds, those since 1970 by the server's clock.</summary>
public sealed class LeaderboardConfig : ISerializationCallbacks
{
    /// <summary>One of <see cref="LeaderboardEventType"/>.</summary>
    [Key("type")] public string Type = "";
    [Key("listType")] public string ListType = "";
    /// <summary>The most milliseconds that a client waits before it asks. Each draws its own number, so that not all ask at once.</summary>
    public int BufferTime;
    [Key("start_time")] public long StartTime;
    [Key("season_duration")] public long SeasonDuration;
    [Key("cooldown_duration")] public long CooldownDuration;
    [Key("size_approx")] public long SizeApprox;
    [Key("save_duration")] public long SaveDuration;
    [Key("maxDisplay")] public long MaxDisplay;
    [Key("eligiblePlayerLevel")] public int EligiblePlayerLevel;
    /// <summary>The numbers of the rules and tables that count.</summary>
    [Key("eligibleGameModes")] public Dictionary<int, bool> RuleTypes = [];
    [Key("eligibleGameSizes")] public Dictionary<int, bool> GameTypes = [];
    [Key("rewards")] public List<LeaderboardReward> Rewards = [];

    public void OnBeforeSerialize() { }
    public void OnAfterDeserialize() => Rewards.Sort((one, other) => one.MinRank.CompareTo(other.MinRank));

    public long End => StartTime + SeasonDuration;
    public long CooldownEnd => End + CooldownDuration;

    /// <summary>The cash that a rank brings; 0 behind the last place that gets any.</summary>
    public long GetRewardFor(long rank) => Rewards.Find(reward => reward.Has(rank))?.Cash ?? 0;
    /// <summary>The place of a rank's reward in the list, the best being the first; the largest number when there is none.</summary>
    public long GetRewardIndex(long rank) => Rewards.FindIndex(reward => reward.Has(rank)) is >= 0 and var index ? index : long.MaxValue;
    /// <summary>The cash that the next better places bring.</summary>
    public long GetNextReward(long rank) => Rewards.FindLast(reward => reward.MaxRank < rank)?.Cash ?? 0;

    public LeaderboardConfigState StateAt(long now) =>
        now < StartTime ? LeaderboardConfigState.FUTURE
            : now < End ? LeaderboardConfigState.RUNNING
            : now < CooldownEnd ? LeaderboardConfigState.COOLDOWN
            : LeaderboardConfigState.PAST;
}

/// <summary>Somebody on a board. Who has "BOT" in their id is the computer.</summary>
public sealed class LeaderboardRow
{
    public string pid = "", name = "", snuid = "";
    [AsText] public int avatar;
    public int snid;
    public long points;
    /// <summary>The look of the name, "gold" or "diamond", and the frame around the picture.</summary>
    public string? nameLook, frame;
    public int? frameLevel;
}

/// <summary>What the boards of the country and of the friends have in common. A board with nothing to show has only these fields.</summary>
public abstract class LeaderboardData
{
    /// <summary>Whether the board is ready. One that isn't may come later.</summary>
    [Strict] public bool dataLoaded = true;
    /// <summary>Whether the player has played this season.</summary>
    [Strict] public bool dataAvailable = true;
    public string? eventType;
}

/// <summary>The board of the player's country: the best players, and those right before and behind the player.</summary>
public sealed class CountryLeaderboardData : LeaderboardData
{
    public string? lbName, lbId, country, pid;
    /// <summary>The player's place, counted from 0.</summary>
    public long? position;
    public long? points;
    public LeaderboardRow[]? topX, highX, lowX;
}

public sealed class FriendLeaderboardData : LeaderboardData
{
    public LeaderboardRow[]? friendLeaderboard;
}

/// <summary>How a season has ended for the player. It waits until it's taken.</summary>
public sealed class LbResult
{
    public string lbType = "";
    public long pastRank, playersBeaten;
    public string? countryName;
    /// <summary>"gems" are cash, "chips" are coins.</summary>
    public Dictionary<string, long>? rewards;

    public long Cash => rewards?.GetValueOrDefault("gems") ?? 0;
    public long Coins => rewards?.GetValueOrDefault("chips") ?? 0;
}

public class LeaderboardGetResponse
{
    public CountryLeaderboardData? countryLBData;
    public FriendLeaderboardData? friendLBData;
}

/// <summary>The boards, and results of seasons that have ended. They are also a part of the extended login.</summary>
public class LeaderboardNews : LeaderboardGetResponse
{
    public Dictionary<string, LbResult>? lbResult;
}

public sealed class LeaderboardSyncResponse : LeaderboardNews
{
    public LeaderboardDocument? leaderboardConfig;
}

/// <summary>The seasons by their ids, which contain the board's name; told only to who has another version.</summary>
public sealed class LeaderboardDocument
{
    public string version = "";
    public JSONNode config = JSONNode.None;
}

public sealed class SyncLeaderboards
{
    public string leaderboardConfigVersion = "";
    /// <summary>Says that the player begins a game that brings them onto the boards.</summary>
    public string? unlockLb;
}

/// <summary>The answer when the result of a season is collected. Results of other seasons still wait.</summary>
public sealed class LeaderboardResultResponse : GenericReceiptGetResponse
{
    /// <summary>The coins and the cash that the player has got, not their balances.</summary>
    public long chips, cash;
    public Dictionary<string, LbResult>? lbResult;
}

/// <summary>The boards' part of the login.</summary>
public sealed class LeaderboardLogin
{
    public List<string>? availableLBTypes;
    public LeaderboardDocument? leaderboardConfig;
}

/// <summary>Says that friends have made points while the player's game is open.</summary>
[RouterMessage(PacketConstants.ROUTER_SERVICE.LEADERBOARD, PacketConstants.ROUTER_URI.STATUS_UPDATE)]
public sealed class LeaderboardRouterPacket
{
    [Key("list")] public Dictionary<string, long> FriendStatusCache = [];
}

[RouterMessage(PacketConstants.ROUTER_SERVICE.LEADERBOARD, PacketConstants.ROUTER_URI.SERVICE_CONNECT_ACK)]
public sealed class LeaderboardServiceAck;
