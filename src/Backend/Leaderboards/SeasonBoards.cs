/*
 * Keeps the points of running seasons in the boardPoints table, ranks them by country or among
 * friends, and hands out prizes afterwards. Join puts a player onto the boards, Count raises their
 * points, and Tell and Take answer them. These four call EndSeasons first: nothing else here
 * closes a season, so the first call after the season number has moved on writes the results into
 * each LeaderboardState and deletes the rows. Later queries rely on that, as some find a row by
 * player and board without naming the season. Stand makes the order that both boards and results
 * use.
 */
using System.Security.Cryptography;
using System.Text;
using Duzu.Backend.Api;
using Duzu.Backend.Friends;
using Duzu.Backend.Inventory;
using Duzu.Backend.Players;
using Duzu.Backend.Presence;
using Duzu.Backend.Rewards;
using Duzu.Backend.Store;
using Engine;
using static Duzu.LeaderboardType;

namespace Duzu.Backend.Leaderboards;

/// <summary>
/// Holds one player's untaken results, keyed by board and season as IdOf writes them.
/// SeasonBoards.Write adds them and Take removes them.
/// </summary>
public sealed class LeaderboardState : PlayerState
{
    /// <summary>Of seasons that are over, the oldest first. Each waits until it's taken.</summary>
    public Dictionary<string, LbResult> results = [];
}

/// <summary>The seasons of a country's players and of friends. When one is over, everybody's result is written down at once.</summary>
[Service]
public sealed class SeasonBoards(PlayerStates states, PlayerStore players, Items items, Features features, Friendships friends, Grants grants, Routers routers,
    ContentFiles content, Database database)
{
    /// <summary>So many of the first are shown, and so many right before and behind the player.</summary>
    private const int First = 10, Around = 3;

    /// <summary>A line before anybody has asked who it is.</summary>
    private readonly record struct Place(string Pid, long Points, long At, ComputerOnBoard? Computer = null);

    private readonly Content<LeaderboardRules> rules_ = content.Open<LeaderboardRules>("leaderboards");

    private static DateTimeOffset Time => ServerTime.Now;
    private LeaderboardRules Rules => rules_.Always;

    // Seasons

    private static string IdOf(string board, int season) => $"{board}_{season}";

    /// <summary>
    /// Times go out in milliseconds. With Days 7 and Hours 160 a season lasts 576,000,000 and the
    /// pause after it, 8 hours, 28,800,000. MaxDisplay is 10 + 2 * 3 + 1 = 17: the first, the
    /// neighbours and the player. Each prize begins one rank behind the one before it, so UpTo
    /// values of 1, 3 and 10 give the ranks 1 to 1, 2 to 3 and 4 to 10; plan.Prizes must therefore
    /// be sorted by UpTo.
    /// </summary>
    private static LeaderboardConfig Describe(BoardPlan plan, int season, int size) => new()
    {
        Type = plan.CountedIn(season), ListType = "windowed", StartTime = plan.StartOf(season).ToUnixTimeMilliseconds(),
        SeasonDuration = (long)(plan.Hours * 3_600_000), CooldownDuration = (long)((plan.Days * 24 - plan.Hours) * 3_600_000),
        SizeApprox = size, MaxDisplay = First + 2 * Around + 1, EligiblePlayerLevel = plan.Level,
        RuleTypes = Enum.GetValues<RuleType>().Where(rule => rule > 0).ToDictionary(rule => (int)rule, _ => true),
        GameTypes = LeaderboardRules.Tables.ToDictionary(table => (int)table, _ => true),
        Rewards = [.. plan.Prizes.Select((prize, i) => new LeaderboardReward
        {
            Cash = prize.Cash, Coin = prize.Coins, Ranks = [i == 0 ? 1 : plan.Prizes[i - 1].UpTo + 1, prize.UpTo],
        })],
    };

    /// <summary>The seasons of this moment; null for who has them already.</summary>
    public LeaderboardDocument? Document(string known)
    {
        var seasons = JSONNode.Object();
        foreach (var (board, plan) in Rules.Boards)
            seasons[IdOf(board, plan.NumberAt(Time))] = Records.ToNode(Describe(plan, plan.NumberAt(Time), Rules.Players));
        // The version is the start of a hash of the whole text, so a new season or a changed rule
        // makes a new one by itself, and nobody has to count it up.
        var version = Convert.ToHexStringLower(SHA256.HashData(Encoding.UTF8.GetBytes(seasons.ToString())))[..12];
        return version == known ? null : new() { version = version, config = seasons };
    }

    /// <summary>A game that begins brings the player onto the boards that run.</summary>
    public void Join(Player player)
    {
        // Rows of earlier seasons have to be gone before new ones are added, because Count and
        // TellCountry don't ask for the season.
        EndSeasons();
        foreach (var (board, plan) in Rules.Boards)
        {
            var season = plan.NumberAt(Time);
            // Nobody joins in the pause between the end of a season and the start of the next.
            if (Time >= plan.EndOf(season) || PlayerLevelsConfig.Shipped.GetLevelForXp(player.Xp) < plan.Level) continue;
            // Later games of the same season hit the conflict and leave points and country alone.
            // The friends' board stores an empty country, so that all its players share one
            // standing.
            database.Execute("INSERT INTO boardPoints (pid, board, season, country, points, at) VALUES ($pid, $board, $season, $country, 0, $now) ON CONFLICT DO NOTHING",
                ("$pid", player.Pid), ("$board", board), ("$season", season), ("$country", board == COUNTRY ? player.Country : ""),
                ("$now", Time.ToUnixTimeMilliseconds()));
        }
    }

    /// <summary>Somebody has done what a season may count. It does for those who take part.</summary>
    public void Count(string pid, params IEnumerable<(string What, long Amount)> done) => database.Change(() =>
    {
        EndSeasons();
        foreach (var (board, plan) in Rules.Boards)
        {
            var season = plan.NumberAt(Time);
            // If nothing that was done matches, the default has amount 0 and the next line skips
            // the board.
            var (what, amount) = done.FirstOrDefault(one => one.What == plan.CountedIn(season));
            if (amount <= 0 || Time >= plan.EndOf(season)) continue;
            // A streak keeps its best value, while anything else is added up: 3, 5 and 1 leave 5
            // for a streak and make 9 otherwise. The update touches only rows that exist, so it
            // never lets a player in.
            var points = database.Query(
                $"UPDATE boardPoints SET points = {(what == LeaderboardEventType.WINSTREAK ? "max(points, $amount)" : "points + $amount")}, at = $now WHERE pid = $pid AND board = $board RETURNING points",
                row => row.GetInt64(0),
                ("$pid", pid), ("$board", board), ("$amount", amount), ("$now", Time.ToUnixTimeMilliseconds()));
            // No row came back: the player hasn't joined this board. Only the friends' board is
            // announced live, to the friends and to the player.
            if (points.Count == 0 || board != FRIEND) continue;
            foreach (var one in friends.FriendsOf(pid).Append(pid))
                routers.Tell(one, new LeaderboardRouterPacket { FriendStatusCache = { [pid] = points[0] } });
        }
    });

    /// <summary>Wins in a row, with the last game.</summary>
    public int StreakOf(string pid) => players.Find(pid)?.Games.streak ?? 0;

    /// <summary>Writes down how seasons that are over have ended for everybody.</summary>
    private void EndSeasons()
    {
        foreach (var (board, plan) in Rules.Boards)
        {
            // Only seasons before the current number are over in this sense; one in its pause
            // keeps its rows and can still be looked at. Several missed seasons are all found
            // here, each with its countries.
            var over = database.Query("SELECT DISTINCT season, country FROM boardPoints WHERE board = $board AND season < $season",
                row => (Season: row.GetInt32(0), Country: row.GetString(1)),
                ("$board", board), ("$season", plan.NumberAt(Time)));
            foreach (var (season, country) in over)
            {
                var standing = Stand(board, season, country);
                // Computers and people without points get no result, but they still stand in the
                // list and count as beaten. For friends the list is made anew for each player, as
                // each has other friends.
                foreach (var place in standing.Where(place => place.Computer == null && place.Points > 0))
                    Write(board, season, country, board == COUNTRY ? standing : AmongFriends(standing, place.Pid), place.Pid);
                // Deleted only when all results of this standing are written. Without the rows the
                // next call finds nothing to close, so no result is written twice.
                database.Execute("DELETE FROM boardPoints WHERE board = $board AND season = $season AND country = $country", ("$board", board),
                    ("$season", season), ("$country", country));
            }
        }
    }

    private void Write(string board, int season, string country, List<Place> standing, string pid)
    {
        // Who is alone has beaten nobody.
        if (standing.Count < 2) return;
        // The rank counts from 1: third of 20 has beaten 17. A rank without a prize still gets a
        // result, with null rewards.
        var (rank, state) = (standing.FindIndex(place => place.Pid == pid) + 1, states.Read<LeaderboardState>(pid));
        var prize = Rules.PlanOf(board).PrizeFor(rank);
        state.results[IdOf(board, season)] = new()
        {
            lbType = board, pastRank = rank, playersBeaten = standing.Count - rank, countryName = board == COUNTRY ? country : null,
            rewards = prize == null ? null : new() { ["gems"] = prize.Cash, ["chips"] = prize.Coins },
        };
        states.Save(state);
    }

    // Boards

    /// <summary>The first first. Of two who are level, that one who was there first.</summary>
    private List<Place> Stand(string board, int season, string country)
    {
        var people = database.Query("SELECT pid, points, at FROM boardPoints WHERE board = $board AND season = $season AND country = $country",
            row => new Place(row.GetString(0), row.GetInt64(1), row.GetInt64(2)),
            ("$board", board), ("$season", season), ("$country", country));
        // Depends on nothing but season and country, so each caller gets the same number. For "DE"
        // in season 12 it is 12 * 1,000,000 + (68 * 31 + 69) = 12,002,177.
        var number = season * 1_000_000L + country.Aggregate(0L, (sum, letter) => sum * 31 + letter) % 1_000_000;
        // Computers fill a country's board up to Rules.Players. With 30 people of 100 they sit on
        // 30 to 99; one more person takes the place of BOT-30, and the others keep their seats.
        // The friends' board gets none.
        for (var seat = people.Count; board == COUNTRY && seat < Rules.Players; seat++)
        {
            var computer = new ComputerOnBoard(Rules, season, number, seat);
            var (points, at) = computer.StandAt(Time);
            people.Add(new($"BOT-{seat}", points, at, computer));
        }
        // The id settles what points and time leave open, so that the order is the same at each
        // call.
        return [.. people.OrderByDescending(place => place.Points).ThenBy(place => place.At).ThenBy(place => place.Pid, StringComparer.Ordinal)];
    }

    private List<Place> AmongFriends(List<Place> standing, string pid)
    {
        var known = friends.FriendsOf(pid).Append(pid).ToHashSet();
        // Remove does two things: it lets only friends and the player through, and it strikes them
        // off. What is left in known afterwards are friends without a row, who are added at the
        // end with 0 points. The two parts must stay in this order.
        return [.. standing.Where(place => known.Remove(place.Pid)), .. known.Select(friend => new Place(friend, 0, 0))];
    }

    private LeaderboardRow Describe(Place place)
    {
        // A computer has no account, so it must be answered before the player is looked up.
        if (place.Computer is { Player: var computer }) return new() { pid = place.Pid, name = computer.Name, avatar = computer.Avatar, points = place.Points };
        var (player, looks, name) = (players.Find(place.Pid)!, items.LooksOf(place.Pid), features.FindNameLook(place.Pid));
        return new()
        {
            pid = place.Pid, name = player.Name, avatar = player.Avatar, points = place.Points, nameLook = name.Length > 0 ? name : null,
            frame = looks.Used.GetValueOrDefault("frame"), frameLevel = looks.Levels.TryGetValue("frame", out var level) ? level : null,
        };
    }

    public T Tell<T>(Player player) where T : LeaderboardGetResponse, new()
    {
        EndSeasons();
        var answer = new T { countryLBData = TellCountry(player), friendLBData = TellFriends(player.Pid) };
        // Only an answer of the type LeaderboardNews has room for the results; others get the two
        // boards alone.
        if (answer is LeaderboardNews news) news.lbResult = states.Read<LeaderboardState>(player.Pid).results;
        return answer;
    }

    private CountryLeaderboardData TellCountry(Player player)
    {
        var season = Rules.Country.NumberAt(Time);
        // Who moves stays where they began.
        if (database.Query("SELECT country FROM boardPoints WHERE pid = $pid AND board = $board", row => row.GetString(0), ("$pid", player.Pid),
            ("$board", COUNTRY)) is not [var country])
            return new() { dataAvailable = false };
        var standing = Stand(COUNTRY, season, country);
        // Counted from 0, unlike the rank in Write. It is found because the country comes from the
        // player's own row.
        var mine = standing.FindIndex(place => place.Pid == player.Pid);
        // Limits below 0 are raised to 0, and Take stops at the end of the list. For the second,
        // mine is 1: highX asks for -2 to 1 and gets one row, lowX gets 2 to 4. Near the top the
        // neighbours may also be in topX.
        LeaderboardRow[] Rows(int from, int until) => [.. standing.Take(Math.Max(0, from)..Math.Max(0, until)).Select(Describe)];
        return new()
        {
            lbName = country, lbId = IdOf(COUNTRY, season), country = country, eventType = Rules.Country.CountedIn(season), pid = player.Pid, position = mine,
            points = standing[mine].Points,
            topX = Rows(0, First), highX = Rows(mine - Around, mine), lowX = Rows(mine + 1, mine + 1 + Around),
        };
    }

    private FriendLeaderboardData TellFriends(string pid)
    {
        var season = Rules.Friends.NumberAt(Time);
        var standing = Stand(FRIEND, season, "");
        // A player who hasn't joined sees no board, even if friends are on it; one who joined and
        // has 0 points does.
        return standing.Exists(place => place.Pid == pid)
            ? new() { eventType = Rules.Friends.CountedIn(season), friendLeaderboard = [.. AmongFriends(standing, pid).Select(Describe)] }
            : new() { dataAvailable = false };
    }

    // Results

    /// <summary>Takes the oldest result of a board, with what it has won.</summary>
    public LeaderboardResultResponse Take(ApiCall call, string board)
    {
        EndSeasons();
        var (state, answer) = (states.Read<LeaderboardState>(call.Pid), new LeaderboardResultResponse());
        // With no result of that board the default pair has a null key, the pattern fails, and the
        // answer only lists what is waiting.
        if (state.results.FirstOrDefault(one => one.Value.lbType == board) is { Key: { } id, Value: var result })
        {
            // Struck off and saved before the prize is given, so a second call finds the next
            // result and not this one.
            state.results.Remove(id);
            states.Save(state);
            (answer.chips, answer.cash) = (result.Coins, result.Cash);
            grants.Give(call, $"leaderboard {id}", Reward.Of(result.Coins, result.Cash));
        }
        answer.lbResult = state.results;
        return answer;
    }
}
