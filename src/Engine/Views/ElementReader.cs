/*
 * Turns the attributes of one view element into what a PlanItem holds: component types, settings
 * that name a component by its index in those types, and a place made of anchors, pivot, size and
 * position. Read fills the item in the order components, attributes, place, as each step looks at
 * the types gathered before it. What it read stays in attributes_, so that Moved can lay a state's
 * attributes over it and run Place again on another item. Setting is static because ViewStates
 * uses it too; the caller's need function finds or adds the component. Types are only appended
 * here, since an index handed out has to stay right.
 */
using System.Numerics;

namespace Engine;

/// <summary>Reads the attributes of one element: its place, its components and their properties.</summary>
internal sealed class ElementReader(PlanItem item, PlanItem? parent)
{
    /// <summary>Attributes that bring the component they belong to.</summary>
    private static readonly Dictionary<string, (Type Type, string Member)> helpers_ = new()
    {
        ["token"] = (typeof(TokenText), nameof(TokenText.Token)),
        ["opacity"] = (typeof(CanvasGroup), nameof(CanvasGroup.Opacity)),
        ["order"] = (typeof(Canvas), nameof(Canvas.Order)),
        ["layer"] = (typeof(Canvas), nameof(Canvas.Layer)),
        ["look"] = (typeof(Looks), nameof(Looks.Look)),
        ["minWidth"] = (typeof(LayoutItem), nameof(LayoutItem.MinWidth)),
        ["minHeight"] = (typeof(LayoutItem), nameof(LayoutItem.MinHeight)),
        ["ratio"] = (typeof(AspectFitter), nameof(AspectFitter.Ratio)),
    };

    /// <summary>
    /// What Take removes is gone; the rest stays after Read, because Moved copies it. Each value
    /// keeps the node that said it, so that an error points there.
    /// </summary>
    private readonly Dictionary<string, (string Value, ViewNode Node)> attributes_ = [];
    /// <summary>
    /// True once a class named in "component" was missing. Set then drops an attribute that nothing
    /// accepts instead of failing.
    /// </summary>
    private bool lacksDriver_;

    /// <summary>
    /// The parent's types have to be complete by now, as Place asks whether it is a LayoutGroup.
    /// The "component" entry is taken out of the caller's list.
    /// </summary>
    public void Read(string element, List<(string Name, string Value, ViewNode Node)> attributes, HashSet<string> parameters)
    {
        // Driving classes go in before the element's own component: Setting asks the types in
        // order, so a driver's member wins over one of the same name further on.
        if (Take(attributes, "component") is { } drivers)
            foreach (var name in drivers.Split(' ', StringSplitOptions.RemoveEmptyEntries))
                if (Driver(name) is { } type && !item.Types.Contains(type)) item.Types.Add(type);
        // An "object" has no component of its own, and "text" stands for Label. A type that is
        // there already, as a driver, isn't added twice.
        if (element != "object" && Find(element == "text" ? nameof(Label) : element) is var main && !item.Types.Contains(main)) item.Types.Add(main);
        // What can be pressed and draws nothing itself takes taps beside its pictures and words, too.
        if (item.Is<Control>() && !item.Is<Graphic>()) item.Types.Add(typeof(TouchArea));

        // Parameters aren't set on the element, except that "id" and "name" count even then. Of
        // two attributes with the same name the later one wins.
        foreach (var (name, value, node) in attributes)
            if (!parameters.Contains(name) || name is "id" or "name") attributes_[name] = (value, node);

        // Taken out, so that the loop below doesn't look for members of these names. An element
        // with id="close" and no name is called "close"; without either, its part or the element
        // names it.
        item.Id = Take("id");
        item.Name = Take("name") ?? item.Id ?? item.Part ?? element;
        item.Tag = Take("tag") ?? "";
        item.IsActive = Take("active") is not "false";
        foreach (var (name, (value, node)) in attributes_)
            if (!IsPlace(name)) Set(name, value, node);
        // Comes last because Side asks whether the item is IMeasured, and the settings above may
        // still have added components.
        Place();
    }

    /// <summary>
    /// Works out where a state puts the element. With an "at" it's placed anew, and keeps only
    /// its size; otherwise what the state doesn't say stays as it is.
    /// </summary>
    public PlanItem Moved(ViewNode state, ViewScope scope)
    {
        // Only carries the result: ViewStates.Move compares its place with the real item's. The
        // types are copied so that Side judges a missing size as it did for the element.
        var moved = new PlanItem { Node = state, Parent = item.Parent };
        moved.Types.AddRange(item.Types);
        var reader = new ElementReader(moved, parent);
        foreach (var (name, said) in attributes_)
            if (state["at"] == null || name is not ("x" or "y" or "margin" or "anchor" or "pivot")) reader.attributes_[name] = said;
        // Laid over the element's own attributes, so the state wins. One whose value Fill gives as
        // null leaves the earlier value standing.
        foreach (var (name, raw) in state.Attributes)
            if (IsPlace(name) && scope.Fill(raw) is { } value) reader.attributes_[name] = (value, state);
        reader.Place();
        if (parent?.Is<LayoutGroup>() == true && !moved.IsFree)
            throw state.Error($"What is around '{item.Name}' gives it its place: a state needs an at=\"...\" to take it out of there");
        return moved;
    }

    private static string? Take(List<(string Name, string Value, ViewNode Node)> attributes, string name)
    {
        var at = attributes.FindIndex(a => a.Name == name);
        if (at < 0) return null;
        var value = attributes[at].Value;
        attributes.RemoveAt(at);
        return value;
    }

    private string? Take(string name) => attributes_.Remove(name, out var found) ? found.Value : null;
    private string? Said(string name) => attributes_.TryGetValue(name, out var found) ? found.Value : null;

    /// <summary>
    /// Never returns null: an unknown name and one that fits several classes both become errors at
    /// the item's node.
    /// </summary>
    private Type Find(string name)
    {
        try { return ComponentTypes.Find(name) ?? throw item.Node.Error($"There is no element or component '{name}'"); }
        catch (InvalidOperationException exception) { throw item.Node.Error(exception.Message); }
    }

    private Type? Driver(string name)
    {
        // While Views.Unwritten is null, a missing class is an error at once. Otherwise it is
        // reported through Views.Miss and reading goes on without it.
        if (Views.Unwritten == null || ComponentTypes.Find(name) is { }) return Find(name);
        Views.Miss(item.Node.Error($"There is no class {name} yet"));
        lacksDriver_ = true;
        return null;
    }

    /// <summary>
    /// Gives the index of the component, appending it when the item has none. The game's own token
    /// class takes the place of TokenText; members found on TokenText fit it, as it derives from
    /// that.
    /// </summary>
    private int Need(Type type)
    {
        if (item.Find(type) is var at and >= 0) return at;
        item.Types.Add(type == typeof(TokenText) ? ComponentTypes.TokenText : type);
        return item.Types.Count - 1;
    }

    private void Set(string name, string value, ViewNode node)
    {
        try { item.Settings.Add(Setting(item, name, value, node, Need, Find)); }
        // The class that isn't there may have it.
        catch (ViewException) when (lacksDriver_) { }
    }

    /// <summary>What an attribute sets on an element, its driving classes first.</summary>
    public static Setting Setting(PlanItem item, string name, string value, ViewNode node, Func<Type, int> need, Func<string, Type>? find = null)
    {
        // "Label.Color" splits into the component Label, added if need be, and its member Color.
        // Without a find function the name is looked up whole.
        var dot = name.IndexOf('.');
        if (dot > 0 && find != null)
        {
            var type = find(name[..dot]);
            var owner = need(type);
            return Value(owner, Member.Find(type, name[(dot + 1)..]) ?? throw node.Error($"A {type.Name} has no '{name[(dot + 1)..]}'"));
        }
        // The first component with a readable member of that name gets the value; one whose type
        // can't be read is passed over. Only when none has it may helpers_ bring a component, and
        // there the case of the name counts.
        for (var i = 0; i < item.Types.Count; i++)
            if (Member.Find(item.Types[i], name) is { } member && ViewValues.CanRead(member.Type)) return Value(i, member);
        if (helpers_.TryGetValue(name, out var helper)) return Value(need(helper.Type), Member.Find(helper.Type, helper.Member)!);
        throw node.Error($"'{item.Name}' ({string.Join(", ", item.Types.Select(t => t.Name).DefaultIfEmpty("object"))}) has no '{name}'");

        Setting Value(int component, Member member)
        {
            try { return new(component, member, ViewValues.Read(value, member.Type)); }
            catch (Exception exception) when (exception is FormatException or ArgumentException or OverflowException or KeyNotFoundException)
            {
                throw node.Error($"{name}=\"{value}\" isn't a {member.Type.Name}" + (exception is FormatException { Message.Length: > 0 }
                    ? $": {exception.Message}"
                    : ""));
            }
        }
    }

    private static bool IsPlace(string name) =>
        name is "at" or "anchor" or "pivot" or "x" or "y" or "w" or "h" or "margin" or "scale"
            or "rotation" or "z" or "tilt" or "fit" or "free" or "keepsSides";

    /// <summary>
    /// Null means that the attribute isn't there, so callers can chain their defaults with ??.
    /// </summary>
    private T? Read<T>(string name) where T : struct
    {
        if (!attributes_.TryGetValue(name, out var found)) return null;
        try { return (T)ViewValues.Read(found.Value, typeof(T)); }
        catch (Exception exception) when (exception is FormatException or ArgumentException)
        {
            throw found.Node.Error($"{name}=\"{found.Value}\" isn't a {typeof(T).Name}");
        }
    }

    private void Place()
    {
        var at = Read<Align>("at");
        // A written "free" decides, even free="false" beside an "at"; without it, having an "at"
        // makes the element free.
        item.IsFree = Read<bool>("free") ?? at != null;
        var isArranged = parent != null && parent.Is<LayoutGroup>() && !item.IsFree;
        var anchor = Read<Align>("anchor")?.Point() ?? at?.Point() ?? new(.5f);
        // A pivot with a space in it is read as two numbers, any other as the name of an
        // alignment. Anchor and pivot both fall back to "at", then to the middle.
        item.Pivot = attributes_.TryGetValue("pivot", out var pivot) && pivot.Value.Contains(' ') ? Read<Vector2>("pivot")!.Value
            : Read<Align>("pivot")?.Point() ?? at?.Point() ?? new(.5f);
        item.Scale = Read<Vector2>("scale") ?? Vector2.One;
        item.Rotation = Read<float>("rotation") ?? 0;
        // Component -1 stands for the frame, which isn't among the item's types.
        if (Read<float>("z") is { } z) item.Settings.Add(new(-1, Member.Find(typeof(Frame), "Z")!, z));
        if (Read<bool>("keepsSides") is { } keeps) item.Settings.Add(new(-1, Member.Find(typeof(Frame), nameof(Frame.KeepsSides))!, keeps));
        if (Read<Vector2>("tilt") is { } tilt) item.Settings.Add(new(-1, Member.Find(typeof(Frame), "Tilt")!, tilt));
        var margin = Read<Vector4>("margin") ?? default;
        var fit = Said("fit") ?? "";
        if (fit is not ("" or "width" or "height" or "both")) throw item.Node.Error($"fit=\"{fit}\" isn't width, height or both");

        // Fitting wins over a written length: with fit="width", w="200" has no effect.
        var width = Side("w", fit is "width" or "both");
        var height = Side("h", fit is "height" or "both");
        (item.KeepsWidth, item.KeepsHeight) = (width.Length != null, height.Length != null);
        item.Size = new(width.Length ?? 0, height.Length ?? 0);
        (item.AnchorMin, item.AnchorMax) = (anchor, anchor);
        item.Place = new(Read<float>("x") ?? 0, Read<float>("y") ?? 0);

        // With w="2*" and h="40" this is (2, 0): only the width takes a share of the room.
        var shares = new Vector2(width.Shares, height.Shares);
        // Where a whole view will stand only shows when it's made.
        if (shares != default && (isArranged || parent == null))
            item.Settings.Add(new(Need(typeof(LayoutItem)), Member.Find(typeof(LayoutItem), nameof(LayoutItem.Flexible))!, shares));
        // In a group that arranges its children, the anchors stay a point, and margins and fitting
        // aren't applied.
        if (isArranged) return;
        // Shares in a parent that arranges nothing: all of it, or a part such as ".4*", less the margins.
        var part = Vector2.Min(shares, Vector2.One);
        if (shares.X > 0)
        {
            // With w=".4*" and the anchor in the middle the element spans .5 * (1 - .4) = .3 to
            // .7; with the anchor at 1, .6 to 1. Shares above 1 count as 1 here, so "2*" spans it
            // all.
            item.AnchorMin.X = anchor.X * (1 - part.X);
            (item.AnchorMax.X, item.Size.X) = (item.AnchorMin.X + part.X, -margin.X - margin.Z);
            // The size is now the difference from the anchored span, and the position has to make
            // up for uneven margins. With 10 and 20 and the pivot at .5 the size is -30 and the
            // shift 10 * .5 - 20 * .5 = -5.
            item.Place.X += margin.X * (1 - item.Pivot.X) - margin.Z * item.Pivot.X;
        }
        if (shares.Y > 0)
        {
            item.AnchorMin.Y = anchor.Y * (1 - part.Y);
            (item.AnchorMax.Y, item.Size.Y) = (item.AnchorMin.Y + part.Y, -margin.Y - margin.W);
            // W is the margin at the low end of Y, and Y the one at the high end, so they swap
            // places compared with X and Z above.
            item.Place.Y += margin.W * (1 - item.Pivot.Y) - margin.Y * item.Pivot.Y;
        }
        if (!width.Fits && !height.Fits) return;
        // One Fitter serves both sides, so it is looked up once.
        var fitter = Need(typeof(Fitter));
        if (width.Fits) item.Settings.Add(new(fitter, Member.Find(typeof(Fitter), nameof(Fitter.Width))!, true));
        if (height.Fits) item.Settings.Add(new(fitter, Member.Find(typeof(Fitter), nameof(Fitter.Height))!, true));
    }

    /// <summary>A length, shares of the room ("*", "2*"), or as much as the content needs.</summary>
    private (float? Length, float Shares, bool Fits) Side(string name, bool mustFit)
    {
        var text = Said(name);
        if (mustFit) return (null, 0, true);
        // Without a size, what has content is as large as that; all else fills the room.
        if (text == null) return item.Is<IMeasured>() ? (null, 0, true) : (null, 1, false);
        try
        {
            // "*" is one share and "2*" two; "200" is a length and takes no share.
            if (text.EndsWith('*')) return (null, text.Length == 1 ? 1 : ViewValues.Number(text[..^1]), false);
            return (ViewValues.Number(text), 0, false);
        }
        catch (FormatException) { throw item.Node.Error($"{name}=\"{text}\" is neither a length nor shares such as \"2*\""); }
    }
}
