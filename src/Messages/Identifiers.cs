namespace Duzu;

/// <summary>Names one pawn: a seat and the pawn's number within it. Collections compare it by reference.</summary>
public sealed class PawnIdentifier(int userIndex, int pawnId)
{
    public int UserIndex = userIndex;
    public int PawnId = pawnId;

    public PawnIdentifier() : this(0, 0) { }

    public bool Equals(PawnIdentifier other) => other.UserIndex == UserIndex && other.PawnId == PawnId;
}

/// <summary>Names one board cell in a seat's own numbering. Collections compare it by reference.</summary>
public sealed class CellIdentifier(int userIndex, int cellId)
{
    public int UserIndex = userIndex;
    public int CellId = cellId;

    public CellIdentifier() : this(0, 0) { }

    public bool Equals(CellIdentifier other) => other.UserIndex == UserIndex && other.CellId == CellId;
}
