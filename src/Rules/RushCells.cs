namespace Duzu;

/// <summary>The game protocol numbers the cells of Rush in another way than the board.</summary>
public static class RushCells
{
    /// <summary>Runs of neighbouring cells: where each begins in the protocol and on the board, and how long it is.</summary>
    private static readonly (int Server, int Board, int Length)[] runs_ =
    [
        (-2, -2, 1), (-1, -1, 1), (2, 0, 8), (58, 8, 1), (15, 9, 8), (63, 17, 1), (28, 18, 8), (68, 26, 1), (41, 27, 8),
        (53, 35, 4), (59, 39, 3), (65, 42, 3), (69, 45, 3),
    ];

    public static readonly SortedDictionary<int, int> ToBoard = new(Cells().ToDictionary(c => c.Server, c => c.Board));
    public static readonly SortedDictionary<int, int> ToServer = new(Cells().ToDictionary(c => c.Board, c => c.Server));

    private static IEnumerable<(int Server, int Board)> Cells() =>
        runs_.SelectMany(run => Enumerable.Range(0, run.Length).Select(i => (run.Server + i, run.Board + i)));
}
