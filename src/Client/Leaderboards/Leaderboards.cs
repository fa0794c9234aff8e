/*
 * Turns the server's data into ranked lists of LeaguePlayerInfo. The base constructor runs first
 * and reads the flags and the event type; the two boards stop there when there is no data, with an
 * empty list and no row for the player. The country board joins windows that the server has
 * already ranked, while the friends' board sorts its rows itself and takes the ranks from that
 * order. New points for friends go through update, which sorts again.
 */
namespace Duzu;

/// <summary>What the two boards of a season have in common.</summary>
public abstract class SeasonLeaderboard
{
    private const string CoinEvent = "VICTORYCOIN";

    /// <summary>What is counted.</summary>
    public string EventType { get; protected init; } = "";
    /// <summary>The server has data at all; the player is on the board.</summary>
    public bool DataLoaded { get; }
    public bool DataAvailable { get; }

    protected LeaguePlayerInfo? myInfo_;
    public LeaguePlayerInfo? GetMyInfo() => myInfo_;
    public abstract List<LeaguePlayerInfo> GetList();

    protected bool IsCoinEvent => EventType == CoinEvent;

    protected SeasonLeaderboard(JSONNode data)
    {
        // An explicit false is needed for a no; a missing flag counts as yes.
        static bool IsNo(JSONNode flag) => flag is { Kind: JSONKind.Bool, Bool: false };
        DataLoaded = !IsNo(data["dataLoaded"]);
        // Stays true when nothing was loaded, so that false has one meaning: there is data, but
        // the player isn't in it.
        DataAvailable = !DataLoaded || !IsNo(data["dataAvailable"]);
        // Has to be set before Row is called, since IsCoinEvent is derived from it.
        EventType = data["eventType"].Text;
    }

    protected LeaguePlayerInfo Row(JSONNode node, long rank)
    {
        var row = new LeaguePlayerInfo();
        row.DeserializeLeaderboard(node, rank, IsCoinEvent);
        return row;
    }
}

/// <summary>The best of a country, and those around the player.</summary>
public sealed class CountryLeaderboard : SeasonLeaderboard
{
    private readonly List<LeaguePlayerInfo> combinedList_ = [];

    public string LbName { get; }
    public string LbId { get; }
    public string Country { get; }
    public override List<LeaguePlayerInfo> GetList() => combinedList_;

    /// <param name="data">Three windows of the board; where they overlap, a player is listed once.</param>
    /// <param name="me">The player.</param>
    public CountryLeaderboard(JSONNode data, UserModel? me) : base(data)
    {
        (LbName, LbId, Country) = (data["lbName"].Text, data["lbId"].Text, data["country"].Text);
        if (!DataLoaded || !DataAvailable) return;
        // The position counts from 0, the rank from 1.
        var (rank, top, above) = (data["position"].Long + 1, data["topX"].Count, data["highX"].Count);
        myInfo_ = new()
        {
            Pid = data["pid"].Text, Avatar = $"{me?.SnAvatarId}", Snuid = me?.Snuid ?? "", Snid = me?.Snid ?? 0, Points = data["points"].Long, Rank = rank, IsCoinEvent = IsCoinEvent,
        };
        combinedList_.AddRange(data["topX"].Select((row, i) => Row(row, i + 1)));
        // The last row of this window stands just above the player. With rank 12, 10 rows at the
        // top and 5 here, these are ranks 7 to 11; 10 + 5 - 12 + 1 = 4 are skipped and 11 remains.
        // Numbering comes before skipping, so it keeps its rank.
        combinedList_.AddRange(data["highX"].Select((row, i) => Row(row, rank - above + i)).Skip((int)Math.Clamp(top + above - rank + 1, 0, above)));
        // Within the top rows the player is listed already.
        if (rank > top) combinedList_.Add(myInfo_);
        combinedList_.AddRange(data["lowX"].Skip((int)Math.Clamp(top - rank, 0, top)).Select((row, i) => Row(row, rank + i + 1)));
    }
}

/// <summary>The player among their friends.</summary>
public sealed class FriendLeaderboard : SeasonLeaderboard
{
    private readonly List<LeaguePlayerInfo> friendLeaderboard_ = [];

    public override List<LeaguePlayerInfo> GetList() => friendLeaderboard_;

    public FriendLeaderboard(JSONNode data, UserModel? me) : base(data)
    {
        if (!DataLoaded || !DataAvailable) return;
        // Rank 0 is provisional; Sort numbers the rows.
        friendLeaderboard_.AddRange(data["friendLeaderboard"].Select(row => Row(row, 0)));
        Sort();
        myInfo_ = friendLeaderboard_.LastOrDefault(row => row.Pid == me?.Pid);
    }

    /// <summary>New points by player.</summary>
    public void update(IReadOnlyDictionary<string, long> points)
    {
        foreach (var row in friendLeaderboard_)
            if (points.TryGetValue(row.Pid, out var now)) row.Points = now;
        Sort();
    }

    private void Sort()
    {
        // Most points first. Equal points are settled by Pid, the greater first, because List.Sort
        // doesn't keep the order of equals.
        friendLeaderboard_.Sort((a, b) => a.Points != b.Points ? b.Points.CompareTo(a.Points) : string.CompareOrdinal(b.Pid, a.Pid));
        for (var i = 0; i < friendLeaderboard_.Count; i++) friendLeaderboard_[i].Rank = i + 1;
    }

    /// <summary>The player and the two behind them.</summary>
    public List<LeaguePlayerInfo> GetRankChangeList() => myInfo_ == null ? [] : [.. friendLeaderboard_.Skip((int)myInfo_.Rank - 1).Take(3)];
}
