using Duzu.Backend.Events;

namespace Duzu.Backend.Leagues;

/// <summary>
/// A computer player in a group. It is known from the start when it plays and what that brings, so its points grow game by game as
/// those of people do, and are the same for everybody who looks.
/// </summary>
internal sealed class ComputerRival
{
    private const double NightHours = 8;

    private readonly List<(DateTimeOffset At, int Points)> games_ = [];

    public ComputerPlayer Player { get; }

    /// <param name="group">The group.</param>
    /// <param name="until">The end of the group's week.</param>
    /// <param name="seat">The computer player's seat in the group.</param>
    public ComputerRival(LeagueRules rules, League league, LeagueGroup group, DateTimeOffset until, int seat)
    {
        Player = new(rules.ComputerNames, group.Id, seat);
        var random = Player.Random;
        // Few play much.
        var gamesADay = league.GamesADay * Math.Pow(1 - random.NextDouble(), 1.6);
        var wakes = random.NextDouble() * 24;
        for (var at = group.Opened.AddHours(-rules.HeadStart); ;)
        {
            // Who hardly plays may need centuries.
            at = at.AddDays(Math.Min(rules.Days, -Math.Log(1 - random.NextDouble()) / gamesADay * (24 - NightHours) / 24));
            if ((at.TimeOfDay.TotalHours - wakes + 24) % 24 > 24 - NightHours) at = at.AddHours(NightHours);
            if (at >= until) break;
            games_.Add((at, rules.Points.Of(Player.Play())));
        }
    }

    public (long Points, long At) StandAt(DateTimeOffset time)
    {
        var played = games_.TakeWhile(game => game.At <= time).Where(game => game.Points > 0).ToArray();
        return (played.Sum(game => (long)game.Points), played.Length == 0 ? 0 : played[^1].At.ToUnixTimeMilliseconds());
    }
}
