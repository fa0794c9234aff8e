using System.Collections;
using System.Numerics;

namespace Duzu;

/// <summary>The places of a pawn that are no cell.</summary>
public static class BoardPosition
{
    public const int InBase = -1;
    public const int Home = -2;
}

/// <summary>How far a pawn is.</summary>
public enum PawnState { UNKNOWN = 0, INITIAL_STATE = 1, ACTIVE = 2, HOME_REACHED = 4 }

/// <summary>Where a seat's pawns stand, by pawn. A pawn that isn't in the game reads as in its base.</summary>
public sealed class PawnPositions : IEnumerable<KeyValuePair<int, int>>
{
    public const int Pawns = 4;

    private readonly int[] cells_ = [BoardPosition.InBase, BoardPosition.InBase, BoardPosition.InBase, BoardPosition.InBase];
    private int present_;

    public int Count => BitOperations.PopCount((uint)present_);

    public int this[int pawnId]
    {
        get => (uint)pawnId < Pawns ? cells_[pawnId] : BoardPosition.InBase;
        set
        {
            if ((uint)pawnId >= Pawns) return;
            present_ |= 1 << pawnId;
            cells_[pawnId] = value;
        }
    }

    public bool Contains(int pawnId) => (uint)pawnId < Pawns && (present_ >> pawnId & 1) != 0;

    public void Clear()
    {
        Array.Fill(cells_, BoardPosition.InBase);
        present_ = 0;
    }

    /// <summary>Replaces all positions by these.</summary>
    public void Replace(IEnumerable<KeyValuePair<int, int>> positions)
    {
        if (positions == this) return;
        Clear();
        foreach (var (pawn, cell) in positions) this[pawn] = cell;
    }

    public IEnumerator<KeyValuePair<int, int>> GetEnumerator()
    {
        for (var pawn = 0; pawn < Pawns; pawn++)
            if (Contains(pawn)) yield return new(pawn, cells_[pawn]);
    }
    IEnumerator IEnumerable.GetEnumerator() => GetEnumerator();
}
