using System.Collections;
using System.Numerics;

namespace Duzu;

/// <summary>A track without a match, on which pawns hop, capture and leave trails as they do in games, one thing after the other.</summary>
public sealed class MockGameScene : Component, ICellProvider, IPawnController
{
    /// <summary>Seconds for a hop to the next cell, and the factors that make it shorter: a little, or a lot where a scene is to be over soon.</summary>
    private const float CellJumpTime = .4f, SlowFactor = .9f, QuickFactor = .2f;
    private const float StepBackTime = .2f, LongestWayBack = 1, MarkStays = .5f;
    private const int JumpDepth = -1, TargetIndex = 1;

    [Bound] private SceneObject PawnLayer = null!, skullLayer = null!;
    [Bound] private Pawn PawnTemplate = null!;
    [Bound] private TileTrailViewManager tileTrailView = null!;

    /// <summary>The pawns, by seat and then by number.</summary>
    private readonly Dictionary<int, Dictionary<int, Pawn>> PawnObj = [];
    private readonly Dictionary<int, Picture> skullPool = [];
    private readonly Queue<IEnumerator> actions_ = [];
    private Routine? acting_;
    private IReadOnlyList<DuzuCell> cells = [];
    private PawnEventHandler? PawnEventHandler;
    private TileTrailEffect? activeTrailEffect;
    /// <summary>Whether pawns take their time and make room for one another, and whoever was captured is gone at once.</summary>
    private bool dontAvoidCertainActions = true;
    private float selfScalePawnsValue = 1, targetScalePawnsValue = 1;
    private bool suppressPreviewSounds_;

    private bool ShouldRenderTrail => activeTrailEffect != null;

    public void Lay(IReadOnlyList<DuzuCell> track) => cells = track;
    private DuzuCell Cell(int index) => cells[index % cells.Count];

    /// <summary>Silences the scene, for previews that repeat themselves.</summary>
    public void SetSuppressPreviewSounds(bool value)
    {
        suppressPreviewSounds_ = value;
        foreach (var pawn in AllPawns) pawn.SetSuppressThemeEventSfx(value);
    }

    private IEnumerable<Pawn> AllPawns => PawnObj.Values.SelectMany(seat => seat.Values);

    public void ScalePawn(float selfScale, float targetScale) => (selfScalePawnsValue, targetScalePawnsValue) = (selfScale, targetScale);
    public void CheckWhetherCertainActionsNotNeeded(bool value) => dontAvoidCertainActions = value;

    /// <param name="pawns">The numbers of each seat's pawns. Those that are there already begin anew.</param>
    public void IntializePawns(IReadOnlyDictionary<int, int[]> pawns)
    {
        foreach (var (seat, ids) in pawns)
        {
            if (!PawnObj.TryGetValue(seat, out var own)) PawnObj[seat] = own = [];
            foreach (var id in ids)
            {
                if (!own.TryGetValue(id, out var pawn)) own[id] = pawn = Views.Copy(PawnTemplate, PawnLayer);
                pawn.Object.SetActive(true);
                pawn.Initialize(seat, id, ConstantsDuzu.GameColorOrder[seat], 0, null, new());
                pawn.SetSuppressThemeEventSfx(suppressPreviewSounds_);
            }
        }
        PawnEventHandler = new(this, this);
    }

    /// <param name="pawnsPos">By seat and number, the cell on which the pawn stands.</param>
    public void SetPawnPositions(IReadOnlyDictionary<int, Dictionary<int, int>> pawnsPos)
    {
        foreach (var (seat, places) in pawnsPos)
            foreach (var (id, cellIndex) in places)
            {
                var pawn = PawnObj[seat][id];
                Stand(pawn, cellIndex);
                PawnStacks.Arrange(Cell(cellIndex), selfScalePawnsValue);
                if (!dontAvoidCertainActions && seat == TargetIndex) pawn.Frame.Scale = new(targetScalePawnsValue);
            }
    }

    private void Stand(Pawn pawn, int cellIndex)
    {
        pawn.cell_?.RemovePawn(pawn);
        pawn.UpdateCellIndex(cellIndex, Cell(cellIndex));
        Cell(cellIndex).AddPawn(pawn);
    }

    public void ResetCells()
    {
        foreach (var cell in cells) cell.pawns_.Clear();
    }

    /// <summary>Puts a pawn out of sight; it may come back.</summary>
    public void RemovePawnInstant(PawnIdentifier pawnId)
    {
        if (GetPawnById(pawnId) is not { } pawn) return;
        pawn.cell_?.RemovePawn(pawn);
        pawn.UpdateCellIndex(BoardPosition.InBase, null);
        pawn.Object.SetActive(false);
    }

    public void ClearAllPawns()
    {
        foreach (var pawn in AllPawns.ToArray()) DisablePawn(pawn);
        PawnObj.Clear();
    }

    private static void DisablePawn(Pawn pawn)
    {
        pawn.Cleanup();
        pawn.Object.Destroy();
    }

    public void SetPawnTheme(int userIndex, string themeId)
    {
        foreach (var pawn in PawnObj[userIndex].Values) pawn.SetTheme(themeId);
    }

    private void Run(IEnumerator action)
    {
        actions_.Enqueue(action);
        if (acting_ is not { IsDone: false }) acting_ = StartRoutine(RunAll());
    }

    private IEnumerator RunAll()
    {
        while (actions_.TryDequeue(out var action)) yield return action;
    }

    /// <summary>Stops all that was still to be done.</summary>
    public void ResetActions()
    {
        acting_?.Stop();
        actions_.Clear();
        foreach (var pawn in AllPawns)
        {
            pawn.StopAllActions();
            pawn.ResetEventState();
            Tweens.Kill(pawn.Frame);
        }
        foreach (var skull in skullPool.Values) Tweens.Kill(skull);
    }

    /// <summary>Lets pawns on a cell make room for one another.</summary>
    public void StackPawn(int last) => Run(Stack(last));

    private IEnumerator Stack(int last)
    {
        PawnStacks.Arrange(Cell(last), selfScalePawnsValue);
        yield break;
    }

    /// <summary>Lets a pawn hop to the next cell.</summary>
    /// <param name="selfPawnToMove">The pawn.</param>
    /// <param name="currentCellIndex">The cell where it stands.</param>
    /// <param name="finalCellIndex">The cell where it lands.</param>
    /// <param name="pawnEvent">What it does there.</param>
    /// <param name="renderTrail">Whether it leaves its trail behind.</param>
    /// <param name="isFinalStep">Whether its way ends there, and the trail fades.</param>
    /// <param name="onMoveComplete">Called when it has landed.</param>
    public void JumpPawn(PawnIdentifier selfPawnToMove, int currentCellIndex, int finalCellIndex, PawnEvent? pawnEvent = null, bool renderTrail = false,
        bool isFinalStep = false, Action? onMoveComplete = null) =>
        Run(Jump(selfPawnToMove, currentCellIndex, finalCellIndex, pawnEvent, renderTrail && ShouldRenderTrail, isFinalStep, onMoveComplete));

    private IEnumerator Jump(PawnIdentifier selfPawnToMove, int currentCellIndex, int finalCellIndex, PawnEvent? pawnEvent, bool renderTrail,
        bool isFinalStep, Action? onMoveComplete)
    {
        var (pawn, cell) = (GetPawnById(selfPawnToMove)!, Cell(finalCellIndex));
        pawn.Frame.Z = JumpDepth;
        pawn.TakeOff(false);
        Play(renderTrail ? activeTrailEffect!.StepSfx : SOUNDS.PAWN_MOVE);
        if (renderTrail)
        {
            tileTrailView.DisableMarkerForCell(Cell(currentCellIndex), MarkStays);
            tileTrailView.ShowMarker(cell);
        }
        yield return pawn.Hop(Cell(currentCellIndex).Frame.Position, cell.Frame.Position, selfScalePawnsValue,
            time: CellJumpTime * (dontAvoidCertainActions ? SlowFactor : QuickFactor));
        Stand(pawn, finalCellIndex);
        // In front of whoever stands there.
        pawn.Frame.Z = cell.GlobalZ - 1;
        pawn.Land();
        if (pawnEvent != null)
        {
            var isOver = false;
            HandlePawnEvent(pawnEvent, () => isOver = true);
            yield return Wait.Until(() => isOver);
        }
        if (renderTrail && isFinalStep) tileTrailView.CompleteTrail();
        onMoveComplete?.Invoke();
    }

    /// <summary>Lets a skull burst out of the captured pawn, which goes back where it came from.</summary>
    public void MakeCapture(CaptureMetaInfo info, Action onFinish) => Run(Capture(info, onFinish));

    private IEnumerator Capture(CaptureMetaInfo info, Action onFinish)
    {
        var (pawn, way) = (GetPawnById(new(info.UserIndex, info.PawnId))!, info.MovementArray);
        Play(SOUNDS.KILL);
        var key = pawn.GetHashCode();
        var skull = skullPool[key] = pawn.RecleanKillSkullObject(skullPool.GetValueOrDefault(key), skullLayer);
        yield return Pawn.RaiseSkull(skull).Target(skull);
        Play(SOUNDS.PAWN_RETURN_HOME);
        var steps = way[0] == BoardPosition.InBase ? way.Count + 2 : way.Count;
        var move = new PawnMoveInfo(info.UserIndex, info.PawnId, info.FinalPos, way, Math.Min(LongestWayBack, StepBackTime * (way.Count - 1)) / steps);
        for (; move.CurrentPathIndex < way.Count; move.CurrentPathIndex++)
        {
            var isThere = false;
            pawn.goBackToBase(Cell(way[move.CurrentPathIndex]).Frame.Position, move.Duration, _ => isThere = true, move,
                dontAvoidCertainActions && move.CurrentPathIndex == 0);
            yield return Wait.Until(() => isThere);
        }
        Stand(pawn, info.FinalPos);
        onFinish();
    }

    /// <param name="effect">What pawns leave behind from now on; null for nothing.</param>
    public void ConfigureTrailEffect(TileTrailEffect? effect)
    {
        activeTrailEffect = effect;
        tileTrailView.ConfigureEffect(effect);
    }

    public void BeginTrailPreview(int startCellIndex)
    {
        if (!ShouldRenderTrail) return;
        tileTrailView.ConfigureEffect(activeTrailEffect);
        tileTrailView.ShowMarker(Cell(startCellIndex));
    }

    public void CancelTrailPreview() => tileTrailView.CancelTrail();

    private void Play(string sound)
    {
        if (!suppressPreviewSounds_) SoundManager.Instance.PlaySound(sound, SOUNDPOOL.GAME);
    }

    protected override void OnDisabled()
    {
        ResetActions();
        CancelTrailPreview();
    }

    public void HandlePawnEvent(PawnEvent? pawnEvent, Action onComplete) => PawnEventHandler!.HandlePawnEvent(pawnEvent, onComplete);
    public void CancelPawnEvent(PawnEvent? pawnEvent) => PawnEventHandler!.CancelPawnEvent(pawnEvent);
    public Pawn? GetPawnById(PawnIdentifier pawnIdentifier) => PawnObj.GetValueOrDefault(pawnIdentifier.UserIndex)?.GetValueOrDefault(pawnIdentifier.PawnId);
    public DuzuCell GetBoardCell(int cellIndex, int playerIndex, int pawnIndex) => Cell(cellIndex);
    public Dictionary<int, Picture> GetSkullPool() => skullPool;
    public SceneObject GetSkullLayer() => skullLayer;
    public Vector2 GetWorldPositionCell(int cellIndex, int userIndex, int pawnId) => Cell(cellIndex).Frame.Position;
}
