using System.Numerics;

namespace Duzu;

/// <param name="Towards">The next cell of the way; none at its goal.</param>
/// <param name="SequenceIndex">Its turn in the wave that runs along the way.</param>
public sealed record BoardPathIndicatorItemData(DuzuCell Cell, DuzuCell? Towards, int SequenceIndex, int MaxSequenceIndex) : IBoardItemData;

/// <summary>Arrows along the way to a pawn that could be captured, and a skull on it.</summary>
public sealed class BoardPathIndicatorGameSceneItemUI : BoardCellItemUIHandler<BoardPathIndicatorItemData, BoardPathIndicatorCellItem>
{
    [Bound] private BoardPathIndicatorCellItem itemTemplate = null!;

    protected override BoardPathIndicatorCellItem Create(BoardPathIndicatorItemData data) => Views.Copy(itemTemplate, Object);

    public void ShowPath(IReadOnlyList<DuzuCell> way) =>
        setFinalState(way.Select((cell, i) => new BoardPathIndicatorItemData(cell, way.ElementAtOrDefault(i + 1), i, way.Count - 1)).ToDictionary(item => $"{item.Cell.index_}"));

    public void ClearIndicators() => ShowPath([]);
}

public sealed class BoardPathIndicatorCellItem : Component, IGameBoardCellItemUI<BoardPathIndicatorItemData>
{
    private const float Fade = .45f, SequenceDelayStep = .12f, LoopDelay = .3f, RemoveDuration = .15f, Dimmest = .25f;

    [Bound] private CanvasGroup Sign = null!;
    [Bound] private Picture Arrow = null!, Skull = null!;

    public void init(BoardPathIndicatorItemData data)
    {
        Arrow.Object.SetActive(data.Towards != null);
        Skull.Object.SetActive(data.Towards == null);
        if (data.Towards is { } next && next.Frame.Position - data.Cell.Frame.Position is var way) Arrow.Frame.Rotation = MathF.Atan2(way.Y, way.X) * 180 / MathF.PI;
        Sign.Opacity = Dimmest;
        new Sequence().Wait(SequenceDelayStep * data.SequenceIndex).Append(Sign.Fade(1, Fade)).Append(Sign.Fade(Dimmest, Fade))
            .Wait(LoopDelay + SequenceDelayStep * (data.MaxSequenceIndex - data.SequenceIndex)).Loop().Target(this);
    }

    public void OnRemove()
    {
        Tweens.Kill(this);
        Sign.Fade(0, RemoveDuration).OnComplete(Object.Destroy).CompleteWhenStopped();
    }
}
