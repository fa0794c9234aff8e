using System.Reflection;
using Engine;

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
    public static SceneObject Show(string name, SceneObject? parent = null)
    {
        _ = Duzu.LanguageManager.Instance;
        SamplePlayer.SignIn();
        var view = Views.Load(name);
        if (Resources.Exists(name, ".sample.json")) Fill(view, JSONNode.Parse(Resources.ReadText(name, ".sample.json")));
        view.SetActive(true);
        if (parent != null) view.SetParent(parent, false);
        else view.MoveTo(Stage.Current.Scenes.Active);
        foreach (var type in typeof(Samples).Assembly.GetTypes().Where(t => typeof(ISample).IsAssignableFrom(t) && !t.IsAbstract))
            if (Activator.CreateInstance(type) is ISample sample && sample.View == name) sample.Fill(view);
        return view;
    }

    private static void Fill(SceneObject view, JSONNode data)
    {
        foreach (var (id, value) in data.Entries)
        {
            var target = view.Name == id ? view : view.FindDeep(id) ?? throw new InvalidDataException($"The sample speaks of '{id}', which isn't in the view");
            if (!value.IsObject) Views.Set(target, "text", value.Text);
            else
                foreach (var (attribute, text) in value.Entries) Views.Set(target, attribute, text.Text);
        }
    }
}
