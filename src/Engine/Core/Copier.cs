/*
 * Duplicates a tree of scene objects in two passes. Shape builds the bare objects, frames and
 * components and notes each original with its twin in a map. CopyFields then fills the twins'
 * fields through Value, which looks references up in the finished map, so a field may point to
 * anything in the tree, whatever the order. The result has no parent or scene, so it isn't active
 * until it is given one.
 */
using System.Collections;
using System.Collections.Concurrent;
using System.Reflection;
using System.Runtime.CompilerServices;

namespace Engine;

/// <summary>Copies subtrees: plain data is copied, references into the subtree are moved, all else is shared.</summary>
internal static class Copier
{
    private static readonly ConcurrentDictionary<Type, FieldInfo[]> fields_ = new();

    public static SceneObject Copy(SceneObject source)
    {
        // Compared by identity, so components that call themselves equal still get a twin each.
        var map = new Dictionary<object, object>(ReferenceEqualityComparer.Instance);
        var copy = Shape(source, map);
        foreach (var (from, to) in map)
            if (from is Component) CopyFields(from, to, map);
        return copy;
    }

    private static SceneObject Shape(SceneObject source, Dictionary<object, object> map)
    {
        var copy = SceneObject.Detached(source.Name);
        copy.Tag = source.Tag;
        copy.Frame.CopyFrom(source.Frame);
        if (!source.ActiveSelf) copy.SetActive(false);
        map[source] = copy;
        map[source.Frame] = copy.Frame;
        foreach (var component in source.Components)
        {
            // Needs a public constructor without parameters. What it sets remains in the fields
            // that aren't copied.
            var twin = (Component)Activator.CreateInstance(component.GetType())!;
            copy.AddBare(twin);
            // Set by hand, as FieldsOf stops short of Component's own fields.
            if (!component.Enabled) twin.Enabled = false;
            map[component] = twin;
        }
        foreach (var child in source.Children) copy.AddBare(Shape(child, map));
        return copy;
    }

    private static void CopyFields(object from, object to, Dictionary<object, object> map)
    {
        foreach (var field in FieldsOf(from.GetType()))
        {
            var value = field.GetValue(from);
            // FieldsOf drops fields declared as delegates; this catches one held in a field of a
            // wider type, such as object.
            if (value is Delegate or Routine) continue;
            field.SetValue(to, Value(value, map));
        }
    }

    /// <summary>What a copy of it would have in common with it.</summary>
    public static object?[] ValuesOf(Component component) => Array.ConvertAll(FieldsOf(component.GetType()), f => f.GetValue(component));

    private static object? Value(object? value, Dictionary<object, object> map)
    {
        switch (value)
        {
            case null or string or ValueType: return value;
            case SceneObject or Component or Frame: return map.GetValueOrDefault(value, value);
            case Array { Rank: 1 } array:
                var items = (Array)array.Clone();
                // The clone already holds the elements of an int[]; only references need a look in
                // the map.
                if (!array.GetType().GetElementType()!.IsValueType)
                    for (var i = 0; i < items.Length; i++) items.SetValue(Value(array.GetValue(i), map), i);
                return items;
            case IList list when Is(value, typeof(List<>)):
                var copy = (IList)Activator.CreateInstance(value.GetType())!;
                foreach (var item in list)
                    if (item is not Delegate) copy.Add(Value(item, map));
                return copy;
            case IDictionary entries when Is(value, typeof(Dictionary<,>)):
                var twin = (IDictionary)Activator.CreateInstance(value.GetType())!;
                foreach (DictionaryEntry entry in entries) twin[Value(entry.Key, map)!] = Value(entry.Value, map);
                return twin;
            case IEnumerable some when Is(value, typeof(HashSet<>)) || Is(value, typeof(Queue<>)) || Is(value, typeof(Stack<>)):
                // A stack filled with 1, 2, 3 is read as 3, 2, 1 and has to be turned round, or
                // the copy would pop 1 first.
                var all = some.Cast<object?>().Select(item => Value(item, map)).ToArray();
                // A stack tells its last item first.
                if (Is(value, typeof(Stack<>))) Array.Reverse(all);
                // The constructors take a sequence of the item type, which an object[] isn't for a
                // queue of int.
                var typed = Array.CreateInstance(value.GetType().GetGenericArguments()[0], all.Length);
                Array.Copy(all, typed, all.Length);
                return Activator.CreateInstance(value.GetType(), [typed]);
            // Shared with the source: other classes, arrays of more than one dimension, and
            // classes derived from the collections above.
            default: return value;
        }
    }

    private static bool Is(object value, Type generic) => value.GetType() is { IsGenericType: true } type && type.GetGenericTypeDefinition() == generic;

    private static FieldInfo[] FieldsOf(Type type) => fields_.GetOrAdd(type, static t =>
    {
        var all = new List<FieldInfo>();
        // GetFields leaves out the private fields of base classes, so each level is asked for its
        // own.
        for (var level = t; level != null && level != typeof(Component); level = level.BaseType)
            all.AddRange(level.GetFields(BindingFlags.Instance | BindingFlags.Public | BindingFlags.NonPublic | BindingFlags.DeclaredOnly)
                .Where(f => f.GetCustomAttribute<NotCopiedAttribute>() == null && !typeof(Delegate).IsAssignableFrom(f.FieldType)));
        return [.. all];
    });
}
