using System.Diagnostics;
using Duzu.Tests;

namespace Duzu.EndToEnd;

/// <summary>Plays the real program in real windows, with players and a back end of its own. The pictures are in artifacts/end-to-end.</summary>
/// <param name="pictures">The beginning of the names of all pictures.</param>
/// <param name="speed">How much faster than life it runs.</param>
/// <param name="startsBackend">The game starts the back end, as it does for players.</param>
public abstract class RealGame(string pictures = "", int speed = 1, bool startsBackend = true) : IDisposable
{
    protected readonly string server_ = $"http://127.0.0.1:{Ports.Take()}";
    protected readonly string data_ = Directory.CreateTempSubdirectory("duzu").FullName;

    protected string BackendData => Path.Combine(data_, "backend");

    private static string Pictures([CallerFilePath] string file = "") =>
        Directory.CreateDirectory(Path.GetFullPath(Path.Combine(file, "../../../artifacts/end-to-end"))).FullName;

    public virtual void Dispose() => Folders.Remove(data_);

    /// <param name="settings">More environment variables for this window's program.</param>
    protected WindowDriver Start(int width = 640, int height = 1138, string player = "player", Dictionary<string, string>? settings = null)
    {
        var content = Directory.CreateDirectory(Path.Combine(BackendData, "content")).FullName;
        // New players are in the lobby at once, without a first game.
        foreach (var (name, json) in QuietDays.Content.Append(("firstGames", """{ "games": [] }""")))
            // What a test has published stays.
            if (!File.Exists(Path.Combine(content, $"{name}.json"))) File.WriteAllText(Path.Combine(content, $"{name}.json"), json);
        settings ??= [];
        foreach (var (name, value) in new[]
        {
            ("DUZU_DATA", Path.Combine(data_, player)), ("DUZU_BACKEND_DATA", BackendData), ("DUZU_SERVER", server_),
            ("DUZU_SPEED", $"{speed}"), ("DUZU_CPU", "1"),
        })
            settings[name] = value;
        if (!startsBackend) settings["DUZU_NO_BACKEND"] = "1";
        return new(BuiltGame.Path, "Duzu", settings, width, height);
    }

    /// <param name="wait">Milliseconds to wait first: what the picture is to show may not be painted yet.</param>
    protected void Picture(WindowDriver game, string name, int wait = 500)
    {
        Thread.Sleep(wait);
        game.SavePicture(Path.Combine(Pictures(), $"{pictures}{name}.png"));
    }

    /// <summary>Takes what there is to take, and closes what has opened, until the window shows something that takes taps.</summary>
    /// <param name="entry">The entry of the lobby that leads back there when one thing too many was closed.</param>
    protected static void CloseUntil(WindowDriver game, string ids, string entry = "") => game.Until(seen =>
    {
        if (seen.Any(sight => sight.Is(ids) && sight.TakesTaps)) return true;
        if (entry.Length > 0 && seen.FirstOrDefault(sight => sight.Is(entry) && sight.TakesTaps) is { } way) game.Tap(way.Place);
        else TapWayOut(game, seen);
        return false;
    }, ids);

    /// <summary>Lets each visit to the lobby show two things by itself, instead of one.</summary>
    protected void TellAllAtOnce() => File.WriteAllText(
        Path.Combine(Directory.CreateDirectory(Path.Combine(BackendData, "content")).FullName, "login.json"),
        QuietDays.Shipped("login").Replace("\"maxPopUpLobby\": 1", "\"maxPopUpLobby\": 2"));

    /// <summary>Lets tables wait longer for people: on a busy machine the computer may else take the seat before the second window comes.</summary>
    protected void LeaveSeatsToPeople() => File.WriteAllText(
        Path.Combine(Directory.CreateDirectory(Path.Combine(BackendData, "content")).FullName, "games.json"),
        QuietDays.Shipped("games").Replace("\"WaitForPeople\": 3000", "\"WaitForPeople\": 30000"));

    /// <summary>
    /// Newcomers begin online games from the lobby, together. It can stand before they are signed in: then it knows no bets yet. A join
    /// that comes to nothing is tried again.
    /// </summary>
    protected static void PlayOnline(params WindowDriver[] games) => games[0].Until(_ => games.Count(game =>
    {
        var seen = game.Look();
        if (seen.Any(sight => sight.Is("DiceRef"))) return true;
        if (!seen.Any(sight => sight.Is("OnlineBet"))) TapWayOut(game, seen);
        else if (seen.FirstOrDefault(sight => sight.TakesTaps && sight.Is("OnlineButton")) is { } way) game.Tap(way.Place);
        return false;
    }) == games.Length, "a table");

    /// <summary>Opens a link as another program would: it reaches the window that is there.</summary>
    protected void Follow(string link, string player)
    {
        var start = new ProcessStartInfo("dotnet", [BuiltGame.Path, link]);
        (start.Environment["DUZU_DATA"], start.Environment["DUZU_SERVER"], start.Environment["DUZU_NO_BACKEND"]) = (Path.Combine(data_, player), server_, "1");
        Process.Start(start)!.WaitForExit();
    }

    /// <summary>Opens an entry of the lobby until the window shows what is inside; something else may open first.</summary>
    protected static void Open(WindowDriver game, string entry, string inside) => game.Until(seen =>
    {
        if (seen.Any(sight => sight.Is(inside))) return true;
        if (seen.LastOrDefault(sight => sight.Is(entry) && sight.TakesTaps) is { } way) game.Tap(way.Place);
        else TapWayOut(game, seen);
        Thread.Sleep(700);
        return false;
    }, inside);

    protected static void TapWayOut(WindowDriver game, IReadOnlyList<Sight> seen)
    {
        if (seen.LastOrDefault(sight => sight.TakesTaps
            && (sight.Is("CollectButton") || sight.Is("CollectBtn") || sight.Is("claimButton") || sight.Is("CloseButton") || sight.Is("BackButton")
                || sight.Is("CloseBtn") || sight.Is("BackBtn") || sight.Is("backBtn") || sight.Is("EventButton") || sight.Text is "OK" or "Continue")) is { } button)
            game.Tap(button.Place);
        Thread.Sleep(300);
    }
}
