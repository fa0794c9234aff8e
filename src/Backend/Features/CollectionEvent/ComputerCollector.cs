using Duzu.Backend.Events;

namespace Duzu.Backend.CollectionEvent;

/// <summary>
/// A computer player in a group that competes for an event's places. How many tokens it has in the end, and which games bring them, is known from the
/// start, so it comes further game by game, as people do.
/// </summary>
internal sealed class ComputerCollector
{
    private const int MostOfOneGame = 16;
    private const double Keenness = 2.2;

    private readonly List<(DateTimeOffset At, int Tokens)> games_ = [];

    public ComputerPlayer Player { get; }

    /// <param name="group">The number of the group.</param>
    /// <param name="seat">The computer player's seat in the group.</param>
    public ComputerCollector(CollectionPlaces places, long group, int seat, DateTimeOffset from, DateTimeOffset until)
    {
        Player = new(places.ComputerNames, group, seat);
        var random = Player.Random;
        // Few play much.
        for (var left = (int)(places.Keenest * Math.Pow(random.NextDouble(), Keenness)); left > 0;)
        {
            var tokens = Math.Min(left, random.Next(MostOfOneGame) + 1);
            games_.Add((from + random.NextDouble() * (until - from), tokens));
            left -= tokens;
        }
    }

    public long PointsAt(DateTimeOffset time) => games_.Where(game => game.At <= time).Sum(game => game.Tokens);
}
