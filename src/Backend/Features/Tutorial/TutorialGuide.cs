/*
 * Completes packets with the tutorial's explanations and has the prize paid at the move that
 * teaches its step. OpenRoom must run before Complete, which reads the lessons learnt and the end
 * of the tutorial from that room. Rolls take the text of the lesson at hand, moves that of the
 * lesson just finished.
 */
namespace Duzu.Backend.Tutorial;

/// <summary>Tells the client at the tutorial's table what to explain, and when.</summary>
public sealed class TutorialGuide(Tutorials tutorials) : ITableGuide
{
    private const string PrizeStep = "GOT_A_DICE";

    private readonly TutorialCourse course_ = tutorials.Course;
    private TutorialRoom room_ = null!;

    public BaseSimulationRoom OpenRoom(IRoomMessenger messenger, IRoomHost host, Random random) => room_ = new(course_, messenger, host, random);

    /// <summary>How much of the way to the prize is done; what is left to learn after it doesn't count.</summary>
    private float Progress => Math.Min(1, (float)room_.Learnt / Needed);
    /// <summary>
    /// With the prize step in the third lesson, this is 3, so one lesson learnt makes a third of
    /// the way. If no lesson has the step, the whole course counts.
    /// </summary>
    private int Needed => Array.FindIndex(course_.Lessons, lesson => lesson.Moved.Contains(PrizeStep)) is >= 0 and var prize
        ? prize + 1
        : course_.Lessons.Length;

    public void Complete(LocalGamePlayer player, InGamePacket packet, Action<InGamePacket> tell)
    {
        switch (packet)
        {
            case RoomJoinAckPacket state: state.FtueGameMeta = new() { Progress = 100 * Progress, Reward = Prize(), IsCompleted = room_.IsOver }; break;
            case BootCollectPacket start: start.Steps = new() { steps = course_.Start }; break;
            case DiceRollAckPacket roll when roll.Index == player.Index && !room_.IsOver:
                // The first roll with no lesson left ends the tutorial, yet still gets the closing
                // text, because the case was matched before this. Later rolls no longer match.
                room_.IsOver = room_.Lesson == null;
                roll.Steps = new() { steps = room_.Lesson?.Rolled ?? course_.End.Rolled };
                break;
            // A move that finishes no further lesson leaves the count equal to told_ and gets no
            // explanation, so none is repeated.
            case PawnMoveAckPacket move when move.Index == player.Index && room_.Learnt is var learnt and > 0 && learnt != told_:
                told_ = learnt;
                move.Steps = new() { steps = course_.Lessons[learnt - 1].Moved };
                // The prize is paid before the client tells of it.
                if (move.Steps.steps.Contains(PrizeStep)) tutorials.Pay(player.Pid);
                tell(new TaskProgressNotificationPacket { pid = player.Pid, Progress = new() { ftueV2Progress = Progress } });
                break;
        }
    }

    private int told_;

    /// <summary>
    /// Builds assets, reward, dice, id around a list with the one die, the same path by which
    /// Tutorials.Die reads the prize.
    /// </summary>
    private JSONNode? Prize()
    {
        if (tutorials.Die is not { } die) return null;
        var (reward, assets, dice, ids) = (JSONNode.Object(), JSONNode.Object(), JSONNode.Object(), JSONNode.Object());
        ids["id"] = new[] { die.Id };
        dice["dice"] = ids;
        assets["reward"] = dice;
        reward["assets"] = assets;
        return reward;
    }
}
