using System.Diagnostics;
using Duzu.Backend;
using Duzu.EndToEnd;
using Engine.Testing;

/// <summary>Plays the real program in its window, and tells how long a player waits and what memory twenty games leave behind.</summary>
internal static class Road
{
    private static readonly string data_ = Directory.CreateTempSubdirectory("duzu-road").FullName;
    private static readonly string server_ = $"http://127.0.0.1:{BackendHost.FreePort()}";

    public static int Run(string[] arguments)
    {
        if (WindowDriver.Missing is { } missing)
        {
            Console.WriteLine($"This machine lacks {missing}");
            return 1;
        }
        if (arguments is ["games", .. var rest]) PlayGames(rest.Length > 0 ? int.Parse(rest[0]) : 20);
        else Times();
        return 0;
    }

    private static WindowDriver Start(int speed) => new(Path.Combine(AppContext.BaseDirectory, "Duzu.dll"), "Duzu", new Dictionary<string, string>
    {
        ["DUZU_DATA"] = Path.Combine(data_, "player"), ["DUZU_BACKEND_DATA"] = Path.Combine(data_, "backend"), ["DUZU_SERVER"] = server_, ["DUZU_SPEED"] = $"{speed}",
    });

    private static void PlayGames(int games)
    {
        using var game = Start(speed: 16);
        game.Tap("LanguageCard", "English");
        game.Tap("OnlineButton");
        game.Tap("StartButton");
        for (var played = 1; ; played++)
        {
            new Hand(game).PlayToTheEnd(300);
            var (objects, process) = game.Memory();
            Console.WriteLine($"{played,3} games: {objects,6:0.0} MB of objects, {process,5:0} MB in all");
            if (played == games) return;
            game.Tap("NextBtn");
            game.Until(seen => !seen.Any(s => s.Is("ResultPopUp/HeaderText/Text")), "the next game");
        }
    }

    private static void Times()
    {
        using (var first = Start(1)) first.Tap("LanguageCard", "English");
    }
}
