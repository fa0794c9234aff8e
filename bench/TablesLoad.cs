/*
 * Plays on a real back end in a temporary folder with scripted players, and returns 0 only if the
 * coins add up after a sudden kill. Run may first fill the database with absent accounts, then
 * lets players and visitors enter, seats the players, and splits the waits into those before and
 * after the arrival. It kills the server, starts it once more on the same folder, and only then
 * opens the database for CountCoins.
 */
using System.Diagnostics;

/// <summary>
/// Many tables of four at once: how long a roll waits for its answer. Then the back end is killed in the middle of all
/// the games, started again, and the coins are counted.
/// </summary>
public static class TablesLoad
{
    private const int Bet = 100;
    /// <summary>
    /// CountCoins takes this as the purse of each account before its first ledger row, so Fill and
    /// the back end's new accounts must both begin with it.
    /// </summary>
    private const int FirstCoins = 5000;
    /// <summary>Milliseconds in which everybody sits down, and until the last of them play.</summary>
    private const int Arrival = 15_000, Countdown = 8000;

    /// <param name="visitors">How many people are in the lobby meanwhile.</param>
    /// <param name="accounts">How many accounts there are besides, of people who aren't there.</param>
    public static async Task<int> Run(int tables, int seconds, int visitors, int accounts)
    {
        var folder = Directory.CreateTempSubdirectory("duzu-load").FullName;
        try
        {
            if (accounts > 0) await Fill(folder, accounts);
            TablesPlayer[] players;
            TablesVisitor[] lobby;
            await using (var server = await ServerProcess.Start(folder))
            {
                players = await Enter(tables * 4, () => TablesPlayer.Enter(server.Address));
                lobby = await Enter(visitors, () => TablesVisitor.Enter(server.Address));
                Console.WriteLine($"{players.Length} players at {tables} tables, {lobby.Length} in the lobby, {seconds} s");
                // Spreads the arrival over about 100 pauses of 150 ms: with 400 players one falls
                // before every fourth. Fewer than 100 players get a pause each, so 40 sit down
                // within 6 seconds.
                foreach (var (i, player) in players.Index())
                {
                    // They don't all come at the same moment.
                    if (i % Math.Max(1, players.Length / 100) == 0) await Task.Delay(Arrival / 100);
                    void Join() => player.Client.Join(RuleType.CLASSIC, GameType.TYPE_4p, Bet);
                    // Set before the first Join so that no game can end without it; leaving and
                    // joining again keeps the load up during the measurement.
                    player.AtEnd = () =>
                    {
                        player.Client.Leave();
                        Join();
                    };
                    Join();
                }
                await Task.Delay(Countdown);
                // Answers only grows at its end, so these counts mark the border: with 12 now and
                // 40 later, Take gives the first 12 and Skip the other 28.
                var arrived = lobby.Select(visitor => visitor.Answers.Count).ToArray();
                var rolled = players.Select(player => player.Answers.Count).ToArray();
                var (clock, before, own) = (Stopwatch.StartNew(), server.ProcessorTime, Environment.CpuUsage.TotalTime);
                await Task.Delay(seconds * 1000);
                // Processor time divided by elapsed time is the mean number of busy processors: 30
                // s of work within 20 s gives 1.50. Taken before the reports, whose sorting would
                // count too.
                var (load, ours) = ((server.ProcessorTime - before) / clock.Elapsed, (Environment.CpuUsage.TotalTime - own) / clock.Elapsed);
                Report("rolls while games began everywhere", players.Zip(rolled).SelectMany(each => each.First.Answers.Take(each.Second).ToArray()));
                Report("rolls afterwards", players.Zip(rolled).SelectMany(each => each.First.Answers.Skip(each.Second).ToArray()));
                if (lobby.Length > 0)
                {
                    Report("requests while all came in and sat down", lobby.Zip(arrived).SelectMany(each => each.First.Answers.Take(each.Second).ToArray()));
                    Report($"requests of {lobby.Count(visitor => visitor.IsLinked)} people in the lobby afterwards",
                        lobby.Zip(arrived).SelectMany(each => each.First.Answers.Skip(each.Second).ToArray()));
                }
                Console.WriteLine($"{players.Sum(player => player.GamesEnded) / 4} games ended; back end: {load:0.00} processors, {server.Memory >> 20} MB; players: {ours:0.00} processors");
                await server.Kill();
            }
            await using (await ServerProcess.Start(folder)) { }
            return CountCoins(folder, players.Length + lobby.Length + accounts) ? 0 : 1;
        }
        finally { Directory.Delete(folder, true); }
    }

    private static async Task Fill(string folder, int accounts)
    {
        await using (await ServerProcess.Start(folder)) { }
        using var database = new Database(Path.Combine(folder, "backend.db"));
        // The recursion yields 1 before it checks the limit, so 0 accounts would still insert a
        // row; Run calls this only for more.
        database.Change(() => database.Execute("""
            WITH RECURSIVE numbers (number) AS (SELECT 1 UNION ALL SELECT number + 1 FROM numbers WHERE number < $accounts)
            INSERT INTO players (pid, token, name, avatar, country, locale, coins, cash, xp, created)
            SELECT 'away' || number, randomblob(32), 'Away ' || number, 1, 'IN', 0, $coins, 0, 0, 0 FROM numbers
            """, ("$accounts", accounts), ("$coins", FirstCoins)));
    }

    private static async Task<T[]> Enter<T>(int count, Func<Task<T>> enter)
    {
        var people = new T[count];
        await Parallel.ForAsync(0, count, new ParallelOptions { MaxDegreeOfParallelism = 32 }, async (i, _) => people[i] = await enter());
        return people;
    }

    internal static void Report(string what, IEnumerable<double> waits)
    {
        var answers = waits.Order().ToArray();
        // With 150 sorted answers the median is at index 75, 99 of 100 at 148 and the slowest at
        // 149, where Min keeps part 1 from running past the end.
        string At(double part) => answers.Length == 0 ? "-" : answers[(int)Math.Min(answers.Length - 1, answers.Length * part)].ToString("0.0");
        Console.WriteLine($"{answers.Length} {what} answered, in ms: median {At(0.5)}, 99 of 100 {At(0.99)}, slowest {At(1)}");
    }

    /// <summary>
    /// Whether no coins were lost or made: each game has ended with the house's share of four bets, or has given back exactly what it had taken.
    /// </summary>
    private static bool CountCoins(string folder, int players)
    {
        using var database = new Database(Path.Combine(folder, "backend.db"));
        long Number(string sql) => database.Query(sql, row => row.GetInt64(0))[0];
        // A reason such as "bet R1" splits at its first space into kind and room, so that a room's
        // rows add up. Reasons without a space yield an empty kind and drop out.
        var games = database.Query("""
            SELECT sum(coins) FROM (SELECT substr(reason, instr(reason, ' ') + 1) AS room, coins, reason FROM ledger)
                WHERE substr(reason, 1, instr(reason, ' ')) IN ('bet ', 'game ', 'returned ') GROUP BY room
            """, row => row.GetInt64(0));
        // Four bets of 100 take 400; a finished game that pays out 380 leaves -20, which is -Bet /
        // 5. A game given back sums to 0.
        var wrong = games.Count(sum => sum is not (0 or -Bet / 5));
        var purses = Number("SELECT sum(coins) FROM players");
        var moved = Number("SELECT sum(coins) FROM ledger");
        Console.WriteLine($"killed in mid-game: {games.Count} games, {wrong} with a wrong sum; purses {purses}, "
            + $"as written down {(long)players * FirstCoins + moved}; open bets {Number("SELECT count(*) FROM openBets")}");
        // The cast makes the product a long: as an int, 5000 coins each would overflow from
        // 429,497 accounts on.
        return wrong == 0 && purses == players * (long)FirstCoins + moved;
    }
}
