using System.Numerics;
using Engine;
using Engine.Testing;

namespace Gallery;

/// <summary>Shows all views, or those of a folder, one after another.</summary>
public static class EachView
{
    public static void Prepare()
    {
        ComponentTypes.Register(typeof(Duzu.Startup).Assembly);
        // Looking at a view never touches what a player has stored.
        AppFolder.Path = Path.Combine(Path.GetTempPath(), "DuzuGallery");
        Sources.Use();
        // A view may be looked at before its class is written.
        Views.Unwritten = Log.Exception;
    }

    /// <param name="views">The beginning of their paths.</param>
    public static IEnumerable<(TestStage Stage, string Name, SceneObject View)> Show(Vector2 window, string views)
    {
        foreach (var name in Resources.List("", ".xml").Where(v => v.StartsWith(views, StringComparison.Ordinal) && IsOfGame(v)))
        {
            using var stage = NewStage(window);
            SceneObject? view = null;
            Log.Guard(() => view = Samples.Show(name));
            if (view.Exists()) yield return (stage, name, view);
        }
    }

    /// <summary>The gallery's own pages aren't; what it shows once more, with other data, is.</summary>
    private static bool IsOfGame(string view) => view != "Styles" && (!view.StartsWith("Gallery/") || view.StartsWith("Gallery/More/"));

    public static TestStage NewStage(Vector2 window)
    {
        var stage = new TestStage(Stage.CanvasWidth * window.Y / window.X);
        stage.Stage.WidthFor = CanvasScaleController.ReferenceWidth;
        stage.Stage.Fit(window);
        return stage;
    }

    public static void Picture(Vector2 window, string views, string folder, double seconds)
    {
        Directory.CreateDirectory(folder);
        foreach (var (stage, name, _) in Show(window, views))
        {
            stage.Advance(seconds);
            stage.SavePicture(Path.Combine(folder, Path.GetFileName(name) + ".png"), (int)window.X);
        }
    }
}
