/*
 * Shows the event's tokens on the board. CollectionEventGameScenePlugin passes the cells that hold
 * tokens as CollectionItemData, and the handler creates a CollectionEventCellItem for one, which
 * grows in on init and shrinks away in OnRemove.
 */
using System.Numerics;

namespace Duzu;

public partial class ComponentHolder
{
    [Bound] public CollectionGameSceneItemUI CollectionItems = null!;
}

public sealed record CollectionItemData(int CellId) : IBoardItemData
{
    /// <summary>
    /// Looked up at each read, and null while no table is on screen.
    /// </summary>
    public DuzuCell? Cell => ActionController.Instance.componentHolder_?.boardComponent.GetBoardCell(CellId, 0, 0);
}

/// <summary>The tokens on the cells of the board, below the pawns.</summary>
public sealed class CollectionGameSceneItemUI : BoardCellItemUIHandler<CollectionItemData, CollectionEventCellItem>
{
    protected override CollectionEventCellItem Create(CollectionItemData data) => Views.Create<CollectionEventCellItem>("Board/CollectionItem", Object);

    /// <summary>
    /// Falls back to the handler's own position when the cell can't be found, so callers get a
    /// point in any case.
    /// </summary>
    public Vector2 getBoardCellPosition(int cell) => new CollectionItemData(cell).Cell?.Frame.Position ?? Frame.Position;
}

/// <summary>One token. All of them breathe in step.</summary>
public sealed class CollectionEventCellItem : Component, IGameBoardCellItemUI<CollectionItemData>
{
    /// <summary>
    /// Cell 10 waits 10 % 7 / 7 * 0.35 = 0.15; the longest wait, at remainder 6, is 0.3.
    /// </summary>
    private const float Appears = .45f, Goes = .12f, LatestDelay = .35f;

    [Bound] private Picture Icon = null!;

    public void init(CollectionItemData data)
    {
        Icon.Art = CollectionEventController.Instance.TokenArt;
        // Remembered before the scale is set to zero, because the tween has to grow back to it.
        var scale = Frame.Scale;
        Frame.Scale = default;
        // One after the other, round the board.
        Frame.Scale(scale, Appears).Ease(Ease.OutBack).Delay(data.CellId % 7 / 7f * LatestDelay).OnComplete(() => GetComponent<Animator>()!.Play("Breathe", (float)(Clock.Time % 1))).CompleteWhenStopped();
    }

    public void OnRemove()
    {
        // Stops a token that is still growing, so that two tweens don't pull at its scale. The
        // object is destroyed only when the shrinking completes.
        Tweens.Kill(Object);
        Frame.Scale(0, Goes).OnComplete(Object.Destroy).CompleteWhenStopped();
    }
}
