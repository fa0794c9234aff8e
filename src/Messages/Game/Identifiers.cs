namespace Duzu;

/// <summary>Names one pawn: a seat and the pawn's number within it. Collections compare it by reference.</summary>
public sealed class PawnIdentifier(int userIndex, int pawnId)
{
    [Key("userIndex")] public int UserIndex = userIndex;
    [Key("pawnId")] public int PawnId = pawnId;
    /// <summary>With two dice, the one that moves the pawn.</summary>
    [Key("moveIndex")] public int? MoveIndex;

    public PawnIdentifier() : this(0, 0) { }

    public bool Equals(PawnIdentifier other) => other.UserIndex == UserIndex && other.PawnId == PawnId;

    /// <summary>With two dice, which of them shows each value.</summary>
    public static Dictionary<int, int> MoveIndexes(Dictionary<int, List<PawnIdentifier>> highlights) =>
        highlights.Where(value => value.Value is [.., { MoveIndex: not null }]).ToDictionary(value => value.Key, value => value.Value[^1].MoveIndex!.Value);
}

/// <summary>Names one board cell in a seat's own numbering. Collections compare it by reference.</summary>
public sealed class CellIdentifier(int userIndex, int cellId)
{
    [Key("userIdx")] public int UserIndex = userIndex;
    [Key("cellId")] public int CellId = cellId;

    public CellIdentifier() : this(0, 0) { }

    public bool Equals(CellIdentifier other) => other.UserIndex == UserIndex && other.CellId == CellId;
}
