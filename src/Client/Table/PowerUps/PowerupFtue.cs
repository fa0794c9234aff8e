/*
 * Runs a lesson as a small state machine: hint at the button, open tray, charged choice at the
 * die, then the pawn to move. ActionStartPowerupFtue starts it through Init; listeners on the tray
 * and the choice move it on, and after the roll ActionUpdatePowerupFtueForPawnHighlight brings the
 * movable pawns. A pawn's move, or a step out of order, leads to ResetFtue. The steps share
 * m_state, m_data and way_, which are meaningful only while m_state is above NONE.
 */
namespace Duzu;

/// <summary>
/// The order of the values matters: the lesson compares them with &lt; and &gt;= to tell how far
/// the player has come. The names go into the statistics.
/// </summary>
public enum FtueState { NONE = 0, TOOLTIP = 1, OPEN_TRAY = 2, ENABLE_DICE = 3, MOVE_PAWN = 4 }

public partial class ComponentHolder
{
    public PowerupFtue PowerupFtue => field ??= Object.GetComponentInChildren<PowerupFtue>(true)!;
}

/// <summary>Leads the player from the button to the pawn, the first times that a power-up would help. The lesson ends when they do something else.</summary>
public sealed class PowerupFtue : Component
{
    /// <summary>
    /// With a single movable pawn there is nothing to choose, so the last hint is left out.
    /// </summary>
    private const int FewestPawns = 2;
    /// <summary>Seconds in which the player looks at a way that is shown, before they are told something.</summary>
    private const float KillPathTooltipDelay = 2;

    /// <summary>The hint of the lesson, made when somebody needs it; its dusk lies over the whole window.</summary>
    private TableHint Lesson => field ??= Views.Create<TableHint>("Board/TableHint", holder_.WorldCanvas);
    /// <summary>
    /// Null until Init has run. The handlers reach it only behind a check of m_state.
    /// </summary>
    private PowerupHighlightData m_data = null!;
    private FtueState m_state;
    private ComponentHolder holder_ = null!;
    /// <summary>The cells from the player's pawn to the one that it could capture. They are marked only once for each player.</summary>
    private List<DuzuCell> way_ = [];

    private static Game? Game => GameController.Instance.Game;
    private PowerupLayer m_powerupLayer => holder_.PowerupLayer;
    private PlayerComponent? m_playerComponent => m_powerupLayer.Seat;

    protected override void OnCreated() => holder_ = Object.GetComponentInParent<ComponentHolder>()!;

    /// <summary>
    /// These events also come while no lesson runs; ResetFtue then returns at once.
    /// </summary>
    protected override void OnEnabled()
    {
        Follow(GamePlayUiEventSystem.Instance[GamePlayUiEvent.DiceRoll], OnDiceRoll);
        Follow(GamePlayUiEventSystem.Instance[GamePlayUiEvent.PawnMove], ResetFtue);
    }

    public bool IsActive() => m_state > FtueState.NONE;

    public void Init(PowerupHighlightData data)
    {
        // Ending the old lesson first removes its listeners, so none is registered twice, and sets
        // the state to NONE. Otherwise SetState would take TOOLTIP for no change and show nothing.
        ResetFtue();
        m_data = data;
        m_powerupLayer.AddTrayToggleListener(OnTrayToggle);
        m_powerupLayer.AddPowerupSelectedListener(OnPowerupSelected);
        m_powerupLayer.AddHideFtueCallback(ResetFtue);
        if (data is { Nudge: PowerUpNudge.POWER_UP_KILL, ContextualFtue.PlayerPawnId.Count: > 0 } && DuzuCache.PowerupKillPathFtueShownCount == 0)
            ShowKillPathIndicators(data);
        // This comes after the way is marked, because SetState looks at way_ to decide whether the
        // first hint waits.
        SetState(FtueState.TOOLTIP);
    }

    private Pawn? FindPawn(int seat, int pawn) => holder_.PawnManager.GetAllPawns().Find(other => other.userIdx_ == seat && other.pawnId_ == pawn);

    /// <summary>The pawn that could be captured. Where the server names only its number, it's the first other player's.</summary>
    private Pawn? Prey => FindPawn(m_data.PawnNudge?.PlayerIndex ?? Game!.SeatedPlayers.FirstOrDefault(player => player.Index != Game.MyIndex)?.Index ?? -1,
        m_data.ContextualFtue!.OpponentPawnId.FirstOrDefault());

    /// <summary>
    /// Tries each face of the power-up with the first pawn that the server names, and keeps the way
    /// whose target is the rival's cell. If several faces match, the last one counts.
    /// </summary>
    private void ShowKillPathIndicators(PowerupHighlightData data)
    {
        var (board, me, lesson) = (holder_.boardComponent, Game!.GetMyPlayer()!, data.ContextualFtue!);
        var rival = Prey?.cell_;
        foreach (var steps in data.Id.ToPower().Faces())
            if (rival != null && board.CurrentBoard!.GetTarget(me, lesson.PlayerPawnId[0], steps) == rival)
                way_ = board.CurrentBoard.GetWay(me, lesson.PlayerPawnId[0], steps);
        // Where no face reaches the rival, the counter stays as it is, so the marks can still be
        // shown in a later lesson.
        if (way_.Count == 0) return;
        DuzuCache.PowerupKillPathFtueShownCount++;
        holder_.boardComponent.ShowPathIndicators(way_);
    }

    internal void Follow()
    {
        // The check also keeps the hint from being created before a lesson needs it.
        if (IsActive()) Lesson.Arrange(holder_);
    }

    private void SetState(FtueState step)
    {
        if (step == m_state) return;
        // Counted before m_state changes, since the statistic names both the new step and the one
        // being left.
        TW.StatsController.CountV2("visit", 1, "powerup_contextual_ftue", $"{step}".ToLowerInvariant(), $"{m_state}".ToLowerInvariant(),
            $"{m_data.Nudge}", Game?.InstanceId ?? "");
        TWLogger.LogAnalyticsEvent("powerup_contextual_ftue_state", "state", $"{m_data.Nudge}_{step}");
        m_state = step;
        // A hint still waiting would cover the next one: if the tray opens after 1 s, the tooltip
        // due at 2 s must not appear.
        Cancel(nameof(ShowTooltip));
        m_playerComponent?.HoldHandBack();
        // MOVE_PAWN has no case here, as OnPawnHighlightForCurrentTurn knows the pawn and shows
        // that hint itself.
        switch (step)
        {
            case FtueState.TOOLTIP when way_.Count > 0: Schedule(ShowTooltip, KillPathTooltipDelay); break;
            case FtueState.TOOLTIP: ShowTooltip(); break;
            case FtueState.OPEN_TRAY: ShowTray(); break;
            case FtueState.ENABLE_DICE: ShowDice(); break;
        }
    }

    private void ResetFtue()
    {
        // This guard lets Init, the events and the hide callback all call the method freely,
        // whether or not a lesson runs.
        if (!IsActive()) return;
        m_state = FtueState.NONE;
        Cancel(nameof(ShowTooltip));
        m_powerupLayer.RemoveTrayToggleListener(OnTrayToggle);
        m_powerupLayer.RemovePowerupSelectedListener(OnPowerupSelected);
        m_powerupLayer.RemoveHideFtueCallback(ResetFtue);
        if (way_.Count > 0) holder_.boardComponent.ClearPathIndicators();
        way_ = [];
        Lesson.Hide();
        m_playerComponent?.ShowHandAfterPowerupTooltipIfApplicable();
    }

    private void OnTrayToggle(bool open)
    {
        // Closing the tray without a choice ("0") goes back to the first hint. The state is set
        // directly, so the step isn't counted again and the hint comes without the delay for a
        // marked way. Closing it with a choice changes nothing.
        if (open) SetState(FtueState.OPEN_TRAY);
        else if (m_powerupLayer.GetPowerup() == "0")
        {
            m_state = FtueState.TOOLTIP;
            m_playerComponent?.HoldHandBack();
            ShowTooltip();
        }
    }

    private void OnPowerupSelected(string powerupId)
    {
        // A choice made before the lesson has seen the tray open ends it.
        if (m_state < FtueState.OPEN_TRAY) ResetFtue();
        else SetState(FtueState.ENABLE_DICE);
    }

    private void OnDiceRoll()
    {
        // After a choice the roll belongs to the lesson: only the hint goes, and the state stays
        // for the pawns that follow. A roll without a choice ends the lesson.
        if (m_state >= FtueState.ENABLE_DICE) Lesson.Hide();
        else ResetFtue();
    }

    /// <param name="highlightPawns">The pawns that the roll can move.</param>
    public void OnPawnHighlightForCurrentTurn(List<PawnIdentifier> highlightPawns)
    {
        if (m_state < FtueState.ENABLE_DICE || highlightPawns.Count < FewestPawns || m_data.ContextualFtue!.PlayerPawnId.Count == 0)
        {
            ResetFtue();
            return;
        }
        SetState(FtueState.MOVE_PAWN);
        // A pawn that isn't found, or has no cell, ends the lesson instead of leaving it without a
        // hint.
        if (GetEligibleFtuePawnForCurrentTurn(highlightPawns)?.cell_ is { } cell) Show(cell.Frame, [], "CHOOSE_PAWN_TOKEN");
        else ResetFtue();
    }

    private Pawn? GetEligibleFtuePawnForCurrentTurn(List<PawnIdentifier> highlightPawns)
    {
        // The server's order decides, not that of the movable pawns: with PlayerPawnId 2, 0 and
        // both movable, pawn 2 is taken.
        foreach (var id in m_data.ContextualFtue!.PlayerPawnId)
            if (highlightPawns.Exists(pawn => (pawn.UserIndex, pawn.PawnId) == (Game!.MyIndex, id))) return FindPawn(Game!.MyIndex, id);
        return null;
    }

    private void Show(Frame press, Frame[] lit, string token, params (string Name, string Value)[] words)
    {
        // The cells in question are lit in every step, together with the frames that the step
        // itself names.
        Lesson.Show(press, [.. lit, .. Situation()]);
        Lesson.Say(token, words);
    }

    /// <summary>
    /// The text's key is built from the nudge, such as POWER_UP_KILL_FTUE_EXP; ShowTray uses the
    /// nudge alone.
    /// </summary>
    private void ShowTooltip() => Show(m_powerupLayer.GetMainButton()!, [], $"{m_data.Nudge}_FTUE_EXP");

    private void ShowTray()
    {
        if (m_powerupLayer.HighlightedButton() is { } highlighted)
            Show(highlighted.Frame, [m_powerupLayer.Overlay], $"{m_data.Nudge}", ("POWER", LanguageManager.Instance.GetText(highlighted.Power.Name)));
        else ResetFtue();
    }

    /// <summary>
    /// Needs a seat and a chosen power-up that the configuration contains, since the hint is that
    /// power-up's own description.
    /// </summary>
    private void ShowDice() =>
        Show(m_playerComponent!.DiceRef.Frame, [m_powerupLayer.Overlay],
            ConfigurationController.Instance.PowerupsConfiguration.Powerups[m_powerupLayer.GetPowerup()].toolTipToken);

    /// <summary>The frames of the cells that the lesson is about.</summary>
    private IEnumerable<Frame> Situation()
    {
        var (board, lesson, me) = (holder_.boardComponent, m_data.ContextualFtue!, Game!.MyIndex);
        // A nest nudge lights only the player's yard, or nothing if there is none, and leaves out
        // the pawn's cell added below.
        if (m_data.Nudge == PowerUpNudge.POWER_UP_NEST) return board.GetPlayerBaseByIndex(me) is { } yard ? [yard.Frame] : [];
        List<DuzuCell?> cells = m_data.Nudge == PowerUpNudge.POWER_UP_HOME
            ? [.. board.CurrentBoard!.GetLastNHomeLaneTiles(1, me), board.GetBoardCell(BoardPosition.Home, me, 0)]
            : way_.Count > 0 ? [.. way_] : [Prey?.cell_];
        // OfType drops the nulls, so a missing pawn or cell is simply not lit. If the server names
        // no pawn, FirstOrDefault gives 0 and pawn 0 is looked up.
        return cells.Append(FindPawn(me, lesson.PlayerPawnId.FirstOrDefault())?.cell_).OfType<DuzuCell>().Select(cell => cell.Frame);
    }
}

/// <summary>
/// Starts the lesson for the given advice, replacing one that is running; without the persistent
/// component it does nothing.
/// </summary>
public sealed class ActionStartPowerupFtue : BoardAction
{
    private PowerupHighlightData data_ = null!;

    public static ActionStartPowerupFtue Create(PowerupHighlightData data) => new() { data_ = data };

    public override void Start()
    {
        if (PersistentComponent.Exists()) PersistentComponent.PowerupFtue.Init(data_);
    }
}

/// <summary>Goes on with the lesson when the player's roll has landed.</summary>
public sealed class ActionUpdatePowerupFtueForPawnHighlight : BoardAction
{
    private List<PawnIdentifier> highlightPawns_ = [];

    public static ActionUpdatePowerupFtueForPawnHighlight Create(List<PawnIdentifier> highlightPawns) => new() { highlightPawns_ = highlightPawns };

    public override void Start()
    {
        // The "is var" pattern only gives the component a name. Without a running lesson the pawns
        // are ignored.
        if (PersistentComponent.Exists() && PersistentComponent.PowerupFtue is var tutorial && tutorial.IsActive())
            tutorial.OnPawnHighlightForCurrentTurn(highlightPawns_);
    }
}
