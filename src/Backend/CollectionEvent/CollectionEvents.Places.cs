/*
 * Sorts the players of an event into small groups, ranks each group and writes down its prizes.
 * Add calls Join once a player has reached enough steps, Tell shows what Stand works out, and Read
 * calls End when a player's event is no longer the current one. The table collectors holds who is
 * in which group; points stay in each player's CollectionState.
 */
using Duzu.Backend.Players;
using Engine;

namespace Duzu.Backend.CollectionEvent;

// Who shares out the places with whom. When an event is over, everybody's prize is written down at once.
public sealed partial class CollectionEvents
{
    private const string ComputerPid = "BOT_";
    private const int OnPodium = 3;
    /// <summary>
    /// Keeps the numbers of groups apart across seasons: season 3, team 12 gives 3,000,012.
    /// </summary>
    private const long GroupsOfASeason = 1_000_000;

    /// <param name="Pids">Whoever came first first.</param>
    private sealed record Group(int Season, int Team, string[] Pids);

    private Group? GroupOf(string pid) => database.Query("SELECT season, team FROM collectors WHERE pid = $pid", row => (Season: row.GetInt32(0), Team: row.GetInt32(1)), ("$pid", pid)) is [var (season, team)]
        ? new(season, team, [.. database.Query("SELECT pid FROM collectors WHERE season = $season AND team = $team ORDER BY joined, pid", row => row.GetString(0), ("$season", season), ("$team", team))]) : null;

    private void Join(string pid, int season)
    {
        if (GroupOf(pid) != null) return;
        var (apart, rules) = (friends.ApartFrom(pid), Rules.Places);
        var teams = database.Query("SELECT team, group_concat(pid), min(joined) FROM collectors WHERE season = $season GROUP BY team ORDER BY team", row => (Team: row.GetInt32(0), Pids: row.GetString(1).Split(','), Opened: row.GetInt64(2)), ("$season", season));
        // A team takes newcomers while it has room, its first member joined less than JoinHours
        // ago and nobody in it is apart from the player. Otherwise the number after the highest is
        // used, so with teams 1 to 3 closed a fourth begins.
        var open = teams.FindIndex(team => team.Pids.Length < rules.Players && team.Opened > Time.AddHours(-rules.JoinHours).ToUnixTimeMilliseconds() && !apart.Overlaps(team.Pids));
        database.Execute("INSERT INTO collectors (pid, season, team, joined) VALUES ($pid, $season, $team, $now)",
            ("$pid", pid), ("$season", season), ("$team", open >= 0 ? teams[open].Team : teams.Count == 0 ? 1 : teams[^1].Team + 1), ("$now", Time.ToUnixTimeMilliseconds()));
    }

    private LeaguePlayerInfo[] Stand(Group group)
    {
        var people = group.Pids.Select(pid => (Player: players.Find(pid)!, State: states.Read<CollectionState>(pid)))
            .Select(one => (Row: new LeaguePlayerInfo { Pid = one.Player.Pid, Name = one.Player.Name, Avatar = one.Player.Avatar, Points = one.State.points }, one.State.at));
        // Computers fill the seats that people leave: with 20 places and 3 people, seats 3 to 19.
        // The next person to join replaces the one on the lowest seat.
        var computers = Enumerable.Range(group.Pids.Length, Math.Max(0, Rules.Places.Players - group.Pids.Length)).Select(seat =>
        {
            var computer = new ComputerCollector(Rules.Places, group.Season * GroupsOfASeason + group.Team, seat, EventOf(group.Season).From, EndOf(group.Season));
            var (points, at) = computer.StandAt(Time);
            return (Row: new LeaguePlayerInfo { Pid = $"{ComputerPid}{seat}", Name = computer.Player.Name, Avatar = computer.Player.Avatar, Points = points }, at);
        });
        // Of two who are level, that one who was there first.
        return LeaguePlayerInfo.Ranked(people.Concat(computers).OrderByDescending(one => one.Row.Points).ThenBy(one => one.at).Select(one => one.Row));
    }

    /// <summary>The event is over for the player, and for all who share out its places with them.</summary>
    private void End(string pid, int season)
    {
        var (group, plan) = (GroupOf(pid), EventOf(season).Value);
        var standing = group == null ? [] : Stand(group);
        foreach (var one in group?.Pids ?? [pid])
        {
            var state = states.Read<CollectionState>(one);
            // Steps reached but not collected: 5 reached and 2 collected leave the third to fifth.
            // TiersOf needs the season, so this comes before it is set to 0.
            state.left.AddRange(plan.Tiers.Take(TiersOf(state)).Skip(state.collected).Select(tier => tier.Reward.ToNode()));
            if (Array.Find(standing, player => player.Pid == one) is { } me)
                state.results.Add(new() { eventId = $"{season}", theme = plan.Look, rank = me.Rank, points = me.Points, players = standing[..Math.Min(OnPodium, standing.Length)], reward = Rules.Places.PrizeFor(me.Rank)?.ToNode() ?? JSONNode.None });
            state.season = 0;
            states.Save(state);
        }
        // Join does nothing for a player who still has a row, so without this nobody here could
        // enter a group of the next event.
        if (group != null) database.Execute("DELETE FROM collectors WHERE season = $season AND team = $team", ("$season", group.Season), ("$team", group.Team));
    }
}
