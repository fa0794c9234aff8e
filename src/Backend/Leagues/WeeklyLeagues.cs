/*
 * Puts players who play during a league week into groups of up to Rules.Players, counts their
 * points and pays them by rank. Count finds or joins a group and adds points; Tell shows the
 * standing, in which computer rivals fill the seats that nobody took. Only FindRunning ends a
 * group of an earlier week, as soon as one of its members plays, asks or collects, so it must run
 * before LeagueState is read. End then stores a result for each member and deletes the group, and
 * Collect hands out one result per call.
 */
using Duzu.Backend.Api;
using Duzu.Backend.Events;
using Duzu.Backend.Friends;
using Duzu.Backend.Inventory;
using Duzu.Backend.Players;
using Duzu.Backend.Presence;
using Duzu.Backend.Rewards;
using Duzu.Backend.Store;
using Engine;

namespace Duzu.Backend.Leagues;

public sealed class LeagueState : PlayerState
{
    /// <summary>
    /// Leagues count from 1. End sets league within the range of the rules and lets best only rise.
    /// </summary>
    public int league = 1, best = 1;
    /// <summary>Of weeks that are over, the oldest first. Each waits until it's collected.</summary>
    public List<LeagueResults> results = [];
}

/// <param name="Opened">When the first of its people came.</param>
/// <param name="People">Seats that people have taken.</param>
internal sealed record LeagueGroup(long Id, int Season, int League, DateTimeOffset Opened, int People);

/// <summary>Where players stand in their leagues. Who plays is in a group for the week; when it's over, everybody's prize is written down at once.</summary>
[Service]
public sealed class WeeklyLeagues(PlayerStates states, PlayerStore players, PlayerPictures pictures, Items items, Grants grants, Features features, Friendships friends, BetFactors factors, Routers routers, ContentFiles content, Database database)
{
    private const string ComputerPid = "BOT_";
    private const int OnPodium = 3;
    /// <summary>Of the points, as bets multiply them.</summary>
    private const string Name = "rankingPoints";

    private readonly Content<LeagueRules> rules_ = content.Open<LeagueRules>("leagues");

    private static DateTimeOffset Time => ServerTime.Now;
    private LeagueRules Rules => rules_.Always;
    private int Season => Rules.NumberAt(Time);

    /// <summary>
    /// League numbers start at 1 and the array at 0. Min covers rules that have fewer leagues than
    /// the group's number: league 7 of 5 gives index 4.
    /// </summary>
    private League LeagueOf(LeagueGroup group) => Rules.Leagues[Math.Min(group.League, Rules.Leagues.Length) - 1];

    /// <summary>
    /// Null when the player is in no group, and also once End has deleted the group's row, as the
    /// join then finds nothing.
    /// </summary>
    private LeagueGroup? GroupOf(string pid) => database.Query("SELECT leagueGroups.* FROM leagueMembers JOIN leagueGroups ON id = groupId WHERE pid = $pid", Read, ("$pid", pid)).FirstOrDefault();

    /// <summary>
    /// Reads by position, so the columns must stay in the order id, season, league, opened, people.
    /// The SELECT * and RETURNING * in Join depend on that too.
    /// </summary>
    private static LeagueGroup Read(Microsoft.Data.Sqlite.SqliteDataReader row) =>
        new(row.GetInt64(0), row.GetInt32(1), row.GetInt32(2), DateTimeOffset.FromUnixTimeMilliseconds(row.GetInt64(3)), row.GetInt32(4));

    private bool HasLevel(Player player) => PlayerLevelsConfig.Shipped.GetLevelForXp(player.Xp) >= Rules.UnlockLevel;

    /// <summary>
    /// 0 stands for a player who is unknown or below the unlock level; for others it's the stored
    /// league, which starts at 1.
    /// </summary>
    public int LeagueOf(string pid) => players.Find(pid) is { } player && HasLevel(player) ? states.Read<LeagueState>(pid).league : 0;

    /// <summary>What a game brings. The first of a week brings the player into a group.</summary>
    public void Count(GameResult game)
    {
        // A type without an entry in Points.Win brings nothing. Season can keep its number after
        // EndOf until the next week starts, so the time is checked by itself.
        if (!Rules.Points.Win.ContainsKey(game.Type) || Time >= Rules.EndOf(Season) || players.Find(game.Pid) is not { } player || !HasLevel(player)) return;
        // FindRunning may end last week's group and move the player to another league, so Join has
        // to read the league after it.
        if (FindRunning(game.Pid) is not { } group) group = Join(game.Pid);
        // The cast comes first so that the division keeps its fraction: 5 points at a LeagueFactor
        // of 2 go in as 2.5. Only the product is rounded.
        var points = (long)Math.Round(factors.Multiply(Name, game, (double)Rules.Points.Of(game) / game.LeagueFactor, game.LeagueFactor));
        // The player keeps the seat in the group, but the row's time stays as it was and nobody
        // gets news.
        if (points == 0) return;
        // The time moves with each change of points, because Rank puts the one who reached an
        // equal score earlier in front.
        database.Execute("UPDATE leagueMembers SET points = points + $points, at = $now WHERE pid = $pid", ("$pid", game.Pid), ("$points", points), ("$now", Time.ToUnixTimeMilliseconds()));
        var members = Members(group);
        // The members were read after the update, so the packet holds the new total and not the
        // gain.
        var news = new LeagueUpdatePacket { LeagueId = $"{group.Id}", Pid = game.Pid, Points = members.Find(member => member.Pid == game.Pid).Points };
        foreach (var member in members)
            if (member.Pid != game.Pid) routers.Tell(member.Pid, news);
    }

    /// <summary>The player's group of this week; one of an earlier week ends here.</summary>
    private LeagueGroup? FindRunning(string pid)
    {
        if (GroupOf(pid) is not { } group) return null;
        if (group.Season == Season) return group;
        // The caller then sees a player without a group, whose new league and result are already
        // saved.
        End(group);
        return null;
    }

    private LeagueGroup Join(string pid)
    {
        var (season, league, apart) = (Season, states.Read<LeagueState>(pid).league, friends.ApartFrom(pid));
        // Takes the oldest group of this week and league that has a free seat, opened within the
        // last JoinHours and holds nobody from whom the player is kept apart. Without such people,
        // no members need to be read.
        var group = database.Query("SELECT * FROM leagueGroups WHERE season = $season AND league = $league AND people < $most AND opened > $since ORDER BY id", Read,
            ("$season", season), ("$league", league), ("$most", Rules.Players), ("$since", Time.AddHours(-Rules.JoinHours).ToUnixTimeMilliseconds()))
            .Find(open => apart.Count == 0 || !Members(open).Exists(member => apart.Contains(member.Pid)));
        // Starts with 0 people because the update below counts the first member like any other.
        group ??= database.Query("INSERT INTO leagueGroups (season, league, opened, people) VALUES ($season, $league, $now, 0) RETURNING *", Read,
            ("$season", season), ("$league", league), ("$now", Time.ToUnixTimeMilliseconds()))[0];
        database.Execute("UPDATE leagueGroups SET people = people + 1 WHERE id = $id", ("$id", group.Id));
        database.Execute("INSERT INTO leagueMembers (pid, groupId, points, at) VALUES ($pid, $id, 0, $now)", ("$pid", pid), ("$id", group.Id), ("$now", Time.ToUnixTimeMilliseconds()));
        // The row was read before the update, so the copy adds the new member itself. Stand relies
        // on People to know which seats are free.
        return group with { People = group.People + 1 };
    }

    private List<(string Pid, long Points, long At)> Members(LeagueGroup group) =>
        database.Query("SELECT pid, points, at FROM leagueMembers WHERE groupId = $id", row => (row.GetString(0), row.GetInt64(1), row.GetInt64(2)), ("$id", group.Id));

    private LeaguePlayerInfo[] Stand(LeagueGroup group)
    {
        var people = Members(group).Select(member => (Row: Describe(member.Pid, member.Points), member.At));
        // Computers take the seats behind the people: with 20 seats and 3 people they are 3 to 19,
        // so BOT_3 is the first. Each person who joins replaces the lowest of them.
        var computers = Enumerable.Range(group.People, Math.Max(0, Rules.Players - group.People)).Select(seat =>
        {
            var rival = new ComputerRival(Rules, LeagueOf(group), group, seat);
            var (points, at) = rival.StandAt(Time);
            return (Row: new LeaguePlayerInfo { Pid = $"{ComputerPid}{seat}", Name = rival.Player.Name, Avatar = rival.Player.Avatar, isComputer = true, Points = points }, At: at);
        });
        return Rank(people.Concat(computers));
    }

    /// <summary>The first first. Of two who are level, that one who was there first.</summary>
    private LeaguePlayerInfo[] Rank(IEnumerable<(LeaguePlayerInfo Row, long At)> players)
    {
        var all = LeaguePlayerInfo.Ranked(players.OrderByDescending(one => one.Row.Points).ThenBy(one => one.At).Select(one => one.Row));
        // Looks are read only for people on the podium; a winner who uses no frame keeps the
        // fields as they were.
        foreach (var winner in all.Take(OnPodium).Where(one => !one.isComputer))
            if (items.LooksOf(winner.Pid) is var looks && looks.Used.GetValueOrDefault("frame") is { } frame) (winner.frame, winner.frameLevel) = (frame, looks.Levels.GetValueOrDefault("frame"));
        return all;
    }

    private LeaguePlayerInfo Describe(string pid, long points)
    {
        var player = players.Find(pid)!;
        return new()
        {
            Pid = pid, Name = player.Name, Avatar = player.Avatar, Flag = player.Country, Points = points, nameLook = features.FindNameLook(pid),
            CustomPicUrl = player.Avatar == ChangeProfile.OwnPicture ? pictures.NameOf(pid) : "",
        };
    }

    /// <summary>Writes down what everybody gets, whoever of them has asked.</summary>
    private void End(LeagueGroup group)
    {
        // The standing is taken once, before any state changes, so that the whole group is paid by
        // the same ranking.
        var (league, standing) = (LeagueOf(group), Stand(group));
        foreach (var player in standing.Where(player => !player.isComputer))
        {
            var (state, change) = (states.Read<LeagueState>(player.Pid), league.ChangeFor(player.Rank));
            // Counts from the group's league and not from the stored one, and stays within the
            // rules: in the highest of 5 leagues, +1 still gives 5.
            state.league = Math.Clamp(group.League + change, 1, Rules.Leagues.Length);
            state.best = Math.Max(state.best, state.league);
            // OfType drops the nulls, so a rank without a prize still gets a result, just with no
            // rewards in it.
            state.results.Add(new()
            {
                leagueId = $"{group.Id}", change = change, newLeague = state.league, rank = player.Rank, points = player.Points, players = [.. standing.Take(OnPodium)],
                rewards = [.. new[] { league.PrizeFor(player.Rank), change > 0 ? league.Promotion : null }.OfType<Reward>().Select(reward => reward.ToNode())],
            });
            states.Save(state);
            features.Tell(feature => feature.OnLeague(player.Pid, state.league));
        }
        // This is what keeps a week from being paid twice: GroupOf joins on this row, so the next
        // member who asks has no group to end.
        database.Execute("DELETE FROM leagueGroups WHERE id = $id", ("$id", group.Id));
    }

    public void Collect(ApiCall call)
    {
        // Ends an earlier week first, so that its result can be collected in this same call.
        _ = FindRunning(call.Pid);
        var state = states.Read<LeagueState>(call.Pid);
        if (state.results.FirstOrDefault() is not { } result) throw new ApiException(ReturnCode.Error, "COLLECTED_ALREADY");
        // The oldest result goes first and is taken out before its reward is given; another call
        // meets the next one, or the error.
        state.results.Remove(result);
        states.Save(state);
        grants.Give(call, $"league {result.leagueId}", result.rewards.Select(reward => Reward.Parse(reward.ToString())));
    }

    public UserGetLeagueObject Tell(string pid)
    {
        // The order matters: FindRunning may write the very state that is read after it.
        var (group, state) = (FindRunning(pid), states.Read<LeagueState>(pid));
        return new()
        {
            id = group == null ? "" : $"{group.Id}", league = state.league, bestLeague = state.best, levelToUnlock = Rules.UnlockLevel,
            expiry = Until(Rules.EndOf(Season)), nextIn = Until(Rules.StartOf(Season + 1)), players = group == null ? [] : Stand(group), result = state.results.FirstOrDefault(),
        };
    }

    /// <summary>
    /// Negative once the time has passed, as expiry is between the end of a week and the start of
    /// the next.
    /// </summary>
    private static long Until(DateTimeOffset time) => (long)(time - Time).TotalMilliseconds;

    public LeagueDef[] Definitions => [.. Rules.Leagues.Select(league => new LeagueDef
    {
        Name = league.Name, PromotionIndex = league.UpTo, DemotionIndex = league.DownFrom, promotion = league.Promotion?.ToNode() ?? JSONNode.None,
        TopRewards = [.. league.Prizes.Select(prize => new LeaguePrize { upTo = prize.UpTo, reward = prize.Reward.ToNode() })],
    })];
}
