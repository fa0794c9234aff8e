using Duzu;
using Duzu.Backend.Store;
using Duzu.Backend.Tests.Games;

/// <summary>
/// Players who send nonsense of every kind as fast as they can, next to tables where people play. Those must not notice,
/// and the back end must not fail once.
/// </summary>
public static class TablesFuzz
{
    private const int Seconds = 30;

    public static async Task<int> Run(int seed)
    {
        Console.WriteLine($"{Nonsense.Kinds} kinds of messages for {Seconds} s; again with: tables fuzz {seed}");
        var folder = Directory.CreateTempSubdirectory("duzu-fuzz").FullName;
        try
        {
            long sent;
            double[] answers;
            await using (var server = await ServerProcess.Start(folder))
            {
                var people = await Task.WhenAll(Enumerable.Range(0, 40).Select(_ => TablesPlayer.Enter(server.Address)));
                foreach (var player in people) player.Client.Join(RuleType.CLASSIC, GameType.TYPE_4p, 100);
                using var end = new CancellationTokenSource(TimeSpan.FromSeconds(Seconds));
                var counts = await Task.WhenAll(Enumerable.Range(0, 8).Select(i => Task.Run(() => Disturb(server.Address, new Random(seed + i), people[0].Client.Pid, end.Token))));
                sent = counts.Sum();
                answers = [.. people.SelectMany(player => player.Answers).Order()];
                if (server.HasEnded) throw new InvalidOperationException("The back end has died");
            }
            var log = Path.Combine(folder, "backend.log");
            var failures = File.Exists(log) ? File.ReadLines(log).Where(line => line.Contains(" Error ")).ToArray() : [];
            Console.WriteLine($"{sent} messages; the others' {answers.Length} throws were answered in {answers[answers.Length / 2]:0.0} ms, the slowest in {answers[^1]:0.0}; {failures.Length} failures");
            foreach (var failure in failures.Take(5)) Console.WriteLine(failure);
            using var database = new Database(Path.Combine(folder, "backend.db"));
            var poorer = database.Query("SELECT count(*) FROM players WHERE coins < 0", row => row.GetInt64(0))[0];
            return failures.Length == 0 && answers.Length > 0 && poorer == 0 ? 0 : 1;
        }
        finally { Directory.Delete(folder, true); }
    }

    private static async Task<long> Disturb(string address, Random random, string victim, CancellationToken end)
    {
        var sent = 0L;
        while (!end.IsCancellationRequested)
        {
            // Comes as somebody new whenever the last one was shown the door.
            var player = await TablesPlayer.Enter(address);
            player.Client.IsIdle = true;
            player.Client.Join(RuleType.BOLT, (GameType)random.Next(1, 4), 100);
            var nonsense = new Nonsense(random, player.Client.Pid, victim, "room");
            while (!end.IsCancellationRequested && player.IsConnected && random.Next(5000) > 0)
            {
                var text = nonsense.Next();
                // Who leaves the table disturbs nobody there.
                if (text.StartsWith("""{"MI":"cl""") && random.Next(100) > 0) continue;
                await player.Send(text);
                sent++;
            }
            player.Cut();
        }
        return sent;
    }
}
