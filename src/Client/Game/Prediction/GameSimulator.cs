namespace Duzu;

/// <summary>
/// Shows the player's own throws and moves at once, whatever the line: a room on the device plays them, and the server's answers
/// only confirm what was seen. Where the two differ the server is right, and the game is set up anew.
/// </summary>
public sealed class GameSimulator(GameController controller, Action<InGamePacket> show)
{
    /// <summary>So much less time is shown than the server gives: its answers come later.</summary>
    private const long Reserve = 2000;

    private LocalSimulationHandler? turn_;
    private DiceRollAckPacket? simulatedDRAPacket;
    private PawnMoveAckPacket? simulatedPMAPacket;
    private SelfRollAckPacket? simulatedSRAPacket;
    private int announced_;
    private bool isTurnNew_;
    /// <summary>Something was left to the server, which hasn't answered yet.</summary>
    private bool isUnanswered_;

    private bool IsWaiting => simulatedDRAPacket != null || simulatedPMAPacket != null || simulatedSRAPacket != null;

    public void Reset()
    {
        turn_ = null;
        (simulatedDRAPacket, simulatedPMAPacket, simulatedSRAPacket) = (null, null, null);
        (announced_, isTurnNew_, isUnanswered_) = (0, false, false);
    }

    /// <summary>The player has done something, and the server has been told.</summary>
    public void ClientSendMessage(WsGameMessage message)
    {
        if (controller.Game is not { IsOfflineGame: false, IsGameOver: false } game || game.GetMyPlayer() is not { AutoPlay: false } me) return;
        if (message is not (DiceRollActionPacket or PawnMoveActionPacket or RerollAction)) return;
        if (isUnanswered_) return;
        isUnanswered_ = true;
        var value = announced_;
        announced_ = 0;
        var isInTime = game.TurnEndTimetamp - Utils.MillisecondsNow() >= Reserve && !(controller.IsRush() && game.GetSecondsRemaining() <= 0);
        if (message is DiceRollActionPacket roll && isInTime && value > 0 && roll.MP.PUI.ToPower() == Powers.NONE)
        {
            if (isTurnNew_) turn_ = new(game, me, OnLocalMessage);
            isTurnNew_ = false;
            turn_?.Roll(roll, value);
        }
        else if (message is PawnMoveActionPacket move && isInTime) turn_?.Move(move);
        else (turn_, isTurnNew_) = (null, false);
    }

    private void OnLocalMessage(string text)
    {
        if (controller.Game is not { } game || GameInMessagesFactory.Decode(text) is not { } packet) return;
        var rule = GameRulesConfiguration.Packed.Rules[game.RuleType];
        switch (packet)
        {
            case SelfRollAckPacket held:
                // Whether it stands is decided on the way to the server.
                turn_ = null;
                simulatedSRAPacket = held;
                held.Timer = rule.MoveTimer - Reserve;
                break;
            case TurnAckPacket { HasPlayerWinInfo: true }:
                turn_ = null;
                return;
            case DiceRollAckPacket roll:
                simulatedDRAPacket = roll;
                roll.Timer = (roll.NextIndex < 0 ? rule.MoveTimer : rule.DiceTimer) - Reserve;
                break;
            case PawnMoveAckPacket move:
                simulatedPMAPacket = move;
                move.Timer = rule.DiceTimer - Reserve;
                break;
            default: return;
        }
        // Only the server knows who of two with as many points had them first.
        foreach (var (pid, score) in (packet as TurnAckPacket)?.PlayerScoreInfoMap ?? [])
            if (game.GetPlayerById(pid) is { } player && player.Score == score.Score) score.Rank = player.Rank;
        TWLogger.Log($"GameSimulator::OnLocalMessage simulated packet {packet.GetType().Name}");
        isUnanswered_ = false;
        show(packet);
    }

    /// <returns>Whether it says what has been shown already, or is not to be shown.</returns>
    public bool OnServerMessage(InGamePacket packet)
    {
        if (controller.Game is not { IsOfflineGame: false } game) return false;
        Hear(packet);
        switch (packet)
        {
            case DiceRollAckPacket answer when simulatedDRAPacket is { } shown && answer.Index == shown.Index:
                simulatedDRAPacket = null;
                var rest = CheckAndSplitPacketOnTimeout(game, answer, shown);
                if (Judge(game, answer, shown, answer.DiceRoll == shown.DiceRoll) && rest != null) show(rest);
                return true;
            case PawnMoveAckPacket answer when simulatedPMAPacket is { } shown && answer.Index == shown.Index:
                simulatedPMAPacket = null;
                Judge(game, answer, shown, true);
                return true;
            case SelfRollAckPacket answer when simulatedSRAPacket is { } shown:
                simulatedSRAPacket = null;
                if (answer.DiceRoll == shown.DiceRoll && answer.PawnHighlight.GetValueOrDefault(answer.DiceRoll)?.Count == shown.PawnHighlight.GetValueOrDefault(shown.DiceRoll)?.Count) return true;
                Refuse("diceRoll", shown, answer);
                return true;
            case RoomUpdatePacket { HackyPacket: UserLeavePacket { NextIndex: >= 0 } leave } when IsWaiting && game.GetPlayerById(leave.Pid)?.Index == game.CurrentIndex:
                if (simulatedDRAPacket is { NextIndex: >= 0 } roll) roll.NextIndex = leave.NextIndex;
                if (simulatedPMAPacket is { NextIndex: >= 0 } move) move.NextIndex = leave.NextIndex;
                return false;
            case RoomJoinAckPacket or ReinitializeAckPacket or GameEndPacket:
                Reset();
                return false;
            case TurnAckPacket or SelfRollAckPacket: isUnanswered_ = false; return false;
            default: return false;
        }
    }

    /// <summary>Takes out the player's next die; it is nothing to choose from.</summary>
    private void Hear(InGamePacket packet)
    {
        var (dice, isMine) = packet switch
        {
            TurnAckPacket turn => (turn.PowerupDiceMeta, turn.Index == controller.MyIndex),
            BootCollectPacket start => (start.PowerupDiceMeta, false),
            _ => (null, false),
        };
        if (dice == null || !dice.Remove(Powers.NONE.Id(), out var value)) return;
        announced_ = value;
        if (!isMine) isTurnNew_ = true;
    }

    /// <summary>For who is late the computer throws and moves in one: the throw has been seen, the move is still to be shown.</summary>
    private static PawnMoveAckPacket? CheckAndSplitPacketOnTimeout(Game game, DiceRollAckPacket answer, DiceRollAckPacket shown)
    {
        if (game.GetPlayerByIndex(answer.Index) is not { AutoPlay: true } || answer.PawnProgressArray.Count == shown.PawnProgressArray.Count) return null;
        var move = new PawnMoveAckPacket
        {
            RoomId = answer.RoomId, Pid = answer.Pid, Index = answer.Index, NextIndex = answer.NextIndex, Timer = answer.Timer, HasPlayerWinInfo = answer.HasPlayerWinInfo, WinMeta = answer.WinMeta,
            SelfGameCompleted = answer.SelfGameCompleted, PawnProgressArray = answer.PawnProgressArray, CaptureInfoArray = answer.CaptureInfoArray, PawnHighlight = answer.PawnHighlight,
            PowerupDiceMeta = answer.PowerupDiceMeta, PlayerScoreInfoMap = answer.PlayerScoreInfoMap, HouseUnlockStats = answer.HouseUnlockStats,
        };
        (answer.NextIndex, answer.PawnProgressArray, answer.CaptureInfoArray, answer.PlayerScoreInfoMap) = (shown.NextIndex, shown.PawnProgressArray, shown.CaptureInfoArray, shown.PlayerScoreInfoMap);
        return move;
    }

    /// <returns>Whether what was shown is right.</returns>
    private bool Judge(Game game, TurnAckPacket answer, TurnAckPacket shown, bool isSameDie)
    {
        var difference = !isSameDie ? "diceRoll" : !AreSame(answer.PawnProgressArray, shown.PawnProgressArray) ? "pawnProgressArr" : !AreSame(answer.CaptureInfoArray, shown.CaptureInfoArray) ? "captureArray"
            : !HaveSameScores(answer, shown) ? "scoreMap" : Next(answer) != Next(shown) ? "nextIndex" : null;
        if (difference == null)
        {
            game.Confirm(answer);
            CorrectTimer(game, answer, shown);
        }
        else Refuse(difference, shown, answer);
        return difference == null;
    }

    /// <summary>The server gives much more or less time for the next step than is shown.</summary>
    private static void CorrectTimer(Game game, TurnAckPacket answer, TurnAckPacket shown)
    {
        if (game.IsGameOver || answer.Timer <= 0 || Math.Abs(answer.Timer - shown.Timer) <= Reserve) return;
        ActionStopPlayerTimer.Create(shown.Index).RunAction();
        ActionStartPlayerTimer.Create(game.CurrentIndex, answer.Timer, "simulation_timer_correction").RunAction();
    }

    /// <summary>In games for points.</summary>
    private bool HaveSameScores(TurnAckPacket answer, TurnAckPacket shown) =>
        !controller.IsRush() || answer.PlayerScoreInfoMap.All(score => shown.PlayerScoreInfoMap.GetValueOrDefault(score.Key)?.Score == score.Value.Score);

    /// <summary>Where the turn goes; to roll again is the same as to keep it.</summary>
    private static int Next(TurnAckPacket packet) => packet.NextIndex == packet.Index ? -1 : packet.NextIndex;

    /// <summary>The same pawns on the same cells, in whatever order.</summary>
    private static bool AreSame(IEnumerable<PawnMovementInfo> one, IEnumerable<PawnMovementInfo> other) =>
        one.Select(Place).Order().SequenceEqual(other.Select(Place).Order());

    private static (int, int, int) Place(PawnMovementInfo movement) => (movement.UserIndex, movement.PawnId, movement.FinalPos);

    private void Refuse(string difference, InGamePacket shown, InGamePacket answer)
    {
        TW.StatsController.CountV2("mismatch", (int)DuzuCache.ClientVersion, answer.GetType().Name, difference, "", "", controller.getCurrentGameInstanceId());
        var extra = JSONNode.Object();
        extra["PawnPos"] = string.Join(',', controller.GetMyPlayer()?.PawnPos.Select(pawn => pawn.Value) ?? []);
        extra["MyIndex"] = $"{controller.MyIndex}";
        extra["PacketType"] = answer.GetType().Name;
        extra["Counters"] = $"{controller.DiceProcessCounter}_{controller.DicePacketCounter}_{controller.PawnPacketCounter}_{controller.PawnProcessCounter}";
        ApplicationController.ReportFailure(difference, Records.WriteTyped<object>(shown), Records.WriteTyped<object>(answer), extra.ToString());
        Reset();
        controller.SendReinitializeRequest();
    }
}
