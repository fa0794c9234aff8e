/*
 * Turns the server's answers to rolls and pawn moves into changes of the model and queued actions.
 * A roll held for a possible re-roll arrives in ProcessSelfRollAck and is settled by
 * ProcessDiceRollAck, and a tapped pawn is answered in ProcessPawnMoveAck. Once the model has
 * taken a packet, packet.Index is the seat that acted and Model.CurrentIndex the seat to play, so
 * a difference between them means that the turn has passed on. The flag rollsAgain_, set by
 * OnDiceReroll, links a requested re-roll to its answer.
 */
namespace Duzu;

public abstract partial class BaseDuzuGameHandler
{
    // The model changes before anything is queued: the steps read it when their time comes.

    public virtual void ProcessDiceRollAck(DiceRollAckPacket packet)
    {
        var own = packet.Index == MyIndex;
        // An own value that was held for a re-roll has been shown already, unless the die is in the air again and it was too late.
        var isNew = !own || rollsAgain_ || packet.diceRollType is DiceRollType.DEFAULT or DiceRollType.REROLL_USED;
        // Cleared only after isNew has read it: this ack ends the wait for the re-roll, and the
        // next own ack is judged by its type alone.
        rollsAgain_ = false;
        if (isNew) ResetActions(false);
        Model.ProcessDiceRollAck(packet);
        if (Model.GetPlayerById(packet.Pid) == null) TWLogger.Log($"ProcessDiceRollAck :: player is null index {packet.Index} pid {packet.Pid}");
        if (isNew) ShowDiceRoll(packet.Index, packet.DiceRoll);
        if (Model.IsOfflineGame || own && isNew) ShowPawnhighlight(packet.NextIndex, packet.Index, packet.DiceRoll, packet.Pid);
        OnPawnProgress(packet.PawnProgressArray, packet.CaptureInfoArray);
        Run(ActionSetPlayerTurnEvent.Create(packet.Index, PowerupState.REROLL_TIMEOUT, true));
        if (packet.HasPlayerWinInfo) OnPlayerWin(packet.WinMeta);
        if (packet.SelfGameCompleted) OnSelfGameCompleted(packet.Index);
        if (packet.HasPlayerWinInfo && !own) Run(ActionShowCrown.Create(packet.WinMeta));
        ResetPowerupLayer(packet.Index, packet.PowerupId);
        // A roll of 4 that still waits for a pawn passes 4, so its cells are highlighted. With a
        // wasted turn or a pawn already moved it passes -1, and only the buttons are updated.
        OnSelfPowerupUsed(packet.Index, packet.PowerupId, packet.diceRollType, packet.IsWasteTurn || packet.PawnProgressArray.Count > 0 ? -1 : packet.DiceRoll);
        if (!Model.IsGameOver) UpdateTurnTimerForDiceRoll(packet, isNew);
    }

    /// <summary>
    /// Shows the player's roll while it can still be re-rolled, so no pawn moves here. The -1 given
    /// as next index keeps ShowPawnhighlight from taking the roll for one that can't be played.
    /// </summary>
    public void ProcessSelfRollAck(SelfRollAckPacket packet)
    {
        ResetActions(false);
        Model.ProcessSelfRollAck(packet);
        if (Model.GetPlayerById(packet.Pid) == null) TWLogger.Log($"ProcessSelfRollAck :: player is null index {packet.Index} pid {packet.Pid}");
        ShowDiceRoll(packet.Index, packet.DiceRoll);
        ShowPawnhighlight(-1, packet.Index, packet.DiceRoll, packet.Pid);
        // With a choice of pawns the player has the whole time; without one only the time to roll again.
        var hasChoice = packet.PawnHighlight.GetValueOrDefault(packet.DiceRoll) is { Count: > 1 };
        StopTurnTimer(Model.CurrentIndex);
        // Two pawns listed for the rolled value give packet.Timer, one gives RerollTimer. A value
        // missing from PawnHighlight yields null, which fails the pattern and counts as no choice.
        Run(ActionStartPlayerTimer.Create(Model.CurrentIndex, hasChoice ? packet.Timer : Model.RerollConf.RerollTimer, "self_roll_ack"));
        Run(ActionSetPlayerTurnEvent.Create(packet.Index, PowerupState.SELF_ROLL_RECIEVED, true));
    }

    public virtual void ProcessPawnMoveAck(PawnMoveAckPacket packet)
    {
        // Only another seat's explicit timeout leaves the running animations alone.
        if (!packet.ExplicitTimeout || packet.Index == MyIndex) ResetActions(false);
        Model.ProcessPawnProgress(packet);
        StopTurnTimer(packet.Index);
        if (packet.Index == MyIndex) Run(ActionStopTileHighlight.Create());
        OnPawnProgress(packet.PawnProgressArray, packet.CaptureInfoArray);
        if (packet.SelfGameCompleted) OnSelfGameCompleted(packet.Index);
        if (packet.HasPlayerWinInfo) OnPlayerWin(packet.WinMeta);
        if (packet.Index != Model.CurrentIndex) OnUserTurnChanged(packet.Index);
        // Also needed when the seat stays the same: if seat 2 moves and is still current, no round
        // is counted, but its timer starts anew.
        if (!Model.IsGameOver) UpdateTurnTimer(Model.CurrentIndex, Model.TurnTimer, "pawn_move_ack");
    }

    private static void ShowDiceRoll(int seat, int diceRoll)
    {
        Run(ActionDiceRoll.Create(seat, diceRoll));
        Run(ActionDelay.Create(.1f));
    }

    /// <summary>Marks the pawns that may move. Online only the player whose turn it is sees them marked; at one device everybody does.</summary>
    private void ShowPawnhighlight(int nextIndex, int seat, int diceRoll, string pid)
    {
        if (nextIndex >= 0)
        {
            // Nothing can be done with the roll: the lesson on power-ups has nothing more to point at.
            if (seat == MyIndex && !Model.IsOfflineGame) Run(ActionUpdatePowerupFtueForPawnHighlight.Create([]));
            return;
        }
        var roller = Model.GetPlayerByIndex(seat);
        // A missing player gives null and a missing value gives false. Comparing with true sends
        // both into this branch, which either returns or assigns pawns anew.
        if (roller?.PawnHighlightMap.TryGetValue(diceRoll, out var pawns) != true)
        {
            // A player without a pawn to tap can't go on.
            TWLogger.Log($"no pawns to mark for {diceRoll} at seat {seat}");
            var counts = !Model.IsOfflineGame && seat == MyIndex && ExperimentController.Variant(ExperimentNames.DUZU_STATS_FREEZE) == 2;
            if (counts)
                Count("dice_roll_ack", roller == null ? "index_miss" : "map_miss", $"{seat}", Model.GetPlayersForStats(seat), Model.InstanceId, diceRoll);
            // Above variant 1 the player is looked up once more, by pid instead of by seat.
            if (ExperimentController.Variant(ExperimentNames.DUZU_PAWN_FREEZE) <= 1) return;
            var known = Model.GetPlayerById(pid)?.PawnHighlightMap;
            // Here -1 means that there was no map to look in, and 0 that the map was empty.
            if (counts) Count("dice_roll_ack", "fallback", $"{known?.Count ?? -1}", "", Model.InstanceId, diceRoll);
            pawns = known?.GetValueOrDefault(diceRoll);
        }
        if (pawns != null) Run(ActionPawnHighlight.Create(seat, pawns));
        else if (seat == MyIndex) Run(ActionUpdatePowerupFtueForPawnHighlight.Create([]));
    }

    /// <summary>
    /// Say seat 0 rolls and can't move, and the model passes the turn to seat 1: the round of seat
    /// 0 is counted, a pause is queued, then seat 1 gets the turn and the timer. If seat 0 may
    /// choose a pawn instead, the turn isn't set again and only the timer restarts.
    /// </summary>
    private void UpdateTurnTimerForDiceRoll(DiceRollAckPacket packet, bool isNew)
    {
        var moved = packet.PawnProgressArray.Count > 0;
        var turnChanged = packet.Index != Model.CurrentIndex;
        if (moved && Model.CurrentIndex < 0) Count("move_invalid_index", count: 0);
        if (turnChanged && Model.NextIndex < 0) Count("curious_humus", "next_index_null");
        if (turnChanged)
        {
            OnUserTurnChanged(packet.Index);
            // Long enough to see what was rolled.
            if (!moved)
            {
                if (GameController.Instance.IsPlayedHere(packet.Index)) Run(ActionShowHint.Create("NO_MOVE_TOKEN"));
                Run(ActionDelay.Create(.6f));
            }
        }
        if (moved || turnChanged || packet.IsWasteTurn) Run(ActionSetPlayerTurn.Create(Model.CurrentIndex));
        // The value was shown before and the same seat still has to choose, so the timer started
        // by ProcessSelfRollAck runs on.
        if (!moved && !turnChanged && !packet.IsWasteTurn && !isNew) return;
        StopTurnTimer(packet.Index);
        Run(ActionStartPlayerTimer.Create(Model.CurrentIndex, Model.TurnTimer, "dice_roll_ack"));
    }

    private static void StopTurnTimer(int seat) => Run(ActionStopPlayerTimer.Create(seat));

    private static void UpdateTurnTimer(int seat, long timer, string source)
    {
        Run(ActionSetPlayerTurn.Create(seat));
        Run(ActionStartPlayerTimer.Create(seat, timer, source));
    }

    /// <summary>
    /// Takes the seat whose turn has ended, not the one that follows. An empty seat is passed over.
    /// </summary>
    private void OnUserTurnChanged(int seat) => Model.GetPlayerByIndex(seat)?.IncrementRoundCount();
}
