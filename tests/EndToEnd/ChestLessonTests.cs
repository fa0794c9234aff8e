/*
 * Plays the lesson on opening a first chest three times, in windows of different sizes and in two
 * languages. Each round lets a new player reach the lobby, closes the window, writes a chest into
 * the back end's database and starts again under the same name. The rounds share one database, so
 * the chest goes only to players who have won none.
 */
using Duzu.Backend.Chests;
using Duzu.Backend.Players;
using Duzu.Tests;

namespace Duzu.EndToEnd;

public sealed class ChestLessonTests() : RealGame("chest-lesson-")
{
    /// <summary>Gives the player a chest, as after a first game.</summary>
    private void WinTheFirst()
    {
        using var database = new Database(Path.Combine(BackendData, "backend.db"));
        var states = new PlayerStates(database);
        foreach (var pid in database.Query("SELECT pid FROM players", row => row.GetString(0)))
        {
            var state = states.Read<ChestsState>(pid);
            // Players of earlier rounds are still in the table; skipping them leaves their slots
            // as their round left them.
            if (state.won > 0) continue;
            (state.slots, state.won) = ([new() { type = "STARTER", number = 1 }], 1);
            database.Change(() => states.Save(state));
        }
    }

    [WindowFact]
    public void Newcomers_are_shown_how_the_first_chest_is_opened()
    {
        File.WriteAllText(Path.Combine(Directory.CreateDirectory(Path.Combine(BackendData, "content")).FullName, "chests.json"), QuietDays.Shipped("chests"));
        Learn("upright", 720, 1280, "English");
        Learn("broad", 1280, 800, "English");
        Learn("arabic", 640, 1138, "العربية");
    }

    private void Learn(string name, int width, int height, string language)
    {
        using (var first = Start(width, height, name))
        {
            first.Tap("LanguageCard", language);
            first.Until(seen => seen.Any(sight => sight.Is("OnlineButton")), "the lobby");
            Assert.Equal(0, first.Close());
        }
        WinTheFirst();
        using var game = Start(width, height, name);
        // Newcomers are shown where to play first, and not at the same time.
        game.Tap("FTUEOverlay");
        // These names only label pictures and waits. What is checked is that an explanation with a
        // place to tap comes three times.
        foreach (var step in new[] { "slot", "unlock", "cash" })
        {
            game.Until(seen => seen.Any(sight => sight.Is("Explanation")) && seen.Any(sight => sight.Is("Place")), step);
            Picture(game, $"{name}-{step}");
            // Read before the tap, since only a changed or vanished text shows that the lesson has
            // moved on.
            var said = game.Read("Explanation");
            game.Tap("Place");
            // The next may follow at once.
            game.Until(seen => !seen.Any(sight => sight.Is("Explanation") && sight.Text == said), $"{step} done");
        }
        game.Tap("GenericPopUp/PrimaryButton");
        game.Tap("CollectButton");
        Assert.Equal(0, game.Close());
    }
}
