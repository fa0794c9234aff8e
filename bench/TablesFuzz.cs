/*
 * Lets troublemakers, hoppers and ordinary players loose on one back end, kills and restarts it on
 * the same folder, then audits what is left. The odd players run through all restarts until the
 * time is up, so they ask for the current address through a function; the ordinary ones are
 * replaced in each round. After the last round Run waits for the tables to empty, shuts the back
 * end down and only then reads its log and its books. Each broken rule becomes one line in the
 * list of faults, and any fault makes the exit code 1.
 */
using System.Diagnostics;

/// <summary>
/// Players who do anything at any moment next to people who play, while the back end is killed and started again. In the end
/// no table may be left, no failure written down, and no coin made, lost or paid twice.
/// </summary>
public static class TablesFuzz
{
    /// <summary>The bet of games between two players, of which the house keeps a share.</summary>
    public const int SmallBet = 100;
    public const int Bet = 500;
    private const int Pace = 80, People = 40, Troublemakers = 24, Hoppers = 8;

    private static ServerProcess server_ = null!;

    public static async Task<int> Run(int seconds, int seed)
    {
        Console.WriteLine($"{seconds} s; again with: tables fuzz {seconds} {seed}");
        // The seed repeats the lengths of the rounds and the troublemakers' own generators, but
        // not the timing of threads and sockets, so a second run may go differently.
        var random = new Random(seed);
        var folder = Directory.CreateTempSubdirectory("duzu-fuzz").FullName;
        try
        {
            var answers = new List<double>();
            server_ = await ServerProcess.Start(folder, Pace);
            using var end = new CancellationTokenSource(TimeSpan.FromSeconds(seconds));
            var troublemakers = Enumerable.Range(0, Troublemakers).Select(i => new TablesTroublemaker(() => server_.Address, new(seed + i))).ToArray();
            var hoppers = Enumerable.Range(0, Hoppers).Select(_ => new TablesHopper(() => server_.Address)).ToArray();
            var trouble = Task.WhenAll([.. troublemakers.Select(player => Task.Run(() => player.Run(end.Token))),
                .. hoppers.Select(player => Task.Run(() => player.Run(end.Token)))]);
            var kills = 0;
            while (true)
            {
                var people = await Task.WhenAll(Enumerable.Range(0, People).Select(_ => TablesPlayer.Enter(server_.Address, think: 35)));
                foreach (var player in people) PlayOn(player);
                // A round lasts 5 to 20 seconds, but no more than half of the whole time: seconds
                // * 500 is that half in milliseconds. A run of 10 seconds thus has rounds of 5.
                // The end of the odd players cuts a round short.
                await Task.WhenAny(trouble, Task.Delay(Math.Min(random.Next(5000, 20_000), seconds * 500)));
                answers.AddRange(people.SelectMany(player => player.Answers.ToArray()));
                // Stands before the kill below, so an exit seen here is one that this loop didn't
                // cause.
                if (server_.HasEnded) throw new InvalidOperationException("The back end has died");
                if (trouble.IsCompleted)
                {
                    // The last round ends without a kill, so that this back end can bring its open
                    // games to their end.
                    foreach (var player in people) player.Cut();
                    break;
                }
                await server_.Kill();
                server_ = await ServerProcess.Start(folder, Pace);
                kills++;
            }
            // All of them have ended by now; awaiting them throws here what one of them may have
            // failed with.
            await trouble;
            var tables = await WaitForTables();
            Console.WriteLine($"Back end: {server_.Memory >> 20} MB");
            // Closed in order before the log and the database are read, and before the folder is
            // deleted.
            await server_.DisposeAsync();

            answers.Sort();
            Console.WriteLine($"{troublemakers.Sum(player => player.Sent)} odd deeds, {kills} kills; "
                + $"{answers.Count} rolls of the others were answered in {answers[answers.Count / 2]:0.0} ms, the slowest in {answers[^1]:0.0}");
            var (hops, doubles) = (hoppers.Sum(player => player.Hops), hoppers.Sum(player => player.Doubles));
            Console.WriteLine($"{hops} times somebody left one table and joined another at the same moment");
            var faults = new List<string>();
            if (doubles > 0) faults.Add($"{doubles} of them ended with a seat at two tables");
            if (tables > 0) faults.Add($"{tables} tables are left");
            faults.AddRange(ServerProcess.Complaints);
            faults.AddRange(TablesPlayer.Misunderstood);
            var log = Path.Combine(folder, "backend.log");
            if (File.Exists(log)) faults.AddRange(File.ReadLines(log).Where(line => line.Contains(" Error ") || line.Contains(" Critical ")));
            faults.AddRange(CheckBooks(folder));
            Console.WriteLine($"{faults.Count} faults");
            foreach (var fault in faults.Take(20)) Console.WriteLine(fault);
            return faults.Count == 0 ? 0 : 1;
        }
        finally { Directory.Delete(folder, true); }
    }

    internal static void PlayOn(TablesPlayer player)
    {
        void Join() => player.Client.Join(RuleType.CLASSIC, GameType.TYPE_4p, Bet);
        // Set before the first Join, so that the end of even the first game finds it. Leaving and
        // joining again keeps the player in games until the round is over.
        player.AtEnd = () =>
        {
            player.Client.Leave();
            Join();
        };
        Join();
    }

    /// <summary>
    /// Waits until all tables are gone, and returns how many are left. Games go on to their end without any people,
    /// and the last messages may still open one.
    /// </summary>
    private static async Task<int> WaitForTables()
    {
        var quiet = 0;
        // A single zero may fall just before a late message opens a table, so five in a row are
        // needed, half a second apart, and any other count starts again from none. An empty back
        // end takes about 2.5 seconds; after two minutes the wait is given up.
        for (var clock = Stopwatch.StartNew(); quiet < 5 && clock.Elapsed < TimeSpan.FromMinutes(2); await Task.Delay(500))
            quiet = await server_.CountTables() == 0 ? quiet + 1 : 0;
        return await server_.CountTables();
    }

    /// <summary>Checks every purse and every game in the store, and tells what is wrong.</summary>
    internal static IEnumerable<string> CheckBooks(string folder)
    {
        // As an iterator this opens the database only when the caller starts to enumerate, and
        // closes it when the enumeration ends.
        using var database = new Database(Path.Combine(folder, "backend.db"));
        var open = database.Query("SELECT count(*) FROM openBets", row => row.GetInt64(0))[0];
        if (open > 0) yield return $"{open} bets are open";
        // A purse must hold 5000 plus all that the ledger says: after a lost bet of 500 that is
        // 4500. Without coalesce a player with no entries would compare with NULL and never be
        // reported.
        foreach (var pid in database.Query(
            "SELECT pid FROM players WHERE coins <> 5000 + (SELECT coalesce(sum(coins), 0) FROM ledger WHERE ledger.pid = players.pid)",
            row => row.GetString(0)))
            yield return $"The purse of {pid} isn't what was written down";

        var rows = database.Query("SELECT reason, pid, coins FROM ledger",
            row => (Reason: row.GetString(0).Split(' '), Pid: row.GetString(1), Coins: row.GetInt64(2)));
        // The second word of these reasons tells the game, so bets and payments of the same game
        // come together. Entries for other reasons count only towards the purse above.
        var games = rows.Where(row => row.Reason[0] is "bet" or "game" or "returned").GroupBy(row => row.Reason[1]).ToArray();
        Console.WriteLine($"{games.Length} games, {games.Count(game => game.Any(row => row.Reason[0] == "returned"))} broken off");
        foreach (var game in games)
        {
            var players = game.GroupBy(row => row.Pid).ToArray();
            // Everybody needs exactly two entries, one bet and one "game" or "returned". Whoever
            // wins nothing needs the second one as well, and a game settled twice shows as a
            // third.
            if (players.Any(player => player.Count(row => row.Reason[0] == "bet") != 1 || player.Count() != 2))
                yield return $"Game {game.Key} wasn't settled once with everybody";
            var bet = -game.First().Coins;
            var paid = game.Where(row => row.Reason[0] != "bet").Sum(row => row.Coins);
            // Four bets are the most that a table can hold, so 500 allows 2000 at most. Two
            // players for 100 put in 200: they get all of it back if the game is broken off, or
            // 190 after the house has kept its 10.
            if (paid > bet * 4 || bet == SmallBet && players.Length == 2 && paid is not (190 or 200))
                yield return $"Game {game.Key} of {players.Length} people for {bet} has paid {paid}";
        }
    }
}
