/*
 * Moves one pawn for each seat along a borrowed track of cells, without rules or turns of its own.
 * A caller first lays the track, then sets the pawns, and only then runs JumpPawn or MakeCapture
 * as routines. Captures go through a PawnEventHandler, which gets this scene as its source of
 * cells and pawns. Pawns and skulls are kept by seat and reused; disabling the scene only hides
 * them.
 */
using System.Collections;
using System.Numerics;
using SkiaSharp;

namespace Duzu;

/// <summary>A track without a match, on which pawns hop, capture and leave trails as they do in games.</summary>
public sealed class MockGameScene : Component, ICellProvider, IPawnController
{
    private const float HomeTime = .5f, HomeArc = 160;
    private const int JumpDepth = -1;

    [Bound] private SceneObject PawnLayer = null!, SkullLayer = null!;
    [Bound] private Pawn PawnTemplate = null!;
    [Bound] private TileTrailViewManager TileTrailView = null!;

    /// <summary>One for each seat.</summary>
    private readonly Dictionary<int, Pawn> PawnObj = [];
    private readonly Dictionary<int, Picture> skullPool = [];
    private IReadOnlyList<DuzuCell> cells = [];
    private PawnEventHandler? PawnEventHandler;
    private TileTrailEffect? activeTrailEffect;

    private bool suppressPreviewSounds_;
    private bool ShouldRenderTrail => activeTrailEffect != null;

    /// <summary>Previews that repeat themselves are silent.</summary>
    public void SetSuppressPreviewSounds(bool value)
    {
        // Kept as well as passed on, since SetPawnPosition applies it to pawns that are made
        // later.
        suppressPreviewSounds_ = value;
        foreach (var pawn in PawnObj.Values) pawn.SetSuppressThemeEventSfx(value);
    }

    public void Lay(IReadOnlyList<DuzuCell> track)
    {
        cells = track;
        PawnEventHandler = new(this, this);
    }

    /// <summary>
    /// Pawns count on past the end of the track and are wrapped only here: with 52 cells, index 54
    /// is cell 2. Before Lay the track is empty and the remainder would throw.
    /// </summary>
    private DuzuCell Cell(int index) => cells[index % cells.Count];

    /// <param name="pawnsPos">The cell of each seat's pawn; it pops up there.</param>
    public void SetPawnPositions(IReadOnlyDictionary<int, int> pawnsPos)
    {
        foreach (var (seat, cellIndex) in pawnsPos) SetPawnPosition(seat, cellIndex);
    }

    private void SetPawnPosition(int seat, int cellIndex)
    {
        if (!PawnObj.TryGetValue(seat, out var pawn)) PawnObj[seat] = pawn = Views.Copy(PawnTemplate, PawnLayer);
        // A pawn that is reused may still be popping up or flying home; that tween would fight
        // with the new position and scale.
        Tweens.Kill(pawn.Frame);
        pawn.Object.SetActive(true);
        pawn.Initialize(seat, 0, ConstantsDuzu.GameColorOrder[seat], cellIndex, Cell(cellIndex), new());
        pawn.SetSuppressThemeEventSfx(suppressPreviewSounds_);
        (pawn.Frame.Position, pawn.Frame.Z, pawn.Frame.Scale) = (Cell(cellIndex).Frame.Position, Cell(cellIndex).GlobalZ, new(.3f));
        pawn.Frame.Scale(1, .25f).Ease(Ease.OutBack);
    }

    public void SetPawnTheme(int userIndex, string themeId) => PawnObj[userIndex].SetTheme(themeId);

    public void RemovePawnInstant(int seat)
    {
        if (PawnObj.TryGetValue(seat, out var pawn)) pawn.Object.SetActive(false);
    }

    /// <param name="effect">Pawns leave it behind from now on; null for none.</param>
    public void ConfigureTrailEffect(TileTrailEffect? effect) => activeTrailEffect = effect;

    private void BeginTrailPreview(DuzuCell? start)
    {
        TileTrailView.ConfigureEffect(activeTrailEffect);
        TileTrailView.ShowMarker(start);
    }

    /// <summary>
    /// Needs a pawn that SetPawnPositions has placed; an unknown seat throws. With no steps the
    /// pawn stays, though a configured trail is still begun and completed.
    /// </summary>
    public IEnumerator JumpPawn(int seat, int steps)
    {
        var pawn = PawnObj[seat];
        if (ShouldRenderTrail) BeginTrailPreview(pawn.cell_);
        for (; steps > 0; steps--)
        {
            // Both are read before UpdateCellIndex moves the pawn on, so the hop starts from the
            // cell it is leaving.
            var (from, next) = (pawn.cell_!, pawn.cellIndex_ + 1);
            pawn.UpdateCellIndex(next, Cell(next));
            pawn.Frame.Z = JumpDepth;
            pawn.TakeOff(false);
            Play(activeTrailEffect?.StepSfx ?? SOUNDS.PAWN_MOVE);
            if (ShouldRenderTrail) TileTrailView.ShowMarker(Cell(next));
            yield return pawn.Hop(from.Frame.Position, Cell(next).Frame.Position, 1);
            // In front of whoever stands there.
            pawn.Frame.Z = Cell(next).GlobalZ - 1;
            pawn.Land();
        }
        if (ShouldRenderTrail) TileTrailView.CompleteTrail();
    }

    /// <summary>The one pawn has reached the other, who goes home.</summary>
    public IEnumerator MakeCapture(int seat, int victim, Vector2 home)
    {
        var (acting, captured) = (PawnObj[seat], PawnObj[victim]);
        var isOver = false;
        // The event tells of the last step only: an attacker standing on cell 7 is reported as
        // going from 6 to 7. The attacker must therefore have arrived before this is called.
        HandlePawnEvent(new(PawnEventType.KILL, new PawnKillEventData(new(seat, 0), [new(victim, 0)], acting.cellIndex_ - 1, acting.cellIndex_)), () => isOver = true);
        // The capture goes on only when the handler calls back; until then the victim stays where
        // it is.
        yield return Wait.Until(() => isOver);
        Play(SOUNDS.KILL);
        // The victim's earlier skull, or null the first time, is handed in, and the result is
        // stored for the next capture.
        var skull = skullPool[victim] = captured.RecleanKillSkullObject(skullPool.GetValueOrDefault(victim), SkullLayer);
        Pawn.RaiseSkull(skull).Target(skull);
        // The blow has pushed it aside.
        captured.Place(captured.Frame.Position, 1);
        captured.Frame.Z = JumpDepth;
        // The arc is scaled by the scene's vertical world scale, so that the flight keeps its
        // shape on a small table. The victim isn't given a new cell index here; SetPawnPositions
        // puts it back on the track.
        yield return captured.Frame.Jump(home, HomeArc * Frame.World.M22, 1, HomeTime);
        captured.Land();
    }

    private void Play(string sound)
    {
        if (!suppressPreviewSounds_) SoundManager.Instance.PlaySound(sound, SOUNDPOOL.GAME);
    }

    private void ClearAllPawns()
    {
        // Hiding leaves the dictionary unchanged, so its keys can be walked here and the pawns are
        // there for the next SetPawnPositions.
        foreach (var seat in PawnObj.Keys) RemovePawnInstant(seat);
    }

    protected override void OnDisabled()
    {
        TileTrailView.CancelTrail();
        ClearAllPawns();
        foreach (var skull in skullPool.Values) skull.Color = SKColors.Transparent;
    }

    /// <summary>
    /// Lay creates the handler, so it has to come before an event is handled or cancelled.
    /// </summary>
    public void HandlePawnEvent(PawnEvent? pawnEvent, Action onComplete) => PawnEventHandler!.HandlePawnEvent(pawnEvent, onComplete);
    public void CancelPawnEvent(PawnEvent? pawnEvent) => PawnEventHandler!.CancelPawnEvent(pawnEvent);
    /// <summary>
    /// The seat alone finds the pawn, as each seat has just one; the pawn's own index is ignored.
    /// </summary>
    public Pawn? GetPawnById(PawnIdentifier pawnIdentifier) => PawnObj.GetValueOrDefault(pawnIdentifier.UserIndex);
    public DuzuCell GetBoardCell(int cellIndex, int playerIndex, int pawnIndex) => Cell(cellIndex);
    public Dictionary<int, Picture> GetSkullPool() => skullPool;
    public SceneObject GetSkullLayer() => SkullLayer;
    public Vector2 GetWorldPositionCell(int cellIndex, int userIndex, int pawnId) => Cell(cellIndex).Frame.Position;
}
