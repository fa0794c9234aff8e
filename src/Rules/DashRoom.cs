/*
 * Numbers the lanes' cells in one run, so a position divided by the lane size gives the lane and
 * the remainder the progress along it. CalculateBoardValues lays out the board from the rule row,
 * which Initialize must have stored before. The overrides for moves, captures and paths then work
 * by that arithmetic.
 */
namespace Duzu;

/// <summary>Dash: straight lanes side by side, and each of a seat's pawns runs to the end of its own.</summary>
public sealed class DashRoom(IRoomMessenger messenger, IRoomHost host, Random random) : LocalRoom(messenger, host, random)
{
    public int LaneSize => GetGameRule().LaneSize;
    public int LaneCount => GetGameRule().LaneCount;

    protected override void CalculateBoardValues()
    {
        circumference_ = LaneCount * LaneSize;
        nonHouseLengthForPawn_ = LaneSize;
        houseLengthForPawn_ = 0;
        StartIndexes = new int[LaneCount];
        for (var lane = 0; lane < LaneCount; lane++)
        {
            StartIndexes[lane] = lane * LaneSize;
            SafeIndexes.Add(lane * LaneSize);
            SafeIndexes.Add(lane * LaneSize + LaneSize - 1);
        }
    }

    public override int GetTotalLengthForPawn() => LaneSize - 1;
    public override int GetLocalProgressForPawn(int seat, int position) => position % LaneSize;
    public override int ConvertLocalToGlobalPosition(int seat, int progress) => progress;

    /// <summary>
    /// With lanes of 10 cells, a pawn on 17 can move 2 to the last cell, 19; 3 would enter the next
    /// lane.
    /// </summary>
    public override int GetPawnPosAfterMoveNew(int seat, int position, int moveCount) =>
        position % LaneSize + moveCount < LaneSize ? position + moveCount : Impossible;

    protected override int GetStepsOfOneRoll(int seat, int from, int to) => from / LaneSize == to / LaneSize && to - from is >= 1 and <= 6 ? to - from : 0;

    /// <summary>
    /// Integer division drops the progress: with 10 cells a lane, 17 gives 10.
    /// </summary>
    protected override int GetInitialPositionForKill(LocalGamePlayer player, int pawnId) => player.PawnPos[pawnId] / LaneSize * LaneSize;

    public override List<int> GenerateMovementArray(in PawnStep step)
    {
        // Negative for a path backwards; 0 when both ends are equal, which leaves a single cell.
        var direction = Math.Sign(step.To - step.From);
        var cells = new List<int>(Math.Abs(step.To - step.From) + 1) { step.From };
        for (var cell = step.From; cell != step.To; cells.Add(cell)) cell += direction;
        return cells;
    }

    protected override bool CheckToPerformAutoMoveForSelf(LocalGamePlayer player, int value)
    {
        var movable = 0;
        for (var pawn = 0; pawn < PawnPositions.Pawns; pawn++)
            if (IsValidMove(player.Index, pawn, value)) movable++;
        // Two or more movable pawns leave the player a choice.
        return movable == 1;
    }
}
