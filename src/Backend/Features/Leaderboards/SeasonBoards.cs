using Microsoft.Data.Sqlite;
using static Duzu.LeaderboardType;

namespace Duzu.Backend.Leaderboards;

public sealed class LeaderboardState : PlayerState
{
    /// <summary>Results of seasons that are over, the oldest first. Each waits until it's taken.</summary>
    public Dictionary<string, LbResult> results = [];
}

/// <summary>
/// The boards of countries and of friends, season by season. A player's result is written down when they come after a season's end. However many take part,
/// nobody waits for all: a board is read only where somebody looks at it.
/// </summary>
[Service]
public sealed class SeasonBoards(PlayerStates states, PlayerStore players, Items items, Features features, Friendships friends, Grants grants, Routers routers,
    ContentFiles content, Database database)
{
    /// <summary>How many of the first places are shown, and how many right before and behind the player's.</summary>
    private const int First = 10, Around = 3;
    /// <summary>For how many seasons a result can still be written down, and how many older rows are deleted with each.</summary>
    private const int Kept = 26, GoAtOnce = 100;
    /// <summary>For how long players are told of a place that has won nothing.</summary>
    private static readonly TimeSpan News = TimeSpan.FromDays(2);

    /// <summary>A place on a board, before its player's name and looks are read.</summary>
    private readonly record struct Place(string Pid, long Points, long At, ComputerOnBoard? Computer = null);

    private readonly Content<LeaderboardRules> rules_ = content.Open<LeaderboardRules>("leaderboards");
    private readonly Dictionary<string, Rotation<LeaderboardRules>> seasons_ = new()
    {
        [COUNTRY] = new(content, database, "country board", "leaderboards"), [FRIEND] = new(content, database, "friends board", "leaderboards"),
    };

    private static DateTimeOffset Time => ServerTime.Now;

    // Seasons

    private static string IdOf(string board, int season) => $"{board}_{season}";
    /// <summary>The season that runs or has run last. What it counts is its value.</summary>
    private Turn<string> Now(string board) => seasons_[board].Last(ScheduleOf(board), Time);
    private Turn<string> Find(string board, int season) => seasons_[board].Find(ScheduleOf(board), season, Time);
    private Schedule ScheduleOf(string board) => rules_.Always.PlanOf(board).Seasons;
    private LeaderboardRules RulesOf(string board, int season) => seasons_[board].Open(Find(board, season)).Value;
    private IEnumerable<(string Board, BoardPlan Plan, Turn<string> Season)> Running =>
        seasons_.Keys.Select(board => (board, RulesOf(board, Now(board).Number).PlanOf(board), Now(board)));

    private LeaderboardConfig ConfigOf(string board, BoardPlan plan, Turn<string> season, int size) => new()
    {
        Type = season.Value, ListType = "windowed", StartTime = season.From.ToUnixTimeMilliseconds(),
        SeasonDuration = (long)(season.Until - season.From).TotalMilliseconds,
        CooldownDuration = (long)(seasons_[board].Next(ScheduleOf(board), Time)!.Value.From - season.Until).TotalMilliseconds,
        SizeApprox = size, MaxDisplay = First + 2 * Around + 1, EligiblePlayerLevel = plan.Level,
        RuleTypes = Enum.GetValues<RuleType>().Where(rule => rule > 0).ToDictionary(rule => (int)rule, _ => true),
        GameTypes = LeaderboardRules.Tables.ToDictionary(table => (int)table, _ => true),
        Rewards = [.. plan.Prizes.Select((prize, i) => new LeaderboardReward
        {
            Cash = prize.Cash, Coin = prize.Coins, Ranks = [i == 0 ? 1 : plan.Prizes[i - 1].UpTo + 1, prize.UpTo],
        })],
    };

    /// <summary>The seasons of this moment; null when the client has them already.</summary>
    public LeaderboardDocument? DocumentFor(string pid, string known)
    {
        EndSeasons(pid);
        var seasons = JSONNode.Object();
        foreach (var (board, plan, season) in Running)
            seasons[IdOf(board, season.Number)] = Records.ToNode(ConfigOf(board, plan, season, RulesOf(board, season.Number).Players));
        var version = DocumentVersion.Of(seasons);
        return version == known ? null : new() { version = version, config = seasons };
    }

    /// <summary>Brings the player onto the boards that run, as a game begins.</summary>
    public void Join(Player player)
    {
        foreach (var (board, plan, season) in Running)
        {
            if (Time >= season.Until || player.Level < plan.Level) continue;
            database.Execute("INSERT INTO boardPlaces (pid, board, season, country, points, at) "
                + "VALUES ($pid, $board, $season, $country, 0, $now) ON CONFLICT DO NOTHING",
                ("$pid", player.Pid), ("$board", board), ("$season", season.Number), ("$country", board == COUNTRY ? player.Country : ""),
                ("$now", Time.ToUnixTimeMilliseconds()));
        }
    }

    /// <summary>Counts what somebody has done, on the boards where they take part.</summary>
    public void Count(string pid, params IEnumerable<(string What, long Amount)> done) => database.Change(() =>
    {
        foreach (var (board, _, season) in Running)
        {
            var (what, amount) = done.FirstOrDefault(one => one.What == season.Value);
            if (amount <= 0 || Time >= season.Until) continue;
            var points = database.Query(
                $"UPDATE boardPlaces SET points = {(what == LeaderboardEventType.WINSTREAK ? "max(points, $amount)" : "points + $amount")}, at = $now "
                    + "WHERE pid = $pid AND board = $board AND season = $season RETURNING points",
                row => row.GetInt64(0),
                ("$pid", pid), ("$board", board), ("$season", season.Number), ("$amount", amount), ("$now", Time.ToUnixTimeMilliseconds()));
            if (points.Count == 0 || board != FRIEND) continue;
            foreach (var one in friends.FriendsOf(pid).Append(pid))
                routers.Tell(one, new LeaderboardRouterPacket { FriendStatusCache = { [pid] = points[0] } });
        }
    });

    /// <summary>The number of games that the player has won in a row, with the last one.</summary>
    public int StreakOf(string pid) => players.Find(pid)?.Games.streak ?? 0;

    /// <summary>Writes down how seasons that are over have ended for the player.</summary>
    private void EndSeasons(string pid)
    {
        GoOn(pid);
        var over = database.Query("SELECT board, season, country, points, at FROM boardPlaces WHERE pid = $pid AND NOT hasResult",
            row => (Board: row.GetString(0), Season: row.GetInt32(1), Country: row.GetString(2), Place: new Place(pid, row.GetInt64(3), row.GetInt64(4))),
            ("$pid", pid));
        foreach (var (board, season, country, place) in over)
        {
            if (season >= Now(board).Number) continue;
            if (place.Points > 0) Write(board, season, country, place);
            database.Execute("UPDATE boardPlaces SET hasResult = 1 WHERE pid = $pid AND board = $board AND season = $season", ("$pid", pid),
                ("$board", board), ("$season", season));
            database.Execute("DELETE FROM boardPlaces WHERE (pid, board, season) IN (SELECT pid, board, season "
                + "FROM boardPlaces WHERE board = $board AND season < $old LIMIT $most)",
                ("$board", board), ("$old", Now(board).Number - Kept), ("$most", GoAtOnce));
        }
    }

    /// <summary>
    /// Takes back results of seasons that still run, and seemed to be over when the clock was wrong. A result that the player has taken already stays.
    /// </summary>
    private void GoOn(string pid)
    {
        foreach (var (board, _, (season, _, _, _, _)) in Running)
        {
            if (database.Query("SELECT 1 FROM boardPlaces WHERE pid = $pid AND board = $board AND season = $season AND hasResult = 1", row => 1, ("$pid", pid),
                ("$board", board), ("$season", season)).Count == 0) continue;
            database.Execute("UPDATE boardPlaces SET hasResult = 0 WHERE pid = $pid AND board = $board AND season = $season", ("$pid", pid), ("$board", board),
                ("$season", season));
            var state = states.Read<LeaderboardState>(pid);
            if (state.results.Remove(IdOf(board, season))) states.Save(state);
        }
    }

    private void Write(string board, int season, string country, Place mine)
    {
        var standing = board == COUNTRY ? StandingOf(season, country) : AmongFriends(season, mine.Pid);
        var (rank, players) = (standing.Find(mine) + 1, standing.Count());
        var (end, state) = (Find(board, season).Until, states.Read<LeaderboardState>(mine.Pid));
        var prize = RulesOf(board, season).PlanOf(board).PrizeFor(rank);
        // Who is alone has beaten nobody, and who was away doesn't come back to hear that they haven't won.
        if (players < 2 || prize == null && Time > end + News) return;
        state.results[IdOf(board, season)] = new()
        {
            lbType = board, pastRank = rank, playersBeaten = players - rank, countryName = board == COUNTRY ? country : null,
            rewards = prize == null ? null : new() { ["gems"] = prize.Cash, ["chips"] = prize.Coins },
        };
        states.Save(state);
    }

    // Boards

    /// <summary>
    /// The places of a board in their order. Among players with equal points, whoever reached them first is ahead; among friends whoever has the
    /// greater id, as clients sort them.
    /// </summary>
    private interface IStanding
    {
        int Count();
        /// <summary>How many are ahead of a place.</summary>
        int Find(Place mine);
        IEnumerable<Place> First(int count);
        /// <summary>The places right before and right behind a place, as many to each side.</summary>
        (IEnumerable<Place>, IEnumerable<Place>) Around(Place mine, int count);
    }

    private sealed class ShortStanding(IEnumerable<Place> places) : IStanding
    {
        private readonly Place[] places_ = [.. places];

        public int Count() => places_.Length;
        public int Find(Place mine) => Array.FindIndex(places_, place => place.Pid == mine.Pid);
        public IEnumerable<Place> First(int count) => places_.Take(count);

        public (IEnumerable<Place>, IEnumerable<Place>) Around(Place mine, int count)
        {
            var place = Find(mine);
            return (places_.Take(Math.Max(0, place - count)..place), places_.Skip(place + 1).Take(count));
        }
    }

    /// <summary>The board of a country with many players: only what is asked for is read, however many they are.</summary>
    private sealed class LongStanding(Database database, int season, string country) : IStanding
    {
        /// <summary>
        /// How many players with equal points are counted at most to find a place among them. Whoever is behind more of them gets a better rank than
        /// is due.
        /// </summary>
        private const int MostLevel = 1000;

        private int Count(string where, params (string, object?)[] values) =>
            database.Query($"SELECT coalesce(sum(players), 0) FROM boardCounts WHERE season = $season AND country = $country {where}", row => row.GetInt32(0),
                [("$season", season), ("$country", country), .. values])[0];

        /// <summary>Reads rows of the board.</summary>
        /// <param name="where">Conditions and order that the index knows.</param>
        private List<Place> Read(string where, int count, Place mine = default) => database.Query(
            $"SELECT pid, points, at FROM boardPlaces WHERE board = '{COUNTRY}' AND season = $season AND country = $country {where} LIMIT $count", ReadPlace,
            ("$season", season), ("$country", country), ("$count", count), ("$pid", mine.Pid), ("$points", mine.Points), ("$at", mine.At));

        public int Count() => Count("");
        public int Find(Place mine) =>
            Count("AND points > $points", ("$points", mine.Points)) + Read("AND points = $points AND (at, pid) < ($at, $pid)", MostLevel, mine).Count;
        public IEnumerable<Place> First(int count) => Read("ORDER BY points DESC, at, pid", count);

        public (IEnumerable<Place>, IEnumerable<Place>) Around(Place mine, int count)
        {
            var ahead = Read("AND points = $points AND (at, pid) < ($at, $pid) ORDER BY at DESC, pid DESC", count, mine);
            ahead.AddRange(Read("AND points > $points ORDER BY points, at DESC, pid DESC", count - ahead.Count, mine));
            var behind = Read("AND points = $points AND (at, pid) > ($at, $pid) ORDER BY at, pid", count, mine);
            behind.AddRange(Read("AND points < $points ORDER BY points DESC, at, pid", count - behind.Count, mine));
            return (ahead.AsEnumerable().Reverse(), behind);
        }
    }

    private static Place ReadPlace(SqliteDataReader row) => new(row.GetString(0), row.GetInt64(1), row.GetInt64(2));

    /// <summary>The places of a country's board. Where there are few players, the computer plays along.</summary>
    private IStanding StandingOf(int season, string country)
    {
        var rules = RulesOf(COUNTRY, season);
        var people = database.Query("SELECT pid, points, at FROM boardPlaces WHERE board = $board AND season = $season AND country = $country LIMIT $most",
            ReadPlace,
            ("$board", COUNTRY), ("$season", season), ("$country", country), ("$most", rules.Players));
        if (people.Count == rules.Players) return new LongStanding(database, season, country);
        var number = season * 1_000_000L + country.Aggregate(0L, (sum, letter) => sum * 31 + letter) % 1_000_000;
        for (var seat = people.Count; seat < rules.Players; seat++)
        {
            var computer = new ComputerOnBoard(rules, Find(COUNTRY, season), number, seat);
            var (points, at) = computer.StandAt(Time);
            people.Add(new($"BOT-{seat}", points, at, computer));
        }
        return new ShortStanding(people.OrderByDescending(place => place.Points).ThenBy(place => place.At).ThenBy(place => place.Pid, StringComparer.Ordinal));
    }

    private ShortStanding AmongFriends(int season, string pid)
    {
        var known = friends.FriendsOf(pid).Append(pid).ToHashSet();
        var there = database.Query(
            "SELECT pid, points, at FROM boardPlaces WHERE board = $board AND season = $season AND pid IN (SELECT value FROM json_each($pids))", ReadPlace,
            ("$board", FRIEND), ("$season", season), ("$pids", JSONNode.Array([.. known.Select(one => (JSONNode)one)]).ToString()));
        known.ExceptWith(there.Select(place => place.Pid));
        // Who doesn't take part has no points.
        return new(there.Concat(known.Select(friend => new Place(friend, 0, 0))).OrderByDescending(place => place.Points)
            .ThenByDescending(place => place.Pid, StringComparer.Ordinal));
    }

    private LeaderboardRow RowOf(Place place)
    {
        if (place.Computer is { Player: var computer }) return new() { pid = place.Pid, name = computer.Name, avatar = computer.Avatar, points = place.Points };
        var (player, looks, name) = (players.Find(place.Pid)!, items.LooksOf(place.Pid), features.FindNameLook(place.Pid));
        return new()
        {
            pid = place.Pid, name = player.Name, avatar = player.Avatar, points = place.Points, nameLook = name.Length > 0 ? name : null,
            frame = looks.Used.GetValueOrDefault("frame"), frameLevel = looks.Levels.TryGetValue("frame", out var level) ? level : null,
        };
    }

    public T BoardsOf<T>(Player player) where T : LeaderboardGetResponse, new()
    {
        EndSeasons(player.Pid);
        var answer = new T { countryLBData = CountryBoardOf(player), friendLBData = FriendBoardOf(player.Pid) };
        if (answer is LeaderboardNews news) news.lbResult = states.Read<LeaderboardState>(player.Pid).results;
        return answer;
    }

    private CountryLeaderboardData CountryBoardOf(Player player)
    {
        var (season, _, _, counts, _) = Now(COUNTRY);
        // A player who moves to another country stays on the board where they began.
        if (database.Query("SELECT country, points, at FROM boardPlaces WHERE pid = $pid AND board = $board AND season = $season",
            row => (row.GetString(0), new Place(player.Pid, row.GetInt64(1), row.GetInt64(2))),
            ("$pid", player.Pid), ("$board", COUNTRY), ("$season", season)) is not [var (country, me)]) return new() { dataAvailable = false };
        var standing = StandingOf(season, country);
        var (ahead, behind) = standing.Around(me, Around);
        return new()
        {
            lbName = country, lbId = IdOf(COUNTRY, season), country = country, eventType = counts, pid = player.Pid,
            position = standing.Find(me), points = me.Points,
            topX = [.. standing.First(First).Select(RowOf)], highX = [.. ahead.Select(RowOf)], lowX = [.. behind.Select(RowOf)],
        };
    }

    private FriendLeaderboardData FriendBoardOf(string pid)
    {
        var (season, _, _, counts, _) = Now(FRIEND);
        return database.Query("SELECT 1 FROM boardPlaces WHERE pid = $pid AND board = $board AND season = $season", row => 1, ("$pid", pid), ("$board", FRIEND),
            ("$season", season)).Count > 0
            ? new() { eventType = counts, friendLeaderboard = [.. AmongFriends(season, pid).First(int.MaxValue).Select(RowOf)] }
            : new() { dataAvailable = false };
    }

    // Results

    /// <summary>Takes the oldest result of a board, with what it has won.</summary>
    public LeaderboardResultResponse Take(ApiCall call, string board)
    {
        EndSeasons(call.Pid);
        var (state, answer) = (states.Read<LeaderboardState>(call.Pid), new LeaderboardResultResponse());
        if (state.results.FirstOrDefault(one => one.Value.lbType == board) is { Key: { } id, Value: var result })
        {
            state.results.Remove(id);
            states.Save(state);
            // For good, also when the season goes on.
            database.Execute("UPDATE boardPlaces SET hasResult = 2 WHERE pid = $pid AND board = $board AND board || '_' || season = $id", ("$pid", call.Pid),
                ("$board", board), ("$id", id));
            (answer.chips, answer.cash) = (result.Coins, result.Cash);
            grants.Give(call, $"leaderboard {id}", Reward.Of(result.Coins, result.Cash));
        }
        answer.lbResult = state.results;
        return answer;
    }
}
