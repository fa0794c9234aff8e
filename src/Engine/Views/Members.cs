using System.Collections.Concurrent;
using System.Reflection;

namespace Engine;

/// <summary>
/// A field or property that a view file fills: the object with the id of the same name, whatever its case.
/// Loading fails when no object fills it.
/// </summary>
[AttributeUsage(AttributeTargets.Field | AttributeTargets.Property)]
public sealed class BoundAttribute : Attribute
{
    /// <summary>Whether the member may stay empty, when no object has its name.</summary>
    public bool Optional { get; set; }
}

/// <summary>A field or property of a component that view files can set.</summary>
internal sealed class Member
{
    private readonly FieldInfo? field_;
    private readonly PropertyInfo? property_;

    private Member(MemberInfo info)
    {
        (field_, property_) = (info as FieldInfo, info as PropertyInfo);
        Name = info.Name;
        Type = field_?.FieldType ?? property_!.PropertyType;
        Bound = info.GetCustomAttribute<BoundAttribute>();
        IsPublic = field_?.IsPublic ?? property_!.SetMethod!.IsPublic;
    }

    public string Name { get; }
    public Type Type { get; }
    public BoundAttribute? Bound { get; }
    public bool IsPublic { get; }

    public object? Get(object target) => field_ != null ? field_.GetValue(target) : property_!.GetValue(target);

    public void Set(object target, object? value)
    {
        if (field_ != null) field_.SetValue(target, value);
        else property_!.SetValue(target, value);
    }

    private static readonly ConcurrentDictionary<Type, Dictionary<string, Member>> all_ = new();

    /// <summary>Finds a member by its name, whatever the case and underscores: closeButton_ is CloseButton.</summary>
    public static Member? Find(Type type, string name) => Of(type).GetValueOrDefault(Plain(name));

    public static IEnumerable<Member> Required(Type type) => Of(type).Values.Where(m => m.Bound is { Optional: false });

    private static string Plain(string name) => name.Replace("_", "").Replace("-", "").ToLowerInvariant();

    private static Dictionary<string, Member> Of(Type type) => all_.GetOrAdd(type, static type =>
    {
        const BindingFlags Own = BindingFlags.Instance | BindingFlags.Public | BindingFlags.NonPublic | BindingFlags.DeclaredOnly;
        var found = new Dictionary<string, Member>();
        for (var level = type; level != null && level != typeof(Component); level = level.BaseType)
        {
            // A property hides the field behind it; what is public hides what isn't.
            var infos = level.GetProperties(Own).Where(p => p.SetMethod != null && p.GetIndexParameters().Length == 0).Cast<MemberInfo>()
                .Concat(level.GetFields(Own).Where(f => !f.IsInitOnly && !f.Name.StartsWith('<') && !typeof(Delegate).IsAssignableFrom(f.FieldType)));
            foreach (var member in infos.Select(i => new Member(i)).OrderByDescending(m => m.Bound != null).ThenByDescending(m => m.IsPublic))
                found.TryAdd(Plain(member.Name), member);
        }
        found.TryAdd("enabled", new Member(typeof(Component).GetProperty(nameof(Component.Enabled))!));
        return found;
    });
}
