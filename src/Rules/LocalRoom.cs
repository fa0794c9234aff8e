namespace Duzu;

/// <summary>The variants with one track for all and a home lane for each seat: Classic, Bolt and Rush.</summary>
public class LocalRoom(IRoomMessenger messenger, IRoomHost host, Random random) : BaseSimulationRoom(messenger, host, random)
{
    public override int GetTotalLengthForPawn() => houseLengthForPawn_ + nonHouseLengthForPawn_;

    public override int GetLocalProgressForPawn(int seat, int position)
    {
        if (position < 0) return position;
        if (position >= circumference_) return position - circumference_ - seat * houseLengthForPawn_ + nonHouseLengthForPawn_ + 1;
        var progress = position + 1 - StartIndexes[seat];
        return progress < 0 ? progress + circumference_ : progress;
    }

    public override int ConvertLocalToGlobalPosition(int seat, int progress) =>
        progress < 0 ? progress
        : progress > nonHouseLengthForPawn_ ? circumference_ + seat * houseLengthForPawn_ + progress - nonHouseLengthForPawn_ - 1
        : (progress + StartIndexes[seat] - 1) % circumference_;

    public override int GetPawnPosAfterMoveNew(int seat, int position, int moveCount)
    {
        if (position == BoardPosition.Home) return Impossible;
        if (position == BoardPosition.InBase) return IsNumberEligibleToActivatePawn(moveCount) ? StartIndexes[seat] : Impossible;
        var progress = GetLocalProgressForPawn(seat, position) + moveCount;
        // A pawn that may not enter its lane goes round again.
        if (progress <= nonHouseLengthForPawn_ || !CanEnterHouse(seat)) return (position + moveCount) % circumference_;
        var end = GetTotalLengthForPawn() + 1;
        return progress > end ? Impossible : progress == end ? BoardPosition.Home : ConvertLocalToGlobalPosition(seat, progress);
    }

    protected override int GetStepsOfOneRoll(int seat, int from, int to)
    {
        if (from < 0 || from >= circumference_ || to >= circumference_) return 0;
        var steps = to >= from ? to - from : to - from + circumference_;
        // The seat's own course begins at its start: nobody comes from behind it.
        return steps <= 6 && steps <= GetLocalProgressForPawn(seat, to) ? steps : 0;
    }

    protected override int GetInitialPositionForKill(LocalGamePlayer player, int pawnId) => GetInitialPositionForIndex(player.Index)[pawnId];
}
