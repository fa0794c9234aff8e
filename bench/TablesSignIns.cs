/*
 * Measures how many sign-ins a second a fresh back end manages, and how long one player's friend
 * list takes meanwhile. Run creates 500 accounts, then 64 SignIn loops and a single Look loop run
 * until one shared deadline. After the warm-up it notes the counters, and when the loops have
 * ended it reports only what was added since.
 */
using System.Diagnostics;

/// <summary>As many people as possible sign in at once; somebody in the lobby looks at their friends meanwhile.</summary>
public static class TablesSignIns
{
    private const int People = 500, AtOnce = 64;
    /// <summary>Seconds that don't count: a back end that has just started still compiles what it runs.</summary>
    private const int WarmUp = 8;

    public static async Task<int> Run(int seconds)
    {
        var folder = Directory.CreateTempSubdirectory("duzu-load").FullName;
        try
        {
            await using var server = await ServerProcess.Start(folder);
            async Task<(string Pid, string Token)> Come()
            {
                var user = Engine.JSONNode.Parse((await TablesPlayer.Ask(server.Address, "/user/new_v2"))["payload"].Text)["user"];
                return (user["pid"].Text, user["access_token"].Text);
            }
            // Wait reads the body without parsing it, so the time covers the complete answer but
            // little work on this side.
            async Task<double> Ask(string path, (string Pid, string Token) player)
            {
                var clock = Stopwatch.StartNew();
                await TablesPlayer.Wait(server.Address, path, ("pid", player.Pid), ("access_token", player.Token));
                return clock.Elapsed.TotalMilliseconds;
            }
            var people = new (string Pid, string Token)[People];
            await Parallel.ForAsync(0, People, new ParallelOptions { MaxDegreeOfParallelism = 16 }, async (i, _) => people[i] = await Come());

            // Only Look appends to the list, so adding needs no lock; 64 loops raise the counter,
            // hence Interlocked.
            var (end, signedIn, looks) = (Stopwatch.StartNew(), 0, new List<double>());
            // Asked only between requests, so the last ones may end after the deadline; the
            // measuring clock therefore runs until all loops are done.
            bool GoesOn() => end.Elapsed.TotalSeconds < WarmUp + seconds;
            async Task SignIn()
            {
                while (GoesOn())
                {
                    var who = people[Random.Shared.Next(People)];
                    await Ask($"/user/{who.Pid}/get_v2", who);
                    Interlocked.Increment(ref signedIn);
                }
            }
            async Task Look()
            {
                for (; GoesOn(); await Task.Delay(20)) looks.Add(await Ask("/user/vantor/extendedDelta", people[0]));
            }
            var all = Task.WhenAll([Look(), .. Enumerable.Range(0, AtOnce).Select(_ => Task.Run(SignIn))]);
            await Task.Delay(WarmUp * 1000);
            var (clock, alreadyIn, alreadyLooked, before, own) =
                (Stopwatch.StartNew(), signedIn, looks.Count, server.ProcessorTime, Environment.CpuUsage.TotalTime);
            await all;
            var (count, processor) = (signedIn - alreadyIn, server.ProcessorTime - before);
            // For example, 6000 sign-ins in 20 s with 30 s of processor time print 300 a second,
            // 5.0 ms for each and 1.5 processors.
            Console.WriteLine($"{count / clock.Elapsed.TotalSeconds:0} sign-ins a second, {processor.TotalMilliseconds / count:0.0} ms of a processor for each, "
                + $"{processor / clock.Elapsed:0.0} processors; who asks: {(Environment.CpuUsage.TotalTime - own) / clock.Elapsed:0.0}");
            TablesLoad.Report("friend lists", looks.Skip(alreadyLooked));
            return 0;
        }
        finally { Directory.Delete(folder, true); }
    }
}
