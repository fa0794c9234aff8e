/*
 * Flies a balloon race whose rules the test writes itself, and checks that its prize is paid a
 * single time. Publish puts the race into the back end's content folder, then a first window joins
 * it and scores by playing a whole game with Hand. That window is closed with the cup still
 * uncollected. A second one must offer the cup again, and Paid reads from the ledger what was
 * really given.
 */
namespace Duzu.EndToEnd;

public sealed class LiveGamesTests() : RealGame("live-games-", speed: 6)
{
    /// <summary>
    /// Began an hour ago and lasts 96 hours, so the race is open for the whole test on any day.
    /// </summary>
    private static readonly string when_ = Calendar.When(hoursAgo: 1, hours: 96, everyDays: 7);

    /// <summary>
    /// The content folder may not exist yet; creating it does no harm when it does.
    /// </summary>
    private void Publish(string name, string json) =>
        File.WriteAllText(Path.Combine(Directory.CreateDirectory(Path.Combine(BackendData, "content")).FullName, $"{name}.json"), json);

    /// <summary>
    /// Gives one "reason: coins" entry for each row, so a prize that was paid twice would appear
    /// twice and fail the comparison at the end.
    /// </summary>
    private string Paid()
    {
        using var database = new Database(Path.Combine(BackendData, "backend.db"));
        return string.Join(", ",
            database.Query("SELECT reason, coins FROM ledger WHERE reason LIKE 'minirace %'", row => $"{row.GetString(0)}: {row.GetInt64(1)}"));
    }

    /// <summary>Waits for a button. A new level may be celebrated first, or the store lie over it.</summary>
    private static void WaitFor(WindowDriver game, string button) => game.Until(seen =>
    {
        // The button that is awaited comes before all other cases, or the last one could close the
        // very window that holds it.
        if (seen.Any(sight => sight.Is(button))) return true;
        // A race that is over shows by itself how it has ended, and brings a chest.
        if (seen.LastOrDefault(sight => sight.TakesTaps && sight.Text == "Open") is { } chest) game.Tap(chest.Place);
        else if (seen.Any(sight => sight.Text.StartsWith("Race ", StringComparison.Ordinal))
            && !seen.Any(sight => sight.TakesTaps && (sight.Is("PlayButton") || sight.Is("CollectButton"))))
            Thread.Sleep(300);
        // Something else may have been told on this visit.
        else if (seen.Any(sight => sight.TakesTaps && sight.Is("OnlineButton")) && seen.LastOrDefault(sight => sight.Text == "Balloon race") is { } tile)
        {
            // The lobby is free but the race hasn't shown itself, so its tile is pressed.
            game.Tap(tile.Place);
            Thread.Sleep(1000);
        }
        else TapWayOut(game, seen);
        return false;
    }, button);

    [WindowFact]
    public void A_race_is_flown_by_playing_and_its_cup_is_paid_once_although_all_is_killed_before()
    {
        TellAllAtOnce();
        // The first level needs a single point, which one pawn brought home or a win is enough
        // for. The prizes differ, 31 and 32, so the ledger tells which level has paid.
        Publish("raceHills", """{ "bundle": "race-hills", "version": 1, "levels": [{ "target": 1, "rest": [100000, 100000], "prizes": [{ "coins": 31 }] },"""
            + """ { "target": 50, "rest": [100000, 100000], "prizes": [{ "coins": 32 }] }] }""");
        // With two dollar signs only {{when_}} is filled in, and the single braces stay as JSON.
        Publish("race", $$"""{ "when": {{when_}}, "games": 0, "racers": 4, "joinMinutes": 45, "points": { "home": 1, "win": 2 }, "computerNames": ["Clover", "Pepper", "Mochi", "Maple"],"""
            + $$""" "openPopupAfterDeltaProgress": 1000, "openPromoPopupAfterGames": 0, "order": ["raceHills"] }""");
        using (var game = Start(720, 1280))
        {
            game.Tap("LanguageCard", "English");
            // The first sign-in can be quicker than the back end's start, and then asks to go on.
            CloseUntil(game, "OnlineButton");
            // The tile is pressed again until the invitation opens, since a press can be lost
            // while the lobby is still settling.
            game.Until(seen =>
            {
                if (seen.Any(sight => sight.Is("startButton"))) return true;
                if (seen.LastOrDefault(sight => sight.Text == "Balloon race") is { } tile) game.Tap(tile.Place);
                Thread.Sleep(1000);
                return false;
            }, "the invitation");
            Picture(game, "invitation");
            game.Tap("startButton");
            game.Until(seen => seen.Any(sight => sight.Is("PlayButton")), "the race");
            Picture(game, "race", 1500);
            game.Tap("BackButton");
            var hand = new Hand(game);
            PlayOnline(game);
            hand.PlayToTheEnd();
            hand.LeaveBy("LobbyBtn");
            // Waits for the cup but doesn't take it: the block ends here and closes the window
            // with the prize still due.
            WaitFor(game, "collectBtn");
            Picture(game, "cup");
        }
        using (var game = Start(1280, 720))
        {
            WaitFor(game, "collectBtn");
            game.Tap("collectBtn");
            // The invitation to the next race comes after the cup has been taken, so the ledger is
            // read only when the payment is through.
            WaitFor(game, "startButton");
            Picture(game, "next");
        }
        Assert.Equal("minirace raceHills-level1_1: 31", Paid());
    }
}
