/*
 * Runs a contextual lesson for one advised power-up as a small state machine. Teach stores the
 * advice and, for a capture, may draw the path to the rival. Each call of GoOnTeaching then asks
 * NextStep which step the game's present state calls for, and Enter switches to it, with ShowStep
 * pointing the hint at the matching button, tray, die or pawn. Nothing is queued: the step is
 * derived anew on each call, so it can also go back. Reaching NONE from another step ends the
 * lesson.
 */
using System.Numerics;

namespace Duzu;

public enum FtueState { NONE = 0, TOOLTIP = 1, OPEN_TRAY = 2, ENABLE_DICE = 3, MOVE_PAWN = 4 }

// The first times that a power-up would help, the player is led from the button to the pawn. Whoever does something else has ended it.
public sealed partial class PowerupLayer
{
    private const int FewestPawns = 2;

    [Bound] private TableHint Lesson = null!;
    /// <summary>
    /// Null while there is no lesson; Enter clears it at the end, and GoOnTeaching then returns at
    /// once.
    /// </summary>
    private PowerupHighlightData? taught_;
    private FtueState step_;
    private bool hasThrown_;
    /// <summary>From the own pawn to the one that could be captured. It's drawn once in a player's life.</summary>
    private List<DuzuCell> way_ = [];

    private PowerToggle? Advised => PowerUps.Find(toggle => toggle.Power.PowerupId == taught_?.Id);
    private Pawn? FindPawn(int seat, int pawn) => holder_.PawnManager.GetAllPawns().Find(other => other.userIdx_ == seat && other.pawnId_ == pawn);

    private void Teach(PowerupHighlightData advice)
    {
        (taught_, hasThrown_, way_) = (advice, false, []);
        if (advice.Nudge != PowerUpNudge.POWER_UP_KILL || DuzuCache.PowerupKillPathFtueShownCount > 0) return;
        var (board, me, lesson) = (holder_.boardComponent, Game!.GetMyPlayer()!, advice.ContextualFtue!);
        var rival = FindPawn(advice.PawnNudge?.PlayerIndex ?? -1, lesson.OpponentPawnId.FirstOrDefault())?.cell_;
        // Only a face that lands exactly on the rival's cell gives a path: with the rival five
        // steps ahead, a power-up without a 5 leaves way_ empty.
        foreach (var steps in advice.Id.ToPower().Faces())
            if (rival != null && board.CurrentBoard!.GetTarget(me, lesson.PlayerPawnId[0], steps) == rival) way_ = board.CurrentBoard.GetWay(me, lesson.PlayerPawnId[0], steps);
        // Returns before the count goes up, so a lesson without a path doesn't use up the single
        // showing.
        if (way_.Count == 0) return;
        DuzuCache.PowerupKillPathFtueShownCount++;
        holder_.boardComponent.ShowPathIndicators(way_);
    }

    /// <summary>Follows what the player does.</summary>
    private void GoOnTeaching()
    {
        if (taught_ == null) return;
        // In ENABLE_DICE, the die no longer waiting is taken as the throw. This has to come before
        // NextStep, which would otherwise see no throw and end the lesson.
        if (step_ == FtueState.ENABLE_DICE && !hasThrown_ && !MayChoose)
        {
            DuzuCache.KnowsPowerups = hasThrown_ = true;
            Lesson.Hide();
        }
        // Null means wait. While step_ is still NONE, another NONE enters nothing, so taught_ is
        // kept and the lesson can begin later.
        if (NextStep() is { } step && step != step_) Enter(step, taught_);
        Lesson.Arrange(holder_);
    }

    private void Enter(FtueState step, PowerupHighlightData advice)
    {
        // Logs the new step and then the one being left, so it must run before step_ is
        // overwritten; ShowStep below needs the new value.
        TW.StatsController.CountV2("visit", 1, "powerup_contextual_ftue", $"{step}".ToLowerInvariant(), $"{step_}".ToLowerInvariant(), $"{advice.Nudge}", Game?.InstanceId ?? "");
        step_ = step;
        if (way_.Count > 0 && step is FtueState.NONE) holder_.boardComponent.ClearPathIndicators();
        if (step != FtueState.NONE) ShowStep(advice);
        else
        {
            taught_ = null;
            Lesson.Hide();
        }
    }

    /// <summary>Null until the throw can be played.</summary>
    private FtueState? NextStep()
    {
        if (Game is not { IsGameOver: false } game || game.CurrentIndex != game.MyIndex || game.GetMyPlayer() is not { AutoPlay: false } || Seat is not { } seat) return FtueState.NONE;
        // The choice is tested before the tray, so the lesson moves on to the die even with the
        // tray open. If the die waits again after the throw, the lesson is over.
        if (MayChoose) return hasThrown_ ? FtueState.NONE : chosen_ != "0" ? FtueState.ENABLE_DICE : Overlay.Object.IsActive ? FtueState.OPEN_TRAY : FtueState.TOOLTIP;
        if (!hasThrown_) return FtueState.NONE;
        // A single movable pawn leaves nothing to choose: one ends the lesson, while three with an
        // advised one among them give MOVE_PAWN.
        if (!seat.DiceRef.isRolling_ && Choice.Count > 0) return Choice.Count < FewestPawns || Best == null ? FtueState.NONE : FtueState.MOVE_PAWN;
        // With the die rolling or no pawn movable, MOVE_PAWN counts as done; an earlier step keeps
        // waiting.
        return step_ == FtueState.MOVE_PAWN ? FtueState.NONE : null;
    }

    private List<Pawn> Choice => holder_.PawnManager.GetAllPawns().FindAll(pawn => pawn.isActive && pawn.userIdx_ == Game!.MyIndex);
    private Pawn? Best => Choice.Find(pawn => taught_!.ContextualFtue!.PlayerPawnId.Contains(pawn.pawnId_));

    private void ShowStep(PowerupHighlightData advice)
    {
        Seat!.HideHand();
        var power = Advised!.Power;
        switch (step_)
        {
            case FtueState.TOOLTIP:
                Lesson.Show(Own!.Button, Situation(advice));
                Lesson.Say($"{advice.Nudge}_FTUE_EXP");
                break;
            case FtueState.OPEN_TRAY:
                Lesson.Show(Advised.Frame, [Overlay, .. Situation(advice)]);
                Lesson.Say($"{advice.Nudge}", new() { ["POWER"] = LanguageManager.Instance.GetText(power.Name) });
                break;
            case FtueState.ENABLE_DICE:
                Lesson.Show(Seat.DiceRef.Frame, [Overlay, .. Situation(advice)]);
                Lesson.Say(power.toolTipToken);
                break;
            case FtueState.MOVE_PAWN:
                // Best can't be null here, as NextStep gives MOVE_PAWN only when an advised pawn
                // is movable.
                Lesson.Show(Best!.cell_!.Frame, Situation(advice));
                Lesson.Say("CHOOSE_PAWN_TOKEN");
                break;
        }
    }

    /// <summary>The cells that it's about.</summary>
    private IEnumerable<Frame> Situation(PowerupHighlightData advice)
    {
        var (board, lesson, me) = (holder_.boardComponent, advice.ContextualFtue!, Game!.MyIndex);
        if (advice.Nudge == PowerUpNudge.POWER_UP_NEST) return board.GetPlayerBaseByIndex(me) is { } yard ? [yard.Frame] : [];
        List<DuzuCell?> cells = advice.Nudge == PowerUpNudge.POWER_UP_HOME ? [.. board.CurrentBoard!.GetLastNHomeLaneTiles(1, me), board.GetBoardCell(BoardPosition.Home, me, 0)]
            : way_.Count > 0 ? [.. way_] : [FindPawn(advice.PawnNudge?.PlayerIndex ?? -1, lesson.OpponentPawnId.FirstOrDefault())?.cell_];
        // Adds the player's own pawn to the cells; OfType drops those that weren't found.
        return cells.Append(FindPawn(me, lesson.PlayerPawnId.FirstOrDefault())?.cell_).OfType<DuzuCell>().Select(cell => cell.Frame);
    }
}
