namespace Engine;

/// <summary>
/// The names of a field in JSON, where they differ from its own. The first one is written.
/// Each is looked for when reading, and the field's own name last.
/// </summary>
[AttributeUsage(AttributeTargets.Field)]
public sealed class KeyAttribute(params string[] names) : Attribute
{
    public IReadOnlyList<string> Names => names;
}

/// <summary>
/// The value is written as text: a number as "5", a record as JSON within JSON. When reading, either form will do, with or without this attribute.
/// </summary>
[AttributeUsage(AttributeTargets.Field)]
public sealed class AsTextAttribute : Attribute;

/// <summary>Only a value of the field's own kind counts. Any other, such as a flag that came as text, is ignored, and the next name is tried.</summary>
[AttributeUsage(AttributeTargets.Field)]
public sealed class StrictAttribute : Attribute;
