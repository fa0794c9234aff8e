/*
 * Plays an endless demonstration on a ring of sixteen cells, either of one pawn capturing another
 * or of a pawn drawing its trail. Play is the way in: it stops what ran before, lays the cells,
 * resets the pawns, dresses them for the asset and starts one of two routines. Both routines drive
 * the shared mock scene and call onPreviewFinish after each round, so the caller hears it again
 * and again.
 */
using System.Collections;
using System.Numerics;
using SkiaSharp;

namespace Duzu;

/// <summary>What is to be seen of a pawn: how it captures, or what it leaves behind.</summary>
public enum PawnPreviewType { Kill, Trail }

/// <summary>Round a small board: a pawn runs down another one, over and over, or draws its trail.</summary>
public sealed class PawnGameScenePreview : Component, IItemPreview
{
    /// <summary>Before the pawn goes, and after it has arrived.</summary>
    private const float StartDelay = .5f, FinishDelay = .5f;
    /// <summary>
    /// Side counts the corners, so the ring has 4 * (5 - 1) = 16 cells, with indices 0 to 15.
    /// </summary>
    private const int Side = 5, SelfIndex = 0, OpponentIndex = 3;

    [Bound] private BoardComponents Table = null!;
    [Bound] private DuzuCell CellTemplate = null!;
    [Bound] private MockGameScene mockGameScene = null!;
    [Bound] private Frame Yard = null!;
    public PawnPreviewType PreviewType { get; set; }
    private bool IsTrailPreview => PreviewType == PawnPreviewType.Trail;
    private DuzuCell[] cells_ = [];

    public void Play(string assetId, int level, bool disableSound, Action onPreviewFinish)
    {
        // An earlier loop would otherwise go on moving the same pawns beside the new one.
        StopAllRoutines();
        LayRing();
        mockGameScene.SetSuppressPreviewSounds(disableSound);
        // A capture preview that was cut short may have left its opponent standing; the trail
        // preview needs the board without it.
        mockGameScene.RemovePawnInstant(OpponentIndex);
        mockGameScene.SetPawnPositions(new Dictionary<int, int> { [SelfIndex] = 0 });
        ApplyTheme(assetId);
        StartRoutine(IsTrailPreview ? ShowTrailPreview(onPreviewFinish) : ShowKillPreview(onPreviewFinish));
    }

    /// <summary>A trail is seen behind the pawn that the player has.</summary>
    private void ApplyTheme(string assetId)
    {
        // The null takes away the trail of an earlier preview when captures are shown next.
        mockGameScene.ConfigureTrailEffect(IsTrailPreview ? TileTrailEffect.Create(assetId) : null);
        if (!IsTrailPreview) mockGameScene.SetPawnTheme(SelfIndex, assetId);
        else if (UserController.GetCurrentUser()?.userData_.questAssetUsed.pawn is { Length: > 0 } pawn) mockGameScene.SetPawnTheme(SelfIndex, pawn);
    }

    /// <summary>On the player's own board.</summary>
    private void LayRing()
    {
        // The cells are copied from the template on the first call only; later plays lay out the
        // same ones again.
        if (cells_.Length == 0) cells_ = [.. Enumerable.Range(0, 4 * (Side - 1)).Select(_ => Views.Copy(CellTemplate, Table.BoardTiles))];
        Table.SetLook(UserController.GetCurrentUser()?.userData_.questAssetUsed.board is { Length: > 0 } board ? board : BoardLoader.Default);
        for (var i = 0; i < cells_.Length; i++)
        {
            var (column, row) = PlaceInRing(i);
            // Side / 2 is 2 in whole numbers, so columns and rows run from -2 to 2 and the ring is
            // centred on its parent.
            cells_[i].Frame.LocalPosition = new Vector2(column - Side / 2, row - Side / 2) * cells_[i].Frame.Width;
            cells_[i].GlobalZ = DuzuCell.DepthOfRow(row);
            cells_[i].Initialize(i, i % (Side - 1) == 2, SKColors.White);
        }
        mockGameScene.Lay(cells_);
    }

    /// <summary>Clockwise from the lower left.</summary>
    private static (int Column, int Row) PlaceInRing(int index)
    {
        // Each side owns four cells and leaves its far corner to the next: index 6 gives side 1,
        // step 2, and so column 2, row 4.
        var (side, step) = (index / (Side - 1), index % (Side - 1));
        return side switch { 0 => (0, step), 1 => (step, Side - 1), 2 => (Side - 1, Side - 1 - step), _ => (Side - 1 - step, 0) };
    }

    private IEnumerator ShowKillPreview(Action onPreviewFinish)
    {
        // The opponent waits four cells ahead of the player's pawn: at 4 in the first round, at 8
        // in the second. The step must equal the length of the jump, or the pawn would land beside
        // it.
        for (var at = 0; ; at += 4)
        {
            mockGameScene.SetPawnPositions(new Dictionary<int, int> { [OpponentIndex] = at + 4 });
            yield return Wait.Seconds(StartDelay);
            yield return StartRoutine(mockGameScene.JumpPawn(SelfIndex, 4));
            yield return StartRoutine(mockGameScene.MakeCapture(SelfIndex, OpponentIndex, Yard.Position));
            yield return Wait.Seconds(FinishDelay);
            // Only the first round can be heard; the loop goes on in silence.
            mockGameScene.SetSuppressPreviewSounds(true);
            onPreviewFinish();
        }
    }

    private IEnumerator ShowTrailPreview(Action onPreviewFinish)
    {
        yield return Wait.Seconds(StartDelay);
        while (true)
        {
            yield return StartRoutine(mockGameScene.JumpPawn(SelfIndex, 6));
            yield return Wait.Seconds(FinishDelay);
            mockGameScene.SetSuppressPreviewSounds(true);
            onPreviewFinish();
        }
    }
}
