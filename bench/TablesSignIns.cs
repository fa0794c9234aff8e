using System.Diagnostics;
using Duzu;

/// <summary>As many people as possible sign in at once; somebody in the lobby looks at their friends meanwhile.</summary>
public static class TablesSignIns
{
    private const int People = 500, AtOnce = 64;

    public static async Task<int> Run(int seconds)
    {
        var folder = Directory.CreateTempSubdirectory("duzu-load").FullName;
        try
        {
            await using var server = await ServerProcess.Start(folder);
            using var http = new HttpClient();
            async Task<(string Pid, string Token)> Come()
            {
                var user = Engine.JSONNode.Parse((await TablesPlayer.Ask(server.Address, "/user/new_v2"))["payload"].Text)["user"];
                return (user["pid"].Text, user["access_token"].Text);
            }
            async Task<double> Ask(string path, (string Pid, string Token) player)
            {
                var clock = Stopwatch.StartNew();
                using var answer = await http.SendAsync(RequestId.Post(server.Address + path, "", [new("pid", player.Pid), new("access_token", player.Token)]));
                await answer.EnsureSuccessStatusCode().Content.ReadAsByteArrayAsync();
                return clock.Elapsed.TotalMilliseconds;
            }
            var people = new (string Pid, string Token)[People];
            await Parallel.ForAsync(0, People, new ParallelOptions { MaxDegreeOfParallelism = 16 }, async (i, _) => people[i] = await Come());

            var (end, signedIn, looks, before) = (Stopwatch.StartNew(), 0, new List<double>(), server.ProcessorTime);
            bool GoesOn() => end.Elapsed.TotalSeconds < seconds;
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
            await Task.WhenAll([Look(), .. Enumerable.Range(0, AtOnce).Select(_ => Task.Run(SignIn))]);
            var processor = server.ProcessorTime - before;
            Console.WriteLine($"{signedIn / end.Elapsed.TotalSeconds:0} sign-ins a second, {processor.TotalMilliseconds / signedIn:0.0} ms of a processor for each, {processor / end.Elapsed:0.0} processors");
            TablesLoad.Report("friend lists", looks);
            return 0;
        }
        finally { Directory.Delete(folder, true); }
    }
}
