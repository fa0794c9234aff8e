/*
 * Puts the event's tokens on board cells and animates each until it is removed. CollectionItemData
 * finds the board's cell for an id, and the handler gives the same template for every item. In
 * CollectionEventCellItem, init lets the token grow and starts the repeated Look, which changes
 * the animation when the cell becomes or stops being a landing end.
 */
using System.Numerics;

namespace Duzu;

public partial class Board
{
    [Bound] public CollectionGameSceneItemUI collectionItemUI = null!;
}

public sealed record CollectionItemData(int CellId) : IBoardItemData
{
    /// <summary>
    /// Looked up anew at each read, and null while there is no component holder, so callers need a
    /// fallback.
    /// </summary>
    public DuzuCell? Cell => ActionController.Instance.componentHolder_?.boardComponent.GetBoardCell(CellId, 0, 0);
}

/// <summary>The tokens on the cells of the board, below the pawns.</summary>
public sealed class CollectionGameSceneItemUI : BoardCellItemUIHandler<CollectionItemData, CollectionEventCellItem>
{
    [Bound] private CollectionEventCellItem itemTemplate = null!;

    protected override CollectionEventCellItem TemplateOf(CollectionItemData data) => itemTemplate;

    public Vector2 getBoardCellPosition(int cell) => new CollectionItemData(cell).Cell?.Frame.Position ?? Frame.Position;
}

/// <summary>A token on a cell. It breathes, and jumps while a pawn could take it.</summary>
public sealed class CollectionEventCellItem : Component, IGameBoardCellItemUI<CollectionItemData>
{
    /// <summary>
    /// The delay grows with CellId % 7: cell 10 waits 3 / 7 × .35 = .15, and the longest wait is 6
    /// / 7 × .35 = .3.
    /// </summary>
    private const float Appears = .45f, Goes = .12f, LatestDelay = .35f, Beat = .2f;

    [Bound] private Picture Icon = null!;
    private CollectionItemData data_ = null!;
    private bool isInReach_;

    private Animator collectibleAnimator => GetComponent<Animator>()!;

    public void init(CollectionItemData data)
    {
        data_ = data;
        Icon.Art = CollectionEventController.Instance.TokenArt;
        // Read before the scale is set to zero, because the token has to grow back to this size.
        var scale = Frame.Scale;
        Frame.Scale = default;
        // One after the other, round the board.
        Frame.Scale(scale, Appears).Ease(Ease.OutBack).Delay(data.CellId % 7 / 7f * LatestDelay).CompleteWhenStopped();
        Animate();
        Schedule(Look, Beat, Beat);
    }

    private void Look()
    {
        // A cell is found only through a component holder, which is why the holder needs no null
        // check here.
        var isInReach = data_.Cell is { } cell && ActionController.Instance.componentHolder_!.boardComponent.LandingMarks.Ends.Contains(cell);
        // Without this return the animation would start over at every beat.
        if (isInReach == isInReach_) return;
        isInReach_ = isInReach;
        Animate();
    }

    /// <summary>Plays the token's animation, in step with the tokens that play the same one.</summary>
    private void Animate()
    {
        var state = isInReach_ ? "Jump" : "Breathe";
        // Joins a token already in the same state. Only the fraction of its time counts: 3.4 loops
        // give a start at .4, and with no such token the start is 0.
        var other = Object.Parent?.GetComponentsInChildren<CollectionEventCellItem>().Select(item => item.collectibleAnimator)
            .FirstOrDefault(other => other != collectibleAnimator && other.State == state);
        collectibleAnimator.Play(state, other?.Time % 1 ?? 0);
    }

    public void OnRemove()
    {
        // Look must stop first, or it could still switch the animation while the token shrinks.
        CancelAll();
        Tweens.Kill(Object);
        Frame.Scale(0, Goes).OnComplete(Object.Destroy).CompleteWhenStopped();
    }
}
