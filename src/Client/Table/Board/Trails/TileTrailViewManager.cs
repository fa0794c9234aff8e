using System.Collections;

namespace Duzu;

/// <summary>The marks that a moving pawn leaves on its cells, when its player has a trail. Each move sets it up anew.</summary>
public sealed class TileTrailViewManager : Component
{
    [Bound] private TileTrailMarker MarkerTemplate = null!;

    private readonly Dictionary<DuzuCell, TileTrailMarker> activeMarkers = [];
    /// <summary>Cells whose marks stay, in the order in which they came.</summary>
    private readonly List<DuzuCell> markerOrder = [];
    private Routine? finalDisableRoutine;
    private TileTrailEffect? effect_;
    private bool hasSpawned_;

    public void ConfigureEffect(TileTrailEffect? effect)
    {
        ClearTrail();
        effect_ = effect;
    }

    public void ShowMarker(DuzuCell? cell)
    {
        if (effect_ == null || !cell.Exists()) return;
        hasSpawned_ = true;
        var marker = ObjectPool.Instance.SpawnFromPool(MarkerTemplate.Object, cell.Frame.Position).GetComponent<TileTrailMarker>()!;
        if (activeMarkers.Remove(cell, out var old))
        {
            markerOrder.Remove(cell);
            ScheduleDisable(cell, old, 0);
        }
        activeMarkers[cell] = marker;
        markerOrder.Add(cell);
        marker.AttachTo(cell, effect_.MarkerArt);
        marker.PlayAppear();
    }

    public void DisableMarkerForCell(DuzuCell? cell, float delayOverride)
    {
        if (effect_ == null || cell == null || !activeMarkers.TryGetValue(cell, out var marker)) return;
        markerOrder.Remove(cell);
        ScheduleDisable(cell, marker, delayOverride);
    }

    private void ScheduleDisable(DuzuCell cell, TileTrailMarker marker, float delay)
    {
        // The mark goes with its cell when the board is laid anew.
        if (marker.Exists()) marker.PlayDisable(delay, _ => Forget(cell, marker));
        else Forget(cell, marker);
    }

    private void Forget(DuzuCell cell, TileTrailMarker marker)
    {
        // A newer mark may stand on the cell by now.
        if (activeMarkers.GetValueOrDefault(cell) == marker)
        {
            activeMarkers.Remove(cell);
            markerOrder.Remove(cell);
        }
        Return(marker);
        if (activeMarkers.Count == 0 && finalDisableRoutine == null) effect_ = null;
    }

    private static void Return(TileTrailMarker marker)
    {
        if (!marker.Exists()) return;
        marker.ForceComplete();
        ObjectPool.Instance.ReturnToPool(marker.Object);
    }

    /// <summary>Ends the trail when the move is over: what is left fades together.</summary>
    public void CompleteTrail()
    {
        if (effect_ == null || finalDisableRoutine != null) return;
        effect_ = null;
        finalDisableRoutine = StartRoutine(HideTheRest());
    }

    private IEnumerator HideTheRest()
    {
        yield return Wait.Seconds(TrailConsatantData.FinalHoldDuration);
        finalDisableRoutine = null;
        foreach (var cell in markerOrder.ToArray())
            if (activeMarkers.TryGetValue(cell, out var marker)) ScheduleDisable(cell, marker, 0);
    }

    public void CancelTrail()
    {
        ClearTrail();
        effect_ = null;
    }

    private void ClearTrail()
    {
        ComponentExtensions.StopSafely(ref finalDisableRoutine);
        foreach (var marker in activeMarkers.Values) Return(marker);
        activeMarkers.Clear();
        markerOrder.Clear();
    }

    protected override void OnDestroyed()
    {
        if (hasSpawned_) ObjectPool.Instance.ClearPoolsByKey(new HashSet<string> { MarkerTemplate.Object.Name });
    }
}
