namespace Engine;

public sealed class Scene(string name)
{
    internal readonly List<SceneObject> Roots_ = [];
    public string Name => name;
    public IReadOnlyList<SceneObject> Roots => Roots_;
    public bool IsLoaded { get; internal set; }
    internal IEnumerable<SceneObject> All => Roots_.SelectMany(r => r.Descendants());
}

/// <summary>A load or unload under way; routines can wait for it.</summary>
public sealed class SceneOperation : IWaitable
{
    private Action? completed_;
    internal SceneOperation(Scene scene) => Scene = scene;

    public Scene Scene { get; }
    public bool IsDone { get; private set; }
    public float Progress => IsDone ? 1 : Ready ? .9f : 0;
    /// <summary>Whether the scene may open as soon as it's ready; while this is false, it waits.</summary>
    public bool AllowActivation { get; set; } = true;
    internal bool Ready { get; set; }

    /// <summary>Called when the load or unload is done; a listener that is added later is called at once.</summary>
    public event Action Completed
    {
        add { if (IsDone) value(); else completed_ += value; }
        remove => completed_ -= value;
    }

    internal void Finish()
    {
        IsDone = true;
        Log.Tell(completed_);
        completed_ = null;
    }
}

/// <summary>
/// The loaded scenes, in order. Loads and unloads end in a later frame than the one they're asked for in.
/// </summary>
public sealed class Scenes
{
    private readonly List<Scene> loaded_ = [];
    private readonly List<SceneOperation> loads_ = [];
    private readonly List<SceneOperation> unloads_ = [];

    internal Scenes()
    {
        Permanent = new Scene("Permanent") { IsLoaded = true };
        Active = Permanent;
    }

    /// <summary>Builds the top objects of a scene by its name, detached. The view files of "Scenes/" by default.</summary>
    public Func<string, IEnumerable<SceneObject>> Builder { get; set; } = name => [Views.Load("Scenes/" + name)];

    /// <summary>The scene for objects that survive changes of scenes.</summary>
    public Scene Permanent { get; }
    /// <summary>The scene in which new objects are put.</summary>
    public Scene Active { get; set; }
    public IReadOnlyList<Scene> Loaded => loaded_;

    /// <summary>A scene has been loaded: after the creation hooks of its objects, before their first frame.</summary>
    public News<Scene> SceneLoaded { get; } = new();
    public News<Scene> SceneUnloaded { get; } = new();

    public Scene? Find(string name) => loaded_.Find(s => s.Name == name);

    public SceneOperation LoadAsync(string name)
    {
        var load = new SceneOperation(new Scene(name));
        loads_.Add(load);
        return load;
    }

    /// <summary>Unloads a scene; null when none of that name is loaded. Of two, the older goes.</summary>
    public SceneOperation? UnloadAsync(string name) =>
        loaded_.Find(s => s.Name == name && !unloads_.Exists(u => u.Scene == s)) is { } scene ? UnloadAsync(scene) : null;

    public SceneOperation UnloadAsync(Scene scene)
    {
        var unload = new SceneOperation(scene);
        unloads_.Add(unload);
        return unload;
    }

    /// <summary>An empty scene, loaded at once.</summary>
    public Scene Create(string name)
    {
        var scene = new Scene(name) { IsLoaded = true };
        loaded_.Add(scene);
        return scene;
    }

    internal void Step()
    {
        foreach (var unload in unloads_.ToArray())
        {
            // One that is still being loaded goes once it's there.
            if (loads_.Exists(l => l.Scene == unload.Scene)) continue;
            unloads_.Remove(unload);
            Unload(unload.Scene);
            unload.Finish();
        }
        foreach (var load in loads_.ToArray())
        {
            load.Ready = true;
            if (!load.AllowActivation) continue;
            loads_.Remove(load);
            Open(load.Scene);
            load.Finish();
        }
    }

    private void Open(Scene scene)
    {
        loaded_.Add(scene);
        var before = Active;
        Active = scene;
        Log.Guard(() =>
        {
            foreach (var root in Builder(scene.Name).ToArray()) root.MoveTo(scene);
        });
        if (Active == scene && before != Permanent) Active = before;
        scene.IsLoaded = true;
        SceneLoaded.Tell(scene);
    }

    private void Unload(Scene scene)
    {
        if (!loaded_.Remove(scene)) return;
        foreach (var root in scene.Roots_.ToArray()) root.DestroyNow();
        scene.IsLoaded = false;
        if (Active == scene) Active = loaded_.Count > 0 ? loaded_[^1] : Permanent;
        // What the last hooks made there would run on, unseen.
        foreach (var root in scene.Roots_.ToArray()) root.DestroyNow();
        SceneUnloaded.Tell(scene);
    }

    internal int Count => loaded_.Count + 1;
    internal Scene At(int index) => index < loaded_.Count ? loaded_[index] : Permanent;

    /// <summary>Every scene there is, the permanent one last.</summary>
    public IEnumerable<Scene> All => loaded_.Append(Permanent);

    public T? FindComponent<T>(bool inactive = false) where T : class => FindComponents<T>(inactive).FirstOrDefault();
    public IEnumerable<T> FindComponents<T>(bool inactive = false) where T : class =>
        All.SelectMany(s => s.Roots_.ToArray()).SelectMany(r => r.GetComponentsInChildren<T>(inactive));
}
