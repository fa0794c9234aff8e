/*
 * Starts the built program on a virtual screen and checks how it opens, ends and remembers its
 * window's size. WindowFactAttribute decides when the attribute is made whether a test is skipped,
 * by an environment variable and by what the machine lacks. The tests run without a back end, each
 * in a data folder of its own that is removed at the end.
 */
namespace Duzu.EndToEnd;

/// <summary>A test that plays the real program; left out, with the reason, beside other tests and where there is no virtual screen.</summary>
public class WindowFactAttribute : FactAttribute
{
    // Beside other tests a game is played too slowly to say anything.
    public WindowFactAttribute() => Skip = Environment.GetEnvironmentVariable("DUZU_WINDOW_TESTS") != "1"
        ? "Played by itself: DUZU_WINDOW_TESTS=1 dotnet test tests/EndToEnd"
        : WindowDriver.Missing is { } missing ? $"This machine lacks {missing}" : null;
}

public sealed class WindowTests
{
    [WindowFact]
    public void The_program_opens_its_window_shows_a_picture_and_ends_when_it_is_closed() => ShowAndEnd(game => game.Close());

    [WindowFact]
    public void An_interrupted_program_saves_and_ends_as_if_it_were_closed() => ShowAndEnd(game => game.Interrupt());

    [WindowFact]
    public void On_a_broad_screen_the_window_opens_broad_and_later_as_the_player_left_it()
    {
        // Both starts share this folder, which is what can carry the size from one to the other.
        var data = Directory.CreateTempSubdirectory("duzu").FullName;
        try
        {
            using (var game = Start(data, 1920, 1080, fills: false))
            {
                // That is about 87 % of the screen in both directions.
                Assert.Equal("1670x939", game.WindowSize);
                game.Resize(900, 600);
                game.Close();
            }
            using var again = Start(data, 1920, 1080, fills: false);
            Assert.Equal("900x600", again.WindowSize);
        }
        finally { Folders.Remove(data); }
    }

    private static WindowDriver Start(string data, int width = 640, int height = 1138, bool fills = true) => new(BuiltGame.Path, "Duzu",
        new Dictionary<string, string> { ["DUZU_NO_BACKEND"] = "1", ["DUZU_DATA"] = data }, width, height, fills);

    /// <summary>
    /// Takes the way of ending as a function that returns the exit code. The log is read only after
    /// it, as the line looked for is written on quitting.
    /// </summary>
    private static void ShowAndEnd(Func<WindowDriver, int> end)
    {
        var data = Directory.CreateTempSubdirectory("duzu").FullName;
        try
        {
            using var game = Start(data);
            // Take stops the count at 1000 colours; an empty or plain window has far fewer.
            game.UntilPicture(picture => picture.Pixels.Distinct().Take(1000).Count() == 1000, "a picture of many colours");
            Assert.Equal(0, end(game));
            Assert.Contains("Application quitting", File.ReadAllText(Path.Combine(data, "logs", "client.log")));
        }
        finally { Folders.Remove(data); }
    }
}
