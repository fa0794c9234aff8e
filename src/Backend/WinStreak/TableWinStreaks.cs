/*
 * Shows streak points at a table and reports what a game did to a player's streak. Describe adds a
 * player to here_, whose points go into each answer. Start keeps the streak in before_, and Settle
 * or Leave takes it out, so a game is reported or counted as left at most once.
 */
using Duzu.Backend.Games;
using Engine;

namespace Duzu.Backend.WinStreak;

/// <summary>Everybody at a table that counts sees who is on a streak, and learns what the game has done to the own one.</summary>
public sealed class TableWinStreaks(WinStreaks streaks) : TableFeature
{
    private readonly HashSet<string> here_ = [];
    /// <summary>Who plays, and how their streak stood before.</summary>
    private readonly Dictionary<string, StreakEventInfo> before_ = [];

    public override string Key => StreaksAtTable.Key;

    public override JSONNode Describe(string pid, JSONNode said)
    {
        here_.Add(pid);
        return Tell();
    }

    public override JSONNode Start(string pid)
    {
        // Begin gives null for who takes no part, and a streak from an earlier game must not stay
        // behind then.
        before_.Remove(pid);
        if (streaks.Begin(pid) is { } streak) before_[pid] = streak;
        return Tell();
    }

    private JSONNode Tell(StreakResult? result = null) => Records.ToNode(new StreaksAtTable
    {
        points = here_.Select(pid => (pid, Points: streaks.PointsOf(pid))).Where(row => row.Points > 0).ToDictionary(), result = result,
    });

    public override IEnumerable<(string Pid, JSONNode Told)> Follow(BaseSimulationRoom room, PlayedTurn turn) => [];

    public override JSONNode? Settle(string pid)
    {
        // Nothing is told when another event has begun meanwhile, since its points can't be
        // compared, or when points, lives and state are all unchanged. From 4 points to 6, DP is 2
        // and EP is 6.
        if (!before_.Remove(pid, out var before) || streaks.Tell(pid) is not { } now || now.id != before.id || (now.points, now.lives, now.state) == (before.points, before.lives, before.state)) return null;
        return Tell(new() { DP = now.points - before.points, EP = now.points, Lives = now.lives, State = now.state });
    }

    public override void Leave(string pid)
    {
        here_.Remove(pid);
        // An entry still here means that the game wasn't settled, so leaving counts as a defeat.
        // After Settle it costs nothing.
        if (before_.Remove(pid)) streaks.Lose(pid, leaves: true);
    }
}
