namespace Duzu;

/// <summary>How urgent a move of a turn is; the lower is played first.</summary>
public enum MovePriority
{
    FIRST = 1,
    NORMAL = 2,
    END = 3,
    OTHER = 999,
}

/// <summary>One move of a turn: a die's value, or an extra move that a rule grants.</summary>
public class MoveObject
{
    public int MoveCount;
    public MovePriority Priority;
    public bool Available;
}

public sealed class LocalMoveObject : MoveObject
{
    public LocalMoveObject() { }

    public LocalMoveObject(int moveCount, MovePriority priority, bool available)
    {
        MoveCount = moveCount;
        Priority = priority;
        Available = available;
    }
}

/// <summary>The dice of a turn as they were, to go back to after a re-roll.</summary>
public sealed class DiceRollCheckPoint
{
    [Key(PacketConstants.FID.DICE_ROLLS)] public List<LocalMoveObject> TurnDiceRollArr = [];
    [Key(PacketConstants.FID.SIX_ROLL_COUNT)] public int SixRollCount;
    [Key(PacketConstants.FID.QUEUED_TURN_COUNT)] public int QueuedTurnCount;
}
