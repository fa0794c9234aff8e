using System.Collections.Concurrent;

namespace Engine;

/// <summary>Makes scenes, popups, cards and widgets from their files: Resources/PATH.xml.</summary>
public static class Views
{
    private static readonly ConcurrentDictionary<string, ViewPlan> plans_ = new();
    private static readonly ConcurrentDictionary<string, ViewNode> files_ = new();

    /// <summary>Told when a view needs code that isn't written yet; the view is then shown without it. While this is null, that is an error.</summary>
    public static Action<Exception>? Unwritten { get; set; }

    /// <summary>The views that stand where another says &lt;parts of="PLACE"/&gt;.</summary>
    public static Func<string, IEnumerable<string>> Parts { get; set; } = _ => [];

    internal static void Miss(Exception missing)
    {
        if (Unwritten is not { } tell) throw missing;
        tell(missing);
    }

    public static bool Exists(string path) => Resources.Exists(path, ".xml");

    /// <summary>The view's objects, outside of any scene.</summary>
    public static SceneObject Load(string path) => Plan(path).Create();

    private static ViewPlan Plan(string path) => plans_.GetOrAdd(path.Trim('/'), static path => ViewCompiler.Compile(Parse(path, null), path));

    /// <summary>Reads a view's file while something else is going on. Its faults show when it's loaded.</summary>
    public static void Prepare(string path) => Task.Run(() => Plan(path));

    /// <summary>The view under a parent, or at the top of the active scene.</summary>
    public static SceneObject Create(string path, SceneObject? parent = null)
    {
        var view = Load(path);
        if (parent != null) view.SetParent(parent, false);
        else view.MoveTo(Stage.Current.Scenes.Active);
        return view;
    }

    /// <summary>Makes a view, and returns the component of that class in it.</summary>
    public static T Create<T>(string path, SceneObject? parent = null) where T : class =>
        Create(path, parent).GetComponentInChildren<T>(true) ?? throw new InvalidOperationException($"The view '{path}' has no {typeof(T).Name}");

    /// <summary>Copies a template under a parent and switches the copy on. For a component of the template, returns the same component of the copy.</summary>
    public static T Copy<T>(T template, SceneObject parent) where T : Component
    {
        var copy = template.Object.Copy(parent);
        copy.SetActive(true);
        return (T)copy.Components[template.Object.Components.ToList().IndexOf(template)];
    }

    /// <summary>Shows a card for each thing, in their order; cards that are left over are hidden.</summary>
    /// <param name="create">Makes the cards that are missing; without it, things for which there is none are left out.</param>
    public static void ShowEach<TThing, TCard>(IEnumerable<TThing> things, IList<TCard> cards, Action<TThing, TCard> show, Func<TCard>? create = null)
        where TCard : IScenePart
    {
        TThing[] all = [.. things];
        while (create != null && cards.Count < all.Length) cards.Add(create());
        for (var i = 0; i < cards.Count; i++)
        {
            cards[i].Object.SetActive(i < all.Length);
            if (i < all.Length) show(all[i], cards[i]);
        }
    }

    /// <summary>A view from a text instead of a file, for tests and tools.</summary>
    public static SceneObject Read(string xml, string name = "view") => ViewCompiler.Compile(ViewNode.Parse(name, xml), name).Create();

    /// <summary>Sets what an attribute of a view file would, on an object that is there: for sample data.</summary>
    public static void Set(SceneObject target, string attribute, string value)
    {
        if (attribute == "active") { target.SetActive(value == "true"); return; }
        foreach (var item in target.Descendants())
            foreach (var component in item.Components)
                if (Member.Find(component.GetType(), attribute) is { } member && ViewValues.CanRead(member.Type))
                {
                    member.Set(component, ViewValues.Read(value, member.Type));
                    return;
                }
        throw new ArgumentException($"'{target}' has no '{attribute}'");
    }

    /// <summary>Reads files and styles again when they're next needed.</summary>
    public static void Forget()
    {
        plans_.Clear();
        files_.Clear();
        Styles.Forget();
    }

    internal static ViewNode Parse(string path, ViewNode? user) => files_.GetOrAdd(path, p =>
        Exists(p) ? ViewNode.Parse(p + ".xml", Resources.ReadText(p, ".xml"))
        : throw (user?.Error($"There is no view '{p}'") ?? (Exception)new FileNotFoundException($"There is no view '{p}'")));
}
