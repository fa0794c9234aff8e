using System.Numerics;

namespace Engine;

/// <summary>A value for a member of a component, or of the frame when there is no component.</summary>
internal readonly record struct Setting(int Component, Member Member, object? Value);

/// <summary>One object of a view, worked out as far as it can be before it exists.</summary>
internal sealed class PlanItem
{
    public required ViewNode Node;
    public required int Parent;
    public string? Part;
    public int Owner;
    public string Name = "";
    public string? Id;
    public string Tag = "";
    public bool IsActive = true;
    public readonly List<Type> Types = [];
    public readonly List<Setting> Settings = [];
    public readonly List<StateChange> States = [];
    /// <summary>Seconds that a state takes to come and to go.</summary>
    public readonly Dictionary<string, Vector2> StateTimes = [];
    public readonly List<Clip> Clips = [];
    public readonly List<Change> Changes = [];

    public Vector2 AnchorMin = new(.5f), AnchorMax = new(.5f), Pivot = new(.5f), Place, Size, Scale = Vector2.One;
    public float Rotation;
    public bool IsFree, KeepsWidth, KeepsHeight;

    public bool Is<T>() => Types.Exists(t => typeof(T).IsAssignableFrom(t));
    public int Find(Type type) => Types.FindIndex(type.IsAssignableFrom);
}

/// <summary>A field or property of a component that holds other objects of the view.</summary>
internal sealed record Binding(int Item, int Component, Member Member, List<int> Targets);

/// <summary>Everything needed to make a view's objects quickly.</summary>
internal sealed class ViewPlan(PlanItem[] items)
{
    private readonly Binding[] bindings_ = ViewBinder.BindingsOf(items);

    /// <param name="root">The element to make, with all that is in it.</param>
    public SceneObject Create(int root = 0)
    {
        // What is in an element follows it.
        var end = root + 1;
        while (end < items.Length && items[end].Parent >= root) end++;
        var objects = new SceneObject[end];
        var components = new Component[end][];
        for (var i = root; i < end; i++)
        {
            var item = items[i];
            var made = objects[i] = SceneObject.Detached(item.Name);
            made.Origin = new(this, i);
            if (i > root) objects[item.Parent].AddBare(made);
            made.Tag = item.Tag;
            var frame = made.Frame;
            (frame.AnchorMin, frame.AnchorMax, frame.Pivot) = (item.AnchorMin, item.AnchorMax, item.Pivot);
            (frame.SizeDelta, frame.AnchoredPosition, frame.Scale, frame.Rotation) = (item.Size, item.Place, item.Scale, item.Rotation);
            (frame.IsFree, frame.KeepsWidth, frame.KeepsHeight) = (item.IsFree, item.KeepsWidth, item.KeepsHeight);

            var own = components[i] = new Component[item.Types.Count];
            for (var c = 0; c < own.Length; c++) made.AddBare(own[c] = (Component)Activator.CreateInstance(item.Types[c], true)!);
            if (item.Find(typeof(Animator)) is var at and >= 0 && own[at] is Animator animator)
            {
                animator.Clips.AddRange(item.Clips);
                animator.Changes.AddRange(item.Changes);
            }
            if (!item.IsActive) made.SetActive(false);
        }
        foreach (var binding in bindings_)
            if (binding.Item >= root && binding.Item < end) ViewBinder.Fill(binding, objects, components);
        for (var i = root; i < end; i++)
            if (items[i].States.Count > 0)
                ((Looks)components[i][items[i].Find(typeof(Looks))]).Prepare(items[i].States, items[i].StateTimes, objects, components);
        // The inner ones first: a control's properties may reach into its parts.
        for (var i = end - 1; i >= root; i--)
            foreach (var (component, member, value) in items[i].Settings) member.Set(component < 0 ? objects[i].Frame : components[i][component], value);
        return objects[root];
    }
}

/// <summary>The element of a view that an object was made from.</summary>
internal readonly record struct ViewOrigin(ViewPlan Plan, int Item)
{
    public SceneObject Create() => Plan.Create(Item);
}
