using System.Numerics;

namespace Duzu;

public enum PawnEventType
{
    NONE = 0,
    /// <summary>The pawn captured others.</summary>
    KILL = 1,
    /// <summary>The rest state that an event returns to.</summary>
    DEFAULT = 2,
}

public enum PawnAnimationRotation { NONE = 0, PREVIOUS_CELL_TO_CURRENT_CELL = 1 }
public enum PawnAnimationPosition { NONE = 0, CURRENT_CELL_CENTER = 1, SELF_PAWN_CENTER = 2 }

/// <summary>A moment of the game that a pawn's look may celebrate.</summary>
public sealed class PawnEvent(PawnEventType type, PawnEventData data)
{
    public PawnEventType Type => type;
    public PawnEventData PawnEventData => data;
}

public class PawnEventData(PawnIdentifier actingPawn)
{
    public PawnIdentifier ActingPawn => actingPawn;
}

public sealed class PawnKillEventData(PawnIdentifier actingPawn, List<PawnIdentifier> killedPawn, int oneCellBefore, int finalCell) : PawnEventData(actingPawn)
{
    public List<PawnIdentifier> KilledPawn => killedPawn;
    public int OneCellBefore => oneCellBefore;
    public int FinalCell => finalCell;
}

/// <summary>Where an event's animation may stand, and which way it may face.</summary>
public sealed class PawnEventContext
{
    public Dictionary<PawnAnimationRotation, Vector2> animationRotation { get; } = [];
    public Dictionary<PawnAnimationPosition, Vector2> animationPosition { get; } = [];
}

/// <summary>Finds cells, as pawns and steps see them.</summary>
public interface ICellProvider
{
    DuzuCell? GetBoardCell(int cellIndex, int playerIndex, int pawnIndex);
    Dictionary<int, Picture> GetSkullPool();
    SceneObject GetSkullLayer();
    Vector2 GetWorldPositionCell(int cellIndex, int userIndex, int pawnId);
}

public interface IPawnProvider
{
    Pawn? GetPawnById(PawnIdentifier pawnIdentifier);
}

public interface IPawnController : IPawnProvider
{
    void HandlePawnEvent(PawnEvent? pawnEvent, Action onComplete);
    void CancelPawnEvent(PawnEvent? pawnEvent);
}

/// <summary>Has the acting pawn play an event, and tells when it's over.</summary>
public sealed class PawnEventHandler(IPawnProvider pawnProvider, ICellProvider cellProvider)
{
    public void HandlePawnEvent(PawnEvent? pawnEvent, Action onComplete)
    {
        if (pawnEvent is not { Type: PawnEventType.KILL, PawnEventData: PawnKillEventData data } || pawnProvider.GetPawnById(data.ActingPawn) is not { } pawn)
        {
            onComplete();
            return;
        }
        var context = new PawnEventContext();
        context.animationPosition[PawnAnimationPosition.CURRENT_CELL_CENTER] = GetAnimationPosition(data.FinalCell);
        var way = context.animationRotation[PawnAnimationRotation.PREVIOUS_CELL_TO_CURRENT_CELL] = GetDirectionWithCell(data.OneCellBefore, data.FinalCell);
        foreach (var captured in data.KilledPawn) pawnProvider.GetPawnById(captured)?.Hurt(way);
        pawn.HandleEvent(PawnEventType.KILL, context, onComplete);
    }

    /// <summary>Stops an event. Nobody is told that it ended.</summary>
    public void CancelPawnEvent(PawnEvent? pawnEvent)
    {
        if (pawnEvent is not { Type: PawnEventType.KILL, PawnEventData: PawnKillEventData data }) return;
        foreach (var pawn in data.KilledPawn.Append(data.ActingPawn)) pawnProvider.GetPawnById(pawn)?.ResetEventState();
    }

    public Vector2 GetAnimationPosition(int finalCell) => cellProvider.GetWorldPositionCell(finalCell, 0, 0);

    /// <summary>The direction from one cell to another, of length 1, or 0 for cells at the same place.</summary>
    public Vector2 GetDirectionWithCell(int oneCellBefore, int finalCell)
    {
        var way = GetAnimationPosition(finalCell) - GetAnimationPosition(oneCellBefore);
        return way.Length() < 1e-3f ? Vector2.Zero : Vector2.Normalize(way);
    }
}
