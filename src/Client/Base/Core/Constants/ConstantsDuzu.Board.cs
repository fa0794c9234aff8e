using SkiaSharp;

namespace Duzu;

public static partial class ConstantsDuzu
{
    /// <summary>The colours of the pawns, by the colour index of a seat.</summary>
    public static readonly IReadOnlyList<SKColor> GameColorOrder = [new(255, 0, 0), new(0, 255, 0), new(255, 235, 4), new(0, 0, 255)];

    // Tints of highlighted cells.
    public static readonly SKColor PREVIEW_RED = new(255, 121, 121), PREVIEW_ORANGE = new(255, 170, 80);

    public static readonly SortedDictionary<int, int> ServerPosToBoardPosMap = RushCells.ToBoard;
    public static readonly SortedDictionary<int, int> BoardToServerPosMap = RushCells.ToServer;
}
