using System.Numerics;
using Engine.Testing;

namespace Gallery;

/// <summary>Shows all views, or those of a folder, one after another.</summary>
public static class EachView
{
    /// <param name="folder">The folder for what a player's device would store; null for the gallery's usual one.</param>
    public static void Prepare(string? folder = null)
    {
        ComponentTypes.Register(typeof(Duzu.Startup).Assembly);
        // Looking at a view never touches what a player has stored.
        AppFolder.Path = folder ?? Path.Combine(Path.GetTempPath(), "DuzuGallery");
        Sources.Use();
        // A view may be looked at before its class is written.
        Views.Unwritten = Log.Exception;
    }

    /// <param name="views">The beginning of the views' paths.</param>
    public static IEnumerable<(TestStage Stage, string Name, SceneObject View)> Show(Vector2 window, string views)
    {
        foreach (var name in Names(views))
        {
            using var stage = NewStage(window);
            SceneObject? view = null;
            Log.Guard(() => view = Samples.Show(name));
            if (view.Exists()) yield return (stage, name, view);
        }
    }

    /// <summary>The views to look at. Parts without a sample are left out: they have nothing to show, or miss what they stand in.</summary>
    internal static IEnumerable<string> Names(string views) =>
        Resources.List("", ".xml").Where(v => v.StartsWith(views, StringComparison.Ordinal) && IsOfGame(v) && (IsWhole(v) || Samples.Has(v)));

    /// <summary>
    /// Looks at each view in all languages. It's filled anew for each, as it is for whoever opens it, and its lists are scrolled through. Returns
    /// what the looks find, with the view and the language.
    /// </summary>
    public static IEnumerable<string> InAllLanguages(Vector2 window, string views, params Func<SceneObject, bool, IEnumerable<string>>[] looks)
    {
        foreach (var name in Names(views))
        {
            Duzu.DuzuCache.Language = Duzu.Languages.ENGLISH;
            using var stage = NewStage(window);
            HashSet<string> All(SceneObject view) => view.Exists() ? [.. looks.SelectMany(look => look(view, IsWhole(name)))] : [];
            foreach (var language in Duzu.LanguageTable.All)
            {
                Duzu.LanguageManager.Instance.ChangeLanguage(language);
                var found = new SortedSet<string>(StringComparer.Ordinal);
                Log.Guard(() => Look(stage.Stage, name, view =>
                {
                    var faults = All(view);
                    if (faults.Count == 0) return;
                    // What still moves is on its way.
                    Settle(stage.Stage, 1);
                    faults.IntersectWith(All(view));
                    found.UnionWith(faults);
                }));
                foreach (var fault in found) yield return $"{name} {language}: {fault}";
            }
        }
    }

    private static void Look(Stage stage, string name, Action<SceneObject> look)
    {
        // Much comes one after the other.
        var view = Open(stage, name, 4.5);
        // Some cards leave by themselves, and are looked at sooner.
        if (!view.Exists() || !view.IsActive || view.GetComponent<CanvasGroup>() is { Opacity: 0 }) view = Open(stage, name, 1.5);
        if (!view.Exists()) return;
        look(view);
        // Lists only have cards for what can be seen.
        foreach (var list in view.GetComponentsInChildren<ScrollView>(false).Where(list => list.Range.Y > 0).ToArray())
            while (list.Exists() && list.Object.IsActive && list.Offset.Y + 1 < list.Range.Y)
            {
                list.Offset = Vector2.Min(list.Offset + new Vector2(0, .9f * list.Frame.Height), list.Range);
                Settle(stage, .5);
                look(view);
            }
        if (!view.Exists()) return;
        // A popup that isn't closed would still hear of what it listens to.
        if (view.GetComponent<Duzu.PopupComponent>() is { IsActive: true } shown) Duzu.PopupController.Instance.HidePopup(shown);
        else foreach (var popup in view.GetComponents<Duzu.IPopupDisable>().ToArray()) Log.Guard(popup.OnPopupDisable);
        if (!view.Exists()) return;
        while (view.Parent != null) view = view.Parent;
        view.DestroyNow();
    }

    private static SceneObject Open(Stage stage, string name, double seconds)
    {
        var view = Samples.Show(name);
        stage.Step(0);
        Settle(stage, seconds);
        return view;
    }

    /// <summary>Lets time pass, in large steps unless somebody watches. The clock waits for downloads, which go on beside the game.</summary>
    public static void Settle(Stage stage, double seconds, double step = .125)
    {
        for (var patience = 1000; seconds > 0; seconds -= step)
        {
            stage.Step(step);
            for (; patience > 0 && Duzu.DownloadManager.Instance.InProgressDownloadsCount > 0; patience--)
            {
                Thread.Sleep(1);
                stage.Step(0);
            }
        }
    }

    /// <summary>Whether a view stands by itself: others are parts of such views.</summary>
    public static bool IsWhole(string view) => !view.StartsWith("Widgets/") && !view.StartsWith("Board/");

    /// <summary>Whether a view belongs to the game. The gallery's own pages don't; what it shows once more, with other data, does.</summary>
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
            Settle(stage.Stage, seconds, 1 / 60.0);
            stage.SavePicture(Path.Combine(folder, Path.GetFileName(name) + ".png"), (int)window.X);
        }
    }
}
