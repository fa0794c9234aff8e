namespace Engine;

/// <summary>A change that a state makes: a member of a component, or of the frame; no member switches the object on or off.</summary>
internal sealed record StateChange(string State, int Item, int Component, Member? Member, object? Value);

/// <summary>
/// The looks of an object in its states ("pressed", "disabled", "selected"...), as its style lists them.
/// Several can hold at once; those further down in the style win.
/// </summary>
public sealed class Looks : Component
{
    private string[] states_ = [];
    private object[] targets_ = [];
    private Member?[] members_ = [];
    private object?[] values_ = [];
    private object?[] before_ = [];
    private bool[] applied_ = [];
    private readonly List<string> on_ = [];

    internal void Prepare(List<StateChange> changes, SceneObject[] objects, Component[][] components)
    {
        states_ = changes.Select(c => c.State).ToArray();
        targets_ = changes.Select(c => c.Member == null ? objects[c.Item] : c.Component < 0 ? objects[c.Item].Frame : (object)components[c.Item][c.Component]).ToArray();
        members_ = changes.Select(c => c.Member).ToArray();
        values_ = changes.Select(c => c.Value).ToArray();
        before_ = new object?[changes.Count];
        applied_ = new bool[changes.Count];
    }

    /// <summary>The state that it shows from the start.</summary>
    public string Look { get => on_.Count > 0 ? on_[^1] : ""; set => Set(value, true); }

    public bool Has(string state) => on_.Contains(state);

    public void Set(string state, bool on)
    {
        if (on_.Contains(state) == on) return;
        if (on) on_.Add(state);
        else on_.Remove(state);
        if (Array.IndexOf(states_, state) < 0) return;
        for (var i = states_.Length - 1; i >= 0; i--)
        {
            if (!applied_[i]) continue;
            Put(i, before_[i]);
            applied_[i] = false;
        }
        for (var i = 0; i < states_.Length; i++)
        {
            if (!on_.Contains(states_[i])) continue;
            before_[i] = members_[i] is { } member ? member.Get(targets_[i]) : ((SceneObject)targets_[i]).ActiveSelf;
            applied_[i] = true;
            Put(i, values_[i]);
        }
    }

    private void Put(int change, object? value)
    {
        if (members_[change] is { } member) member.Set(targets_[change], value);
        else ((SceneObject)targets_[change]).SetActive((bool)value!);
    }
}

internal static class ViewStates
{
    /// <summary>Reads a state element: its attributes are the element's own, those of its children the parts'.</summary>
    public static void Add(List<PlanItem> items, int index, ViewNode state, ViewScope scope)
    {
        var name = state["name"] ?? throw state.Error("A state needs a name");
        Read(items, index, index, name, state, scope);
        foreach (var change in state.Children)
        {
            var part = change["part"] ?? throw change.Error("Say which part changes in this state");
            var target = items.FindIndex(index, i => i.Part == part || i.Name == part);
            // A part that this element goes without.
            if (target < 0) continue;
            Read(items, index, target, name, change, scope);
        }
    }

    private static void Read(List<PlanItem> items, int index, int target, string state, ViewNode node, ViewScope scope)
    {
        var owner = items[index];
        if (owner.Find(typeof(Looks)) < 0) owner.Types.Add(typeof(Looks));
        foreach (var (attribute, raw) in node.Attributes)
        {
            if (attribute is "name" or "part" || scope.Fill(raw) is not { } value) continue;
            if (attribute == "active")
            {
                owner.States.Add(new(state, target, -1, null, value == "true"));
                continue;
            }
            if (attribute is "scale" or "rotation" or "tilt")
            {
                var member = Member.Find(typeof(Frame), attribute)!;
                owner.States.Add(new(state, target, -1, member, ViewValues.Read(value, member.Type)));
                continue;
            }
            var setting = ElementReader.Setting(items[target], attribute, value, node, type =>
            {
                if (items[target].Find(type) is var at and >= 0) return at;
                items[target].Types.Add(type);
                return items[target].Types.Count - 1;
            });
            owner.States.Add(new(state, target, setting.Component, setting.Member, setting.Value));
        }
    }
}
