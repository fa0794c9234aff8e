/*
 * Marks the way to a pawn that could be captured with pulsing arrows, and its last cell with a
 * skull. Board passes the cells to ShowPath, which turns them into keyed data for the inherited
 * setFinalState; that adds the new marks and removes those no longer on the way. Each mark then
 * runs its own endless fade, and the shared length of the way keeps these fades together as one
 * wave.
 */
namespace Duzu;

public enum BoardPathIndicatorVisualType { Arrow = 0, Skull = 1 }

/// <summary>A mark on a cell of the way.</summary>
/// <param name="DirectionCell">The cell to which its arrow points.</param>
/// <param name="SequenceIndex">Its turn in the wave that runs along the way.</param>
public sealed record BoardPathIndicatorItemData(DuzuCell Cell, BoardPathIndicatorVisualType VisualType, DuzuCell? DirectionCell, int SequenceIndex,
    int MaxSequenceIndex) : IBoardItemData
{
    public static BoardPathIndicatorItemData CreateArrow(DuzuCell cell, DuzuCell directionCell, int sequenceIndex, int maxSequenceIndex) =>
        new(cell, BoardPathIndicatorVisualType.Arrow, directionCell, sequenceIndex, maxSequenceIndex);
    public static BoardPathIndicatorItemData CreateSkull(DuzuCell cell, int sequenceIndex, int maxSequenceIndex) =>
        new(cell, BoardPathIndicatorVisualType.Skull, null, sequenceIndex, maxSequenceIndex);
}

public partial class Board
{
    [Bound] public BoardIntroItemGameSceneUI boardIntroItemUI = null!;
    [Bound] private BoardPathIndicatorGameSceneItemUI pathIndicatorItemUI = null!;

    /// <param name="way">The cells after that of the player's pawn, up to that of the pawn that could be captured.</param>
    public void ShowPathIndicators(IReadOnlyList<DuzuCell> way) => pathIndicatorItemUI.ShowPath(way);
    public void ClearPathIndicators() => pathIndicatorItemUI.ClearIndicators();
}

/// <summary>Arrows along the way to a pawn that could be captured, and a skull on it.</summary>
public sealed class BoardPathIndicatorGameSceneItemUI : BoardCellItemUIHandler<BoardPathIndicatorItemData, BoardPathIndicatorCellItem>
{
    [Bound] private BoardPathIndicatorCellItem itemTemplate = null!;

    protected override BoardPathIndicatorCellItem TemplateOf(BoardPathIndicatorItemData data) => itemTemplate;

    public void ShowPath(IReadOnlyList<DuzuCell> way) => setFinalState(BuildPathIndicators(way));
    /// <summary>
    /// An empty way yields no data, so setFinalState removes all the marks.
    /// </summary>
    public void ClearIndicators() => ShowPath([]);

    /// <summary>
    /// Gives each cell but the last an arrow to its successor, and the last a skull. Four cells
    /// make max 3: arrows with turns 0 to 2, and a skull with turn 3. A single cell gets only the
    /// skull, and an empty way, with max -1, gets nothing. The kind is part of the key, so a cell
    /// that changes from arrow to skull gets a new mark.
    /// </summary>
    private static Dictionary<string, BoardPathIndicatorItemData> BuildPathIndicators(IReadOnlyList<DuzuCell> way)
    {
        var (indicators, max) = (new Dictionary<string, BoardPathIndicatorItemData>(), way.Count - 1);
        for (var i = 0; i < max; i++) indicators[$"arrow:{way[i].index_}"] = BoardPathIndicatorItemData.CreateArrow(way[i], way[i + 1], i, max);
        if (max >= 0) indicators[$"skull:{way[max].index_}"] = BoardPathIndicatorItemData.CreateSkull(way[max], max, max);
        return indicators;
    }

    protected override void InitUiComponent(BoardPathIndicatorItemData uiData, BoardPathIndicatorCellItem itemUI, DuzuCell cell)
    {
        base.InitUiComponent(uiData, itemUI, cell);
        // A skull has no direction cell and stays upright. For an arrow, 0 degrees means that the
        // next cell lies along positive X, and 90 along positive Y.
        if (uiData.DirectionCell is { } next) itemUI.SetRotationZ(GetDirectionAngleBetweenCells(cell, next));
    }
}

public sealed class BoardPathIndicatorCellItem : Component, IGameBoardCellItemUI<BoardPathIndicatorItemData>
{
    private const float fadeInDuration = 2 / 3f, fadeOutDuration = 2 / 3f, sequenceDelayStep = 1 / 6f, loopDelay = .5f,
        removeDuration = .15f, RemoveScale = .8f;

    [Bound] private CanvasGroup Sign = null!;
    [Bound] private Picture Arrow = null!, Skull = null!;

    public void init(BoardPathIndicatorItemData data)
    {
        // Both pictures are set each time, because one template serves both kinds.
        Arrow.Object.SetActive(data.VisualType == BoardPathIndicatorVisualType.Arrow);
        Skull.Object.SetActive(data.VisualType == BoardPathIndicatorVisualType.Skull);
        PlayIdle(data.SequenceIndex, data.MaxSequenceIndex);
    }

    /// <summary>
    /// Waits before and after the fades so that each mark's loop lasts equally long, whatever its
    /// turn; otherwise the wave would drift apart. With max 3, turn 0 waits 0 s, fades for 1.33 s
    /// and rests 1 s; turn 3 waits .5 s, fades for 1.33 s and rests .5 s. Both take 2.33 s.
    /// </summary>
    private void PlayIdle(int sequenceIndex, int maxSequenceIndex)
    {
        Sign.Opacity = 0;
        new Sequence().Wait(sequenceDelayStep * sequenceIndex).Append(Sign.Fade(1, fadeInDuration)).Append(Sign.Fade(0, fadeOutDuration))
            .Wait(loopDelay + sequenceDelayStep * (maxSequenceIndex - sequenceIndex)).Loop().Target(this);
    }

    public void SetRotationZ(float rotationZ) => Arrow.Frame.Rotation = rotationZ;

    public void OnRemove()
    {
        // The endless loop must stop first, or it would go on changing the opacity that the last
        // fade brings to 0.
        Tweens.Kill(this);
        // Shrinks from the present scale, since the handler has fitted the mark to its cell: .5
        // goes to .4.
        Frame.Scale(Frame.Scale.X * RemoveScale, removeDuration);
        Sign.Fade(0, removeDuration).OnComplete(Object.Destroy).CompleteWhenStopped();
    }
}
