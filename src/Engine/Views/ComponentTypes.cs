using System.Collections.Concurrent;
using System.Reflection;

namespace Engine;

/// <summary>
/// Component classes by name, as view files call them. A name that two namespaces share is written with its namespace;
/// the engine's own controls keep their short names whatever the game adds.
/// </summary>
public static class ComponentTypes
{
    private static readonly ConcurrentDictionary<string, Type> found_ = new();
    private static readonly HashSet<Assembly> assemblies_ = [];
    private static readonly Dictionary<string, List<Type>> byName_ = new(StringComparer.OrdinalIgnoreCase);
    private static readonly Lock lock_ = new();

    /// <summary>The component that shows the text of a token: the game's own class for it, when there is one.</summary>
    internal static Type TokenText { get; private set; } = typeof(TokenText);

    /// <summary>Makes the components of an assembly known. Loaded assemblies that use the engine are known by themselves.</summary>
    public static void Register(Assembly assembly)
    {
        lock (lock_)
        {
            if (!assemblies_.Add(assembly)) return;
            foreach (var type in assembly.GetTypes())
            {
                if (type.IsAbstract || !typeof(Component).IsAssignableFrom(type)) continue;
                if (type.IsSubclassOf(typeof(TokenText))) TokenText = type;
                Add(type.Name, type);
                if (type.FullName is { } full && full != type.Name) Add(full.Replace('+', '.'), type);
            }
            found_.Clear();
        }
    }

    private static void Add(string name, Type type)
    {
        if (!byName_.TryGetValue(name, out var types)) byName_[name] = types = [];
        types.Add(type);
    }

    /// <summary>The component class of that name, or null when there is none yet: its assembly may be loaded later.</summary>
    public static Type? Find(string name)
    {
        if (found_.TryGetValue(name, out var known)) return known;
        lock (lock_)
        {
            if (!byName_.TryGetValue(name, out var types))
            {
                var engine = typeof(Component).Assembly;
                foreach (var assembly in AppDomain.CurrentDomain.GetAssemblies())
                    if (assembly == engine || assembly.GetReferencedAssemblies().Any(r => r.Name == engine.GetName().Name)) Register(assembly);
                if (!byName_.TryGetValue(name, out types)) return null;
            }
            return found_[name] = types.Count == 1 ? types[0]
                : types.Find(t => t.Assembly == typeof(Component).Assembly) is { } own ? own
                : throw new InvalidOperationException($"'{name}' could be any of {string.Join(", ", types.Select(t => t.FullName))}");
        }
    }
}
