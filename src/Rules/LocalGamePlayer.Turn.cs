namespace Duzu;

/// <summary>The turn: the values rolled, each good for one move, and the rolls still owed.</summary>
public partial class LocalGamePlayer
{
    private const int SixesThatLoseTurn = 3;

    private List<LocalMoveObject> currTurnDiceRollArr_ = [];

    /// <summary>The value that the room last announced for this seat.</summary>
    public int PrevDiceRollValue { get; set; }
    /// <summary>The value ordered for the next roll, or the next re-roll; -1 for none.</summary>
    public int DebugDiceValue { get; set; } = -1;
    public int DebugRerollValue { get; set; } = -1;
    /// <summary>The next plain roll, where the player's device is told ahead; 0 for none.</summary>
    public int StoredDiceRoll { get; set; }
    /// <summary>The roll that replaces <see cref="StoredDiceRoll"/> when the player takes that back; 0 for none.</summary>
    public int StoredDiceReRoll { get; set; }

    /// <summary>Values rolled in this turn that earned another roll.</summary>
    public int SixRolledCount { get; private set; }
    /// <summary>Values rolled in the whole game that earned another roll.</summary>
    public int AllSixes { get; private set; }
    public int QueuedTurnsCount { get; private set; }
    public int NumberOfPawnsMoved { get; private set; }
    public int NumberOfDiceRolls => currTurnDiceRollArr_.Count + extraMoves_.Count;

    /// <summary>The dice as they were before a roll that can still be taken back.</summary>
    public DiceRollCheckPoint? checkPoint { get; private set; }

    public void ResetDebugValue() => DebugDiceValue = DebugSecondDiceValue = -1;

    public int GetAndResetRerollDebugValue()
    {
        var value = DebugRerollValue;
        DebugRerollValue = -1;
        return value;
    }

    public void AddDiceRollToCurrTurn(int diceVal) => currTurnDiceRollArr_.Add(new(diceVal, MovePriority.NORMAL, true));

    public bool IsMoveForCurrentDiceRollsPlayed() => NumberOfPawnsMoved == NumberOfDiceRolls;
    public bool IsTurnPending() => !IsMoveForCurrentDiceRollsPlayed() || QueuedTurnsCount > 0;

    /// <summary>The value that no pawn has used yet; 0 when all are played.</summary>
    public int GetPendingDiceRollVal() => IsMoveForCurrentDiceRollsPlayed() || NumberOfDiceRolls == 0 ? 0 : currTurnDiceRollArr_[^1].MoveCount;

    public void IncrementNumberOfPawnsMoved() => NumberOfPawnsMoved++;

    public void IncrementSixRolled()
    {
        HasSeenASix = true;
        SixRolledCount++;
        AllSixes++;
    }

    public void ResetSixCount() => SixRolledCount = 0;
    public bool IsSixRolled() => SixRolledCount > 0;
    public bool IsXSixRolledInCurrentTurn(int x) => SixRolledCount >= x;
    public bool HasLostTurnBySixes => IsXSixRolledInCurrentTurn(SixesThatLoseTurn);
    /// <summary>Whether another six would lose the turn: the dice show none then.</summary>
    public bool IsSparedSixes => IsXSixRolledInCurrentTurn(SixesThatLoseTurn - 1);

    public void IncrementQueuedTurnsCount(int count = 1) => QueuedTurnsCount += count;
    public void DecrementQueuedTurnsCount(int count = 1) => QueuedTurnsCount = Math.Max(0, QueuedTurnsCount - count);
    public void ResetQueuedTurnsCountToDefault() => QueuedTurnsCount = 1;

    public void ResetCurrentTurnDetails()
    {
        ResetDiceRoll();
        NumberOfPawnsMoved = 0;
    }

    private void ResetDiceRoll()
    {
        currTurnDiceRollArr_.Clear();
        extraMoves_.Clear();
    }

    public void SetCheckPointForReroll() => checkPoint = new()
    {
        TurnDiceRollArr = [.. currTurnDiceRollArr_],
        SixRollCount = SixRolledCount,
        QueuedTurnCount = QueuedTurnsCount,
    };

    public void RestoreDiceRollCheckPointAndClear()
    {
        if (checkPoint == null) return;
        currTurnDiceRollArr_ = checkPoint.TurnDiceRollArr;
        SixRolledCount = checkPoint.SixRollCount;
        QueuedTurnsCount = checkPoint.QueuedTurnCount;
        checkPoint = null;
    }

    public void ClearDiceRollCheckPoint() => checkPoint = null;
}
