using System.Numerics;

namespace Duzu;

/// <summary>Lays out the cells of the Dash board: straight lanes side by side, each from the bottom up.</summary>
public sealed class DashLanes : Component
{
    public DuzuCell Cell = null!;
    public int LaneCount { get; set; }
    public int LaneSize { get; set; }
    /// <summary>The distance from lane to lane, and from cell to cell within a lane.</summary>
    public Vector2 Pitch { get; set; }

    protected override void OnCreated()
    {
        for (var i = 0; i < LaneCount * LaneSize; i++)
        {
            var (lane, step) = (i / LaneSize, i % LaneSize);
            var cell = Views.Copy(Cell, Object);
            cell.Frame.LocalPosition = new Vector2(lane - (LaneCount - 1) / 2f, step - (LaneSize - 1) / 2f) * Pitch;
            cell.GlobalZ = DuzuCell.DepthOfRow(step);
        }
    }
}
