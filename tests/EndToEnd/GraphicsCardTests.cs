/*
 * Checks that the game survives a graphics card that fails while it runs. CardFact compiles a C
 * library that is put in the place of OpenGL, and skips the test where that can't be done. The
 * test starts the game with this library, waits for a light card on the screen, creates the file
 * that sets off the failure, and taps until the card turns dark. The light picture must come
 * first, or the dark one would prove nothing.
 */
using System.Diagnostics;
using System.Numerics;

namespace Duzu.EndToEnd;

public sealed class GraphicsCardTests : IDisposable
{
    /// <summary>
    /// Static, because the attribute needs the library before there is an instance of the test
    /// class.
    /// </summary>
    private static readonly string folder_ = Directory.CreateTempSubdirectory("duzu").FullName;
    private static readonly string card_ = Path.Combine(folder_, "card.so");

    /// <summary>A test with a graphics card that fails; left out where none can be made.</summary>
    private sealed class CardFactAttribute : WindowFactAttribute
    {
        /// <summary>
        /// A reason to skip that the base attribute has already set is kept, and then nothing is
        /// compiled.
        /// </summary>
        public CardFactAttribute() => Skip ??= MakeCard() ? null : "This machine lacks a C compiler or OpenGL";

        private static bool MakeCard()
        {
            // The attribute can be constructed more than once; the library is built only the first
            // time.
            if (File.Exists(card_)) return true;
            try
            {
                using var compiler = Process.Start("cc",
                    ["-shared", "-fPIC", "-o", card_, Path.Combine(AppContext.BaseDirectory, "FailingCard.c"), "-Wl,--no-as-needed", "-l:libGL.so.1", "-ldl"]);
                // The exit code may only be read after the process has ended, so a compiler that
                // takes over 30 seconds counts as a failure before it is asked.
                return compiler.WaitForExit(30_000) && compiler.ExitCode == 0;
            }
            catch (System.ComponentModel.Win32Exception) { return false; }
        }
    }

    public void Dispose() => Folders.Remove(folder_);

    [CardFact]
    public void The_game_goes_on_when_the_graphics_card_gives_up()
    {
        var failure = Path.Combine(folder_, "failure");
        using var game = new WindowDriver(BuiltGame.Path, "Duzu", new Dictionary<string, string>
        {
            // Nobody answers there, also while somebody plays on this machine.
            ["DUZU_SERVER"] = "http://127.0.0.1:9", ["DUZU_NO_BACKEND"] = "1", ["DUZU_SPEED"] = "8", ["DUZU_DATA"] = Path.Combine(folder_, "player"),
            ["DUZU_GPU"] = "1", ["SDL_OPENGL_LIBRARY"] = card_, ["CARD_FAILS"] = failure,
        });
        game.Until(seen => seen.Any(s => s.Is("LanguageCard")), "the choice of a language");
        // Beside the letters.
        var card = game.Look().First(s => s.Is("LanguageCard")).Place + new Vector2(0, 40);
        // The gap between the two keeps a shade in the middle from counting as either: above 224
        // is light, below 128 is dark.
        const byte light = 0xE0, dark = 0x80;
        game.UntilPicture(picture => game.At(picture, card).Red > light, "a light card");
        // The game was given this path in CARD_FAILS, and the file's existence is the signal. It
        // stays empty and is closed at once.
        File.Create(failure).Dispose();
        // The press that finds the failure goes down with its window.
        game.UntilPicture(picture =>
        {
            if (game.At(picture, card).Red < dark) return true;
            game.Tap(card);
            return false;
        }, "what comes after it");
        Assert.Equal(0, game.Close());
    }
}
