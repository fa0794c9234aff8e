using System.Collections;
using System.Numerics;
using SkiaSharp;

namespace Duzu;

/// <summary>A short scene on a small board: a pawn captures another one, or draws its trail, over and over.</summary>
public sealed class PawnGameScenePreview : Component
{
    private const int Side = 6;
    private const float FadeTime = .25f;

    [Bound] private BoardComponents Table = null!;
    [Bound] private DuzuCell CellTemplate = null!;
    [Bound] private MockGameScene mockGameScene = null!;
    /// <summary>Covers the scene between two rounds of a trail.</summary>
    [Bound] private CanvasGroup blackFade = null!;
    private DuzuCell[] cells_ = [];

    private PawnMovementData _movementData = new();
    private PawnPreviewScriptedData _scriptedData = new(new());
    private PawnPreviewInitParams _initParams;
    private Action? OnPreviewFinish;
    private Routine? waitInStart, finishWaitDelay;
    private bool dontPerformDifferentActionWithPawns = true;
    private float scalePawnValue = 1, targetScalePawnsValue = 1;
    private bool _triggerTrailFadeOnLoop, _shouldStartPreviewWhenShown;

    private bool IsTrailPreview => _initParams.PreviewType == PawnPreviewType.Trail;

    /// <summary>Sets what the next <see cref="Init"/> shows.</summary>
    /// <param name="movementStart">The first cell that the pawn lands on.</param>
    /// <param name="captureStart">The cell where it stops.</param>
    /// <param name="captureMove">The cell to which the captured pawn goes.</param>
    /// <param name="stackingNeeded">Whether pawns take their time, and make room for one another.</param>
    /// <param name="selfScale">How large the player's pawn is.</param>
    /// <param name="targetScale">How large the other one is.</param>
    public void UpdateMovementData(int movementStart, int captureStart, int captureMove, bool stackingNeeded, float selfScale, float targetScale)
    {
        _movementData = new(movementStart, captureStart, captureMove);
        (dontPerformDifferentActionWithPawns, scalePawnValue, targetScalePawnsValue) = (stackingNeeded, selfScale, targetScale);
    }

    public void Init(PawnPreviewInitParams initParams)
    {
        _initParams = initParams;
        LayRing();
        ResetLayer();
        mockGameScene.ScalePawn(scalePawnValue, targetScalePawnsValue);
        mockGameScene.CheckWhetherCertainActionsNotNeeded(dontPerformDifferentActionWithPawns);
        InitializePawns();
        ApplyTheme();
    }

    private void ResetLayer()
    {
        StopFade();
        mockGameScene.ResetActions();
        mockGameScene.CancelTrailPreview();
        mockGameScene.ClearAllPawns();
    }

    private void InitializePawns()
    {
        _scriptedData = new(_movementData);
        mockGameScene.ResetCells();
        mockGameScene.IntializePawns(_scriptedData.PawnPos.ToDictionary(seat => seat.Key, seat => seat.Value.Keys.ToArray()));
        PlacePawns();
    }

    private void PlacePawns()
    {
        foreach (var pawn in new[] { _scriptedData.SelfPawnIdentifier, _scriptedData.OppPawnIdentifier })
            mockGameScene.GetPawnById(pawn)!.Object.SetActive(true);
        mockGameScene.SetPawnPositions(_scriptedData.PawnPos);
        if (IsTrailPreview) mockGameScene.RemovePawnInstant(_scriptedData.OppPawnIdentifier);
    }

    /// <summary>Puts on what is shown: a trail is seen behind the pawn that the player has.</summary>
    private void ApplyTheme()
    {
        mockGameScene.ConfigureTrailEffect(IsTrailPreview ? TileTrailEffect.Create(_initParams.AssetId) : null);
        var pawn = IsTrailPreview ? UserController.GetCurrentUser()?.userData_.questAssetUsed.pawn ?? "" : _initParams.AssetId;
        if (pawn.Length > 0) mockGameScene.SetPawnTheme(PawnPreviewScriptedData.SelfIndex, pawn);
    }

    /// <summary>Silences the scene where things show themselves one after the other.</summary>
    public void SetStoreBundleCarouselMode(bool flag) => mockGameScene.SetSuppressPreviewSounds(flag);

    /// <summary>Lays the cells, as on the player's own board.</summary>
    private void LayRing()
    {
        if (cells_.Length == 0) cells_ = [.. Enumerable.Range(0, 4 * (Side - 1)).Select(_ => Views.Copy(CellTemplate, Table.BoardTiles))];
        Table.SetLook(UserController.GetCurrentUser()?.userData_.questAssetUsed.board is { Length: > 0 } board ? board : BoardLoader.Default);
        for (var i = 0; i < cells_.Length; i++)
        {
            var (column, row) = PlaceInRing(i);
            cells_[i].Frame.LocalPosition = new Vector2(column - (Side - 1) / 2f, row - (Side - 1) / 2f) * cells_[i].Frame.Width;
            cells_[i].GlobalZ = DuzuCell.DepthOfRow(row);
            cells_[i].Initialize(i, i % (Side - 1) == 2, SKColors.White);
        }
        mockGameScene.Lay(cells_);
    }

    /// <summary>The place of a cell of the ring, clockwise from the lower left.</summary>
    private static (int Column, int Row) PlaceInRing(int index)
    {
        var (side, step) = (index / (Side - 1), index % (Side - 1));
        return side switch { 0 => (0, step), 1 => (step, Side - 1), 2 => (Side - 1, Side - 1 - step), _ => (Side - 1 - step, 0) };
    }

    /// <summary>A capture is shown once, a trail until it's hidden.</summary>
    /// <param name="onPreviewFinish">Called after each round.</param>
    public void ShowPreview(Action? onPreviewFinish)
    {
        OnPreviewFinish = onPreviewFinish;
        if (Object.IsActive) StartPreviewPlayback(true);
        else _shouldStartPreviewWhenShown = true;
    }

    protected override void OnEnabled()
    {
        if (_shouldStartPreviewWhenShown) StartPreviewPlayback(true);
    }

    private void StartPreviewPlayback(bool resetTrailFade)
    {
        (_triggerTrailFadeOnLoop, _shouldStartPreviewWhenShown) = (false, false);
        if (resetTrailFade) StopFade();
        StopRoutines();
        mockGameScene.ResetActions();
        PlacePawns();
        waitInStart = StartRoutine(PlayScene(isRepeated: !resetTrailFade));
    }

    private void StopRoutines()
    {
        waitInStart?.Stop();
        finishWaitDelay?.Stop();
    }

    private void StopFade()
    {
        Tweens.Kill(blackFade);
        blackFade.Opacity = 0;
    }

    private IEnumerator PlayScene(bool isRepeated)
    {
        if (IsTrailPreview) mockGameScene.CancelTrailPreview();
        yield return Wait.Seconds(PawnPreviewScriptedData.StartDelay);
        if (isRepeated) yield return Wait.Until(() => Stage.Untouched < ItemPreviewComponent.Patience);
        if (IsTrailPreview) mockGameScene.BeginTrailPreview(_scriptedData.SelfPos);
        var (self, last) = (_scriptedData.SelfPawnIdentifier, _scriptedData.PawnMovement[^1]);
        foreach (var cell in _scriptedData.PawnMovement)
        {
            var isLast = cell == last;
            var blow = isLast && !IsTrailPreview
                ? new PawnEvent(PawnEventType.KILL, new PawnKillEventData(self, [_scriptedData.OppPawnIdentifier], cell - 1, cell))
                : null;
            mockGameScene.JumpPawn(self, cell - 1, cell, blow, IsTrailPreview, isLast, isLast && IsTrailPreview ? OnTrailDrawn : null);
        }
        if (IsTrailPreview) yield break;
        mockGameScene.MakeCapture(_scriptedData.CaptureInfo, FinishPreview);
        if (dontPerformDifferentActionWithPawns) mockGameScene.StackPawn(last);
    }

    private void OnTrailDrawn()
    {
        _triggerTrailFadeOnLoop = true;
        FinishPreview();
    }

    private void FinishPreview()
    {
        if (!Object.IsActive) return;
        if (!_triggerTrailFadeOnLoop) finishWaitDelay = StartRoutine(Finish());
        else blackFade.Fade(1, FadeTime).OnComplete(() => finishWaitDelay = StartRoutine(Finish()));
        _triggerTrailFadeOnLoop = false;
    }

    private IEnumerator Finish()
    {
        yield return Wait.Seconds(PawnPreviewScriptedData.FinishDelay);
        OnPreviewFinish?.Invoke();
        if (!IsTrailPreview || !Object.IsActive) yield break;
        finishWaitDelay = null;
        StartPreviewPlayback(false);
        blackFade.Fade(0, FadeTime);
    }

    public void Hide()
    {
        _shouldStartPreviewWhenShown = false;
        StopRoutines();
        StopFade();
        Object.SetActive(false);
    }
}
