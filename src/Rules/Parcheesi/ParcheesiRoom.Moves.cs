namespace Duzu;

// Which pawn may take which move, and what the move leads to.
public sealed partial class ParcheesiRoom
{
    public bool IsValidMoveNew(LocalGamePlayer owner, int pawnId, int moveCount) =>
        owner.PawnPos.Contains(pawnId) && GetLanding(owner, pawnId, moveCount) != Impossible;

    private int GetLanding(LocalGamePlayer owner, int pawnId, int moveCount)
    {
        var from = owner.PawnPos[pawnId];
        var to = from == BoardPosition.InBase && BringsPawnOutWithBoth(owner)
            ? StartIndexes[owner.Index]
            : GetPawnPosAfterMoveNew(owner.Index, from, moveCount);
        if (to == Impossible || IsPawnBlocked(owner, pawnId) || CheckIfAnyPairBlockingTheMove(owner, from, moveCount)) return Impossible;
        if (from == BoardPosition.InBase) return to;
        if (IsCellBlockedByOpponent(owner, to) || MustBringPawnOut(owner, moveCount)) return Impossible;
        return MustBreakPair(owner) && owner.GetPairedPawn(pawnId) < 0 ? Impossible : to;
    }

    /// <summary>Whether both dice together bring a pawn out, and neither alone.</summary>
    private bool BringsPawnOutWithBoth(LocalGamePlayer owner) =>
        owner.GetHighestPriorityMoves() is [{ Priority: MovePriority.NORMAL } first, { } second]
            && IsDiceSeqEligibleToActivatePawn(first.MoveCount, second.MoveCount);

    /// <summary>Whether a pair is in the way. Two pawns of one player on a cell, the own ones too, let nobody through.</summary>
    private bool CheckIfAnyPairBlockingTheMove(LocalGamePlayer owner, int from, int moveCount)
    {
        if (!GetGameRule().PairCreatesBlock) return false;
        if (from == BoardPosition.InBase) return HoldsPair(StartIndexes[owner.Index]);
        for (var steps = 1; steps <= moveCount; steps++)
        {
            var cell = GetPawnPosAfterMoveNew(owner.Index, from, steps);
            if (cell < 0) return false;
            if (HoldsPair(cell)) return true;
        }
        return false;
    }

    private bool HoldsPair(int cell)
    {
        foreach (var player in State.SeatedPlayers)
            if (CountPawnsAt(player, cell) > 1) return true;
        return false;
    }

    /// <summary>Whether a rival stands on a safe cell: it has room for one side only.</summary>
    private bool IsCellBlockedByOpponent(LocalGamePlayer owner, int cell)
    {
        if (cell < 0 || !IsLocationASafeZone(cell)) return false;
        foreach (var player in State.SeatedPlayers)
            if (player != owner && !AreTeammates(player, owner) && CountPawnsAt(player, cell) > 0) return true;
        return false;
    }

    /// <summary>Whether this move has to bring a pawn out: it must whenever it can.</summary>
    private bool MustBringPawnOut(LocalGamePlayer owner, int moveCount) =>
        owner.NumberOfInactivePawns > 0 && IsNumberEligibleToActivatePawn(moveCount) && !HoldsPair(StartIndexes[owner.Index]);

    /// <summary>Whether the player must part a pair of pawns that can move. That is so after a double: a pair can't block the way for ever.</summary>
    private bool MustBreakPair(LocalGamePlayer owner)
    {
        if (!GetGameRule().PairCreatesBlock) return false;
        if (owner.GetHighestPriorityMoves() is not [{ Priority: MovePriority.NORMAL } first, { } second] || first.MoveCount != second.MoveCount) return false;
        if (MustBringPawnOut(owner, first.MoveCount)) return false;
        for (var pawn = 0; pawn < PawnPositions.Pawns; pawn++)
        {
            if (owner.GetPairedPawn(pawn) < 0 || CheckIfAnyPairBlockingTheMove(owner, owner.PawnPos[pawn], first.MoveCount)) continue;
            var to = GetPawnPosAfterMoveNew(owner.Index, owner.PawnPos[pawn], first.MoveCount);
            if (to != Impossible && !IsCellBlockedByOpponent(owner, to)) return true;
        }
        return false;
    }

    /// <summary>Whether the pawn was left behind by its pair: it rests for a move, unless no other can go.</summary>
    private bool IsPawnBlocked(LocalGamePlayer owner, int pawnId)
    {
        if (!owner.IsPawnBlocked(pawnId)) return false;
        foreach (var move in owner.GetHighestPriorityMoves())
            for (var other = 0; other < PawnPositions.Pawns; other++)
                if (other != pawnId && !owner.IsPawnBlocked(other) && GetLanding(owner, other, move.MoveCount) != Impossible) return true;
        return false;
    }

    /// <summary>Whether no pawn that the player may move can use any of the moves that are left.</summary>
    private bool IsWasteTurn_Parcheesi(LocalGamePlayer player, bool currentPriorityOnly)
    {
        var moves = currentPriorityOnly ? player.GetHighestPriorityMoves() : player.GetAllAvailableMoves();
        foreach (var owner in State.SeatedPlayers)
            if (PlaysFor(player, owner) && !IsWasteTurnForSelf_Parcheesi(owner, moves)) return false;
        return true;
    }

    private bool IsWasteTurnForSelf_Parcheesi(LocalGamePlayer owner, List<LocalMoveObject> moves)
    {
        foreach (var move in moves)
            for (var pawn = 0; pawn < PawnPositions.Pawns; pawn++)
                if (IsValidMoveNew(owner, pawn, move.MoveCount)) return false;
        return true;
    }

    /// <returns>False when the rules forbid it; nothing has changed then.</returns>
    private bool Play(LocalGamePlayer player, LocalGamePlayer owner, int pawnId, LocalMoveObject move)
    {
        if (!PlaysFor(player, owner) || !IsValidMoveNew(owner, pawnId, move.MoveCount)) return false;
        var partner = MustBreakPair(owner) ? owner.GetPairedPawn(pawnId) : -1;
        var to = GetLanding(owner, pawnId, move.MoveCount);
        if (owner.IsPawnInactive(pawnId) && !IsNumberEligibleToActivatePawn(move.MoveCount)) player.DiscardAllMovesOfPriority(MovePriority.NORMAL);
        move.Available = false;
        owner.DecrementPawnBlockCounter();
        if (partner >= 0) owner.BlockPawnForMoves(partner, 1);
        MovePawn(owner, pawnId, to);
        player.IncrementNumberOfPawnsMoved();
        if (to >= 0 && CheckAndCaptureOtherPawnsAtLocation(owner, to))
        {
            CountCapture(player, owner);
            player.AddExtraMoves(GetGameRule().KillMoves, MovePriority.FIRST);
        }
        if (IsHomeProgression(to)) player.AddExtraMoves(GetGameRule().HomeMoves, MovePriority.FIRST);
        return true;
    }

    /// <summary>The pawns that can use each of the moves to be played now.</summary>
    public override Dictionary<int, List<PawnIdentifier>> GeneratePawnHighlightMeta(LocalGamePlayer player)
    {
        var pawns = new Dictionary<int, List<PawnIdentifier>>();
        foreach (var move in player.GetHighestPriorityMoves().DistinctBy(move => move.MoveCount))
            foreach (var owner in State.SeatedPlayers)
                for (var pawn = 0; pawn < PawnPositions.Pawns; pawn++)
                {
                    if (!PlaysFor(player, owner) || !IsValidMoveNew(owner, pawn, move.MoveCount)) continue;
                    if (!pawns.TryGetValue(move.MoveCount, out var movable)) pawns[move.MoveCount] = movable = [];
                    movable.Add(new(owner.Index, pawn) { MoveIndex = player.GetMoveIndexFromValue(move.MoveCount, move.Priority) });
                }
        return pawns;
    }
}
