namespace Duzu;

/// <summary>The kinds of actions whose outcome is predicted on the device.</summary>
public enum SimulationDebugOption { DiceAction = 0, PawnAction = 1, RerollAction = 2 }

/// <summary>
/// Shows the player's own rolls and moves at once, whatever the line: a room on the device plays them, and the server's answers
/// only confirm what was seen. Where the two differ the server is right, and the game is set up anew.
/// </summary>
public sealed class GameSimulator(GameController controller, Action<InGamePacket> show)
{
    /// <summary>
    /// By how many milliseconds a predicted turn's time is shorter than the server's, whose answers come later. With less time left nothing is predicted.
    /// </summary>
    private const long Reserve = 2000;
    private const long TimerCorrectionThresholdMs = 2000;

    private readonly PredictionChecks checks_ = new(controller);
    private LocalSimulationHandler? turn_;
    // What has been shown, and the server hasn't confirmed yet.
    private SelfRollAckPacket? simulatedSRAPacket;
    private DiceRollAckPacket? simulatedDRAPacket;
    private PawnMoveAckPacket? simulatedPMAPacket;
    /// <summary>The value that the next plain roll will show, and that of a re-roll in its place; 0 when the server hasn't told it.</summary>
    private (int Roll, int Reroll) announced_;
    private bool simulating_ = true, isTurnNew_;
    /// <summary>Whether the player's next action can be predicted: not while the server has yet to answer an action that wasn't.</summary>
    private bool canSimulateNextUserAction_ = true;
    /// <summary>A roll that came before its value was known.</summary>
    private DiceRollActionPacket? early_;

    /// <summary>By kind of action, whether it's predicted. Developers can set a kind to false, which leaves it to the server.</summary>
    public static Dictionary<SimulationDebugOption, bool> SimulationDebugConf { get; } = [];

    private bool IsWaiting => simulatedSRAPacket != null || simulatedDRAPacket != null || simulatedPMAPacket != null;

    public DiceRollAckPacket? GetSimulatedDiceRollPacket() => simulatedDRAPacket;

    public void ResetSimulatedPackets()
    {
        ApplicationController.Instance.StopDelayedExecution(DelayedTaskId.SIMULATION_REROLL_TIMER);
        turn_ = null;
        (simulatedSRAPacket, simulatedDRAPacket, simulatedPMAPacket) = (null, null, null);
        (announced_, isTurnNew_, canSimulateNextUserAction_, early_) = (default, false, true, null);
    }

    /// <summary>Predicts the outcome of the player's action, which has been sent to the server.</summary>
    public void ClientSendMessage(WsGameMessage message)
    {
        if (!simulating_ || message is not (DiceRollActionPacket or PawnMoveActionPacket or RerollAction)) return;
        if (controller.Game is not { IsOfflineGame: false, IsGameOver: false } game || game.GetMyPlayer() is not { AutoPlay: false }) return;
        ApplicationController.Instance.StopDelayedExecution(DelayedTaskId.SIMULATION_REROLL_TIMER);
        if (!canSimulateNextUserAction_) return;
        canSimulateNextUserAction_ = false;
        var left = game.TurnEndTimetamp - Utils.SteadyNow();
        if (Turn(game) is not { } turn || left < Reserve || controller.IsRush() && game.GetSecondsRemaining() < Reserve / 1000) return;
        if (!SimulationDebugConf.GetValueOrDefault(
            message switch
            {
                DiceRollActionPacket => SimulationDebugOption.DiceAction,
                PawnMoveActionPacket => SimulationDebugOption.PawnAction,
                _ => SimulationDebugOption.RerollAction,
            },
            true))
            return;
        var (value, another) = announced_;
        switch (message)
        {
            case DiceRollActionPacket roll:
                // Of two dice that were offered the player has seen the values.
                var power = roll.MP.PUI.ToPower();
                if (power != Powers.NONE) (value, another) = (game.PowerupDiceMeta.GetValueOrDefault(power.Id()), 0);
                announced_.Roll = 0;
                if (value > 0) turn.Roll(roll, value, canBeTakenBack: another > 0 && CanReroll(game));
                else if (power == Powers.NONE) early_ = roll;
                break;
            case PawnMoveActionPacket move: turn.Move(move); break;
            case RerollAction when another > 0 && game.TurnTimer - left < game.RerollConf.SimulateRerollThreshold: turn.RollAgain(another); break;
        }
    }

    /// <summary>Whether the player can take a re-roll. The server may tell its value even when they can't.</summary>
    private static bool CanReroll(Game game) =>
        game.RerollConf.Variant >= (int)PowerupVariant.PRE_POWERUP_REROLL && game.GetMyPlayer() is { PowerupCount: > 0, RerollEnabled: true };

    /// <summary>The room that plays the present turn; null in one that was joined halfway.</summary>
    private LocalSimulationHandler? Turn(Game game)
    {
        if (isTurnNew_) turn_ = new(game, game.GetMyPlayer()!, OnLocalMessage);
        isTurnNew_ = false;
        return turn_;
    }

    private void OnLocalMessage(string text)
    {
        if (controller.Game is not { } game || GameInMessagesFactory.Decode(text) is not { } packet) return;
        var rule = GameRulesConfiguration.Packed.Rules[game.RuleType];
        switch (packet)
        {
            // How a game ends is the server's to tell.
            case TurnAckPacket { HasPlayerWinInfo: true }:
                turn_ = null;
                return;
            case SelfRollAckPacket held:
                simulatedSRAPacket = held;
                held.Timer = rule.MoveTimer - Reserve;
                ApplicationController.Instance.StartDelayedExecution(DelayedTaskId.SIMULATION_REROLL_TIMER, game.RerollConf.SimulationRerollTimeOut / 1000f,
                    () => turn_?.KeepRoll());
                break;
            case DiceRollAckPacket roll:
                simulatedDRAPacket = roll;
                roll.Timer = (roll.NextIndex < 0 ? rule.MoveTimer : rule.DiceTimer) - Reserve;
                Charge(game.GetMyPlayer()!, roll);
                break;
            case PawnMoveAckPacket move:
                simulatedPMAPacket = move;
                move.Timer = rule.DiceTimer - Reserve;
                break;
            default: return;
        }
        TWLogger.Log($"GameSimulator::OnLocalMessage simulated packet {packet.GetType().Name}");
        canSimulateNextUserAction_ = true;
        show(packet);
    }

    /// <summary>Compares a message of the server with what was predicted, which it confirms or corrects.</summary>
    /// <returns>Whether the message says what has been shown already, or isn't to be shown.</returns>
    public bool OnServerMessage(InGamePacket packet)
    {
        if (ConstantsDuzu.DEVELOPMENT_MODE == "dev" && packet is RoomJoinAckPacket or ReinitializeAckPacket or TurnAckPacket)
            TWLogger.Log($"{packet.GetType().Name} {packet.debugData}");
        if (packet is RoomJoinAckPacket or ReinitializeAckPacket or GameEndPacket) ResetSimulatedPackets();
        if (packet is RoomJoinAckPacket join) simulating_ = !join.DisableSimulation;
        Hear(packet);
        if (controller.Game is not { IsOfflineGame: false } game || !Compare(game, packet)) return false;
        // The answer to the move before has brought the value of a quick roll after it.
        if (early_ is not { } roll || announced_.Roll == 0) return true;
        (early_, canSimulateNextUserAction_) = (null, true);
        ClientSendMessage(roll);
        return true;
    }

    /// <summary>Compares a message of the server with the prediction that was shown.</summary>
    /// <returns>As <see cref="OnServerMessage"/>.</returns>
    private bool Compare(Game game, InGamePacket packet)
    {
        switch (packet)
        {
            case SelfRollAckPacket answer when simulatedSRAPacket is { } shown:
                simulatedSRAPacket = null;
                if (!checks_.WasSelfRollAckCorrect(answer, shown)) StartAnew();
                return true;
            case DiceRollAckPacket answer when simulatedDRAPacket is { } shown && answer.Index == shown.Index:
                CompareRoll(game, answer, shown);
                return true;
            case PawnMoveAckPacket answer when simulatedPMAPacket is { } shown && answer.Index == shown.Index:
                simulatedPMAPacket = null;
                if (checks_.WasPawnMoveSimulationCorrect(answer, shown)) Confirm(game, answer, shown);
                else Refuse("pawn_mismatch");
                return true;
            case SelfRollAckPacket: return Follow(game, packet);
            case TurnAckPacket { Index: var seat } when seat == controller.MyIndex: return Follow(game, packet);
            case RoomUpdatePacket { HackyPacket: UserLeavePacket { NextIndex: >= 0 } leave } when IsWaiting
                && game.GetPlayerById(leave.Pid)?.Index == game.CurrentIndex:
                PassTurnTo(leave.NextIndex);
                return false;
            default: return false;
        }
    }

    private void CompareRoll(Game game, DiceRollAckPacket answer, DiceRollAckPacket shown)
    {
        (simulatedSRAPacket, simulatedDRAPacket) = (null, null);
        var rest = CheckAndSplitPacketOnTimeout(game, answer, shown);
        if (answer.PowerupId != shown.PowerupId) TW.StatsController.CountV2("debug", 2, "powerup_mismatch", shown.PowerupId, answer.PowerupId);
        if (checks_.WasDiceRollSimulationCorrect(answer, shown)) Confirm(game, answer, shown);
        else Refuse("dice_mismatch");
        if (rest != null && !OnServerMessage(rest)) show(rest);
    }

    /// <summary>Passes the turn to another seat in what was predicted: the player who was to be next has left.</summary>
    private void PassTurnTo(int seat)
    {
        if (simulatedDRAPacket is { NextIndex: >= 0 } roll) roll.NextIndex = seat;
        if (simulatedPMAPacket is { NextIndex: >= 0 } move) move.NextIndex = seat;
    }

    /// <summary>Stores the value of the player's next plain roll, and removes it from the message: it isn't one of the dice to choose from.</summary>
    private void Hear(InGamePacket packet)
    {
        // Also a roll that was left to the server has used it up.
        if (packet is DiceRollAckPacket roll && roll.Index == controller.MyIndex) announced_.Roll = 0;
        var (dice, another, isMine) = packet switch
        {
            TurnAckPacket turn => (turn.PowerupDiceMeta, turn.RerollValue, turn.Index == controller.MyIndex),
            BootCollectPacket start => (start.PowerupDiceMeta, start.RerollValue, false),
            RoomJoinAckPacket state => (state.PowerupDiceMeta, state.RerollValue, false),
            ReinitializeAckPacket state => (state.PowerupDiceMeta, state.RerollValue, false),
            _ => (null, 0, false),
        };
        if (dice == null || !dice.Remove(Powers.NONE.Id(), out var value)) return;
        announced_ = (value, another);
        if (!isMine) (isTurnNew_, canSimulateNextUserAction_, early_) = (true, true, null);
    }

    /// <summary>Plays an unpredicted action in the device's own room as well, so that the room can predict the next one.</summary>
    private bool Follow(Game game, InGamePacket answer)
    {
        if (IsWaiting)
        {
            Refuse(answer is PawnMoveAckPacket ? "pawn_mismatch" : "dice_mismatch");
            return true;
        }
        (canSimulateNextUserAction_, early_) = (true, null);
        Turn(game)?.ProcessSimulationPacket(answer);
        return false;
    }

    /// <summary>
    /// Writes into a predicted roll what the player has after it: a re-roll, or a roll with a power-up, costs a power-up. Two dice were paid for when they were
    /// offered.
    /// </summary>
    private static void Charge(GamePlayer me, DiceRollAckPacket roll)
    {
        var costs = roll.diceRollType == DiceRollType.REROLL_USED
            || roll.PowerupId.ToPower() != Powers.NONE && PowerupController.Instance.getController(roll.PowerupId).CanDeductCurrecyOnPowerupUse(roll.PowerupId);
        (roll.PowerupCount, roll.PlayerCurrency) = costs ? (me.PowerupCount - 1, (int)me.Cash - me.PowerupPrice) : (me.PowerupCount, (int)me.Cash);
        (roll.PowerupPrice, roll.NextPowerupPrice) = costs ? (me.NextPowerupPrice, -1) : (me.PowerupPrice, me.NextPowerupPrice);
    }

    /// <summary>
    /// Splits the server's answer for a player who was too slow: it holds the computer's roll and move in one, while only the roll has been seen. The move is
    /// returned; null when there is nothing to split.
    /// </summary>
    private static PawnMoveAckPacket? CheckAndSplitPacketOnTimeout(Game game, DiceRollAckPacket answer, DiceRollAckPacket shown)
    {
        if (game.GetPlayerByIndex(answer.Index) is not { AutoPlay: true } || answer.PawnProgressArray.Count == shown.PawnProgressArray.Count) return null;
        var move = new PawnMoveAckPacket
        {
            RoomId = answer.RoomId, Pid = answer.Pid, Index = answer.Index, NextIndex = answer.NextIndex, Timer = answer.Timer,
            HasPlayerWinInfo = answer.HasPlayerWinInfo, WinMeta = answer.WinMeta,
            SelfGameCompleted = answer.SelfGameCompleted, PawnProgressArray = answer.PawnProgressArray, CaptureInfoArray = answer.CaptureInfoArray,
            PawnHighlight = answer.PawnHighlight,
            PowerupDiceMeta = answer.PowerupDiceMeta, PlayerScoreInfoMap = answer.PlayerScoreInfoMap, HouseUnlockStats = answer.HouseUnlockStats,
        };
        (answer.NextIndex, answer.PawnProgressArray, answer.CaptureInfoArray, answer.PlayerScoreInfoMap) =
            (shown.NextIndex, shown.PawnProgressArray, shown.CaptureInfoArray, shown.PlayerScoreInfoMap);
        return move;
    }

    private void Confirm(Game game, TurnAckPacket answer, TurnAckPacket shown)
    {
        // More may have been shown meanwhile: then the next answer has the last word.
        game.Confirm(answer, isLatest: !IsWaiting);
        if (!IsWaiting && !game.IsGameOver) ApplyServerTimerCorrection(game, answer, shown);
    }

    private static void ApplyServerTimerCorrection(Game game, TurnAckPacket answer, TurnAckPacket shown)
    {
        if (answer.Timer <= 0 || !ShouldCorrectTimer(answer.Timer, shown.Timer) || shown is DiceRollAckPacket roll && !ShouldDiceRollStartTimer(game, roll))
            return;
        ActionStopPlayerTimer.Create(shown.Index).RunAction();
        ActionStartPlayerTimer.Create(game.CurrentIndex, answer.Timer, $"simulation_timer_correction_{(shown is DiceRollAckPacket ? "DRA" : "PMA")}")
            .RunAction();
    }

    private static bool ShouldCorrectTimer(long serverTimer, long shownTimer) => Math.Abs(serverTimer - shownTimer) > TimerCorrectionThresholdMs;

    /// <summary>Whether a roll starts a new timer. One that was held for a re-roll, and now stands, doesn't: the player's time runs on.</summary>
    private static bool ShouldDiceRollStartTimer(Game game, DiceRollAckPacket roll) =>
        roll.diceRollType is DiceRollType.DEFAULT or DiceRollType.REROLL_USED || roll.PawnProgressArray.Count > 0
            || roll.Index != game.CurrentIndex || roll.IsWasteTurn;

    private void Refuse(string mismatch)
    {
        TW.StatsController.CountV2("debug", (int)DuzuCache.ClientVersion, "force_reconnect", mismatch, genus: controller.getCurrentGameInstanceId());
        StartAnew();
    }

    private void StartAnew()
    {
        ResetSimulatedPackets();
        controller.SendReinitializeRequest();
    }
}
