namespace Duzu;

public abstract partial class BaseSimulationRoom
{
    /// <summary>The answer of <see cref="GetPawnPosAfterMoveNew"/> for a move that can't be made.</summary>
    protected const int Impossible = -1;

    private int startingDice_;
    private int doubleDice_;

    /// <summary>Whether the value brings a pawn out of its base.</summary>
    public bool IsNumberEligibleToActivatePawn(int value) => (startingDice_ >> value & 1) != 0;
    public bool ShouldGetOneMoreRoll(int value) => (doubleDice_ >> value & 1) != 0;

    /// <summary>Where a pawn of the seat lands: a cell, -2 for home, -1 when it can't move so far.</summary>
    public abstract int GetPawnPosAfterMoveNew(int seat, int position, int moveCount);

    public bool IsValidMove(int seat, int pawnId, int moveCount) =>
        State.SeatedPlayers[seat] is { } owner && owner.PawnPos.Contains(pawnId)
            && GetPawnPosAfterMoveNew(seat, owner.PawnPos[pawnId], moveCount) != Impossible;

    /// <summary>Moves a pawn with all that follows from it. In team games the owner and who plays can differ.</summary>
    /// <returns>False when the rules forbid the move; nothing has changed then.</returns>
    protected bool PlayMove(int seat, int pawnId, int moveCount, LocalGamePlayer playing)
    {
        if (State.SeatedPlayers[seat] is not { } owner || !owner.PawnPos.Contains(pawnId)) return false;
        var from = owner.PawnPos[pawnId];
        var to = GetPawnPosAfterMoveNew(seat, from, moveCount);
        if (to == Impossible) return false;

        MovePawn(owner, pawnId, to);
        var extraTurns = 0;
        if (from >= 0 && to >= 0 && CheckAndCaptureOtherPawnsAtLocation(owner, to))
        {
            CountCapture(playing, owner);
            IncrementGameScore(playing, rule_.KillScore);
            extraTurns++;
        }
        if (IsHomeProgression(to))
        {
            CountPawnHome(owner);
            IncrementGameScore(playing, rule_.HomeScore);
            extraTurns++;
        }
        UpdateDiceRollAndTurnCount(moveCount, extraTurns, playing);
        return true;
    }

    /// <summary>Counts a capture. Whoever moves for a partner captures for the partner.</summary>
    protected void CountCapture(LocalGamePlayer playing, LocalGamePlayer owner) => (CanMoveTeammatePawns(playing) ? owner : playing).IncrementPawnCaptured();

    private void IncrementGameScore(LocalGamePlayer player, int points)
    {
        if (!IsScoreBased() || points == 0) return;
        player.IncrementGameScore(points);
        player.LastScoreUpdatedTime = host_.MillisecondsNow;
    }

    protected void MovePawn(LocalGamePlayer owner, int pawnId, int to)
    {
        TurnMetaData.PawnProgressDetails.Add(new(owner.Index, pawnId, owner.PawnPos[pawnId], to, pawnMoveNo++));
        owner.SetPawnProgress(pawnId, to);
        UpdatePlayerProgressionState(owner);
    }

    private void UpdateDiceRollAndTurnCount(int moveCount, int extraTurns, LocalGamePlayer player)
    {
        player.IncrementQueuedTurnsCount(extraTurns);
        if (!ShouldGetOneMoreRoll(moveCount)) player.ResetSixCount();
    }

    /// <summary>Sends a rival's pawn that stands alone on the cell back to where it began; two of one side protect each other.</summary>
    protected bool CheckAndCaptureOtherPawnsAtLocation(LocalGamePlayer mover, int position)
    {
        if (IsLocationASafeZoneCapture(position)) return false;
        var captured = false;
        foreach (var player in State.SeatedPlayers)
        {
            if (!CanBeCapturedAt(mover, player, position)) continue;
            if (!captured) TurnMetaData.CapturedPieces.Clear();
            captured = true;
            for (var pawn = 0; pawn < PawnPositions.Pawns; pawn++)
            {
                if (player.PawnPos[pawn] == position) CapturePawn(player, pawn, TurnMetaData.CapturedPieces);
            }
        }
        return captured;
    }

    /// <param name="player">Whose pawn goes back.</param>
    /// <param name="pawnId">The number of the pawn.</param>
    /// <param name="record">What the players are told it was.</param>
    protected void CapturePawn(LocalGamePlayer player, int pawnId, List<PawnStep> record)
    {
        var (from, back) = (player.PawnPos[pawnId], GetInitialPositionForKill(player, pawnId));
        player.SetPawnProgress(pawnId, back);
        UpdatePlayerProgressionState(player);
        record.Add(new(player.Index, pawnId, from, back, pawnMoveNo++, IsCapture: true));
    }

    /// <summary>Whether a landing on that cell would capture a pawn of the player, if the cell isn't safe.</summary>
    protected bool CanBeCapturedAt(LocalGamePlayer mover, LocalGamePlayer player, int position)
    {
        if (player == mover || AreTeammates(mover, player)) return false;
        var own = CountPawnsAt(player, position);
        return own == 1 && (player.TeamId.Length == 0 || CountFriendlyPawnsAt(player, position) == 1);
    }

    protected static int CountPawnsAt(LocalGamePlayer player, int position)
    {
        var count = 0;
        for (var pawn = 0; pawn < PawnPositions.Pawns; pawn++)
            if (player.PawnPos[pawn] == position) count++;
        return count;
    }

    private int CountFriendlyPawnsAt(LocalGamePlayer player, int position)
    {
        var count = 0;
        foreach (var friend in State.SeatedPlayers)
            if (friend == player || AreTeammates(player, friend) && friend.IsActive() && !friend.SelfGameCompleted) count += CountPawnsAt(friend, position);
        return count;
    }

    protected static bool AreTeammates(LocalGamePlayer one, LocalGamePlayer other) =>
        one != other && one.TeamId.Length > 0 && one.TeamId == other.TeamId;
}
