/// <summary>
/// "dotnet run -c Release --project bench -- lobby [40] [720x1280]": the lobby with that many entries while everything in it moves, drawn
/// on the processor.
/// </summary>
public static class LobbyFrames
{
    [MethodImpl(MethodImplOptions.AggressiveOptimization)]
    public static int Run(int entries, string size)
    {
        var places = new[]
        {
            LobbyPlace.Event, LobbyPlace.Season, LobbyPlace.Event, LobbyPlace.Top, LobbyPlace.Row, LobbyPlace.Footer, LobbyPlace.Footer,
            LobbyPlace.Footer, LobbyPlace.Event,
        };
        LobbyEntry[] all = [.. Enumerable.Range(0, entries).Select(i => new LobbyEntry
        {
            Name = $"entry{i}", Place = places[i % places.Length], FeatureSprite = "Art/lantern",
            View = places[i % places.Length] == LobbyPlace.Row ? "Widgets/ChestSlots" : "", TitleText = "ALL_EVENTS_TOKEN",
            Badge = () => i % 4, OnCardClick = () => { },
            SecondsLeft = () => 90_000 + 60 * i - (long)Clock.Time,
            GetCardProgress = i == 1 ? () => new((int)(Clock.Time * 100) % 100, 100) { Next = 8 } : null,
        })];
        using var screen = new DrawnScreen(size, () => LobbyEntries.All = all);

        for (var i = 0; i < 300; i++) screen.Draw();
        // What the processor worked is the same however busy the machine is.
        var before = Work();
        var costs = Enumerable.Range(0, 1200).Select(_ => screen.Draw()).Order().ToArray();
        Console.WriteLine($"{entries} entries at {size}: {(Work() - before) / costs.Length:0.00} ms of work a frame; "
            + $"half of them took less than {costs[600]:0.00} ms, 99 of 100 less than {costs[1188]:0.0}");
        return 0;
    }

    /// <summary>Milliseconds that this thread has worked.</summary>
    private static double Work() => long.Parse(File.ReadAllText("/proc/thread-self/schedstat").Split(' ')[0]) / 1e6;
}
