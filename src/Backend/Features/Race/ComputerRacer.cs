using Duzu.Backend.Events;

namespace Duzu.Backend.Race;

/// <summary>
/// A computer player in a race. As people do, it sits down for some games, rests, and sleeps at night. All of that is known from the start and heeds
/// nobody else, so it never waits for a player, nor hurries when one is near.
/// </summary>
internal sealed class ComputerRacer
{
    private const double NightHours = 8, ShortestGame = 5, GameSpread = 7, FirstRest = .15;
    private const int FewestGames = 2, GameCounts = 3;

    private readonly List<(DateTimeOffset At, int Points)> stands_ = [];

    public ComputerPlayer Player { get; }

    public ComputerRacer(RaceRules rules, RaceLevel level, RaceGroup race, DateTimeOffset until, int seat)
    {
        Player = new(rules.ComputerNames, race.Id, seat);
        var (random, points) = (Player.Random, 0);
        // In every race there are keen ones and calm ones.
        var calmness = ((seat + race.Id) % rules.Racers + random.NextDouble()) / rules.Racers;
        var (rest, sleeps) = (level.Rest[0] + (level.Rest[1] - level.Rest[0]) * calmness, random.NextDouble() * 24);
        var at = race.Opened.AddHours(rest * FirstRest * random.NextDouble());
        while (points < level.Target && at < until)
        {
            if ((at.TimeOfDay.TotalHours - sleeps + 24) % 24 is < NightHours and var slept) at = at.AddHours(NightHours - slept);
            for (var games = FewestGames + random.Next(GameCounts); games > 0 && points < level.Target; games--)
            {
                at = at.AddMinutes(ShortestGame + GameSpread * random.NextDouble());
                if (rules.Points.Of(Player.Play()) is not (> 0 and var won) || at >= until) continue;
                points = Math.Min(points + won, level.Target);
                stands_.Add((at, points));
            }
            at = at.AddHours(rest * (.5 + random.NextDouble()));
        }
    }

    /// <summary>How far the computer player is at a moment.</summary>
    /// <returns>Its points, and since when it has had them.</returns>
    public (int Points, long At) StandAt(DateTimeOffset time)
    {
        var stand = stands_.FindLast(stand => stand.At <= time);
        return (stand.Points, stand.Points == 0 ? long.MaxValue : stand.At.ToUnixTimeMilliseconds());
    }

    /// <summary>When the computer player next comes further; null when it stays where it is.</summary>
    public DateTimeOffset? MovesAfter(DateTimeOffset time) => stands_.Find(stand => stand.At > time) is { Points: > 0 } next ? next.At : null;
}
