namespace Duzu;

/// <summary>One pawn's way along its own path.</summary>
public class PawnMovementInfo
{
    [Key("userIdx")] public int UserIndex;
    [Key("pawnId")] public int PawnId;
    [Key("finalPos")] public int FinalPos;
    [Key("xp")] public long Xp;
    [Key("moveNo")] public int MoveNo;
    [Key("movementArray")] public List<int> MovementArray = [];
    [NonSerialized] public bool HasReachedHome;

    public PawnMovementInfo() { }

    public PawnMovementInfo(int userIndex, int pawnId, int finalPos, List<int> movementArray, long xp, int moveNo) =>
        (UserIndex, PawnId, FinalPos, MovementArray, Xp, MoveNo) = (userIndex, pawnId, finalPos, movementArray, xp, moveNo);
}

/// <summary>A move that was played, with the value of the dice it used.</summary>
public sealed class PawnProgressInfo : PawnMovementInfo
{
    [Key("moveIndex")] public int MoveIndex;

    public PawnProgressInfo() { }

    public PawnProgressInfo(int userIndex, int pawnId, int moveIndex, int finalPos, List<int> movementArray, long xp, int moveNo)
        : base(userIndex, pawnId, finalPos, movementArray, xp, moveNo) => MoveIndex = moveIndex;
}

/// <summary>A captured pawn's way back to its base.</summary>
public sealed class CaptureMetaInfo : PawnMovementInfo
{
    public CaptureMetaInfo() { }

    public CaptureMetaInfo(int userIndex, int pawnId, int finalPos, List<int> movementArray, long xp, int moveNo)
        : base(userIndex, pawnId, finalPos, movementArray, xp, moveNo) { }
}
