using System.Diagnostics;
using Duzu.EndToEnd;

/// <summary>Plays the real program in its window, and tells how long a player waits and what memory many games leave behind.</summary>
internal static class Road
{
    private static readonly string data_ = Directory.CreateTempSubdirectory("duzu-road").FullName;
    private static readonly string server_ = $"http://127.0.0.1:{Ports.Take()}";

    public static int Run(string[] arguments)
    {
        if (WindowDriver.Missing is { } missing)
        {
            Console.WriteLine($"This machine lacks {missing}");
            return 1;
        }
        // New players are in the lobby at once, without a first game.
        var content = Directory.CreateDirectory(Path.Combine(data_, "backend", "content")).FullName;
        File.WriteAllText(Path.Combine(content, "firstGames.json"), """{ "games": [] }""");
        if (arguments is ["games", .. var rest]) PlayGames(rest.Length > 0 ? int.Parse(rest[0]) : 20);
        else if (arguments is ["sizes", .. var many]) ChangeSizes(many.Length > 0 ? int.Parse(many[0]) : 300);
        else if (arguments is ["rest"]) Rest();
        else if (arguments is ["popups", .. var popups]) OpenPopups(popups.Length > 0 ? int.Parse(popups[0]) : 100);
        else MeasureWaits(5);
        Directory.Delete(data_, true);
        return 0;
    }

    private static WindowDriver Start(int speed, int width = 640, int height = 1138) => new(BuiltGame.Path, "Duzu", new Dictionary<string, string>
    {
        ["DUZU_DATA"] = Path.Combine(data_, "player"), ["DUZU_BACKEND_DATA"] = Path.Combine(data_, "backend"), ["DUZU_SERVER"] = server_,
        ["DUZU_SPEED"] = $"{speed}",
    }, width, height);

    /// <summary>Gives the window many sizes, and tells what memory that takes. The window rests in each size, to be drawn for it.</summary>
    private static void ChangeSizes(int sizes)
    {
        const int width = 1600, height = 1000;
        var random = new Random(1);
        using var game = Start(1, width, height);
        game.Tap("LanguageCard", "English");
        game.Tap(text: "No, thanks");
        game.Until(seen => seen.Any(s => s is { TakesTaps: true } && s.Is("OnlineButton")), "the lobby");
        for (var i = 0; i <= sizes; i++)
        {
            if (i % 50 == 0) Console.WriteLine($"{i,3} sizes: {game.Size,5:0} MB");
            game.Resize(random.Next(400, width), random.Next(600, height));
            Thread.Sleep(200);
        }
    }

    /// <summary>What the processor does while the game waits for its player, and draws by itself.</summary>
    private static void Rest()
    {
        using var game = Start(1, 1920, 1080);
        void Measure(string what)
        {
            // Until it has come to rest.
            Thread.Sleep(45_000);
            var (clock, before) = (Stopwatch.StartNew(), game.Work);
            Thread.Sleep(10_000);
            Console.WriteLine($"{(game.Work - before) / clock.Elapsed * 100,5:0.0} % of a core: {what}");
        }
        game.Tap("LanguageCard", "English");
        game.Tap(text: "No, thanks");
        game.Tap("FTUEOverlay");
        Measure("the lobby");
        game.Tap("reward_hub");
        game.Tap("piggy_bank");
        Measure("the piggy bank");
        game.Press("Escape");
        game.Until(seen => seen.Any(sight => sight is { TakesTaps: true } && sight.Is("piggy_bank")), "the gifts");
        game.Press("Escape");
        game.Tap("ComputerButton");
        game.Tap("StartButton");
        new Hand(game).WaitForDie();
        Measure("a board that waits for its player");
    }

    private static void OpenPopups(int popups)
    {
        bool Stands(IReadOnlyList<Sight> seen) => seen.Any(sight => sight is { TakesTaps: true } && sight.Is("OnlineButton"));
        using var game = Start(1);
        game.Tap("LanguageCard", "English");
        game.Tap(text: "No, thanks");
        // Newcomers are shown where to begin.
        game.Tap("FTUEOverlay");
        var ways = game.Look().Where(sight => sight.TakesTaps
            && (sight.Path.Contains("/Events/") || sight.Path.Contains("/Footer/") || sight.Path.Contains("/Head/")) && !sight.Is("Home")).ToArray();
        // Every place twice before the first look: pictures and texts are loaded then.
        for (var opened = 1 - ways.Length * 2; opened <= popups; opened++)
        {
            if (opened >= 0 && opened % 20 == 0)
                Console.WriteLine($"{opened,3} popups: {game.Memory().Objects,6:0.0} MB of objects, {game.Size,5:0} MB in all");
            game.Tap(ways[(opened + ways.Length * 2) % ways.Length].Place);
            game.Until(seen => !Stands(seen), "a popup");
            Thread.Sleep(500);
            game.Until(seen =>
            {
                if (Stands(seen)) return true;
                game.Press("Escape");
                Thread.Sleep(400);
                return false;
            }, "the lobby");
        }
    }

    private static void PlayGames(int games)
    {
        using var game = Start(speed: 16);
        game.Tap("LanguageCard", "English");
        game.Until(seen =>
        {
            // At this pace the game gives up before a busy machine has started the back end, and asks its player to try again. Newcomers
            // are asked what may be learned from them, and their guide may swallow a tap.
            if (seen.LastOrDefault(sight => sight.TakesTaps && (sight.Is("OnlineButton") || sight.Text is "OK" or "No, thanks")) is not { } way)
                return seen.Any(sight => sight.Is("DiceRef"));
            game.Tap(way.Place);
            Thread.Sleep(500);
            return false;
        }, "a table", 120);
        for (var played = 1; ; played++)
        {
            var hand = new Hand(game);
            hand.PlayToTheEnd(300);
            var (objects, process) = game.Memory();
            Console.WriteLine($"{played,3} games: {objects,6:0.0} MB of objects, {process,5:0} MB in all");
            if (played == games) return;
            hand.LeaveBy("NextBtn");
        }
    }

    /// <summary>Tells how long a player waits, at the game's own speed. Each start has to start a back end, too, as for somebody who plays alone.</summary>
    private static void MeasureWaits(int times)
    {
        var waits = new Dictionary<string, List<double>>();
        void Note(string what, TimeSpan wait) => (waits.TryGetValue(what, out var known) ? known : waits[what] = []).Add(wait.TotalMilliseconds);
        // A newcomer chooses a language and is led to a first game.
        PlayGames(1);
        for (var i = 0; i < times; i++)
        {
            using var game = Start(1);
            Note("from the start of the program to its first picture", game.FirstPicture.Age);
            var (lobby, processor) = game.When("OnlineButton", takesTaps: true);
            Note("from the start of the program to the lobby", lobby);
            Note("of the processor until then", processor);

            game.Tap("ComputerButton");
            game.Tap("StartButton");
            var tapped = game.Age;
            Note("from the tap on Start to the board", game.When("BoardTiles/Cell").Age - tapped);

            var hand = new Hand(game);
            hand.WaitForDie();
            hand.Roll(1);
            var clock = Stopwatch.StartNew();
            game.Until(seen => !seen.Any(s => s.Art == "Art/hand-pointer"), "the die in the air");
            Note("from the tap on the die to its roll", clock.Elapsed);
            game.Close();
            SpinWait.SpinUntil(() => !IsServed(), 15_000);
        }
        foreach (var (what, all) in waits) Console.WriteLine($"{all.Order().ElementAt(all.Count / 2),6:0} ms {what}");
    }

    private static bool IsServed()
    {
        try
        {
            using var http = new HttpClient();
            return http.GetStringAsync(server_ + "/alive").Result == "yes";
        }
        catch (AggregateException) { return false; }
    }
}
