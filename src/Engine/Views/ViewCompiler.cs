namespace Engine;

/// <summary>
/// Turns parsed elements into a <see cref="ViewPlan"/>: puts styles and included views beneath the elements that use them,
/// finds classes, properties and the fields that ids fill, and reports what doesn't fit.
/// </summary>
internal sealed class ViewCompiler
{
    /// <summary>One source of an element's attributes and children.</summary>
    /// <param name="Scope">Fills its {names}.</param>
    /// <param name="IsBeneath">A style or an included view: its names are filled by the element that uses it.</param>
    /// <param name="Owner">The element whose style it comes from, or -1.</param>
    private readonly record struct Layer(ViewNode Node, ViewScope Scope, bool IsBeneath, int Owner = -1);

    /// <summary>An element that is being compiled: its layers, the plainest first, and children that come from further out.</summary>
    private sealed class Piece
    {
        public readonly List<Layer> Layers = [];
        public readonly List<Layer> Slotted = [];
        public string? Part => Layers[0].Node["part"];
    }

    private readonly List<PlanItem> items_ = [];
    private readonly List<ElementReader> readers_ = [];
    /// <summary>Names of the parts that an "if" left out: states may still speak of them.</summary>
    private readonly HashSet<string> without_ = [];
    private readonly Stack<string> including_ = new();
    private const int Deepest = 200;
    private int depth_;

    public static ViewPlan Compile(ViewNode root, string path)
    {
        var compiler = new ViewCompiler();
        compiler.including_.Push(path);
        var piece = new Piece { Layers = { new(root, ViewScope.Empty, false) } };
        compiler.Add(piece, -1);
        ViewBinder.Bind(compiler.items_);
        return new ViewPlan([.. compiler.items_]);
    }

    private void Add(Piece piece, int parent)
    {
        var own = piece.Layers;
        if (own is [{ Node.Name: "template" } template])
        {
            if (template.Node.Children.Count != 1) throw template.Node.Error("A template holds one element");
            var wrapper = new ViewNode { File = template.Node.File, Line = template.Node.Line, Name = "set" };
            wrapper.Attributes.AddRange(template.Node.Attributes);
            wrapper.Attributes.Add(("active", "false"));
            own = [template with { Node = template.Node.Children[0] }, template with { Node = wrapper }];
        }

        var node = own[0].Node;
        foreach (var layer in own)
            if (layer.Node["if"] is { } condition && layer.Scope.Fill(condition) is null or "" or "false")
            {
                foreach (var left in own) Leave(left.Node);
                return;
            }

        var included = 0;
        var layers = new List<Layer>();
        var scope = new ViewScope();
        var element = own.Select(l => l.Node.Name).FirstOrDefault(n => n != "set") ?? throw node.Error($"There is no part '{piece.Part}'");
        var styles = Own(own, "style");
        while (Own(own, "include") is { } path)
        {
            path = path.Trim('/');
            if (including_.Contains(path)) throw node.Error($"'{path}' includes itself");
            including_.Push(path);
            included++;
            var root = Views.Parse(path, node);
            own = [new(root, scope, true), .. own.Select(l => l with { Node = Without(l.Node, "include") })];
            element = root.Name;
            styles ??= root["style"];
        }

        // From the plainest to the most particular: the element's own style, the named ones, the element.
        var kind = element;
        if (Styles.Current.Find(element) != null)
        {
            var chain = Styles.Current.Chain(element, "", node);
            layers.AddRange(chain.Select(s => new Layer(s, scope, true)));
            kind = chain[0]["base"] ?? "object";
        }
        foreach (var name in styles?.Split(' ', StringSplitOptions.RemoveEmptyEntries) ?? [])
            layers.AddRange(Styles.Current.Chain(name, element, node).Where(s => !layers.Exists(l => l.Node == s)).Select(s => new Layer(s, scope, true)));
        layers.AddRange(own);

        var attributes = Merge(layers, scope);
        var parameters = new HashSet<string>();
        foreach (var layer in layers)
            if (layer.IsBeneath) parameters.UnionWith(layer.Node.Parameters);

        var index = items_.Count;
        var item = new PlanItem { Node = node, Parent = parent, Part = piece.Part, Owner = own[0].Owner };
        items_.Add(item);
        readers_.Add(new(item, parent < 0 ? null : items_[parent]));
        readers_[index].Read(kind, attributes, parameters);

        var children = Children(layers, piece, index, out var states, out var clips);
        if (++depth_ > Deepest) throw node.Error($"'{element}' contains itself");
        foreach (var child in children) Add(child, index);
        depth_--;
        foreach (var state in states) ViewStates.Add(items_, readers_, index, state.Node, state.Scope, without_);
        foreach (var clip in clips) AddClip(index, clip);
        for (; included > 0; included--) including_.Pop();
    }

    private void Leave(ViewNode node)
    {
        foreach (var name in (string?[])[node["part"], node["id"], node["name"]])
            if (name != null) without_.Add(name);
        foreach (var child in node.Children) Leave(child);
    }

    private void AddClip(int index, ViewNode node)
    {
        var item = items_[index];
        if (item.Find(typeof(Animator)) < 0) item.Types.Add(typeof(Animator));
        if (node.Name == "change")
        {
            item.Changes.Add(new((string?)node.Source!.Attribute("from") ?? "",
                (string?)node.Source.Attribute("to") ?? throw node.Error("Say which clip it changes to"), (string?)node.Source.Attribute("when") ?? ""));
            return;
        }
        try
        {
            var clip = Clip.Parse(node.Source!);
            foreach (var track in clip.Tracks)
                if (track.Of.Length > 0 && !items_.Skip(index).Any(i => i.Name == track.Of.Split('/')[^1]))
                    throw node.Error($"The clip '{clip.Name}' moves '{track.Of}', which isn't here");
            // The clip of a view takes the place of the style's.
            item.Clips.RemoveAll(c => c.Name == clip.Name);
            item.Clips.Add(clip);
        }
        catch (FormatException exception) { throw node.Error(exception.Message); }
    }

    private static string? Own(List<Layer> layers, string attribute)
    {
        string? value = null;
        foreach (var layer in layers)
            if (layer.Node[attribute] is { } found) value = layer.Scope.Fill(found);
        return value;
    }

    private static ViewNode Without(ViewNode node, string attribute)
    {
        if (node[attribute] == null) return node;
        var copy = new ViewNode { File = node.File, Line = node.Line, Name = node.Name };
        copy.Attributes.AddRange(node.Attributes.Where(a => a.Name != attribute));
        copy.Children.AddRange(node.Children);
        return copy;
    }

    /// <summary>The attributes of all layers, the later ones over the earlier. They also fill the scope.</summary>
    private static List<(string Name, string Value, ViewNode Node)> Merge(List<Layer> layers, ViewScope scope)
    {
        var merged = new List<(string Name, string Value, ViewNode Node)>();
        foreach (var layer in layers)
            foreach (var (name, raw) in layer.Node.Attributes)
            {
                if (name is "style" or "include" or "if" or "part" or "base" or "slot" || layer.IsBeneath && name == "name" && layer.Node.Name == "style")
                    continue;
                var value = layer.IsBeneath ? raw : layer.Scope.Fill(name, raw);
                if (value == null) continue;
                var at = merged.FindIndex(m => m.Name == name);
                if (name == "component" && at >= 0) value = $"{merged[at].Value} {value}";
                if (at < 0) merged.Add((name, value, layer.Node));
                else merged[at] = (name, value, layer.Node);
            }
        // A style's attributes may speak of others of the element.
        foreach (var (name, value, _) in merged)
            if (!value.Contains('{')) scope.Set(name, value);
        for (var i = merged.Count - 1; i >= 0; i--)
        {
            if (!merged[i].Value.Contains('{')) continue;
            if (scope.Fill(merged[i].Name, merged[i].Value) is { } value)
            {
                merged[i] = merged[i] with { Value = value };
                scope.Set(merged[i].Name, value);
            }
            else merged.RemoveAt(i);
        }
        return merged;
    }

    private static List<Piece> Children(List<Layer> layers, Piece piece, int index, out List<Layer> states, out List<ViewNode> clips)
    {
        var children = new List<Piece>();
        var own = new List<Layer>();
        states = [];
        clips = [];
        foreach (var layer in layers)
        {
            var included = new List<Layer>();
            foreach (var node in layer.Node.Children.SelectMany(Parts))
            {
                var child = new Layer(node, layer.Scope, false, layer.Node.Name == "style" ? index : layer.Owner);
                if (node.Name == "state") states.Add(child);
                else if (node.Source != null) clips.Add(node);
                else if (!layer.IsBeneath) own.Add(child);
                else if (layer.Node.Name != "style") included.Add(child);
                else if (!Changes(children, child)) children.Add(new Piece { Layers = { child } });
            }
            // A view that stands on another one has its place there, wherever it is included.
            Put(children, included, false);
        }
        // The element's own children, then those from further out, change parts, or go where there is a place for them.
        Put(children, own, false);
        Put(children, piece.Slotted, layers.Exists(l => l.Node["slot"] == "true"));
        return children;
    }

    private static IEnumerable<ViewNode> Parts(ViewNode node) => node.Name != "parts" ? [node]
        : Views.Parts(node["of"] ?? throw node.Error("Say of what they are parts")).Select(path => new ViewNode
        {
            File = node.File, Line = node.Line, Name = "view", Attributes = { ("include", path) },
        });

    private static void Put(List<Piece> children, List<Layer> more, bool isPlace)
    {
        if (more.Count == 0) return;
        var slot = isPlace ? null : children.Find(c => c.Layers.Exists(l => Has(l.Node, "slot", "true")));
        foreach (var child in more)
        {
            if (Changes(children, child)) continue;
            if (slot != null) slot.Slotted.Add(child);
            else children.Add(new Piece { Layers = { child } });
        }
    }

    /// <summary>Adds a change to the part that it names, which may lie further in; false when there is no such part.</summary>
    private static bool Changes(List<Piece> children, Layer change)
    {
        if (change.Node["part"] is not { } part) return false;
        if (children.Find(c => c.Part == part) is { } same) same.Layers.Add(change);
        else if (change.Node.Name == "set" && children.Find(c => c.Layers.Exists(l => Has(l.Node, "part", part))) is { } around) around.Slotted.Add(change);
        else return false;
        return true;
    }

    private static bool Has(ViewNode node, string attribute, string value) => node[attribute] == value || node.Children.Exists(c => Has(c, attribute, value));
}
