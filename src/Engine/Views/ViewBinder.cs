/*
 * Links the elements of a view to the component members that hold them. Bind runs once the
 * compiler has listed the items: it climbs from an element with an id, or else a part name, to a
 * member of that name, then checks taps and required members. The links wait in a table keyed by
 * item until the ViewPlan constructor collects them through BindingsOf, so Bind must come first.
 * ViewPlan.Create calls Fill for them after the objects and components exist and before it applies
 * settings.
 */
using System.Runtime.CompilerServices;

namespace Engine;

/// <summary>Finds the fields that ids fill, and those that stay empty though they must not.</summary>
internal static class ViewBinder
{
    /// <summary>
    /// Held weakly by item, so links can go when their plan does. An item into which nothing was
    /// bound has no entry.
    /// </summary>
    private static readonly ConditionalWeakTable<PlanItem, List<Binding>> bindings_ = [];

    public static Binding[] BindingsOf(PlanItem[] items) => items.SelectMany(i => bindings_.TryGetValue(i, out var own) ? own : []).ToArray();

    public static void Bind(List<PlanItem> items)
    {
        for (var i = 0; i < items.Count; i++)
        {
            // An id may bind to any ancestor, and takes precedence over a part name. A part
            // reaches only as far as the element whose style brought it, or just its parent. If
            // item 2's style adds item 3 and item 4 within it, part 4 looks at 3, then 2.
            if (items[i].Id is { } id && items[i].Parent >= 0) Bind(items, i, id, -1);
            else if (items[i].Part is { } part && items[i].Parent >= 0) Bind(items, i, part, items[i].Owner >= 0 ? items[i].Owner : items[i].Parent);
        }
        // Component is negative for a setting of the frame, so that is tested before Types is
        // indexed.
        for (var i = 0; i < items.Count; i++)
            foreach (var (component, member, value) in items[i].Settings)
                if (component >= 0 && member.Name == nameof(Button.Tap) && items[i].Types[component].IsAssignableTo(typeof(Button))
                    && value is string { Length: > 0 } tap)
                    CheckTap(items, i, tap);
        // Runs after the binding loop, because a required member may be filled by an element much
        // further down the list.
        foreach (var item in items)
            for (var c = 0; c < item.Types.Count; c++)
                foreach (var member in Member.Required(item.Types[c]))
                    if (!bindings_.TryGetValue(item, out var own) || !own.Exists(b => b.Component == c && b.Member == member))
                        throw item.Node.Error($"{item.Types[c].Name} needs something with the id '{member.Name}'");
    }

    /// <summary>Reports a tap for which no class around it has the method. A view without a class of its own may be used in one that has it.</summary>
    private static void CheckTap(List<PlanItem> items, int target, string tap)
    {
        var isDriven = false;
        for (var i = target; i >= 0; i = items[i].Parent)
            foreach (var type in items[i].Types)
            {
                if (Button.TapOf(type, tap) != null) return;
                // A type from outside the engine's assembly counts as the view's own class;
                // without one, a missing method goes unreported.
                isDriven |= type.Assembly != typeof(Component).Assembly;
            }
        if (isDriven) Views.Miss(items[target].Node.Error($"No class around it has a method {tap}()"));
    }

    /// <param name="last">The outermost element to look at; -1 for all.</param>
    private static void Bind(List<PlanItem> items, int target, string name, int last)
    {
        var isDriven = false;
        // A parent comes before its children in the list, so indexes fall on the way up and the
        // walk ends after looking at 'last'. The nearest fitting member wins.
        for (var i = items[target].Parent; i >= 0 && i >= last; i = items[i].Parent)
            for (var c = 0; c < items[i].Types.Count; c++)
            {
                var type = items[i].Types[c];
                var isOurs = type.Assembly != typeof(Component).Assembly;
                isDriven |= isOurs;
                // The engine's own controls take only what they ask for, lest they take what is meant for the view's class.
                if (Member.Find(type, name) is not { } member || !isOurs && member.Bound == null) continue;
                var (kind, _) = Kind(member.Type);
                // A member of the right name that holds, say, a number is passed over, and the
                // search goes on outward.
                if (!IsPart(kind)) continue;
                // Only checks that a match exists. The link keeps the element itself, and Part
                // searches again among the real objects.
                if (FindTarget(items, target, kind) < 0)
                    throw items[target].Node.Error($"'{name}' has no {kind.Name} for {type.Name}.{member.Name}");
                Add(items, i, c, member, target);
                return;
            }
        if (isDriven && last < 0)
            Views.Miss(items[target].Node.Error($"The id '{name}' fits no field of the classes around it; use name=\"{name}\" when it is only a name"));
    }

    /// <summary>
    /// Bind visits items in ascending order, so targets stay in plan order: elements 4, 7 and 9
    /// with the same id make one Binding with targets [4, 7, 9] for a list, while a single-valued
    /// member throws at 7.
    /// </summary>
    private static void Add(List<PlanItem> items, int owner, int component, Member member, int target)
    {
        var own = bindings_.GetOrCreateValue(items[owner]);
        if (own.Find(b => b.Component == component && b.Member == member) is not { } binding)
        {
            own.Add(new Binding(owner, component, member, [target]));
            return;
        }
        if (!Kind(member.Type).IsMany) throw items[target].Node.Error($"There are two '{member.Name}', and {items[owner].Types[component].Name} holds one");
        binding.Targets.Add(target);
    }

    private static bool IsPart(Type type) =>
        type == typeof(SceneObject) || type == typeof(Frame) || typeof(Component).IsAssignableFrom(type) || type.IsInterface;

    /// <summary>
    /// Splits a member's type into what it holds and whether it holds several: Button[] and
    /// List&lt;Button&gt; both give (Button, true), Button gives (Button, false).
    /// </summary>
    private static (Type Type, bool IsMany) Kind(Type type) =>
        type.IsArray ? (type.GetElementType()!, true)
        : type.IsGenericType && type.GetGenericTypeDefinition() is var open && (open == typeof(List<>) || open == typeof(IReadOnlyList<>))
            ? (type.GetGenericArguments()[0], true)
        : (type, false);

    /// <summary>The element itself, or the first of its inner ones that has such a component.</summary>
    private static int FindTarget(List<PlanItem> items, int target, Type kind)
    {
        if (kind == typeof(SceneObject) || kind == typeof(Frame)) return target;
        // Descendants directly follow their element, so the first item whose parent lies before
        // the target ends the search: for target 3, parents 3, 4, 0 stop at the third.
        for (var i = target; i < items.Count && (i == target || items[i].Parent >= target); i++)
            if (items[i].Find(kind) >= 0) return i;
        return -1;
    }

    /// <summary>
    /// Both arrays are indexed by plan position, also when only an inner element is created.
    /// </summary>
    public static void Fill(Binding binding, SceneObject[] objects, Component[][] components)
    {
        var (kind, isMany) = Kind(binding.Member.Type);
        object? value;
        if (!isMany) value = Part(objects[binding.Targets[0]], kind);
        else
        {
            var parts = Array.CreateInstance(kind, binding.Targets.Count);
            for (var i = 0; i < parts.Length; i++) parts.SetValue(Part(objects[binding.Targets[i]], kind), i);
            // The array is passed as one argument, the sequence that the list copies, because its
            // static type is Array and not object[].
            value = binding.Member.Type.IsArray ? parts : Activator.CreateInstance(typeof(List<>).MakeGenericType(kind), parts);
        }
        binding.Member.Set(components[binding.Item][binding.Component], value);
    }

    /// <summary>
    /// Looks at the target's own components first, then depth first through its children, the same
    /// order as FindTarget.
    /// </summary>
    private static object? Part(SceneObject target, Type kind)
    {
        if (kind == typeof(SceneObject)) return target;
        if (kind == typeof(Frame)) return target.Frame;
        foreach (var component in target.Components)
            if (kind.IsInstanceOfType(component)) return component;
        foreach (var child in target.Children)
            if (Part(child, kind) is { } found) return found;
        return null;
    }
}
