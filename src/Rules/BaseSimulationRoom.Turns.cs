/*
 * Carries a turn from the roll to the next player. Roll settles on a value, RecordRoll notes it on
 * the player, and postDiceRoll decides whether it is wasted, played automatically or left for a
 * choice, which then comes in through ProcessPawnMove. Both ways end in Settle, which ranks,
 * passes the turn, reports and sets the state that the turn machine reads next. TurnMetaData
 * gathers the steps and captures until Settle clears it, and the player's queued turns decide
 * whether it goes on.
 */
namespace Duzu;

public abstract partial class BaseSimulationRoom
{
    internal void OnGameStart()
    {
        RoomState = RoomState.ACTIVE;
        // One winning team ends a team game; otherwise all but one can win, so four seated players
        // give 3.
        MaxWinners = IsTeamGame() ? 1 : State.SeatedPlayers.Count - 1;
        foreach (var player in State.SeatedPlayers)
        {
            player.InitPawnPositions(GetInitialPositionForIndex(player.Index));
            UpdatePlayerProgressionState(player);
            player.ResetQueuedTurnsCountToDefault();
        }
        if (IsScoreBased()) State.StartTimer(rule_.GameTimer);
        CountGameStart();
    }

    internal virtual void Roll(LocalGamePlayer player, string powerupId)
    {
        var power = powerupId.ToPower();
        // Whoever doesn't choose between two dice gets any of them.
        if (player.OfferedDice.Count > 0 && !player.OfferedDice.ContainsKey(power))
            power = player.OfferedDice.Keys.ElementAt(rnd_.Next(player.OfferedDice.Count));
        // An offered die already has its value, so nothing is drawn and an ordered value isn't
        // looked at.
        var value = player.OfferedDice.TryGetValue(power, out var chosen) ? chosen : TakeDiceRoll(player, power);
        player.OfferedDice = [];
        // A next roll that was told ahead was drawn before this one counted: it could be a third six.
        player.StoredDiceRoll = 0;
        // Must come before postDiceRoll, which judges the roll and moves pawns by what is stored
        // on the player.
        RecordRoll(player, value);
        postDiceRoll(player, value, DiceRollType.DEFAULT, power.Id());
    }

    internal void RecordRoll(LocalGamePlayer player, int value)
    {
        // A value that earns another roll queues one more turn and lengthens the row of sixes; any
        // other value breaks the row.
        if (ShouldGetOneMoreRoll(value))
        {
            player.IncrementQueuedTurnsCount();
            player.IncrementSixRolled();
        }
        else player.ResetSixCount();
        player.PrevDiceRollValue = value;
        player.AddDiceRollToCurrTurn(value);
    }

    /// <summary>The value ordered for the player, else a new one.</summary>
    internal int TakeDiceRoll(LocalGamePlayer player, Powers power = Powers.NONE)
    {
        var value = player.DebugDiceValue >= 1 ? player.DebugDiceValue : GetStoredDiceRollForPowerup(player, power);
        player.ResetDebugValue();
        // A stored plain roll is handed out again as long as it is above 0, so it has to be
        // cleared once used.
        player.StoredDiceRoll = 0;
        return value;
    }

    /// <summary>Settles the turn once the value is known, and tells the players.</summary>
    internal void postDiceRoll(LocalGamePlayer player, int value, DiceRollType type, string powerupId = "")
    {
        // A reroll that was told ahead belonged to the previous roll; 0 makes
        // GetStoredDiceReRollForPowerup draw a new one.
        player.StoredDiceReRoll = 0;
        var seat = player.Index;
        // Kept in a local because Settle can pass the turn, which sets the counter back to 0
        // before CountRoll needs it.
        var rollOfTurn = ++rollsInTurn_;
        var waste = IsWasteTurn(player);
        var auto = !waste && CheckToPerformAutoMove(player);
        if (waste)
        {
            // No pawn will move, so the queued turns are taken off here; for a chosen pawn
            // ProcessPawnMove does it.
            player.DecrementQueuedTurnsCount(2);
            player.ResetCurrentTurnDetails();
        }
        else
        {
            if (auto) PerformAutoMoveForUser(player);
            player.IncrementActiveDiceRollsCount();
        }

        var won = CanEndGame(player);
        var handOver = !player.IsTurnPending() || won;
        // The player rolls again at once only if nothing is left to choose: the roll was wasted or
        // the pawn has moved by itself.
        var rollsAgain = !handOver && (waste || auto);
        if (rollsAgain && (waste || !ShouldGetOneMoreRoll(value))) CountTurn(player);
        // -1 tells that a pawn must be chosen, and AwaitsMove follows from it. An automatic move
        // of seat 2 with turns left gives 2. The next seat is worked out before Settle, which
        // changes the current index.
        var next = handOver ? GetNextIndex() : rollsAgain ? seat : -1;
        Settle(new()
        {
            Player = player, Index = seat, NextIndex = next, DiceRoll = value, DiceRollType = type, IsWasteTurn = waste, AwaitsMove = next < 0,
            PowerupId = powerupId, Turn = TurnMetaData,
        }, isRoll: true, won, handOver);
        CountRoll(player, value, rollOfTurn);
    }

    /// <summary>Plays the pawn that the player chose.</summary>
    internal virtual void ProcessPawnMove(LocalGamePlayer player, int movingSeat, int pawnId, int moveIndex)
    {
        var seat = player.Index;
        // The moving seat can be a teammate's, while the value, the queued turns and the report
        // stay with the player on turn.
        var moved = PlayMove(movingSeat, pawnId, player.PrevDiceRollValue, player);
        // A refused move costs no queued turn, and unless the turn is handed over the room goes on
        // waiting for a choice.
        if (moved)
        {
            // The last step is the one just played, and Settle will clear it.
            LogPawnMovementTracking(player, TurnMetaData.PawnProgressDetails[^1], isAuto: false);
            player.IncrementNumberOfPawnsMoved();
            player.DecrementQueuedTurnsCount();
            player.ResetCurrentTurnDetails();
            // The extra roll earned by the value itself belongs to the same turn; only a further
            // roll from another cause is counted as a new one.
            if (player.QueuedTurnsCount > 0 && !ShouldGetOneMoreRoll(player.PrevDiceRollValue)) CountTurn(player);
        }
        else host_.Log?.Invoke($"pawn move refused in {RoomId}: seat {movingSeat}, pawn {pawnId}, value {player.PrevDiceRollValue}");

        var won = CanEndGame(player);
        var handOver = !player.IsTurnPending() || won;
        Settle(new()
        {
            Player = player, Index = seat, NextIndex = handOver ? GetNextIndex() : -1, AwaitsMove = !handOver && !moved, PowerupId = "", Turn = TurnMetaData,
        }, isRoll: false, won, handOver);
    }

    /// <summary>After a roll or a move: ranks who has finished, tells everybody, and passes the turn on.</summary>
    protected void Settle(TurnReport turn, bool isRoll, bool won, bool handOver)
    {
        var player = turn.Player;
        CountLastMove(player, "last_move", isRoll, turn.DiceRoll, won);
        // Marked before SetGameEndMetaData, which copies the mark into the message of the game's
        // end.
        if (CanEndGameForSelf(player)) player.MarkSelfGameCompleted(true);
        // The winner is entered before HasGameEnded is asked, so that the answer can take it into
        // account.
        if (won) turn = turn with { WinnerRank = AddWinnerAndGetRank(player) };
        var ended = HasGameEnded(isMoveOver: !turn.AwaitsMove);
        CountLastMove(player, "last_move_2", isRoll, turn.DiceRoll, ended);
        // The next turn begins before anybody is told.
        if (!ended && handOver) MoveToNextUser();
        // The message of the game's end carries the last turn.
        if (ended)
        {
            SetGameEndMetaData(player, turn.Index, isRoll, turn.DiceRoll, turn.SecondDiceRoll);
            (GameEndMetaData.PowerupId, GameEndMetaData.DiceRollType) = (turn.PowerupId, turn.DiceRollType);
        }
        else if (isRoll) messenger_.BroadcastDiceRollUpdate(this, turn);
        else messenger_.BroadcastPawnMoveAck(this, turn);
        // The computer players see the turn's details before the reset, which in turn has to wait
        // until the message has been sent.
        AIManager.OnTurnShown(TurnMetaData);
        TurnMetaData.ResetTurnDetails();
        // The end of the game comes first, so a finished game never waits for a pawn.
        State.GameStateEnum = ended ? GameStateEnum.GAME_END
            : turn.AwaitsMove ? GameStateEnum.WAITING_FOR_PAWN_MOVEMENT_ACTION
            : GameStateEnum.WAITING_FOR_ROLL_ACTION;
    }

    /// <summary>
    /// Reads the captures of the turn in progress, so it has to run before Settle resets them.
    /// </summary>
    protected void CountTurn(LocalGamePlayer player)
    {
        TurnCount++;
        player.IncrementTurnCount(TurnMetaData.CapturedPieces.Count > 0);
    }

    /// <summary>The next active seat after the current one; -1 when nobody plays.</summary>
    public int GetNextIndex() => GetNextIndex(State.CurrentIndex);
    public int GetNextIndex(int seat)
    {
        // Goes once round the table and tries the starting seat last: from 2 it looks at 3, 0, 1
        // and 2. A sole active player is thus its own successor.
        for (var i = 1; i <= SeatMap.Seats; i++)
        {
            var next = (seat + i) % SeatMap.Seats;
            if (State.SeatedPlayers[next] is { } player && player.IsActive()) return next;
        }
        return -1;
    }

    internal void MoveToNextUser() => MoveTurnToUser(GetNextIndex());

    private void MoveTurnToUser(int seat)
    {
        var previous = State.CurrentIndex;
        State.CurrentIndex = seat;
        rollsInTurn_ = 0;
        TurnCount++;
        if (State.SeatedPlayers[seat] is not { } player) return;
        player.ResetSixCount();
        // Rolls and queued turns start afresh only when the seat changes; the row of sixes is
        // broken in either case.
        if (seat != previous)
        {
            player.ResetCurrentTurnDetails();
            player.ResetQueuedTurnsCountToDefault();
        }
        player.IncrementTurnCount(false);
    }

    /// <summary>Milliseconds that a board needs to show a turn.</summary>
    public long GetTimeForPawnMovement(TurnMetaData turn)
    {
        var longest = 0;
        // The cell where a pawn stands needs no time, so it is taken off, except for the base:
        // leaving it for the start cell counts as 2.
        foreach (var step in turn.PawnProgressDetails)
            longest = Math.Max(longest, GenerateMovementArray(step).Count - (step.From == BoardPosition.InBase ? 0 : 1));
        // A turn without steps takes 600. One pawn going 3 cells takes 200 + 3 * 1 * 200 = 800,
        // and beyond 10 cells the walk is held at 2000.
        var time = turn.PawnProgressDetails.Count == 0 ? 600 : 200 + (longest > 10 ? 2000 : longest * turn.PawnProgressDetails.Count * 200);
        return time + GetTimeForCaptures(turn.CapturedPieces) + GetTimeForCaptures(turn.SelfCapturedPieces);
    }

    private long GetTimeForCaptures(List<PawnStep> captures)
    {
        if (captures.Count == 0) return 0;
        // Groups start from the first capture, which is why an empty list has returned already.
        int longest = 0, groups = 1, groupStart = captures[0].MoveNo;
        foreach (var step in captures)
        {
            longest = Math.Max(longest, GenerateMovementArray(step).Count);
            // A group takes in its first move number and the one after: 1, 2, 3 make two groups,
            // starting at 1 and 3. This relies on the captures being in rising order.
            if (step.MoveNo <= groupStart + 1) continue;
            groups++;
            groupStart = step.MoveNo;
        }
        if (RuleType == RuleType.PARCHEESI) return (longest >= 6 ? 1000 + longest * 150 : longest * 200) + groups * 1400;
        // One capture over 4 cells takes 800 + 1330 = 2130; from 6 cells on the walk is a flat
        // 1000.
        return (longest >= 6 ? 1000 : longest * 200) + groups * 1330;
    }

    /// <summary>
    /// The player is null when the game ends because somebody left; the message then has no user
    /// and seat -1.
    /// </summary>
    private void SetGameEndMetaData(LocalGamePlayer? player, int seat, bool isInDiceRoll, int rollValue, int secondRollValue = 0)
    {
        GameEndMetaData.DoubleRollValue = secondRollValue == 0 ? null : [rollValue, secondRollValue];
        GameEndMetaData.UserId = player?.Pid ?? "";
        GameEndMetaData.Index = seat;
        GameEndMetaData.IsInDiceRoll = isInDiceRoll;
        GameEndMetaData.RollValue = rollValue;
        GameEndMetaData.SelfGameCompleted = player?.SelfGameCompleted ?? false;
        // Copied rather than shared, because Settle resets the turn's details before EndGame sends
        // them.
        GameEndMetaData.LastTurnMeta.CopyFrom(TurnMetaData);
    }
}
