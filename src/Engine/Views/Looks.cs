/*
 * Changes members of objects while named states hold, and puts the earlier values back afterwards.
 * ViewStates reads the state elements of a view into StateChange records, kept on the item that
 * has the states, and adds a Looks component there. Prepare turns the indexes in those records
 * into live objects, and has to run before Set can change anything. Set then undoes the applied
 * changes, applies those of all states that are on, and has Ride blend what can be blended.
 * BroadLook switches one such state by the shape of the window.
 */
using System.Numerics;
using SkiaSharp;

namespace Engine;

/// <summary>A change that a state makes: a member of a component, or of the frame; no member switches the object on or off.</summary>
internal sealed record StateChange(string State, int Item, int Component, Member? Member, object? Value);

/// <summary>
/// The looks of an object in its states ("pressed", "disabled", "selected"...), as its style lists them.
/// Several can hold at once; those further down in the style win.
/// </summary>
public sealed class Looks : Component
{
    /// <summary>
    /// These six arrays run in step: slot i of each belongs to the same change, in the order of the
    /// style. A state with three changes fills three slots.
    /// </summary>
    private string[] states_ = [];
    private object[] targets_ = [];
    private Member?[] members_ = [];
    private object?[] values_ = [];
    /// <summary>
    /// What the member held just before its change was applied; only meaningful while applied_ is
    /// true for that slot.
    /// </summary>
    private object?[] before_ = [];
    private bool[] applied_ = [];
    /// <summary>
    /// The states that are on, in the order they were switched on. This order only decides what
    /// Look returns; which change wins depends on the order of the slots.
    /// </summary>
    private readonly List<string> on_ = [];
    /// <summary>
    /// By state: X is the time for switching on, Y for switching off.
    /// </summary>
    private Dictionary<string, Vector2> times_ = [];

    /// <summary>
    /// Only stores what Set needs and applies nothing itself.
    /// </summary>
    internal void Prepare(List<StateChange> changes, Dictionary<string, Vector2> times, SceneObject[] objects, Component[][] components)
    {
        times_ = times;
        states_ = changes.Select(c => c.State).ToArray();
        // Without a member the target is the object itself, with a component below 0 its frame,
        // otherwise that component of the object.
        targets_ = changes.Select(c => c.Member == null ? objects[c.Item] : c.Component < 0 ? objects[c.Item].Frame : (object)components[c.Item][c.Component])
            .ToArray();
        members_ = changes.Select(c => c.Member).ToArray();
        values_ = changes.Select(c => c.Value).ToArray();
        before_ = new object?[changes.Count];
        applied_ = new bool[changes.Count];
    }

    /// <summary>The state that was switched on last. A view sets it for the start.</summary>
    public string Look { get => on_.Count > 0 ? on_[^1] : ""; set => Set(value, true); }

    public bool Has(string state) => on_.Contains(state);

    public void Set(string state, bool on)
    {
        // Switching on a state that is on already does nothing, and doesn't make it the last one
        // either.
        if (on_.Contains(state) == on) return;
        if (on) on_.Add(state);
        else on_.Remove(state);
        // A state without changes is still remembered for Has and Look.
        if (Array.IndexOf(states_, state) < 0) return;

        // Changes are instant for a state without times, and while this component isn't running.
        var time = times_.TryGetValue(state, out var times) && IsRunning ? on ? times.X : times.Y : 0;
        // Read before the old ride is ended and anything is undone, so that a new ride begins with
        // what shows now, even halfway through another.
        var starts = time > 0 ? targets_.Select((t, i) => members_[i]?.Get(t)).ToArray() : null;
        Tweens.Kill(this, complete: true);
        // Undone backwards, because several changes may set one member. If an opacity of 1 went to
        // .5 and then to .2, the slots hold 1 and .5; going back gives .5, then 1, while going
        // forwards would end at .5.
        for (var i = states_.Length - 1; i >= 0; i--)
        {
            if (!applied_[i]) continue;
            Put(i, before_[i]);
            applied_[i] = false;
        }
        // Applied forwards, so that a later change covers an earlier one, and its slot in before_
        // holds the value the earlier one put there.
        for (var i = 0; i < states_.Length; i++)
        {
            if (!on_.Contains(states_[i])) continue;
            before_[i] = members_[i] is { } member ? member.Get(targets_[i]) : ((SceneObject)targets_[i]).ActiveSelf;
            applied_[i] = true;
            Put(i, values_[i]);
        }
        if (starts != null) Ride(starts, time, on);
    }

    /// <summary>Changes numbers and colours smoothly from their values before a change of state to the new ones.</summary>
    private void Ride(object?[] starts, float time, bool on)
    {
        var ways = new List<(int Change, object From, object To)>();
        // All members hold their final values by now, so "to" is read from the target. What can't
        // be blended, such as a bool or a text, has already jumped. A member that several changes
        // set rides only once.
        for (var i = 0; i < states_.Length; i++)
            if (members_[i] is { } member && starts[i] is { } from && member.Get(targets_[i]) is { } to && !from.Equals(to) && Between(from, to, 0) != null
                && !ways.Exists(w => targets_[w.Change] == targets_[i] && members_[w.Change] == member)) ways.Add((i, from, to));
        if (ways.Count == 0) return;
        void Show(float part)
        {
            // At the end the exact value is put, free of rounding.
            foreach (var (change, from, to) in ways) Put(change, part == 1 ? to : Between(from, to, part));
        }
        // Puts the starting values back at once, so that the final ones don't show before the
        // tween's first step.
        Show(0);
        Tween.Number(0f, 1f, time, Show).Ease(on ? Ease.OutQuad : Ease.OutBack).RealTime().Target(this).CompleteWhenStopped();
    }

    /// <summary>
    /// Null means that there is no way between the two, which Ride tests with part 0. Arrays of
    /// colours blend only when they are equally long.
    /// </summary>
    private static object? Between(object from, object to, float part) => (from, to) switch
    {
        (float a, float b) => a + (b - a) * part,
        (Vector2 a, Vector2 b) => Vector2.Lerp(a, b, part),
        (Vector4 a, Vector4 b) => Vector4.Lerp(a, b, part),
        (SKColor a, SKColor b) => Tween.Mix(a, b, part),
        (SKColor[] a, SKColor[] b) when a.Length == b.Length => a.Zip(b, (x, y) => Tween.Mix(x, y, part)).ToArray(),
        _ => null,
    };

    private void Put(int change, object? value)
    {
        if (members_[change] is { } member) member.Set(targets_[change], value);
        else ((SceneObject)targets_[change]).SetActive((bool)value!);
    }
}

/// <summary>Puts the look "broad" on while the window is broad.</summary>
internal sealed class BroadLook : Component
{
    public const string Name = "broad";

    // Also while the look itself hides it.
    protected internal override void OnCreated() => Follow(Stage.Reshaped, Show);
    protected internal override void OnEnabled() => Show();

    /// <summary>
    /// Needs a Looks on the same object; ViewStates sees to that when it reads the "broad" state.
    /// Repeated calls cost little, as Set returns when nothing changes.
    /// </summary>
    private void Show() => GetComponent<Looks>()!.Set(Name, Stage.IsBroad(new(1, Stage.ScreenRatio)));
}

internal static class ViewStates
{
    /// <summary>Reads a state element: its attributes are the element's own, those of its children the parts'.</summary>
    public static void Add(List<PlanItem> items, List<ElementReader> readers, int index, ViewNode state, ViewScope scope, IReadOnlySet<string> without)
    {
        var name = state["name"] ?? throw state.Error("A state needs a name");
        if (name == BroadLook.Name && items[index].Find(typeof(BroadLook)) < 0) items[index].Types.Add(typeof(BroadLook));
        // A time that isn't given counts as 0: with only in=".2" the state fades in and ends at
        // once.
        if (state["in"] != null || state["out"] != null)
            items[index].StateTimes[name] = new(ViewValues.Number(state["in"] ?? "0"), ViewValues.Number(state["out"] ?? "0"));
        Read(items, readers, index, index, name, state, scope);
        foreach (var change in state.Children)
        {
            var part = change["part"] ?? throw change.Error("Say which part changes in this state");
            // The search starts at the element itself and goes on to the items after it, so
            // earlier items are never matched. The first match wins.
            var target = items.FindIndex(index, i => i.Part == part || i.Name == part);
            if (target < 0 && (without.Contains(part) || change["optional"] == "true")) continue;
            if (target < 0) throw change.Error($"The state '{name}' changes '{part}', which isn't here");
            Read(items, readers, index, target, name, change, scope);
        }
    }

    /// <summary>
    /// Null sends the attribute on to the components.
    /// </summary>
    private static Member? FrameMember(string attribute) => attribute switch
    {
        "x" or "y" or "scale" or "rotation" or "tilt" => Member.Find(typeof(Frame), attribute),
        "w" => Member.Find(typeof(Frame), nameof(Frame.Width)),
        "h" => Member.Find(typeof(Frame), nameof(Frame.Height)),
        _ => null,
    };

    /// <summary>Whether an attribute of a state places the element anew. Another length, or a step by x and y, changes only itself.</summary>
    private static bool Moves(PlanItem item, string attribute, string value) => attribute switch
    {
        "at" or "anchor" or "pivot" or "margin" => true,
        "w" => value.EndsWith('*') || item.AnchorMin.X != item.AnchorMax.X,
        "h" => value.EndsWith('*') || item.AnchorMin.Y != item.AnchorMax.Y,
        _ => false,
    };

    /// <summary>
    /// Records the whole place, as anchors, pivot and position only make sense together. The size
    /// is left out when the state gives none and it comes out the same.
    /// </summary>
    private static void Move(PlanItem owner, int target, string state, PlanItem from, PlanItem to)
    {
        void Say(string member, object value) => owner.States.Add(new(state, target, -1, Member.Find(typeof(Frame), member), value));
        if (to.IsFree != from.IsFree) Say(nameof(Frame.IsFree), to.IsFree);
        Say(nameof(Frame.AnchorMin), to.AnchorMin);
        Say(nameof(Frame.AnchorMax), to.AnchorMax);
        Say(nameof(Frame.Pivot), to.Pivot);
        // What its content decides, or code, stays.
        if (to.Size != from.Size || to.Node["w"] != null || to.Node["h"] != null) Say(nameof(Frame.SizeDelta), to.Size);
        Say(nameof(Frame.AnchoredPosition), to.Place);
    }

    private static void Read(List<PlanItem> items, List<ElementReader> readers, int index, int target, string state, ViewNode node, ViewScope scope)
    {
        // The changes are kept on the item with the state, even those of its parts; "target" says
        // which item they change.
        var owner = items[index];
        if (owner.Find(typeof(Looks)) < 0) owner.Types.Add(typeof(Looks));
        // A plain length moves only an element that is stretched: over anchors 0 to 1, w="200"
        // needs new anchors, while at a single point it just sets the width.
        var moves = node.Attributes.Exists(a => Moves(items[target], a.Name, a.Value));
        if (moves) Move(owner, target, state, items[target], readers[target].Moved(node, scope));
        foreach (var (attribute, raw) in node.Attributes)
        {
            if (attribute is "name" or "part" or "optional" or "in" or "out" || scope.Fill(raw) is not { } value) continue;
            // Move has covered these already; setting them again would put a second change on the
            // same place.
            if (moves && attribute is ("at" or "anchor" or "pivot" or "margin" or "x" or "y" or "w" or "h")) continue;
            if (attribute == "active")
            {
                // The missing member marks a change that switches the object; only "true" switches
                // it on.
                owner.States.Add(new(state, target, -1, null, value == "true"));
                continue;
            }
            if (FrameMember(attribute) is { } member)
            {
                owner.States.Add(new(state, target, -1, member, ViewValues.Read(value, member.Type)));
                continue;
            }
            // A component that the attribute needs is added to the target for good, not just while
            // the state holds: an opacity brings its CanvasGroup from the start.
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
