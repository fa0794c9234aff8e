using System.Diagnostics;
using Duzu;
using Duzu.Backend;
using Duzu.Backend.Store;

/// <summary>
/// Many tables of four at once: how long a throw waits for its answer. Then the back end is killed in the middle of all
/// the games, started again, and the coins are counted.
/// </summary>
public static class TablesLoad
{
    private const int Bet = 100;
    private const int FirstCoins = 5000;

    public static async Task<int> Run(int tables, int seconds)
    {
        var folder = Directory.CreateTempSubdirectory("duzu-load").FullName;
        try
        {
            TablesPlayer[] players;
            await using (var server = await ServerProcess.Start(folder))
            {
                players = await Enter(server.Address, tables * 4);
                Console.WriteLine($"{players.Length} players at {tables} tables, {seconds} s");
                foreach (var player in players)
                {
                    void Join() => player.Client.Join(RuleType.CLASSIC, GameType.TYPE_4p, Bet);
                    player.AtEnd = () =>
                    {
                        player.Client.Leave();
                        Join();
                    };
                    Join();
                }
                // The countdown before the first throws.
                await Task.Delay(5000);
                var (clock, before) = (Stopwatch.StartNew(), server.ProcessorTime);
                await Task.Delay(seconds * 1000);
                var load = (server.ProcessorTime - before) / clock.Elapsed;
                Report(players, load, server.Memory);
                await server.Kill();
            }
            await using (await ServerProcess.Start(folder)) { }
            return CountCoins(folder, players.Length) ? 0 : 1;
        }
        finally { Directory.Delete(folder, true); }
    }

    private static async Task<TablesPlayer[]> Enter(string address, int count)
    {
        var players = new TablesPlayer[count];
        await Parallel.ForAsync(0, count, new ParallelOptions { MaxDegreeOfParallelism = 32 }, async (i, _) => players[i] = await TablesPlayer.Enter(address));
        return players;
    }

    private static void Report(TablesPlayer[] players, double load, long memory)
    {
        var answers = players.SelectMany(player => player.Answers.ToArray()).Order().ToArray();
        string At(double part) => answers.Length == 0 ? "-" : answers[(int)Math.Min(answers.Length - 1, answers.Length * part)].ToString("0.0");
        Console.WriteLine($"{answers.Length} throws answered, in ms: median {At(0.5)}, 99 of 100 {At(0.99)}, slowest {At(1)}");
        Console.WriteLine($"{players.Sum(player => player.GamesEnded) / 4} games ended; back end: {load:0.00} processors, {memory >> 20} MB");
    }

    /// <summary>A game either ended, with the house's share of four bets, or gave back exactly what it had taken.</summary>
    private static bool CountCoins(string folder, int players)
    {
        using var database = new Database(Path.Combine(folder, "backend.db"));
        long Number(string sql) => database.Query(sql, row => row.GetInt64(0))[0];
        var games = database.Query("""
            SELECT sum(coins) FROM (SELECT substr(reason, instr(reason, ' ') + 1) AS room, coins, reason FROM ledger) WHERE reason NOT LIKE 'level %' GROUP BY room
            """, row => row.GetInt64(0));
        var wrong = games.Count(sum => sum is not (0 or -Bet / 5));
        var purses = Number("SELECT sum(coins) FROM players");
        var moved = Number("SELECT sum(coins) FROM ledger");
        Console.WriteLine($"killed in mid-game: {games.Count} games, {wrong} with a wrong sum; purses {purses}, as written down {(long)players * FirstCoins + moved}; open bets {Number("SELECT count(*) FROM openBets")}");
        return wrong == 0 && purses == players * (long)FirstCoins + moved;
    }
}
