using System.Runtime.CompilerServices;
using Duzu.Backend;
using Engine.Testing;

namespace Duzu.EndToEnd;

public sealed class PreviewTests : IDisposable
{
    private readonly string data_ = Directory.CreateTempSubdirectory("duzu").FullName;

    private static string Pictures([CallerFilePath] string file = "") => Directory.CreateDirectory(Path.GetFullPath(Path.Combine(file, "../../../artifacts/end-to-end"))).FullName;

    public void Dispose() => Directory.Delete(data_, true);

    [WindowFact]
    public void A_thing_is_seen_in_play_before_it_is_bought()
    {
        using var game = new WindowDriver(Path.Combine(AppContext.BaseDirectory, "Duzu.dll"), "Duzu", new Dictionary<string, string>
        {
            ["DUZU_DATA"] = Path.Combine(data_, "player"), ["DUZU_BACKEND_DATA"] = Path.Combine(data_, "backend"),
            ["DUZU_SERVER"] = $"http://127.0.0.1:{BackendHost.FreePort()}", ["DUZU_CPU"] = "1",
        }, 720, 1280);
        game.Tap("LanguageCard", "English");
        game.Tap("FTUEOverlay");
        game.Tap("inventory");
        game.Tap("Search");
        game.Type("volcano");
        game.Until(seen => seen.Count(sight => sight.Is("Cell")) == 1, "the one die that is looked for");
        game.Tap("Cell");
        game.Until(seen => seen.Any(sight => sight.Is("LeftArrow")), "the die on its turntable");
        Thread.Sleep(600);
        game.SavePicture(Path.Combine(Pictures(), "preview-die.png"));
        game.Press("Right");
        game.Until(seen => seen.Any(sight => sight.Text == "Treasure chest" && !sight.Is("Title")), "the next one");
        Thread.Sleep(2200);
        game.SavePicture(Path.Combine(Pictures(), "preview-next.png"));
        game.Tap("CloseButton");
        Assert.Equal(0, game.Close());
    }
}
