using System.Numerics;

namespace Duzu;

/// <summary>
/// Lays out the cells of a cross-shaped board from one template: the track in the direction of play, then the home lanes.
/// It begins in the first corner, at the lower left.
/// </summary>
public sealed class CrossTrack : Component
{
    public DuzuCell Cell = null!;
    /// <summary>The number of cells from the edge of the board to its middle.</summary>
    public int QuadrantLength { get; set; }
    public float CellSize { get; set; } = 80;
    public bool HasLanes { get; set; } = true;

    protected override void OnCreated()
    {
        var last = 2 * QuadrantLength + 2;
        foreach (var (column, row) in Places(QuadrantLength, HasLanes))
        {
            var cell = Views.Copy(Cell, Object);
            cell.Frame.Size = new(CellSize);
            cell.Frame.LocalPosition = new Vector2(column - last / 2f, last / 2f - row) * CellSize;
            // What stands lower on the screen is nearer.
            cell.GlobalZ = DuzuCell.DepthOfRow(last - row);
        }
    }

    /// <summary>The places of the cells as columns and rows, from the upper left.</summary>
    public static IEnumerable<(int Column, int Row)> Places(int quadrantLength, bool hasLanes)
    {
        var last = 2 * quadrantLength + 2;
        for (var corner = 0; corner < 4; corner++)
        {
            for (var i = 0; i < quadrantLength; i++) yield return Turned(quadrantLength, last - i, corner);
            for (var i = 1; i <= quadrantLength; i++) yield return Turned(quadrantLength - i, last - quadrantLength, corner);
            yield return Turned(0, last - quadrantLength - 1, corner);
        }
        for (var corner = 0; corner < 4 && hasLanes; corner++)
            for (var i = 1; i < quadrantLength; i++) yield return Turned(quadrantLength + 1, last - i, corner);

        (int, int) Turned(int column, int row, int quarters)
        {
            for (; quarters > 0; quarters--) (column, row) = (last - row, column);
            return (column, row);
        }
    }
}
