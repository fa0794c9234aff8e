namespace Engine;

/// <summary>
/// The look of everything, read from Styles.xml: colours by name, and styles. A style is a piece of view:
/// its attributes and children stand before those of the element that uses it.
/// </summary>
public sealed class Styles
{
    private readonly Dictionary<string, string> colors_ = [];
    private readonly Dictionary<string, ViewNode> styles_ = [];
    private static Styles? current_;

    internal static Styles Current => current_ ??= Load();

    /// <summary>Has Styles.xml read again when a style is next needed.</summary>
    internal static void Forget() => current_ = null;

    private static Styles Load()
    {
        var styles = new Styles();
        if (!Resources.Exists("Styles", ".xml")) return styles;
        foreach (var node in ViewNode.Parse("Styles.xml", Resources.ReadText("Styles", ".xml")).Children)
        {
            var name = node["name"] ?? throw node.Error($"A {node.Name} needs a name");
            var isNew = node.Name switch
            {
                "color" => styles.colors_.TryAdd(name, node["value"] ?? throw node.Error("A colour needs a value")),
                "style" => styles.styles_.TryAdd(name, node),
                _ => throw node.Error($"Styles are made of colours and styles, not of '{node.Name}'"),
            };
            if (!isNew) throw node.Error($"'{name}' is there twice");
        }
        return styles;
    }

    public string? Color(string name) => colors_.GetValueOrDefault(name);

    internal ViewNode? Find(string name) => styles_.GetValueOrDefault(name);

    /// <summary>A style and those it builds on, the plainest first. "secondary" of a button is "button.secondary" when there is one.</summary>
    internal List<ViewNode> Chain(string name, string element, ViewNode user)
    {
        var chain = new List<ViewNode>();
        for (var style = Find($"{element}.{name}") ?? Find(name); ; style = Find(name))
        {
            if (style == null) throw user.Error($"There is no style '{name}'");
            if (chain.Contains(style)) throw style.Error($"The style '{name}' builds on itself");
            chain.Insert(0, style);
            name = style["name"]!;
            // The last base is the element itself, which isn't a style.
            // "button.round" builds on "button" unless it says otherwise.
            var next = style["base"] ?? (name.Contains('.') ? name[..name.LastIndexOf('.')] : null);
            if (next == null || next == name || Find(next) == null) return chain;
            name = next;
        }
    }
}
