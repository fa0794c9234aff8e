using System.Text.Json;

namespace Gallery;

/// <summary>
/// Fills a view so that there is something to see. A class that implements it with the view's path in <see cref="View"/> is found by itself;
/// for texts and pictures a file is enough: VIEW.sample.json, {"id": "text"} or {"id": {"attribute": "value"}}.
/// </summary>
public interface ISample
{
    string View { get; }
    void Fill(SceneObject view);
}

internal static class Samples
{
    private static readonly ILookup<string, Type> samples_ = typeof(Samples).Assembly.GetTypes()
        .Where(type => typeof(ISample).IsAssignableFrom(type) && !type.IsAbstract).ToLookup(type => Make(type).View);

    private static ISample Make(Type type) => (ISample)Activator.CreateInstance(type)!;

    /// <summary>Whether it's known how to fill that view.</summary>
    public static bool Has(string view) => samples_.Contains(view) || Resources.Exists(view, ".sample.json");

    public static SceneObject Show(string name, SceneObject? parent = null)
    {
        _ = Duzu.LanguageManager.Instance;
        SamplePlayer.SignIn();
        // A scene stands here without the others that the game has beside it.
        Duzu.SceneController.Instance.GetComponent<Duzu.SceneMonitor>()!.Enabled = false;
        var view = Views.Load(name);
        if (Resources.Exists(name, ".sample.json")) Fill(view, name + ".sample.json", Resources.ReadText(name, ".sample.json"));
        view.SetActive(true);
        if (parent == null && view.GetComponent<Duzu.PopupComponent>() != null) parent = new SceneObject("Popups").AddComponent<Duzu.PopupLayer>().Object;
        if (parent != null) view.SetParent(parent, false);
        else view.MoveTo(Stage.Current.Scenes.Active);
        foreach (var type in samples_[name]) Make(type).Fill(view);
        return view;
    }

    public static void SlideIn(Duzu.InGameNotifBase card)
    {
        Duzu.NewsPlace.OfScene = () => Duzu.NewsPlace.AtTop(0, 6);
        card.SlideIn(Duzu.NewsPlace.Find()!.Value);
    }

    private static void Fill(SceneObject view, string file, string json)
    {
        var id = "";
        try
        {
            foreach (var (key, value) in JSONNode.Parse(json).Entries)
            {
                id = key;
                var target = view.Name == id ? view : view.FindDeep(id) ?? throw new ArgumentException($"There is no '{id}' in the view");
                if (!value.IsObject) Views.Set(target, "text", value.Text);
                else
                    foreach (var (attribute, text) in value.Entries) Views.Set(target, attribute, text.Text);
            }
        }
        catch (JsonException exception) { throw new ViewException(file, (int)(exception.LineNumber ?? 0) + 1, exception.Message); }
        catch (Exception exception) when (exception is ArgumentException or FormatException)
        {
            throw new ViewException(file, json[..Math.Max(0, json.IndexOf($"\"{id}\"", StringComparison.Ordinal))].Count(c => c == '\n') + 1, exception.Message);
        }
    }
}
