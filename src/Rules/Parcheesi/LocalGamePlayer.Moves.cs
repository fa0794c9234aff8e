namespace Duzu;

// A turn of several moves: two dice, and the extra moves that captures and pawns at home earn. Each is good for one pawn.
public partial class LocalGamePlayer
{
    private readonly List<LocalMoveObject> extraMoves_ = [];
    private readonly int[] pawnBlockerCount_ = new int[PawnPositions.Pawns];

    /// <summary>Both dice as the room last announced them.</summary>
    public (int First, int Second) PrevDoubleDiceRoll { get; set; }
    /// <summary>What is ordered for the second die; -1 for nothing.</summary>
    public int DebugSecondDiceValue { get; set; } = -1;

    public void AddExtraMoves(int extraValue, MovePriority priority) => extraMoves_.Add(new(extraValue, priority, true));

    /// <summary>What is left to play: extra moves, then dice.</summary>
    public List<LocalMoveObject> GetAllAvailableMoves() => [.. extraMoves_.Concat(currTurnDiceRollArr_).Where(move => move.Available)];

    /// <summary>The moves of one priority. The index by which players name a move is its place in this list when used moves are included.</summary>
    public List<LocalMoveObject> GetAllMovesOfPriority(MovePriority priority, bool includeUsed)
    {
        // Of the extra moves those that are left come first.
        var moves = extraMoves_.Where(move => move.Priority == priority);
        if (priority == MovePriority.FIRST) moves = moves.OrderByDescending(move => move.Available);
        if (priority == MovePriority.NORMAL) moves = moves.Concat(currTurnDiceRollArr_);
        return [.. moves.Where(move => includeUsed || move.Available)];
    }

    /// <summary>The moves that must be played before all others.</summary>
    /// <param name="priorityFloor">Leaves out the priorities up to this one.</param>
    public List<LocalMoveObject> GetHighestPriorityMoves(int priorityFloor = 0)
    {
        var best = MovePriority.OTHER;
        var moves = new List<LocalMoveObject>();
        Collect(extraMoves_);
        Collect(currTurnDiceRollArr_);
        return moves;

        void Collect(List<LocalMoveObject> all)
        {
            foreach (var move in all)
            {
                if (!move.Available || (int)move.Priority <= priorityFloor || move.Priority > best) continue;
                if (move.Priority < best) moves.Clear();
                best = move.Priority;
                moves.Add(move);
            }
        }
    }

    public MovePriority GetHighestAvailablePriority() => GetHighestPriorityMoves() is [var first, ..] ? first.Priority : MovePriority.OTHER;

    /// <summary>The index of a move of that length that is left; -1 without one.</summary>
    public int GetMoveIndexFromValue(int moveCount, MovePriority priority) =>
        GetAllMovesOfPriority(priority, true).FindIndex(move => move.Available && move.MoveCount == moveCount);

    public void DiscardAllMovesOfPriority(MovePriority priority)
    {
        foreach (var move in GetAllMovesOfPriority(priority, false)) move.Available = false;
    }

    public void BlockPawnForMoves(int pawnId, int blockCount) => pawnBlockerCount_[pawnId] = blockCount;
    public bool IsPawnBlocked(int pawnId) => pawnBlockerCount_[pawnId] > 0;

    public void DecrementPawnBlockCounter()
    {
        for (var pawn = 0; pawn < pawnBlockerCount_.Length; pawn++) pawnBlockerCount_[pawn] = Math.Max(0, pawnBlockerCount_[pawn] - 1);
    }

    /// <summary>Another pawn on the same cell of the board; -1 without one.</summary>
    public int GetPairedPawn(int pawnId)
    {
        for (var other = 0; other < PawnPositions.Pawns; other++)
            if (other != pawnId && IsPawnActive(pawnId) && PawnPos[other] == PawnPos[pawnId]) return other;
        return -1;
    }
}
