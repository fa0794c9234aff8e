using System.Collections;
using System.Numerics;
using SkiaSharp;

namespace Duzu;

/// <summary>Round a small board: a pawn runs down another one, over and over, or draws its trail.</summary>
public sealed class PawnGameScenePreview : Component, IItemPreview
{
    /// <summary>Before the pawn goes, and after it has arrived.</summary>
    private const float StartDelay = .5f, FinishDelay = .5f;
    private const int Side = 5, SelfIndex = 0, OpponentIndex = 3;

    [Bound] private BoardComponents Table = null!;
    [Bound] private DuzuCell CellTemplate = null!;
    [Bound] private MockGameScene mockGameScene = null!;
    [Bound] private Frame Yard = null!;
    public bool IsTrailPreview { get; set; }
    private DuzuCell[] cells_ = [];

    public void Play(string assetId, int level)
    {
        StopAllRoutines();
        LayRing();
        mockGameScene.IsHeard = true;
        mockGameScene.RemovePawnInstant(OpponentIndex);
        mockGameScene.ConfigureTrailEffect(IsTrailPreview ? TileTrailEffect.Create(assetId) : null);
        StartRoutine(IsTrailPreview ? ShowTrailPreview() : ShowKillPreview(assetId));
    }

    /// <summary>On the player's own board.</summary>
    private void LayRing()
    {
        if (cells_.Length == 0) cells_ = [.. Enumerable.Range(0, 4 * (Side - 1)).Select(_ => Views.Copy(CellTemplate, Table.BoardTiles))];
        Table.SetLook(UserController.GetCurrentUser()?.userData_.questAssetUsed.board is { Length: > 0 } board ? board : BoardLoader.Default);
        for (var i = 0; i < cells_.Length; i++)
        {
            var (column, row) = PlaceInRing(i);
            cells_[i].Frame.LocalPosition = new Vector2(column - Side / 2, row - Side / 2) * cells_[i].Frame.Width;
            cells_[i].GlobalZ = DuzuCell.DepthOfRow(row);
            cells_[i].Initialize(i, i % (Side - 1) == 2, SKColors.White);
        }
        mockGameScene.Lay(cells_);
    }

    /// <summary>Clockwise from the lower left.</summary>
    private static (int Column, int Row) PlaceInRing(int index)
    {
        var (side, step) = (index / (Side - 1), index % (Side - 1));
        return side switch { 0 => (0, step), 1 => (step, Side - 1), 2 => (Side - 1, Side - 1 - step), _ => (Side - 1 - step, 0) };
    }

    private IEnumerator ShowKillPreview(string theme)
    {
        mockGameScene.Place(SelfIndex, 0, theme);
        for (var at = 0; ; at += 4)
        {
            mockGameScene.Place(OpponentIndex, at + 4, "default");
            yield return Wait.Seconds(StartDelay);
            yield return StartRoutine(mockGameScene.JumpPawn(SelfIndex, 4));
            yield return StartRoutine(mockGameScene.MakeCapture(SelfIndex, OpponentIndex, Yard.Position));
            yield return Wait.Seconds(FinishDelay);
            mockGameScene.IsHeard = false;
        }
    }

    private IEnumerator ShowTrailPreview()
    {
        mockGameScene.Place(SelfIndex, 0, UserController.GetCurrentUser()?.userData_.questAssetUsed.pawn is { Length: > 0 } pawn ? pawn : "default");
        yield return Wait.Seconds(StartDelay);
        while (true)
        {
            yield return StartRoutine(mockGameScene.JumpPawn(SelfIndex, 6));
            yield return Wait.Seconds(FinishDelay);
            mockGameScene.IsHeard = false;
        }
    }
}
