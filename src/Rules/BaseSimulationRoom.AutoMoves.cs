namespace Duzu;

// Whether a roll is of use, and whether it leaves a choice. The room makes a move without alternative itself.
public abstract partial class BaseSimulationRoom
{
    private bool CanMoveTeammatePawns(LocalGamePlayer player) => IsTeamGame() && player.SelfGameCompleted;

    /// <summary>Whether the player may move the pawns of that seat now.</summary>
    protected bool PlaysFor(LocalGamePlayer player, LocalGamePlayer owner) =>
        !owner.SelfGameCompleted && (owner == player || CanMoveTeammatePawns(player) && AreTeammates(player, owner));

    private bool IsWasteTurn(LocalGamePlayer player)
    {
        if (player.HasLostTurnBySixes) return true;
        var value = player.GetPendingDiceRollVal();
        foreach (var owner in State.SeatedPlayers)
            if (PlaysFor(player, owner) && !IsWasteTurnForSelf(owner, value)) return false;
        return true;
    }

    private bool IsWasteTurnForSelf(LocalGamePlayer player, int value)
    {
        for (var pawn = 0; pawn < PawnPositions.Pawns; pawn++)
            if (GetPawnPosAfterMoveNew(player.Index, player.PawnPos[pawn], value) != Impossible) return false;
        return true;
    }

    private bool CheckToPerformAutoMove(LocalGamePlayer player)
    {
        if (player.AutoPlay) return true;
        var value = player.GetPendingDiceRollVal();
        if (value <= 0) return false;
        var owners = 0;
        foreach (var owner in State.SeatedPlayers)
        {
            if (!PlaysFor(player, owner)) continue;
            if (!CheckToPerformAutoMoveForSelf(owner, value)) return false;
            owners++;
        }
        return owners == 1;
    }

    /// <summary>Whether the value leaves one sensible move: one pawn to bring out, or pawns that stand together.</summary>
    protected virtual bool CheckToPerformAutoMoveForSelf(LocalGamePlayer player, int value)
    {
        var canEnter = player.NumberOfInactivePawns > 0 && IsNumberEligibleToActivatePawn(value);
        if (canEnter && (player.NumberOfInactivePawns > 1 || player.NumberOfActivePawns > 1)) return false;
        var cell = Impossible;
        for (var pawn = 0; pawn < PawnPositions.Pawns; pawn++)
        {
            var position = player.PawnPos[pawn];
            if (position < 0 || position == cell || GetPawnPosAfterMoveNew(player.Index, position, value) == Impossible) continue;
            if (cell != Impossible) return false;
            cell = position;
        }
        // Either the last pawn in the base comes out or one on the board goes; with both open the player chooses.
        return canEnter == (cell == Impossible);
    }

    private void PerformAutoMoveForUser(LocalGamePlayer player)
    {
        var value = player.GetPendingDiceRollVal();
        var (seat, pawn) = ChooseMove(player, value);
        if (pawn >= 0 && PlayMove(seat, pawn, value, player))
        {
            LogPawnMovementTracking(player, TurnMetaData.PawnProgressDetails[^1], isAuto: true);
            player.IncrementNumberOfPawnsMoved();
        }
        player.ResetCurrentTurnDetails();
        player.DecrementQueuedTurnsCount();
        if (player.QueuedTurnsCount > 0 && !ShouldGetOneMoreRoll(player.PrevDiceRollValue)) CountTurn(player);
    }
}
