using System.Numerics;

namespace Gallery;

/// <summary>Opens views, changes the window's shape, and finds what then stands elsewhere than in a view that was opened in that shape.</summary>
public static class ChangedWindow
{
    /// <summary>How far a thing may be from its place: what moves all the time has gone further meanwhile.</summary>
    private const float Near = 8;
    /// <summary>Seconds after a press until the window changes.</summary>
    private const double OnItsWay = .125;
    private static readonly double[] pauses_ = [.25, .5, .375];

    /// <param name="views">The beginning of the views' paths.</param>
    /// <param name="ways">The windows that a view is seen in, one after the other. The last one is the first of another way.</param>
    public static IEnumerable<string> Faults(string views, params Vector2[][] ways)
    {
        foreach (var name in EachView.Names(views))
        {
            var seen = ways.Select(way => Open(name, way)).ToArray();
            // The view has closed by itself.
            if (seen.Any(places => places.Length == 0)) continue;
            foreach (var fault in ways.Zip(seen).SelectMany(one => Compare(seen[Array.FindIndex(ways, way => way[0] == one.First[^1])][0], one.Second[1])
                .Select(fault => $"{one.First[^1]}: {fault}").Take(3)))
                yield return $"{name} {fault}";
        }
    }

    /// <summary>Presses each button, and changes the window while what that has set off is on its way.</summary>
    public static IEnumerable<string> FaultsAfterPress(string views, Vector2 upright, Vector2 broad)
    {
        foreach (var name in EachView.Names(views))
            foreach (var button in ButtonsOf(name, upright))
            {
                if (Press(name, button, upright) is not { } inUpright || Press(name, button, broad) is not { } inBroad) continue;
                foreach (var (from, to, pressed) in new[] { (broad, upright, inUpright), (upright, broad, inBroad) })
                    if (Press(name, button, from, to) is { } changed)
                        foreach (var fault in Compare(pressed, changed).Take(3)) yield return $"{name} {to} after {button}: {fault}";
            }
    }

    private static string[] ButtonsOf(string name, Vector2 window)
    {
        using var stage = EachView.NewStage(window);
        return Show(stage.Stage, name) is { } view ? [.. Buttons(stage.Stage, view).Keys] : [];
    }

    /// <summary>The buttons that can be pressed, by their paths. Of several with the same path none counts: another window shows others of them.</summary>
    private static Dictionary<string, Button> Buttons(Stage stage, SceneObject view) => view.GetComponentsInChildren<Button>(false)
        .Where(button => button.Interactable && stage.Pointers.TargetAt(button.Frame.WorldBounds.Center) == button.Object)
        .GroupBy(button => PathOf(button.Object, view)).Where(same => same.Count() == 1).ToDictionary(one => one.Key, one => one.First());

    /// <summary>
    /// Where everything stands after a press, in the last of the windows; null when that has moved nothing here. Lists aren't looked at: how far they
    /// are scrolled depends on the window in which that was.
    /// </summary>
    private static Dictionary<string, Box[]?>? Press(string name, string path, params Vector2[] windows)
    {
        using var stage = EachView.NewStage(windows[0]);
        if (Show(stage.Stage, name) is not { } view) return null;
        var moving = Moving(stage.Stage, view);
        if (Buttons(stage.Stage, view).GetValueOrDefault(path) is not { } button) return null;
        stage.Tap(button.Object);
        EachView.Settle(stage.Stage, OnItsWay);
        if (!Moving(stage.Stage, view).Except(moving).Any(item => !item.IsWithin(button.Object))) return null;
        stage.Stage.Fit(windows[^1]);
        EachView.Settle(stage.Stage, 2);
        // What can't be pressed again has closed the view, or would in the game.
        return view.Exists() && view.IsActive && button.Interactable ? Places(stage.Stage, view, withLists: false) : null;
    }

    private static SceneObject[] Moving(Stage stage, SceneObject view)
    {
        var before = Look(view, withLists: false);
        stage.Step(OnItsWay / 2);
        return [.. Look(view, withLists: false).Where(item => before.GetValueOrDefault(item.Key) != item.Value).Select(item => item.Key)];
    }

    private static SceneObject? Show(Stage stage, string name)
    {
        SceneObject? view = null;
        Log.Guard(() => view = Samples.Show(name));
        if (view.Exists()) EachView.Settle(stage, 2);
        return view.Exists() ? view : null;
    }

    /// <summary>Where everything stands when the view has opened, and in the last of the windows.</summary>
    private static Dictionary<string, Box[]?>[] Open(string name, params Vector2[] windows)
    {
        using var stage = EachView.NewStage(windows[0]);
        if (Show(stage.Stage, name) is not { } view) return [];
        var opened = Places(stage.Stage, view);
        foreach (var window in windows[1..])
        {
            stage.Stage.Fit(window);
            EachView.Settle(stage.Stage, .5);
        }
        var changed = Places(stage.Stage, view);
        return view.Exists() ? [opened, changed] : [];
    }

    /// <summary>The places of all that is seen, by its path in the view. Cells of a list share a path, and what moves by itself has null.</summary>
    private static Dictionary<string, Box[]?> Places(Stage stage, SceneObject view, bool withLists = true)
    {
        var (places, moving) = (Look(view, withLists), new HashSet<SceneObject>());
        foreach (var pause in pauses_)
        {
            EachView.Settle(stage, pause);
            var now = Look(view, withLists);
            moving.UnionWith(now.Keys.Concat(places.Keys).Where(item => now.GetValueOrDefault(item) != places.GetValueOrDefault(item)));
        }
        return places.Keys.Union(moving).ToLookup(item => PathOf(item, view)).ToDictionary(same => same.Key, same => same.Any(moving.Contains) ? null
            : same.Select(item => places[item]).OrderBy(box => MathF.Round(box.X)).ThenBy(box => box.Y).ToArray());
    }

    private static Dictionary<SceneObject, Box> Look(SceneObject view, bool withLists)
    {
        var places = new Dictionary<SceneObject, Box>();
        if (!view.Exists()) return places;
        var graphics = view.GetComponentsInChildren<Graphic>(false);
        foreach (var graphic in withLists ? graphics : graphics.Where(graphic => graphic.Object.GetComponentInParent<ScrollView>() == null))
            if (Clashes.IsSeen(graphic.Object) && (graphic is Label label ? label.Ink : graphic.Frame.WorldBounds) is var box
                && Clashes.Visible(graphic.Object, box) is { Width: > 0, Height: > 0 })
                places[graphic.Object] = box;
        return places;
    }

    private static string PathOf(SceneObject item, SceneObject view) => item == view ? "" : $"{PathOf(item.Parent!, view)}/{item.Name}";

    private static IEnumerable<string> Compare(Dictionary<string, Box[]?> opened, Dictionary<string, Box[]?> changed)
    {
        foreach (var (path, places) in opened)
        {
            // Hints go after a while.
            if (places == null || changed.GetValueOrDefault(path) is not { } others) continue;
            if (others.Length != places.Length) yield return $"of {path} {others.Length} are seen, not {places.Length}";
            else
                foreach (var (place, other) in places.Zip(others))
                    if (Math.Max(Vector2.Distance(new(place.X, place.Y), new(other.X, other.Y)),
                        Vector2.Distance(new(place.Right, place.Top), new(other.Right, other.Top))) > Near)
                        yield return $"{path} stands at {At(other)}, not at {At(place)}";
        }
    }

    private static string At(Box box) => $"{box.X:0}, {box.Y:0} ({box.Width:0} x {box.Height:0})";
}
