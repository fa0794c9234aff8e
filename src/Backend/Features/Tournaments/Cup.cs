using Duzu.Backend.Events;

namespace Duzu.Backend.Tournaments;

public sealed class CupPlayer
{
    /// <summary>The player's id; "BOT-3" for the computer.</summary>
    public string pid = "", name = "";
    public int avatar;
    /// <summary>The coins that the player has paid to enter; below 0 when an earlier version hasn't written them down.</summary>
    public long paid = -1;
    /// <summary>Whether the player has checked in for the next match.</summary>
    public bool isCheckedIn;

    public bool IsComputer => pid.StartsWith("BOT", StringComparison.Ordinal);
}

public enum CupMatchStage { CheckIn, Live, Over }

public sealed class CupMatch
{
    public string id = "";
    public int round, winner = -1;
    /// <summary>The two players, by their places in <see cref="Cup.players"/>.</summary>
    public int[] sides = [];
    public CupMatchStage stage;
    /// <summary>When the stage ends, in milliseconds since 1970.</summary>
    public long until;
    /// <summary>Whether each side has come to the table.</summary>
    public bool[] came = new bool[2];
}

/// <summary>One tournament: who is in it, and how far it is. It reads no clock: callers say what time it is.</summary>
public sealed class Cup
{
    public string id = "", kind = "";
    /// <summary>The plan by which it's played, with what it brings, as its players have paid for it: the content may have changed meanwhile.</summary>
    public string plan = "";
    public long startsAt;
    /// <summary>Whether players have heard that they can check in.</summary>
    public bool isCalled;
    public bool hasBegun, isOver;
    public List<CupPlayer> players = [];
    public List<CupMatch> matches = [];

    /// <summary>
    /// Whether the cup's plan is known. It isn't when an earlier version has stored only the plan's name, and the content has no such plan any more.
    /// </summary>
    public bool IsKnown => plan.Length > 0;
    public int Round => matches.Count == 0 ? 0 : matches[^1].round;
    public int Find(string pid) => players.FindIndex(player => player.pid == pid);
    /// <summary>The last match of a player.</summary>
    public CupMatch? MatchOf(string pid) => Find(pid) is >= 0 and var number ? matches.FindLast(match => match.sides.Contains(number)) : null;

    /// <summary>The side of a player in a match, 0 or 1.</summary>
    public int SideOf(CupMatch match, string pid) => Array.IndexOf(match.sides, Find(pid));

    /// <summary>The rank of a player: 1 for the winner, 2 for whoever lost the final, 3 for both before, then 5; 0 while they are in it.</summary>
    public int RankOf(string pid)
    {
        var number = Find(pid);
        if (isOver && matches[^1].winner == number) return 1;
        return matches.Find(match => match.winner >= 0 && match.winner != number && match.sides.Contains(number)) is { } lost
            ? (players.Count >> lost.round) + 1
            : 0;
    }

    /// <summary>Draws the first round. Whoever isn't there is out; the computer takes the free places.</summary>
    public IReadOnlyList<CupPlayer> Begin(TournamentPlan plan, long now)
    {
        var missing = players.FindAll(player => !player.isCheckedIn);
        players.RemoveAll(missing.Contains);
        hasBegun = true;
        if (players.Count == 0)
        {
            isOver = true;
            return missing;
        }
        for (var seat = players.Count; seat < plan.Players; seat++)
        {
            var computer = new ComputerPlayer(plan.ComputerNames, startsAt / 1000, seat);
            // Two with one face couldn't be told apart, in the draw or at the table.
            int[] faces = [.. Enumerable.Range(1, PlayerStore.Avatars).Except(players.Select(player => player.avatar))];
            var face = faces.Length > 0 ? Random.Shared.GetItems(faces, 1)[0] : computer.Avatar;
            players.Add(new() { pid = $"BOT-{seat}", name = computer.Name, avatar = face, isCheckedIn = true });
        }
        var order = players.ToArray();
        Random.Shared.Shuffle(order);
        players = [.. order];
        Draw([.. Enumerable.Range(0, players.Count)], CupMatchStage.Live, now + Seconds(plan.Window));
        return missing;
    }

    private static long Seconds(double seconds) => (long)(seconds * 1000);

    private void Draw(int[] left, CupMatchStage stage, long until)
    {
        var round = Round + 1;
        for (var i = 0; i < left.Length; i += 2)
        {
            var match = new CupMatch { id = $"{id}-{round}-{i / 2 + 1}", round = round, sides = [left[i], left[i + 1]], stage = stage, until = until };
            // Nobody watches the computer play itself.
            if (match.sides.All(side => players[side].IsComputer)) Decide(match, match.sides[Random.Shared.Next(2)]);
            matches.Add(match);
        }
    }

    public static void Decide(CupMatch match, int winner) => (match.winner, match.stage) = (winner, CupMatchStage.Over);

    /// <summary>Gives matches that were open while the back end was away their whole time once more: nobody could come to them.</summary>
    /// <param name="isPlayed">Tells whether a match's table goes on.</param>
    public void Resume(TournamentPlan plan, long now, Func<string, bool> isPlayed)
    {
        foreach (var match in matches.Where(match => match.stage != CupMatchStage.Over && !isPlayed(match.id)))
            (match.until, match.came) = (now + Seconds(match.stage == CupMatchStage.CheckIn ? plan.CheckIn : plan.Window), new bool[2]);
    }

    /// <summary>Ends what is due, and draws the next round when one is over.</summary>
    /// <param name="isPlayed">Tells whether a match's table goes on.</param>
    public void PlayOn(TournamentPlan plan, long now, Func<string, bool> isPlayed)
    {
        while (hasBegun && !isOver)
        {
            foreach (var match in matches.Where(match => match.stage != CupMatchStage.Over)) EndStage(match, plan, now, isPlayed);
            if (matches.Exists(match => match.stage != CupMatchStage.Over)) return;
            int[] left = [.. matches.Where(match => match.round == Round).Select(match => match.winner)];
            if (left.Length == 1) isOver = true;
            else
            {
                foreach (var player in players) player.isCheckedIn = player.IsComputer;
                Draw(left, CupMatchStage.CheckIn, now + Seconds(plan.CheckIn));
            }
        }
    }

    private void EndStage(CupMatch match, TournamentPlan plan, long now, Func<string, bool> isPlayed)
    {
        var isCheckIn = match.stage == CupMatchStage.CheckIn;
        bool[] there = [.. match.sides.Select((side, i) => isCheckIn ? players[side].isCheckedIn : match.came[i] || players[side].IsComputer)];
        var (areBothThere, isDue) = (there[0] && there[1], now >= match.until && !isPlayed(match.id));
        // Both have checked in, or their table has broken up: they play.
        if (areBothThere && (isCheckIn || isDue)) (match.stage, match.until, match.came) = (CupMatchStage.Live, now + Seconds(plan.Window), new bool[2]);
        // When nobody has come the first one drawn goes on.
        else if (isDue) Decide(match, match.sides[there[1] ? 1 : 0]);
    }
}
