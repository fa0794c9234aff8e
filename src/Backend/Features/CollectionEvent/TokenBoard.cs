namespace Duzu.Backend.CollectionEvent;

/// <summary>
/// The tokens on the board of one game. They are laid in waves, each with one in every quarter at the same distance from the player's
/// start: nobody has a shorter way to them. On stars and starts there are none, so that those stay in sight.
/// </summary>
public sealed class TokenBoard
{
    /// <summary>The next wave is laid when there is less than one token for this many cells.</summary>
    private const int CellsOfAToken = 10;

    private readonly BaseSimulationRoom room_;
    private readonly Random random_;
    private readonly HashSet<int> cells_ = [];
    private int waves_;

    public TokenBoard(BaseSimulationRoom room, int waves, Random random)
    {
        (room_, waves_, random_) = (room, waves, random);
        Lay();
    }

    /// <summary>The cells of the tokens, as clients number them.</summary>
    public int[] Cells => [.. cells_.Select(room_.GetChangePosition)];
    public int Left => cells_.Count + waves_ * room_.StartIndexes.Length;

    private int Quarter => room_.StartIndexes[1] - room_.StartIndexes[0];
    private int Track => Quarter * room_.StartIndexes.Length;

    public bool Take(int cell) => cells_.Remove(cell);

    /// <summary>Lays the next wave, unless pawns are in the way: then it comes after another turn.</summary>
    /// <returns>Whether new tokens were laid.</returns>
    public bool Lay()
    {
        var before = cells_.Count;
        while (waves_ > 0 && cells_.Count * CellsOfAToken < Track && FindPlaces() is { Length: > 0 } places)
        {
            cells_.UnionWith(places[random_.Next(places.Length)]);
            waves_--;
        }
        return cells_.Count > before;
    }

    private int[][] FindPlaces()
    {
        var taken = new HashSet<int>(cells_);
        foreach (var player in room_.State.SeatedPlayers) taken.UnionWith(player.PawnPos.Select(pawn => pawn.Value));
        return [.. Enumerable.Range(0, Quarter).Select(way => room_.StartIndexes.Select(start => (start + way) % Track).ToArray())
            .Where(wave => !wave.Any(cell => room_.IsLocationASafeZone(cell) || taken.Contains(cell)))];
    }
}
