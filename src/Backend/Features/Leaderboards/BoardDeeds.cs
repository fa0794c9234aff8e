/*
 * Tallies the deeds of each player at a table in memory and hands them to SeasonBoards when the
 * player's game is settled. Begin empties the tallies, Follow adds to them turn by turn, and
 * Settle passes on the sums, of which Count uses only what a running season counts.
 */
using static Duzu.LeaderboardEventType;

namespace Duzu.Backend.Leaderboards;

/// <summary>Keeps what players do at a table, and writes it down when their game is over.</summary>
internal sealed class BoardDeeds(SeasonBoards boards) : TableFeature
{
    private readonly Dictionary<string, Dictionary<string, long>> done_ = [];
    private readonly Dictionary<string, int> sixesInRow_ = [];
    private bool hasCaptured_;

    public override void Begin(BaseSimulationRoom room)
    {
        done_.Clear();
        sixesInRow_.Clear();
        hasCaptured_ = false;
    }

    public override void Follow(BaseSimulationRoom room, PlayedTurn turn)
    {
        // The computer earns nothing for whoever is away.
        if (turn.Player.AutoPlay || turn.Player.IsABot) return;
        var pid = turn.Player.Pid;
        if (!done_.TryGetValue(pid, out var done)) done_[pid] = done = [];
        void Add(string what, int amount) => done[what] = done.GetValueOrDefault(what) + amount;
        if (turn.Roll > 0)
        {
            Add(turn.Roll % 2 == 0 ? EVENROLLS : ODDROLLS, 1);
            if (turn.Roll switch { 6 => SIXROLLED, 5 => FIVEROLLED, 1 => ONEROLLED, _ => null } is { } face) Add(face, 1);
            // Three sixes in a row give 1, 2, 3, so they add one double and one triple; a fourth
            // adds neither. Another roll sets the row back to 0.
            var inRow = sixesInRow_[pid] = turn.Roll == 6 ? sixesInRow_.GetValueOrDefault(pid) + 1 : 0;
            if (inRow is 2 or 3) Add(inRow == 2 ? ROLLTWOXSIX : ROLLTHREEXSIX, 1);
        }
        Add(TILESMOVED, turn.Moves.PawnProgressDetails.Sum(step => room.GenerateMovementArray(step).Count - 1));
        if (turn.Moves.CapturedPieces.Count is not (> 0 and var captured)) return;
        Add(PAWNKILL, captured);
        // The flag is shared by the whole table, so one FIRSTKILL at most is earned in a game.
        if (!hasCaptured_) Add(FIRSTKILL, 1);
        hasCaptured_ = true;
    }

    public override void Settle(GameResult result)
    {
        // Remove runs first, so the tally of someone who has left is dropped too, and settling a
        // player twice counts once.
        if (done_.Remove(result.Pid, out var done) && !result.HasLeft)
            boards.Count(result.Pid, [.. done.Select(one => (one.Key, one.Value)), (WINSTREAK, boards.StreakOf(result.Pid))]);
    }
}
