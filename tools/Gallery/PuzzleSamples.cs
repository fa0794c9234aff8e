using System.IO.Compression;
using Duzu;
using Engine;

namespace Gallery;

/// <summary>Puzzles of which the third is in play, with the pictures that ship in the back end.</summary>
internal abstract class PuzzleSample(string view) : ISample
{
    private const string Name = "puzzle-wayfarers";

    public string View => "Popups/Lobby/Puzzle/" + view;

    protected static void Take(int whole = 2)
    {
        SamplePlayer.SignIn();
        ToolTipFtueHandler.MarkTooltipComplete(PuzzlePopup.TapHint);
        Vantor.VantorController.Instance.Init(new TKVantorBridge());
        if (Sources.Root.Length > 0)
        {
            var zip = new MemoryStream();
            ZipFile.CreateFromDirectory(Path.Combine(Sources.Root, "src/Backend/Puzzle/Puzzles", Name), zip);
            DownloadManager.Bundles.Store(Name, 1, zip.ToArray());
        }
        PuzzleController.Instance.Take(new()
        {
            id = "1", bundle = Name, version = 1, changesIn = 6L * 86_400_000, games = 8, tokens = 7, reward = JSONNode.Parse("""{ "coins": 1000, "assets": { "reward": { "board": { "id": ["5"] } } } }"""),
            pages = [.. new[] { "lake", "balloons", "market", "hut", "reef", "moon" }.Select((id, page) => new PuzzlePage
            {
                id = id, rows = page < 2 ? 3 : 4, columns = page < 2 ? 3 : 4, costs = [.. Enumerable.Range(0, page < 2 ? 9 : 16).Select(i => 1 + (i + page) % 3)],
                revealed = [.. Enumerable.Range(0, page < 2 ? 9 : 16).Select(i => page < whole || page == whole && i % 5 < 2)], hasCollected = page < whole,
                reward = JSONNode.Parse("""{ "cash": 5, "chests": { "reward": { "SILVER": { "count": 1 } } } }"""),
            })],
        });
    }

    public virtual void Fill(SceneObject view)
    {
        Take();
        foreach (var popup in view.GetComponents<PopupBase>().OfType<IPopupEnable>()) popup.OnPopupEnable();
    }
}

internal sealed class PuzzleBoardSample() : PuzzleSample("PuzzlePopup");

internal sealed class PuzzleIntroSample() : PuzzleSample("PuzzleIntroPopup");

internal sealed class PuzzlePictureSample() : PuzzleSample("PuzzleCompletedPopup")
{
    public override void Fill(SceneObject view)
    {
        Take();
        view.GetComponent<PuzzleCompletedPopup>()!.Init(PuzzleController.Instance.Event.pages[0]);
        base.Fill(view);
    }
}
