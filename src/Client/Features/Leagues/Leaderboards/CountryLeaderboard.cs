namespace Duzu;

/// <summary>A board as it's shown; the players' places are counted on the device.</summary>
public abstract class SeasonBoard(LeaderboardData data)
{
    public bool DataLoaded => data.dataLoaded;
    public bool DataAvailable => data.dataLoaded && data.dataAvailable;
    public string EventType => data.eventType ?? "";

    public abstract IReadOnlyList<LeaguePlayerInfo> GetList();
    /// <summary>The player's own line.</summary>
    public abstract LeaguePlayerInfo? GetMyInfo();

    protected LeaguePlayerInfo Read(LeaderboardRow row, long rank) => new()
    {
        Pid = row.pid, Name = row.name.Length > 0 || !row.pid.Contains("BOT", StringComparison.Ordinal)
            ? row.name
            : LanguageManager.Instance.GetText("LB_MR_BOT"), Avatar = row.avatar, Snuid = row.snuid, Snid = row.snid,
        Points = row.points, Rank = rank, nameLook = row.nameLook, frame = row.frame, frameLevel = row.frameLevel,
    };
}

/// <summary>The first players of the player's country, and those right before and behind the player.</summary>
public sealed class CountryLeaderboard : SeasonBoard
{
    private readonly LeaguePlayerInfo? myInfo_;
    private readonly List<LeaguePlayerInfo> combinedList_ = [];

    public string Country { get; }

    public CountryLeaderboard(CountryLeaderboardData data) : base(data)
    {
        Country = data.country ?? "";
        if (!DataAvailable) return;
        var (rank, topX, highX, lowX) = ((data.position ?? 0) + 1, data.topX ?? [], data.highX ?? [], data.lowX ?? []);
        myInfo_ = new() { Pid = data.pid ?? "", Avatar = UserController.GetCurrentUser()?.SnAvatarId ?? 0, Points = data.points ?? 0, Rank = rank };
        // Of those around the player some may be among the first ones, too.
        combinedList_.AddRange(topX.Select((row, i) => Read(row, i + 1)));
        combinedList_.AddRange(highX.Select((row, i) => Read(row, rank - highX.Length + i)).Where(row => row.Rank > topX.Length));
        if (rank > topX.Length) combinedList_.Add(myInfo_);
        combinedList_.AddRange(lowX.Select((row, i) => Read(row, rank + 1 + i)).Where(row => row.Rank > topX.Length));
    }

    public override IReadOnlyList<LeaguePlayerInfo> GetList() => combinedList_;
    public override LeaguePlayerInfo? GetMyInfo() => myInfo_;
}

/// <summary>All friends, whose points may grow while one looks.</summary>
public sealed class FriendLeaderboard : SeasonBoard
{
    private readonly List<LeaguePlayerInfo> friendLeaderboard_ = [];

    public FriendLeaderboard(FriendLeaderboardData data) : base(data)
    {
        if (!DataAvailable) return;
        friendLeaderboard_.AddRange((data.friendLeaderboard ?? []).Select(row => Read(row, 0)));
        Sort();
    }

    public override IReadOnlyList<LeaguePlayerInfo> GetList() => friendLeaderboard_;
    public override LeaguePlayerInfo? GetMyInfo() => friendLeaderboard_.FindLast(LeagueController.IsMe);

    /// <summary>Sorts the players by their points; among players with equal points, the greater id is first.</summary>
    private void Sort()
    {
        friendLeaderboard_.Sort((one, other) => one.Points != other.Points ? other.Points.CompareTo(one.Points) : string.CompareOrdinal(other.Pid, one.Pid));
        _ = LeaguePlayerInfo.Ranked(friendLeaderboard_);
    }

    public void update(IReadOnlyDictionary<string, long> points)
    {
        foreach (var row in friendLeaderboard_) row.Points = points.GetValueOrDefault(row.Pid, row.Points);
        Sort();
    }

    /// <summary>The player, and the two behind.</summary>
    public LeaguePlayerInfo[] GetRankChangeList() => GetMyInfo() is { } me ? [.. friendLeaderboard_.Skip((int)me.Rank - 1).Take(3)] : [];
}
