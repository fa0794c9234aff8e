using Duzu.Backend.Players;

namespace Duzu.Backend.Leagues;

/// <summary>
/// A computer player in a group. It is known from the start when it plays and what that brings, so its points grow game by game as
/// those of people do, and are the same for everybody who looks.
/// </summary>
internal sealed class ComputerRival
{
    private const double Wins = .45, NightHours = 8;
    private const int Pawns = 4;

    private readonly List<(DateTimeOffset At, int Points)> games_ = [];

    public string Name { get; }
    public int Avatar { get; }

    /// <param name="group">The group, and the seat in it.</param>
    /// <param name="seat">The same.</param>
    public ComputerRival(LeagueRules rules, League league, LeagueGroup group, int seat)
    {
        var random = new Random(HashCode(group.Id, seat));
        // Everyone in a group has another name.
        var names = rules.ComputerNames;
        Name = $"{PlayerNames.Computer} {names[(int)((group.Id * 7 + seat) % names.Length)]}";
        Avatar = random.Next(PlayerStore.Avatars) + 1;
        // Few play much.
        var gamesADay = league.GamesADay * Math.Pow(1 - random.NextDouble(), 1.6);
        var (wakes, until) = (random.NextDouble() * 24, rules.EndOf(group.Season));
        for (var at = group.Opened.AddHours(-rules.HeadStart); ;)
        {
            // Who hardly plays may need centuries.
            at = at.AddDays(Math.Min(rules.Days, -Math.Log(1 - random.NextDouble()) / gamesADay * (24 - NightHours) / 24));
            if ((at.TimeOfDay.TotalHours - wakes + 24) % 24 > 24 - NightHours) at = at.AddHours(NightHours);
            if (at >= until) break;
            var won = random.NextDouble() < Wins;
            var game = new GameResult("", RuleType.CLASSIC, random.Next(3) == 0 ? GameType.TYPE_4p : GameType.TYPE_1v1, 0, 0, won, 0) { Homes = won ? Pawns : random.Next(Pawns) };
            games_.Add((at, rules.Points.Of(game)));
        }
    }

    // The runtime's own changes from one start to the next.
    private static int HashCode(long group, int seat) => (int)((group * 2654435761 + seat * 40503L) & int.MaxValue);

    public (long Points, long At) StandAt(DateTimeOffset time)
    {
        var played = games_.TakeWhile(game => game.At <= time).Where(game => game.Points > 0).ToArray();
        return (played.Sum(game => (long)game.Points), played.Length == 0 ? 0 : played[^1].At.ToUnixTimeMilliseconds());
    }
}
