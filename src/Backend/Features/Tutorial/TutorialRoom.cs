namespace Duzu.Backend.Tutorial;

/// <summary>
/// The room of the tutorial, arranged up to the first roll after the lessons; then it's a game like any other, against a computer that rolls no sixes. The
/// learner has the first seat, and with it the first turn.
/// </summary>
public sealed class TutorialRoom(TutorialCourse course, IRoomMessenger messenger, IRoomHost host, Random random) : LocalRoom(messenger, host, random)
{
    private const int Learner = 0, ComputerHighest = 4;

    private int learnt_;

    /// <summary>How many lessons the player has had.</summary>
    public int Learnt
    {
        get
        {
            while (learnt_ < course.Lessons.Length && State.SeatedPlayers[Learner] is { } learner && course.Lessons[learnt_] is var lesson
                   && learner.PawnPos[lesson.Pawn] != ConvertLocalToGlobalPosition(Learner, lesson.From)) learnt_++;
            return learnt_;
        }
    }

    /// <summary>Whether the player has had the first roll after the lessons.</summary>
    public bool IsOver { get; set; }

    public Lesson? Lesson => Learnt < course.Lessons.Length ? course.Lessons[learnt_] : null;

    protected override int GetAvailableIndex() => State.SeatedPlayers.Count == 0 ? Learner : base.GetAvailableIndex();

    public override List<int> GetInitialPositionForIndex(int seat) =>
        [.. (seat == Learner ? course.Pawns : course.ComputerPawns).Select(step => ConvertLocalToGlobalPosition(seat, step))];

    protected override int GetInitialPositionForKill(LocalGamePlayer player, int pawnId) => BoardPosition.InBase;

    public override int GetDiceRollValue(int seat) =>
        seat != Learner ? rnd_.Next(ComputerHighest) + 1 : IsOver ? base.GetDiceRollValue(seat) : Lesson?.Roll ?? course.End.Roll;

    public override int GetPawnPosAfterMoveNew(int seat, int position, int moveCount) =>
        seat == Learner && Lesson is { } lesson && position != ConvertLocalToGlobalPosition(seat, lesson.From)
            ? Impossible
            : base.GetPawnPosAfterMoveNew(seat, position, moveCount);

    /// <summary>Whether a pawn moves by itself when there is no choice. In the lessons it doesn't: the learner taps it.</summary>
    protected override bool CheckToPerformAutoMoveForSelf(LocalGamePlayer player, int value) =>
        Lesson == null && base.CheckToPerformAutoMoveForSelf(player, value);
}
