/*
 * Shows a capture on the board, from the blow to the pawn's return. ActionKillAction plays the
 * sound, jolts the other pawns, and runs a skull and any extra steps for each captured pawn; then
 * it hands all their paths to one ActionTakePawnToBase. That step walks the pawns cell by cell,
 * with a PawnMoveInfo keeping each one's place, and completes when the last has landed. Queueable
 * steps must reach OnComplete on each path, or the queue stands still.
 */
namespace Duzu;

/// <summary>Plays an event of a pawn's look, and waits for it.</summary>
public sealed class ActionPawnEvent(IPawnController? pawnController, PawnEvent pawnEvent) : BoardAction
{
    public override bool IsQueueable() => true;

    public override void Start()
    {
        // Without a pawn there's no event to wait for, so the queue is let go at once.
        if (pawnController == null) OnComplete();
        else pawnController.HandlePawnEvent(pawnEvent, OnComplete);
    }

    public override void ForceStop() => pawnController?.CancelPawnEvent(pawnEvent);
    protected override bool EndsWithReset => true;
}

/// <summary>Shows that pawns were captured: skulls, what the variant adds, and the way back to their bases.</summary>
public sealed class ActionKillAction : BoardAction
{
    private List<CaptureMetaInfo> CaptureMetaList_ = [];
    private bool isQueuable_ = true;
    /// <summary>
    /// Matched to CaptureMetaList_ by position. It may be shorter; captures beyond its end have no
    /// extra steps.
    /// </summary>
    private List<List<IAction>> captureExtraActions_ = [];

    public static ActionKillAction Create(List<CaptureMetaInfo> captures, bool isQueueable, List<List<IAction>> captureExtraActions) =>
        new() { CaptureMetaList_ = captures, isQueuable_ = isQueueable, captureExtraActions_ = captureExtraActions };

    public override bool IsQueueable() => isQueuable_;
    protected override bool EndsWithReset => true;

    /// <summary>Shows the new points at once when the board is set anew: they can't fly to their base any more.</summary>
    public override void OnStateChangeEvent(EventArgs args)
    {
        base.OnStateChangeEvent(args);
        if (args is ResetBoardEventArgs) Run(ActionUpdateAllScores.Create(true));
    }

    /// <summary>
    /// Scales times in DASH_DEATH alone. Both the time per cell and the whole walk pass through
    /// here, so that they stay in proportion.
    /// </summary>
    private static float GetDurationForRule(float baseDuration) =>
        GameController.Instance.RuleType == RuleType.DASH_DEATH ? baseDuration * DashDeathModeUIModifiers.CaptureMovementDurationFactor : baseDuration;

    public override void Start()
    {
        Play(SOUNDS.KILL);
        if (CaptureMetaList_.Count == 0 || Pawns == null)
        {
            OnComplete();
            return;
        }
        // A blow that the whole table feels.
        var struck = CaptureMetaList_.Select(captured => Pawns.GetPawnById(captured.UserIndex, captured.PawnId)?.cell_).ToHashSet();
        // Pawns on a cell where one was captured keep still. A captured pawn that isn't found puts
        // null in the set, which spares pawns without a cell too.
        foreach (var pawn in Pawns.GetAllPawns())
            if (!struck.Contains(pawn.cell_)) pawn.Jolt();
        // One second before scaling, which is also the most that a single path's time can be.
        var longest = GetDurationForRule(1);
        SelfQueue = true;
        var moves = new List<PawnMoveInfo>();
        for (var i = 0; i < CaptureMetaList_.Count; i++)
        {
            var captured = CaptureMetaList_[i];
            // Just the last skull is waited for. The earlier ones complete as soon as they start,
            // so the skulls of several captures rise together.
            Run(ActionPlaySkullAnimation.Create(Pawns, Board!, captured.UserIndex, captured.PawnId, i == CaptureMetaList_.Count - 1));
            if (i < captureExtraActions_.Count) foreach (var extra in captureExtraActions_[i]) Run(extra);
            if (captured.UserIndex == MyIndex) Utils.VibrateDeviceForMiliseconds(100);
            var path = captured.MovementArray;
            // .2 seconds for each step between cells, up to 1: four cells take .6, six or more
            // take 1.
            var time = Math.Min(1, (path.Count - 1) * .2f);
            // A path that starts with InBase is divided into two more parts: .6 seconds over four
            // cells gives .1 each instead of .15. The lower bound of 1 prevents a division by zero
            // on an empty path.
            var parts = path.Count > 0 && path[0] == BoardPosition.InBase ? path.Count + 2 : Math.Max(1, path.Count);
            moves.Add(new(captured.UserIndex, captured.PawnId, captured.FinalPos, path, GetDurationForRule(time / parts)));
            longest = Math.Max(longest, GetDurationForRule(time));
        }
        // Passes isQueuable_ on, so the walk holds up the queue only if this step was meant to.
        Run(ActionTakePawnToBase.Create([.. moves], longest, isQueuable_));
        OnComplete();
    }
}

/// <summary>The way of a captured pawn, and how far along it is.</summary>
public sealed class PawnMoveInfo(int userIndex, int pawnIndex, int finalCellIndex, List<int> path, float duration)
{
    public int UserIndex => userIndex;
    public int PawnIndex => pawnIndex;
    /// <summary>
    /// Index in Path of the cell that the pawn is heading for. OnCell raises it on each arrival,
    /// and Send reads it for the next leg.
    /// </summary>
    public int CurrentPathIndex { get; set; }
    public int FinalCellIndex => finalCellIndex;
    public List<int> Path => path;
    /// <summary>Seconds for each cell.</summary>
    public float Duration => duration;
}

/// <summary>Walks captured pawns back, cell by cell, all at once.</summary>
public sealed class ActionTakePawnToBase : BoardAction, ITimedAction
{
    private PawnMoveInfo[] pawnPosDeltas_ = [];
    /// <summary>
    /// Pawns still on their way. Start counts them up and OnCell counts them down.
    /// </summary>
    private int pawnsToMove;
    private bool isQueuable_ = true;

    public float Duration { get; private set; }

    public static ActionTakePawnToBase Create(PawnMoveInfo[] pawnPosDeltas, float duration, bool isQueuable) =>
        new() { pawnPosDeltas_ = pawnPosDeltas, Duration = duration, isQueuable_ = isQueuable };

    public override bool IsQueueable() => isQueuable_;
    /// <summary>
    /// Start and Send use Pawns and Board without a null check and rely on this.
    /// </summary>
    public override bool IsExecutable() => HasBoard;
    protected override bool EndsWithReset => true;

    public override void Start()
    {
        foreach (var move in pawnPosDeltas_)
        {
            // An empty path must be skipped, as Send reads its first cell at once.
            if (Game?.GetPlayerByIndex(move.UserIndex) is not { } player || !player.IsActive() || move.Path.Count == 0) continue;
            if (Pawns!.GetPawnById(move.UserIndex, move.PawnIndex) is not { } pawn)
            {
                TWLogger.LogException(new InvalidOperationException($"ActionTakePawnToBase player index {move.UserIndex} pawnIndex {move.PawnIndex}"));
                TW.StatsController.CountV2("debug", 1, "pawn_miss", "ATPB", $"{move.UserIndex}", $"{move.PawnIndex}", Game.InstanceId);
                continue;
            }
            pawnsToMove++;
            Play(SOUNDS.PAWN_RETURN_HOME);
            pawn.Frame.Z = -1;
            Send(pawn, move);
        }
        // With no pawn sent, OnCell would never be called to complete the step.
        if (pawnsToMove == 0) OnComplete();
    }

    /// <summary>
    /// Sends the pawn one cell on. OnCell is called on arrival and calls this again until the path
    /// ends.
    /// </summary>
    private void Send(Pawn pawn, PawnMoveInfo move) =>
        pawn.goBackToBase(Board!.GetWorldPositionCell(move.Path[move.CurrentPathIndex], move.UserIndex, move.PawnIndex), move.Duration, OnCell, move);

    private void OnCell(PawnMoveInfo move)
    {
        // The board can go away between two cells; the step then ends instead of walking on.
        if (!HasBoard || Pawns!.GetPawnById(move.UserIndex, move.PawnIndex) is not { } pawn)
        {
            OnComplete();
            return;
        }
        // step is the cell just reached, and CurrentPathIndex now points past it. After the last
        // of three cells step is 2 and the index 3, which equals Count and ends the walk.
        var step = move.CurrentPathIndex++;
        var cellIndex = move.Path[step];
        if (Board!.GetBoardCell(cellIndex, move.UserIndex, move.PawnIndex) is { } cell)
        {
            // Leaves the old cell before joining the new one, so that the pawn isn't counted in
            // both.
            pawn.cell_?.RemovePawn(pawn);
            cell.AddPawn(pawn);
            pawn.UpdateCellIndex(cellIndex, cell);
        }
        else TW.StatsController.CountV2("debug", 1, "cell_null", "pawn_to_base", $"{cellIndex}_{move.UserIndex}_{move.PawnIndex}", "", Game?.InstanceId ?? "");
        // By the second cell the pawn has left the first, so whoever remains there is stacked
        // anew.
        if (step == 1) Run(ActionStackPawn.Create(move.Path[0], false));
        // A path that ends elsewhere ends all the same.
        if (cellIndex != move.FinalCellIndex && move.CurrentPathIndex < move.Path.Count)
        {
            Send(pawn, move);
            return;
        }
        pawn.Land();
        Run(ActionStackPawn.Create(move.FinalCellIndex, move.UserIndex, move.PawnIndex, isQueuable_));
        // The last pawn to land completes the step for all of them.
        if (--pawnsToMove <= 0) OnComplete();
    }

    public override void ForceStop()
    {
        foreach (var move in pawnPosDeltas_) Pawns?.GetPawnById(move.UserIndex, move.PawnIndex)?.StopAllActions();
    }
}

/// <summary>Lets a skull burst out of a captured pawn. While it drifts away, the pawn is on its way back.</summary>
public sealed class ActionPlaySkullAnimation : BoardAction
{
    private IPawnProvider? pawnController;
    private ICellProvider? cellProvider;
    private PawnIdentifier pawnId_ = new();
    private bool waitToComplete_;
    private Tween? tweenSequence_;

    public static ActionPlaySkullAnimation Create(IPawnProvider pawnController, ICellProvider cellProvider, int userIdx, int pawnIdx, bool waitToComplete) =>
        new() { pawnController = pawnController, cellProvider = cellProvider, pawnId_ = new(userIdx, pawnIdx), waitToComplete_ = waitToComplete };

    public override bool IsQueueable() => true;
    protected override bool EndsWithReset => true;

    public override void Start()
    {
        if (pawnController?.GetPawnById(pawnId_) is not { } pawn || cellProvider is not { } cells)
        {
            OnComplete();
            return;
        }
        // Skulls are kept in the pool by the pawn's hash code, so a pawn captured again hands its
        // old skull back for reuse.
        var pool = cells.GetSkullPool();
        var key = pawn.GetHashCode();
        var skull = pool[key] = pawn.RecleanKillSkullObject(pool.GetValueOrDefault(key), cells.GetSkullLayer());
        // OnComplete is tied to the kill as well as to the animation, so a skull cut short still
        // lets the queue go on, and is made invisible.
        tweenSequence_ = Pawn.RaiseSkull(skull, OnComplete).Target(skull)
            .OnKill(() =>
            {
                skull.Color = skull.Color.WithAlpha(0);
                OnComplete();
            });
        if (!waitToComplete_) OnComplete();
    }

    public override void ForceStop()
    {
        // The field is emptied before Kill, so a second call, even from a callback that Kill runs,
        // finds nothing left to stop.
        var sequence = tweenSequence_;
        tweenSequence_ = null;
        sequence?.Kill(complete: true);
    }
}

/// <summary>Lets the points of a capture fly to the base of whoever made it, in Rush games.</summary>
public sealed class ActionPlaySwordAnimation : BoardAction
{
    private int killerIndex_, cellIndex_;

    public static ActionPlaySwordAnimation Create(int index, int cell) => new() { killerIndex_ = index, cellIndex_ = cell };

    public override bool IsExecutable() => HasBoard;

    public override void Start()
    {
        // The scores are updated by the callback of KillSwordAnim, not at the start. With a base
        // of another kind nothing is shown, and the scores aren't updated here.
        if (Board!.GetPlayerBaseByIndex(killerIndex_) is RushBase home)
            home.KillSwordAnim(Board.GetWorldPositionCell(cellIndex_, killerIndex_, 0), () => Run(ActionUpdateAllScores.Create(true)));
    }
}
