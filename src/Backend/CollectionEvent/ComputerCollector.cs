namespace Duzu.Backend.CollectionEvent;

/// <summary>
/// A computer player among those who share out the places. What it will have at the end, and which games bring it, is known from the start,
/// so it comes further as people do, and is the same for everybody who looks.
/// </summary>
internal sealed class ComputerCollector
{
    private const int MostOfOneGame = 16;

    private readonly List<(DateTimeOffset At, int Tokens)> games_ = [];

    /// <param name="keenest">What the best of them could come to.</param>
    public ComputerCollector(Random random, DateTimeOffset from, DateTimeOffset until, int keenest)
    {
        // Few play much.
        for (var left = (int)(keenest * Math.Pow(random.NextDouble(), 2.2)); left > 0;)
        {
            var tokens = Math.Min(left, random.Next(MostOfOneGame) + 1);
            games_.Add((from + random.NextDouble() * (until - from), tokens));
            left -= tokens;
        }
    }

    public (long Points, long At) StandAt(DateTimeOffset time)
    {
        var played = games_.Where(game => game.At <= time).ToArray();
        return (played.Sum(game => game.Tokens), played.Length == 0 ? 0 : played.Max(game => game.At).ToUnixTimeMilliseconds());
    }
}
