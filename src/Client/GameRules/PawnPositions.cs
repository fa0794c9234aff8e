using System.Collections;

namespace Duzu;

/// <summary>The places of a pawn that are no cell.</summary>
public static class BoardPosition
{
    public const int InBase = -1;
    public const int Home = -2;
}

/// <summary>Where a seat's pawns stand, by pawn. A pawn that isn't in the game reads as in its base.</summary>
public sealed class PawnPositions : IEnumerable<KeyValuePair<int, int>>
{
    public const int Pawns = 4;
    private const int None = int.MinValue;

    private readonly int[] cells_ = [None, None, None, None];

    public int Count { get; private set; }

    public int this[int pawnId]
    {
        get => Contains(pawnId) ? cells_[pawnId] : BoardPosition.InBase;
        set
        {
            if ((uint)pawnId >= Pawns) return;
            if (cells_[pawnId] == None) Count++;
            cells_[pawnId] = value;
        }
    }

    public bool Contains(int pawnId) => (uint)pawnId < Pawns && cells_[pawnId] != None;

    public void Clear()
    {
        Array.Fill(cells_, None);
        Count = 0;
    }

    /// <summary>Takes these positions and no others.</summary>
    public void Replace(IEnumerable<KeyValuePair<int, int>> positions)
    {
        if (positions == this) return;
        Clear();
        foreach (var (pawn, cell) in positions) this[pawn] = cell;
    }

    public IEnumerator<KeyValuePair<int, int>> GetEnumerator()
    {
        for (var pawn = 0; pawn < Pawns; pawn++)
            if (cells_[pawn] != None) yield return new(pawn, cells_[pawn]);
    }
    IEnumerator IEnumerable.GetEnumerator() => GetEnumerator();
}
