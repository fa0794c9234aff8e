/*
 * Runs races in which a player advances by the points of finished games. Players' places are rows
 * in the database, while free seats belong to computer players whose points are worked out from
 * the race, the seat and the time. Start puts a player into a race, Count adds points, and
 * SettleWhenOver writes the result into the player's state, where it waits for Collect. There is
 * no timer here: a race is settled for a player when Read or Count next deals with that player.
 * StandOf gives the order that places, prizes and news rest on.
 */
using Duzu.Backend.Api;
using Duzu.Backend.Friends;
using Duzu.Backend.Players;
using Duzu.Backend.Presence;
using Duzu.Backend.Rewards;
using Duzu.Backend.Store;
using Engine;
using Microsoft.Data.Sqlite;

namespace Duzu.Backend.Race;

public sealed class RaceState : PlayerState
{
    /// <summary>Which event's; 0 for none.</summary>
    public int season;
    /// <summary>The one that the player is in, or goes into next.</summary>
    public int level = 1;
    /// <summary>0 between two races.</summary>
    public long race;
    /// <summary>Of races that are over, the oldest first. Each waits until it's collected.</summary>
    public List<RaceResult> results = [];
}

/// <summary>
/// Level is the one the race was opened at, whatever its players reach later.
/// </summary>
internal sealed record RaceGroup(long Id, int Season, int Level, DateTimeOffset Opened);

/// <summary>
/// Some players and the computer race for the finish by what their games bring. A race is over for a player who has come in, or who can't win a prize
/// any more because others have; the end of the event ends it for all. Then their prize is written down, and never changes.
/// </summary>
[Service]
public sealed class Races(PlayerStates states, PlayerStore players, Grants grants, Friendships friends, Routers routers, ContentFiles content, Database database)
{
    /// <summary>
    /// The seat follows it, so the computer on seat 3 is BOT_3.
    /// </summary>
    private const string ComputerPid = "BOT_";
    /// <summary>Of its way the first one may have left behind when others still come in.</summary>
    private const double HeadStart = .4;

    /// <summary>
    /// At is in Unix milliseconds and breaks ties between equal points. Computer is null for a
    /// person.
    /// </summary>
    private readonly record struct Stand(int Seat, string Pid, int Points, long At, ComputerRacer? Computer);

    private readonly Content<RaceRules> rules_ = content.Open<RaceRules>("race");
    private readonly Rotation<RaceCourse> courses_ = new(content);

    private RaceRules Rules => rules_.Always;
    private static DateTimeOffset Now => ServerTime.Now;
    /// <summary>Counted from 1; 0 when none runs.</summary>
    private int Season => Rules.When.At(Now)?.Time + 1 ?? 0;

    private RaceCourse CourseOf(int season) => courses_.Find(Rules.When.Begins, Rules.When.EveryDays, Rules.Order, season).Value;
    /// <summary>New content may have fewer of them.</summary>
    private RaceLevel LevelOf(RaceGroup race) => CourseOf(race.Season).Levels is var levels ? levels[Math.Min(race.Level, levels.Length) - 1] : null!;

    /// <summary>As the player stands now. What has come to its end meanwhile is settled.</summary>
    private RaceState Read(string pid)
    {
        var (state, season) = (states.Read<RaceState>(pid), Season);
        // Before the season changes: a prize raises the level, and the reset below must come after
        // that to start the new event at 1.
        if (state.race > 0) SettleWhenOver(state);
        var enters = season > 0 && state.season != season && players.Find(pid)?.GamesPlayed >= Rules.Games;
        // Somebody from an ended event goes on from here even without entering a new one, and is
        // then set to season 0.
        if (state.season == season || state.season == 0 && !enters) return state;
        (state.season, state.level) = (enters ? season : 0, 1);
        states.Save(state);
        return state;
    }

    private RaceGroup? Find(long id) => database.Query("SELECT * FROM races WHERE id = $id", ReadRace, ("$id", id)).FirstOrDefault();

    /// <summary>
    /// Reads by position, and the queries select *, so the order of the table's columns matters.
    /// </summary>
    private static RaceGroup ReadRace(SqliteDataReader row) => new(row.GetInt64(0), row.GetInt32(1), row.GetInt32(2), DateTimeOffset.FromUnixTimeMilliseconds(row.GetInt64(3)));

    /// <summary>The first first: who has come in earlier, then who is nearer.</summary>
    private Stand[] StandOf(RaceGroup race)
    {
        var (level, end) = (LevelOf(race), Rules.EndOf(race.Season));
        var people = database.Query("SELECT seat, pid, points, at FROM racers WHERE race = $race", row => new Stand(row.GetInt32(0), row.GetString(1), row.GetInt32(2), row.GetInt64(3), null), ("$race", race.Id));
        // Computers take the seats that no person has: of 5, with 0, 1 and 3 taken, they get 2 and
        // 4. When somebody joins on such a seat, its computer is gone.
        var computers = Enumerable.Range(0, Rules.Racers).Except(people.Select(person => person.Seat)).Select(seat =>
        {
            var racer = new ComputerRacer(Rules, level, race, seat);
            // After the event's end the clock stands still for them, so a late settlement finds
            // the same points.
            var (points, at) = racer.StandAt(Now < end ? Now : end);
            return new Stand(seat, $"{ComputerPid}{seat}", points, at, racer);
        });
        // Count cuts people's points off at the target, so among those who have come in the
        // earlier time decides. The seat settles what is still equal.
        return [.. people.Concat(computers).OrderByDescending(racer => racer.Points).ThenBy(racer => racer.At).ThenBy(racer => racer.Seat)];
    }

    private void SettleWhenOver(RaceState state)
    {
        if (Find(state.race) is not { } race)
        {
            state.race = 0;
            return;
        }
        var (level, stand, isTimeOver) = (LevelOf(race), StandOf(race), Now >= Rules.EndOf(race.Season));
        var place = Array.FindIndex(stand, racer => racer.Pid == state.Pid);
        var me = stand[place];
        // With three prizes, three racers at the finish leave nothing for the others, and the race
        // is over for them as well.
        var (hasComeIn, arePrizesGone) = (me.Points >= level.Target, stand.Count(racer => racer.Points >= level.Target) >= level.Prizes.Length);
        if (!hasComeIn && !arePrizesGone && !isTimeOver) return;
        // A prize needs at least one point, whatever the place. When time runs out, the place
        // counts even without reaching the finish.
        var prize = me.Points > 0 ? level.Prizes.ElementAtOrDefault(place) : null;
        // The standing is copied into the result, which therefore stays the same while others race
        // on.
        state.results.Add(new()
        {
            raceId = $"{race.Id}", level = race.Level, levels = CourseOf(race.Season).Levels.Length, target = level.Target, rank = place + 1, racers = Describe(stand), reward = prize?.ToNode() ?? JSONNode.None,
            isTimeOver = !hasComeIn && !arePrizesGone, hasLevelUp = prize != null && !isTimeOver,
        });
        // May go one past the course's last level. Start then refuses, and Tell reports the course
        // as completed.
        if (prize != null) state.level++;
        state.race = 0;
        states.Save(state);
        // The row stays, so this player keeps a seat and a place in the others' standing.
        database.Execute("UPDATE racers SET isRacing = 0 WHERE race = $race AND pid = $pid", ("$race", race.Id), ("$pid", state.Pid));
        // Has to follow the update above, as it deletes the race only when nobody is still racing
        // in it.
        database.Execute("DELETE FROM races WHERE id = $race AND NOT EXISTS (SELECT 1 FROM racers WHERE race = $race AND isRacing)", ("$race", race.Id));
    }

    /// <summary>What a game brings.</summary>
    public void Count(GameResult game)
    {
        var points = Rules.Points.Of(game);
        // Read settles a race that has ended meanwhile, so a game that finishes too late finds no
        // race and brings nothing.
        if (points == 0 || players.Find(game.Pid) == null || Read(game.Pid) is not { race: > 0 } state || Find(state.race) is not { } race) return;
        // The time is set with the points, so for those who reach the target it's their arrival.
        database.Execute("UPDATE racers SET points = min(points + $points, $target), at = $now WHERE race = $race AND pid = $pid",
            ("$points", points), ("$target", LevelOf(race).Target), ("$now", Now.ToUnixTimeMilliseconds()), ("$race", race.Id), ("$pid", game.Pid));
        TellOthers(race, game.Pid);
        // This settles the race for the one who played. If the last prize has just gone, the
        // others are settled when their own state is next read.
        SettleWhenOver(state);
    }

    /// <summary>Those who are still racing.</summary>
    private void TellOthers(RaceGroup race, string pid)
    {
        // Place depends on everybody, so the whole standing is worked out to tell of one racer.
        var news = new RaceUpdatePacket { raceId = $"{race.Id}", racer = Array.Find(Describe(StandOf(race)), racer => racer.Pid == pid)! };
        foreach (var other in database.Query("SELECT pid FROM racers WHERE race = $race AND isRacing AND pid <> $pid", row => row.GetString(0), ("$race", race.Id), ("$pid", pid))) routers.Tell(other, news);
    }

    /// <summary>Into a race that has just begun, rather one with friends, or into a new one.</summary>
    public void Start(string pid, StartRace asked)
    {
        var state = Read(pid);
        // Starting during a race is no error and changes nothing.
        if (state.race > 0) return;
        if (state.season == 0 || asked.fid != $"{state.season}" || state.level > CourseOf(state.season).Levels.Length) throw new ApiException(ReturnCode.Error, "OFFER_IS_OVER");
        // Without an open race a new one is inserted, and its first player gets seat 0.
        var (race, seat) = FindOpen(state) ?? (database.Query("INSERT INTO races (season, level, opened) VALUES ($season, $level, $now) RETURNING *", ReadRace,
            ("$season", state.season), ("$level", state.level), ("$now", Now.ToUnixTimeMilliseconds()))[0], 0);
        database.Execute("INSERT INTO racers (race, seat, pid, points, at, isRacing) VALUES ($race, $seat, $pid, 0, $now, 1)",
            ("$race", race.Id), ("$seat", seat), ("$pid", pid), ("$now", Now.ToUnixTimeMilliseconds()));
        state.race = race.Id;
        states.Save(state);
        // After the insert, because TellOthers looks for this player in the standing.
        TellOthers(race, pid);
    }

    /// <summary>A computer player that hasn't moved yet makes room.</summary>
    private (RaceGroup Race, int Seat)? FindOpen(RaceState state)
    {
        var (apart, known) = (friends.ApartFrom(state.Pid), friends.FriendsOf(state.Pid));
        // Looks at the 20 newest at most. With a target of 50, a race is out once the leader has
        // more than 20 points, and so is one with somebody from apart. Most friends come first,
        // then the race that has been open longest.
        var open = from race in database.Query("SELECT * FROM races WHERE season = $season AND level = $level AND opened > $since ORDER BY opened DESC LIMIT 20", ReadRace,
                       ("$season", state.season), ("$level", state.level), ("$since", Now.AddMinutes(-Rules.JoinMinutes).ToUnixTimeMilliseconds()))
                   let stand = StandOf(race)
                   let free = stand.Where(racer => racer is { Computer: not null, Points: 0 }).ToArray()
                   where free.Length > 0 && stand[0].Points <= LevelOf(race).Target * HeadStart && !stand.Any(racer => racer.Pid == state.Pid || apart.Contains(racer.Pid))
                   orderby stand.Count(racer => known.Contains(racer.Pid)) descending, race.Opened
                   select ((RaceGroup, int)?)(race, free[0].Seat);
        // The cast to a nullable pair makes this null when nothing fits, and Start relies on that.
        return open.FirstOrDefault();
    }

    public void Collect(ApiCall call)
    {
        var state = Read(call.Pid);
        if (state.results.Find(result => result.raceId == call.Read<CollectRaceReward>().raceId) is not { } result) throw new ApiException(ReturnCode.Error, "COLLECTED_ALREADY");
        // Removed and saved before the prize is given, so the same race can't be collected again.
        state.results.Remove(result);
        states.Save(state);
        // A result without a prize is collected as well, just to clear it away.
        if (result.reward.Exists) grants.Give(call, "balloon race", Reward.Parse(result.reward.ToString()));
    }

    /// <summary>
    /// Ranks come from the position, so it needs the whole standing in the order of StandOf.
    /// </summary>
    private PlayerRaceEventData[] Describe(Stand[] stand) => [.. stand.Select((racer, place) =>
    {
        var player = racer.Computer == null ? players.Find(racer.Pid) : null;
        return new PlayerRaceEventData
        {
            Pid = racer.Pid, Name = racer.Computer?.Player.Name ?? player!.Name, Avatar = racer.Computer?.Player.Avatar ?? player!.Avatar,
            isComputer = racer.Computer != null, CurrentPoints = racer.Points, Rank = place + 1, seat = racer.Seat,
        };
    })];

    public RaceEventInfo Tell(string pid) => database.Change(() =>
    {
        var (state, now) = (Read(pid), Rules.When.At(Now));
        // The oldest result is shown first; the next one follows when that is collected.
        var info = new RaceEventInfo { games = Rules.Games, result = state.results.FirstOrDefault(), changesIn = (long)(now?.Left ?? Rules.When.UntilNext(Now)).TotalMilliseconds };
        if (now == null) return info;
        var course = CourseOf(Season);
        // Whoever is past the last level is shown the last one: level 6 of 5 gives index 4.
        var level = course.Levels[Math.Min(state.level, course.Levels.Length) - 1];
        (info.id, info.scene, info.home, info.win) = ($"{Season}", course.Scene, Rules.Points.Home, Rules.Points.Win);
        (info.level, info.levels, info.target, info.rankRewards) = (state.level, course.Levels.Length, level.Target, [.. level.Prizes.Select(prize => prize.ToNode())]);
        (info.OpenPopupAfterDeltaProgress, info.OpenPromoPopupAfterGames) = (Rules.OpenPopupAfterDeltaProgress, Rules.OpenPromoPopupAfterGames);
        // Those who haven't played enough see the course, but no state and no race.
        if (state.season == 0) return info;
        info.state = state.race > 0 ? FeatureUserState.USER_ACTIVE : state.level > course.Levels.Length ? FeatureUserState.USER_COMPLETED : FeatureUserState.USER_PAUSED;
        if (state.race == 0 || Find(state.race) is not { } race) return info;
        var stand = StandOf(race);
        (info.raceId, info.racers) = ($"{race.Id}", Describe(stand));
        // Min passes over people, who have no next move, and is null when nobody has one. The
        // extra millisecond makes up for the cut-off fraction, so that the move has happened when
        // the time is up.
        if (stand.Select(racer => racer.Computer?.MovesAfter(Now)).Min() is { } next) info.movesIn = (long)(next - Now).TotalMilliseconds + 1;
        return info;
    });
}
