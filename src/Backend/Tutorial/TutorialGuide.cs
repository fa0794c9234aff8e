/*
 * Adds the tutorial's explanations and progress to packets for the player. OpenRoom creates the
 * room and keeps it in room_, so it has to run before Complete, which picks by packet id what to
 * attach. Praise keeps in told_ the count of learnt lessons it last reported.
 */
using Duzu.Backend.Games;
using Engine;
using static Duzu.PacketConstants.FID;

namespace Duzu.Backend.Tutorial;

/// <summary>Tells the client at the tutorial's table what to explain, and when.</summary>
public sealed class TutorialGuide(Tutorials tutorials) : ITableGuide
{
    private const string PrizeStep = "GOT_A_DICE";

    private readonly TutorialCourse course_ = tutorials.Course;
    private TutorialRoom room_ = null!;

    public BaseSimulationRoom OpenRoom(IRoomMessenger messenger, IRoomHost host, Random random) => room_ = new(course_, messenger, host, random);

    /// <summary>
    /// The cast comes before the division, since integers would give 0 until the last lesson: 1 of
    /// 4 learnt gives 0.25, which Meta sends as 25.
    /// </summary>
    private double Progress => (double)room_.Learnt / course_.Lessons.Length;

    public void Complete(LocalGamePlayer player, string id, JSONNode mp)
    {
        switch (id)
        {
            case "RA" or "RK" or "RIA": mp[FTUE_KEYS.FTUE_GAME_META] = Meta(); break;
            case "BC": Explain(mp, course_.Start); break;
            case "DRA" when mp[INDEX].Int == player.Index && room_.Lesson is { } lesson: Explain(mp, lesson.Thrown); break;
            // The comparison with told_ lets only the first such packet after a lesson carry the
            // praise and lead to Pay; later ones with the same count pass unchanged.
            case "PPA" when mp[INDEX].Int == player.Index && room_.Learnt is var learnt and > 0 && learnt != told_: Praise(player, mp, learnt); break;
        }
    }

    private int told_;

    private void Praise(LocalGamePlayer player, JSONNode mp, int learnt)
    {
        told_ = learnt;
        var steps = course_.Lessons[learnt - 1].Moved;
        // Before it's promised.
        if (steps.Contains(PrizeStep)) tutorials.Pay(player.Pid);
        Explain(mp, steps);
        mp[FTUE_KEYS.FTUE_GAME_META] = Meta();
    }

    private static void Explain(JSONNode mp, string[] steps) => (mp[FTUE_KEYS.FTUE_STEPS] = JSONNode.Object())["steps"] = steps;

    private JSONNode Meta()
    {
        var (meta, reward) = (JSONNode.Object(), JSONNode.Object());
        reward["assetId"] = tutorials.Die?.Id ?? "";
        (meta[FTUE_KEYS.FTUE_V2_PROGRESS], meta[FTUE_KEYS.FTUE_V2_REWARD], meta[FTUE_KEYS.FTUE_V2_STEPS_COMPLETED]) = (100 * Progress, reward, room_.Lesson == null);
        return meta;
    }
}
