/*
 * Checks that the back end's books survive sudden death. Prepare fills a folder with accounts,
 * then Run keeps KillsCaller tasks and table players busy against a server process, which it kills
 * and starts again on the same folder with a changed shop. When the callers have stopped and the
 * server has gone through a last start, Check compares the database with the deeds the callers
 * recorded and the gifts the players counted. The folder is the link between all these processes,
 * so each must have ended before the next one opens it.
 */
using System.Collections.Concurrent;
using System.Diagnostics;
using System.Text.RegularExpressions;
using Duzu.Backend;
using Microsoft.Extensions.DependencyInjection;

/// <summary>
/// Many accounts collect, buy and play while the back end is killed at any moment and started again. In the end everything
/// that they were answered must stand in the books, once.
/// </summary>
public static class Kills
{
    private const int Callers = 12, People = 8, Pace = 20, Wins = 8, Bet = 500;
    private const string Gift = "1";

    /// <summary>
    /// Replaced after each kill. The callers ask for its Address at each try, and so find the new
    /// process.
    /// </summary>
    private static ServerProcess server_ = null!;

    public static async Task<int> Run(int kills, int seed)
    {
        Console.WriteLine($"{kills} kills; again with: kills {kills} {seed}");
        // The seed repeats the pauses and what the callers pick, but not how requests and kills
        // fall together in real time.
        var (random, clock) = (new Random(seed), Stopwatch.StartNew());
        var folder = Directory.CreateTempSubdirectory("duzu-kills").FullName;
        try
        {
            // Each of the 12 callers holds one account at a time, so with at least 24 the queue
            // can't run dry. The division drops the remainder: 35 kills make 12 * (2 + 3) = 60
            // accounts.
            var accounts = await Prepare(folder, Callers * (2 + kills / 10));
            server_ = await ServerProcess.Start(folder, Pace);
            using var end = new CancellationTokenSource();
            var callers = Enumerable.Range(0, Callers).Select(i => new KillsCaller(() => server_.Address, accounts, new(seed + i))).ToArray();
            var calling = Task.WhenAll(callers.Select(caller => Task.Run(() => caller.Run(end.Token))));
            var gifts = new Dictionary<string, int>();
            for (var kill = 0; kill < kills; kill++)
            {
                var people = await Task.WhenAll(Enumerable.Range(0, People).Select(_ => TablesPlayer.Enter(server_.Address, think: 35)));
                foreach (var player in people) TablesFuzz.PlayOn(player);
                // Waits up to a second in slices of at most 100 ms, with a round of gifts after
                // each: 250 gives 100, 100 and 50, so three rounds. With 0 the kill follows at
                // once.
                for (var left = random.Next(1000); left > 0; left -= 100)
                {
                    await Task.Delay(Math.Min(left, 100));
                    foreach (var player in people) player.Client.Say(new SendGiftActionPacket(Gift, true, ""));
                }
                // The back end must still be running just before it is killed; had it ended by
                // itself, the run would prove nothing.
                if (server_.HasEnded || calling.IsCompleted) throw new InvalidOperationException("The back end or a caller has died", calling.Exception);
                await server_.Kill();
                ChangeShop(folder, kill);
                server_ = await ServerProcess.Start(folder, Pace);
                // What each player has counted by the time of the kill; Check holds it against the
                // gifts in the ledger.
                foreach (var player in people) gifts[player.Client.Pid] = player.Gifts;
                if ((kill + 1) % 20 == 0) Console.WriteLine($"{kill + 1} kills, {clock.Elapsed.TotalSeconds:0} s");
            }
            // The callers finish the deed they are at, which needs a running back end, since they
            // ask until they are answered. So this comes after the last restart and before the
            // last kill.
            end.Cancel();
            await calling;
            // So that nobody is at a table: the next start gives back what lay on them.
            await server_.Kill();
            await using (await ServerProcess.Start(folder)) { }

            var deeds = callers.SelectMany(caller => caller.Deeds).ToArray();
            Console.WriteLine($"{clock.Elapsed.TotalSeconds:0} s, {deeds.Length} answers, {callers.Sum(caller => caller.Repeated)} of them only when asked again; "
                + $"{gifts.Values.Sum()} gifts at tables");
            foreach (var kind in deeds.GroupBy(deed => deed.Path).OrderBy(kind => kind.Key))
                Console.WriteLine($"  {kind.Key,-32} {kind.Count(deed => deed.Done),6} done {kind.Count(deed => !deed.Done),6} refused");
            var log = Path.Combine(folder, "backend.log");
            // Collected here in full, since the checks read the folder that is deleted on the way
            // out.
            string[] faults =
            [
                .. ServerProcess.Complaints,
                .. File.Exists(log) ? File.ReadLines(log).Where(line => line.Contains(" Error ") || line.Contains(" Critical ")) : [],
                .. TablesFuzz.CheckBooks(folder), .. Check(folder, deeds, gifts), .. callers.SelectMany(caller => caller.Wrong),
            ];
            Console.WriteLine($"{faults.Length} faults");
            foreach (var fault in faults.Take(20)) Console.WriteLine(fault);
            return faults.Length == 0 ? 0 : 1;
        }
        finally { Directory.Delete(folder, true); }
    }

    /// <summary>Changes the shop after each kill: packs hold another amount then.</summary>
    private static void ChangeShop(string folder, int kill)
    {
        using var shipped = new StreamReader(typeof(BackendHost).Assembly.GetManifestResourceStream("shop.json")!);
        // Starts from the shipped text each time, so the factors don't pile up: an amount of 500
        // becomes 500, 1000, 1500 and then 500 again. Must happen while no back end runs, so that
        // the next one starts with it.
        File.WriteAllText(Path.Combine(Directory.CreateDirectory(Path.Combine(folder, "content")).FullName, "shop.json"),
            Regex.Replace(shipped.ReadToEnd(), "\"amount\": ([0-9]+)", match => $"\"amount\": {long.Parse(match.Groups[1].Value) * (1 + kill % 3)}"));
    }

    /// <summary>Accounts that have won some games: chests, medals, the season and the pig have something for them.</summary>
    private static async Task<ConcurrentQueue<(string Pid, string Token)>> Prepare(string folder, int count)
    {
        var accounts = new ConcurrentQueue<(string, string)>();
        // Runs inside this process, so that bets can be booked without playing. It is disposed on
        // return, before the first server process opens the folder.
        await using var host = await BackendHost.Start(new(folder, Ports.Take()));
        var bets = host.Services.GetRequiredService<Bets>();
        for (var i = 0; i < count; i++)
        {
            var user = JSONNode.Parse((await TablesPlayer.Ask(host.Address, "/user/new_v2"))["payload"].Text)["user"];
            var pid = user["pid"].Text;
            for (var game = 0; game < Wins; game++)
            {
                // The id joins account and game, so that Settle finds the bet which Take has just
                // opened and no two games share one.
                bets.Take($"{pid}-{game}", [pid], Bet);
                bets.Settle($"{pid}-{game}", [new(pid, RuleType.CLASSIC, GameType.TYPE_1v1, Bet * 2, 100, true, 5) { Homes = 4, Sixes = 5 }], levelUpCoins: 100);
            }
            accounts.Enqueue((pid, user["access_token"].Text));
        }
        return accounts;
    }

    /// <summary>Compares the store with everything that was answered, and tells what differs.</summary>
    private static IEnumerable<string> Check(string folder, KillsDeed[] deeds, Dictionary<string, int> gifts)
    {
        using var database = new Database(Path.Combine(folder, "backend.db"));
        // Balance less the sum of the ledger is what an account began with. All must agree: 4600
        // coins with 3600 in the ledger and 1500 with 500 both give 1000. Two different results
        // mean that some change was not written down, or was written without being made.
        var beginnings = database.Query("""
            SELECT DISTINCT players.coins - coalesce(sum(ledger.coins), 0), players.cash - coalesce(sum(ledger.cash), 0), players.xp - coalesce(sum(ledger.xp), 0)
            FROM players LEFT JOIN ledger USING (pid) GROUP BY pid
            """, row => new Purse(row.GetInt64(0), row.GetInt64(1), row.GetInt64(2)));
        if (beginnings.Count != 1) yield return $"Without what was written down, not everybody has the same: {string.Join(", ", beginnings)}";

        var ledger = database.Query("SELECT pid, id, reason, coins, cash, xp FROM ledger ORDER BY id",
            row => (Pid: row.GetString(0), Id: row.GetInt64(1), Reason: row.GetString(2), Purse: new Purse(row.GetInt64(3), row.GetInt64(4), row.GetInt64(5))))
            .ToLookup(row => row.Pid);
        foreach (var deed in deeds)
        {
            // After is the row of the answer before, and doesn't count; Until does. From 40 to 43
            // these are the account's rows 41, 42 and 43. A refused deed owes nothing, so whatever
            // moved there is a fault.
            var rows = ledger[deed.Pid].Where(row => row.Id > deed.After && row.Id <= deed.Until).ToArray();
            var moved = rows.Aggregate(new Purse(0, 0, 0), (sum, row) => sum + row.Purse);
            if (moved != deed.Owed)
                yield return $"{deed.Path} of {deed.Pid} {(deed.Done ? "answered" : "refused")} {deed.Owed}, but the ledger has {moved}: {string.Join(", ", rows.Select(row => row.Reason))}";
        }

        var paid = ledger.SelectMany(rows => rows).CountBy(row => row.Reason).ToDictionary();
        // An order may have been finished twice by two deeds, hence Distinct. It must still be
        // paid by one row: none means it was lost, two that it was given twice.
        foreach (var order in deeds.Where(deed => deed.Done && deed.Order.Length > 0).Select(deed => deed.Order).Distinct())
            if (paid.GetValueOrDefault("order " + order) != 1) yield return $"Order {order} was given {paid.GetValueOrDefault("order " + order)} times";

        var items = database.Query("SELECT pid, kind, id FROM items", row => (row.GetString(0), row.GetString(1), row.GetString(2))).ToHashSet();
        // A pack of emojis is owned through its emojis, so each of them is looked up in place of
        // the pack itself.
        foreach (var deed in deeds.Where(deed => deed.Done && deed.Item != null))
            if (!(deed.Item!.Emojis.Length > 0
                ? deed.Item.Emojis.All(id => items.Contains((deed.Pid, "emoji", id)))
                : items.Contains((deed.Pid, deed.Item.Kind, deed.Item.Id))))
                yield return $"{deed.Pid} has paid {deed.Item.Kind} {deed.Item.Id} and doesn't have it";

        // Rows less gifts heard of may be 0 or 1. Seven rows and six heard pass; five rows and six
        // heard give -1, a gift that was shown but not booked.
        foreach (var (pid, heard) in gifts)
            // The last one may have been paid when the back end died, and nobody heard of it.
            if (ledger[pid].Count(row => row.Reason.StartsWith("gift ")) - heard is not (0 or 1) and var more)
                yield return $"{pid} has paid {more} gifts more than were given";
    }
}

/// <summary>
/// An amount of each currency, or a change of it, where costs are negative. Being a record struct
/// it compares by value, and its default is nothing at all.
/// </summary>
public readonly record struct Purse(long Coins, long Cash, long Xp)
{
    public static Purse operator +(Purse a, Purse b) => new(a.Coins + b.Coins, a.Cash + b.Cash, a.Xp + b.Xp);
}
