using System.Numerics;

namespace Duzu;

public enum FtueState { NONE = 0, TOOLTIP = 1, OPEN_TRAY = 2, ENABLE_DICE = 3, MOVE_PAWN = 4 }

public partial class ComponentHolder
{
    public PowerupFtue PowerupFtue => field ??= Object.GetComponentInChildren<PowerupFtue>(true)!;
}

/// <summary>The first times that a power-up would help, the player is led from the button to the pawn. Whoever does something else has ended it.</summary>
public sealed class PowerupFtue : Component
{
    private const int FewestPawns = 2;

    [Bound] private TableHint Lesson = null!;
    private PowerupHighlightData? m_data;
    private FtueState m_state;
    private ComponentHolder holder_ = null!;
    private bool hasThrown_;
    /// <summary>From the own pawn to the one that could be captured. It's drawn once in a player's life.</summary>
    private List<DuzuCell> way_ = [];

    private static Game? Game => GameController.Instance.Game;
    private PowerupLayer m_powerupLayer => holder_.PowerupLayer;
    private PlayerComponent? m_playerComponent => m_powerupLayer.Seat;

    protected override void OnCreated() => holder_ = Object.GetComponentInParent<ComponentHolder>()!;

    private Pawn? FindPawn(int seat, int pawn) => holder_.PawnManager.GetAllPawns().Find(other => other.userIdx_ == seat && other.pawnId_ == pawn);

    public void Init(PowerupHighlightData data)
    {
        (m_data, hasThrown_, way_) = (data, false, []);
        if (data.Nudge == PowerUpNudge.POWER_UP_KILL && DuzuCache.PowerupKillPathFtueShownCount == 0) ShowKillPathIndicators(data);
    }

    private void ShowKillPathIndicators(PowerupHighlightData data)
    {
        var (board, me, lesson) = (holder_.boardComponent, Game!.GetMyPlayer()!, data.ContextualFtue!);
        var rival = FindPawn(data.PawnNudge?.PlayerIndex ?? -1, lesson.OpponentPawnId.FirstOrDefault())?.cell_;
        foreach (var steps in data.Id.ToPower().Faces())
            if (rival != null && board.CurrentBoard!.GetTarget(me, lesson.PlayerPawnId[0], steps) == rival) way_ = board.CurrentBoard.GetWay(me, lesson.PlayerPawnId[0], steps);
        if (way_.Count == 0) return;
        DuzuCache.PowerupKillPathFtueShownCount++;
        holder_.boardComponent.ShowPathIndicators(way_);
    }

    /// <summary>Follows what the player does.</summary>
    internal void Follow()
    {
        if (m_data == null) return;
        if (m_state == FtueState.ENABLE_DICE && !hasThrown_ && !m_powerupLayer.MayChoose)
        {
            DuzuCache.KnowsPowerups = hasThrown_ = true;
            Lesson.Hide();
        }
        if (NextStep() is { } step && step != m_state) SetState(step, m_data);
        Lesson.Arrange(holder_);
    }

    private void SetState(FtueState step, PowerupHighlightData advice)
    {
        TW.StatsController.CountV2("visit", 1, "powerup_contextual_ftue", $"{step}".ToLowerInvariant(), $"{m_state}".ToLowerInvariant(), $"{advice.Nudge}", Game?.InstanceId ?? "");
        TWLogger.LogAnalyticsEvent("powerup_contextual_ftue_state", "state", $"{advice.Nudge}_{step}");
        m_state = step;
        if (step != FtueState.NONE) ShowStep(advice);
        else ResetFtue();
    }

    private void ResetFtue()
    {
        if (way_.Count > 0) holder_.boardComponent.ClearPathIndicators();
        m_data = null;
        Lesson.Hide();
        m_playerComponent?.ShowHandAfterPowerupTooltipIfApplicable();
    }

    /// <summary>Null until the throw can be played.</summary>
    private FtueState? NextStep()
    {
        if (Game is not { IsGameOver: false } game || game.CurrentIndex != game.MyIndex || game.GetMyPlayer() is not { AutoPlay: false } || m_playerComponent is not { } seat) return FtueState.NONE;
        if (m_powerupLayer.MayChoose) return hasThrown_ ? FtueState.NONE : m_powerupLayer.GetPowerup() != "0" ? FtueState.ENABLE_DICE : m_powerupLayer.Overlay.Object.IsActive ? FtueState.OPEN_TRAY : FtueState.TOOLTIP;
        if (!hasThrown_) return FtueState.NONE;
        if (!seat.DiceRef.isRolling_ && Choice.Count > 0) return Choice.Count < FewestPawns || GetEligibleFtuePawnForCurrentTurn() == null ? FtueState.NONE : FtueState.MOVE_PAWN;
        return m_state == FtueState.MOVE_PAWN ? FtueState.NONE : null;
    }

    private List<Pawn> Choice => holder_.PawnManager.GetAllPawns().FindAll(pawn => pawn.isActive && pawn.userIdx_ == Game!.MyIndex);
    private Pawn? GetEligibleFtuePawnForCurrentTurn() => Choice.Find(pawn => m_data!.ContextualFtue!.PlayerPawnId.Contains(pawn.pawnId_));

    private void ShowStep(PowerupHighlightData advice)
    {
        m_playerComponent!.HoldHandBack();
        var (overlay, highlighted) = (m_powerupLayer.Overlay, m_powerupLayer.HighlightedButton(advice.Id)!);
        var power = highlighted.Power;
        switch (m_state)
        {
            case FtueState.TOOLTIP:
                Lesson.Show(m_powerupLayer.GetMainButton()!, Situation(advice));
                Lesson.Say($"{advice.Nudge}_FTUE_EXP");
                break;
            case FtueState.OPEN_TRAY:
                Lesson.Show(highlighted.Frame, [overlay, .. Situation(advice)]);
                Lesson.Say($"{advice.Nudge}", new() { ["POWER"] = LanguageManager.Instance.GetText(power.Name) });
                break;
            case FtueState.ENABLE_DICE:
                Lesson.Show(m_playerComponent.DiceRef.Frame, [overlay, .. Situation(advice)]);
                Lesson.Say(power.toolTipToken);
                break;
            case FtueState.MOVE_PAWN:
                Lesson.Show(GetEligibleFtuePawnForCurrentTurn()!.cell_!.Frame, Situation(advice));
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
        return cells.Append(FindPawn(me, lesson.PlayerPawnId.FirstOrDefault())?.cell_).OfType<DuzuCell>().Select(cell => cell.Frame);
    }
}
