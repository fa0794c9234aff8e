namespace Duzu;

/// <summary>What a preview shows of a pawn: how it captures, or the trail that it leaves.</summary>
public enum PawnPreviewType { Kill = 0, Trail = 1 }

/// <param name="AssetId">A pawn, or a trail.</param>
/// <param name="PreviewType">The kind of preview.</param>
public readonly record struct PawnPreviewInitParams(string AssetId, PawnPreviewType PreviewType);

/// <summary>The cells of the board on which a preview plays.</summary>
/// <param name="MovementStartDefault">The first cell on which the player's pawn lands.</param>
/// <param name="CaptureStartDefault">The cell where the other pawn stands, and the player's pawn stops.</param>
/// <param name="CaptureMoveEndDefault">The last cell on the captured pawn's way back.</param>
public sealed record PawnMovementData(int MovementStartDefault = 15, int CaptureStartDefault = 17, int CaptureMoveEndDefault = 1);

/// <summary>Which pawn goes where in a preview.</summary>
public sealed class PawnPreviewScriptedData(PawnMovementData movement)
{
    public const int SelfIndex = 0, OpponentIndex = 1;
    /// <summary>Seconds before the pawn goes, and after all is over.</summary>
    public const float StartDelay = .5f, FinishDelay = .5f;

    public PawnIdentifier SelfPawnIdentifier { get; } = new(SelfIndex, 0);
    public PawnIdentifier OppPawnIdentifier { get; } = new(OpponentIndex, 0);
    /// <summary>The cells to which the player's pawn hops.</summary>
    public int[] PawnMovement { get; } = [.. Enumerable.Range(movement.MovementStartDefault,
        Math.Max(0, movement.CaptureStartDefault - movement.MovementStartDefault + 1))];
    public CaptureMetaInfo CaptureInfo { get; } = new(OpponentIndex, 0, movement.CaptureMoveEndDefault,
        [.. Enumerable.Range(movement.CaptureMoveEndDefault, Math.Max(1, movement.CaptureStartDefault - movement.CaptureMoveEndDefault + 1)).Reverse()], 0, 0);

    public int SelfPos => PawnMovement[0] - 1;
    public int OppPos => CaptureInfo.MovementArray[0];
    /// <summary>Where the pawns begin, by seat and number.</summary>
    public Dictionary<int, Dictionary<int, int>> PawnPos => new() { [SelfIndex] = new() { [0] = SelfPos }, [OpponentIndex] = new() { [0] = OppPos } };
}
