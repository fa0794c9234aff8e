using System.Numerics;
using System.Runtime.CompilerServices;

namespace Engine.Testing;

/// <summary>
/// The game without a window: shows a view or loads a scene, steps the clock, taps, drags and types like a player,
/// and reads and pictures what a player would see.
/// </summary>
public sealed class TestStage : IDisposable
{
    public Stage Stage { get; }

    /// <param name="height">The screen's height, in canvas units; it is 1280 wide.</param>
    public TestStage(float height = 2276, DateTime? start = null) => Stage = new Stage(height, start);

    /// <summary>Plays on a stage that is there already.</summary>
    public TestStage(Stage stage) => Stage = stage;

    public void Dispose() => Stage.Dispose();

    public SceneObject Show(string path) => Settle(Views.Create(path));

    /// <summary>A view from a text, for small tests.</summary>
    public SceneObject ShowXml(string xml)
    {
        var view = Views.Read(xml);
        view.MoveTo(Stage.Scenes.Active);
        return Settle(view);
    }

    private SceneObject Settle(SceneObject view)
    {
        Stage.Step(0);
        return view;
    }

    public Scene LoadScene(string name)
    {
        var load = Stage.Scenes.LoadAsync(name);
        for (var i = 0; i < 10 && !load.IsDone; i++) Stage.Step(1 / 60.0);
        return load.IsDone ? load.Scene : throw new InvalidOperationException($"The scene '{name}' doesn't load");
    }

    public void Advance(double seconds) => Stage.Advance(seconds);

    /// <summary>Steps until something is so, for at most that many seconds.</summary>
    public void Until(Func<bool> condition, double seconds = 30, [CallerArgumentExpression(nameof(condition))] string what = "")
    {
        for (var left = seconds; !condition(); left -= 1 / 60.0)
        {
            if (left <= 0) throw new TimeoutException($"Not so after {seconds} s: {what}");
            Stage.Step(1 / 60.0);
        }
    }

    private IEnumerable<SceneObject> Shown(string id) =>
        Stage.Scenes.All.SelectMany(s => s.Roots).SelectMany(r => r.Descendants(false)).Where(o => o.Name == id);

    /// <summary>The shown object of that id, or null. Of several, the frontmost.</summary>
    public SceneObject? Find(string id) => Shown(id).OrderBy(DepthOf).LastOrDefault();

    /// <summary>All shown objects of that id, as the cards of a list, in the order of their view.</summary>
    public T[] All<T>(string id) where T : class => [.. Shown(id).Select(item => item.GetComponentInChildren<T>()).OfType<T>()];

    /// <summary>Where an object stands in the order of drawing; behind all else is what has become transparent, as closed popups are.</summary>
    private static (bool, CanvasLayer, int, bool) DepthOf(SceneObject item)
    {
        var isSeen = true;
        Canvas? canvas = null;
        for (var around = item; around != null; around = around.Parent)
        {
            isSeen &= around.GetComponent<CanvasGroup>() is not { Opacity: 0 };
            if (canvas == null && around.GetComponent<Canvas>() is { } found && (found.OverridesOrder || around.Parent == null)) canvas = found;
        }
        return (isSeen, canvas?.Layer ?? CanvasLayer.Default, canvas?.Order ?? 0, canvas?.Object.Parent != null);
    }

    /// <summary>The middle of what is shown, where it will be seen: a window arranges all before each picture.</summary>
    private Vector2 MiddleOf(SceneObject item)
    {
        Stage.Layout.Rebuild();
        return item.Frame.ToWorld(item.Frame.Box.Center);
    }

    private SceneObject Need(string id) =>
        Find(id) ?? throw new InvalidOperationException($"Nothing with the id '{id}' is shown, but {string.Join("|", Texts)}");

    public T Find<T>(string id) where T : class =>
        Need(id).GetComponentInChildren<T>() ?? throw new InvalidOperationException($"'{id}' has no {typeof(T).Name}");

    /// <summary>Presses where the object is. Throws when something else would take the press.</summary>
    public void Tap(string id) => Tap(Need(id));

    public void Tap(SceneObject item)
    {
        var place = MiddleOf(item);
        var top = Stage.Pointers.At(place).FirstOrDefault()?.Object;
        if (top == null || !top.IsWithin(item) && !item.IsWithin(top))
        {
            var words = (top?.Parent ?? top)?.GetComponentsInChildren<Label>().Select(label => label.Text) ?? [];
            throw new InvalidOperationException($"'{item}' is covered by '{(object?)top ?? "nothing"}', which says '{string.Join(" | ", words)}'");
        }
        Tap(place);
    }

    public void Tap(Vector2 place)
    {
        Stage.Inputs.Down(place);
        Stage.Step(1 / 60.0);
        Stage.Inputs.Up(place);
        Stage.Step(1 / 60.0);
    }

    public void Press(string id)
    {
        Stage.Inputs.Down(MiddleOf(Need(id)));
        Stage.Step(1 / 60.0);
    }

    public void Drag(Vector2 from, Vector2 by, double seconds = .2, bool release = true)
    {
        Stage.Inputs.Down(from);
        Stage.Step(1 / 60.0);
        var steps = Math.Max(1, (int)Math.Round(seconds * 60));
        for (var i = 1; i <= steps; i++)
        {
            Stage.Inputs.Move(from + by * i / steps);
            Stage.Step(1 / 60.0);
        }
        if (release) Stage.Inputs.Up(from + by);
        Stage.Step(1 / 60.0);
    }

    public void Drag(string id, Vector2 by, double seconds = .2) => Drag(MiddleOf(Need(id)), by, seconds);

    public void Type(string text)
    {
        Stage.Inputs.Type(text);
        Stage.Step(1 / 60.0);
    }

    public void Press(Key key, bool shift = false, bool control = false)
    {
        Stage.Inputs.Press(key, shift, control);
        Stage.Step(1 / 60.0);
    }

    /// <summary>The text on the object of that id, or on the first label below it.</summary>
    public string Text(string id) => Find<Label>(id).Text;

    /// <summary>Every text that is shown, from back to front.</summary>
    public IReadOnlyList<string> Texts =>
        Stage.Scenes.All.SelectMany(s => s.Roots).SelectMany(r => r.GetComponentsInChildren<Label>()).Select(l => l.Text).Where(t => t.Length > 0).ToArray();

    public byte[] Picture(int width = 640) => Stage.Picture(width);
    public void SavePicture(string file, int width = 640) => File.WriteAllBytes(file, Picture(width));
}
