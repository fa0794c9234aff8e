/*
 * Carries pawn moves to and from JSON. The base class reads and writes the shared fields;
 * PawnProgressInfo extends both directions with one more, while CaptureMetaInfo adds none and
 * differs only by type. Movements turns a list of nodes into typed objects, making each one empty
 * and then letting its Deserialize fill it. Keys in Deserialize and Serialize have to stay the
 * same, or a written move can't be read back whole.
 */
namespace Duzu;

/// <summary>One pawn's way along its own path.</summary>
public class PawnMovementInfo
{
    public int PawnId;
    public int UserIndex;
    public int FinalPos;
    /// <summary>
    /// Deserialize and Serialize both pass this by, so it is false on a freshly read move until
    /// other code sets it.
    /// </summary>
    [NonSerialized] public bool HasReachedHome;
    public long Xp;
    public List<int> MovementArray = [];
    public int MoveNo;

    public PawnMovementInfo() { }

    public PawnMovementInfo(int userIndex, int pawnId, int finalPos, List<int> movementArray, long xp, int moveNo)
    {
        UserIndex = userIndex;
        PawnId = pawnId;
        FinalPos = finalPos;
        // Keeps the caller's list itself, not a copy.
        MovementArray = movementArray;
        Xp = xp;
        MoveNo = moveNo;
    }

    public virtual void Deserialize(JSONNode node)
    {
        node.Read("userIdx", ref UserIndex);
        node.Read("pawnId", ref PawnId);
        node.Read("finalPos", ref FinalPos);
        node.Read("xp", ref Xp);
        node.Read("moveNo", ref MoveNo);
        // Adds to the list instead of replacing it, so one object should be read once: reading 5,
        // 6 twice leaves 5, 6, 5, 6.
        MovementArray.AddRange(node.Pick("movementArray", nameof(MovementArray)).Ints());
    }

    public virtual JSONNode Serialize()
    {
        var node = JSONNode.Object();
        node["userIdx"] = UserIndex;
        node["pawnId"] = PawnId;
        node["finalPos"] = FinalPos;
        node["xp"] = Xp;
        node["moveNo"] = MoveNo;
        node["movementArray"] = MovementArray.ToArray();
        return node;
    }
}

/// <summary>A move that was played, with the value of the dice it used.</summary>
public sealed class PawnProgressInfo : PawnMovementInfo
{
    public int MoveIndex;

    public PawnProgressInfo() { }

    public PawnProgressInfo(int userIndex, int pawnId, int moveIndex, int finalPos, List<int> movementArray, long xp, int moveNo)
        : base(userIndex, pawnId, finalPos, movementArray, xp, moveNo) => MoveIndex = moveIndex;

    public override void Deserialize(JSONNode node)
    {
        base.Deserialize(node);
        node.Read("moveIndex", ref MoveIndex);
    }

    public override JSONNode Serialize()
    {
        var node = base.Serialize();
        node["moveIndex"] = MoveIndex;
        return node;
    }
}

/// <summary>A captured pawn's way back to its base.</summary>
public sealed class CaptureMetaInfo : PawnMovementInfo
{
    public CaptureMetaInfo() { }

    public CaptureMetaInfo(int userIndex, int pawnId, int finalPos, List<int> movementArray, long xp, int moveNo)
        : base(userIndex, pawnId, finalPos, movementArray, xp, moveNo) { }
}

public static class PawnMovements
{
    /// <summary>
    /// Deserialize is virtual, so with PawnProgressInfo as T each move gets its MoveIndex too.
    /// </summary>
    public static List<T> Movements<T>(this JSONNode list) where T : PawnMovementInfo, new() =>
        [.. list.Select(node =>
        {
            var movement = new T();
            movement.Deserialize(node);
            return movement;
        })];
}
