using Duzu.Backend.Events;

namespace Duzu.Backend.Leaderboards;

/// <summary>A computer player on a country's board. When it plays, and what that brings, is known from the start, so it comes further as people do.</summary>
internal sealed class ComputerOnBoard
{
    private const double Keenness = 1.6;

    private readonly (DateTimeOffset At, int Points)[] games_;

    public ComputerPlayer Player { get; }

    /// <param name="board">A number of the season and the country.</param>
    /// <param name="seat">The seat on that board.</param>
    public ComputerOnBoard(LeaderboardRules rules, Turn<string> season, long board, int seat)
    {
        Player = new(rules.ComputerNames, board, seat);
        var (random, length, aGame) = (Player.Random, (season.Until - season.From).TotalHours, BoardPlan.Known[season.Value]);
        // Few play much.
        var games = (int)(rules.GamesADay * length / 24 * Math.Pow(1 - random.NextDouble(), Keenness));
        games_ = [.. Enumerable.Range(0, games).Select(_ => (season.From.AddHours(random.NextDouble() * length), random.Next(2 * aGame + 1)))];
    }

    public (long Points, long At) StandAt(DateTimeOffset time)
    {
        var played = games_.Where(game => game.At <= time && game.Points > 0).ToArray();
        return (played.Sum(game => (long)game.Points), played.Length == 0 ? 0 : played.Max(game => game.At).ToUnixTimeMilliseconds());
    }
}
