namespace Engine;

/// <summary>What a field is called in JSON, where that differs: the first name is written, each is read, and at last the field's own.</summary>
[AttributeUsage(AttributeTargets.Field)]
public sealed class KeyAttribute(params string[] names) : Attribute
{
    public IReadOnlyList<string> Names => names;
}

/// <summary>The value is written as text: a number as "5", a record as JSON within JSON. Either form is read, here and elsewhere.</summary>
[AttributeUsage(AttributeTargets.Field)]
public sealed class AsTextAttribute : Attribute;

/// <summary>Only a value of the field's own kind counts. Any other, as a flag that came as text, is passed over in favour of the next name.</summary>
[AttributeUsage(AttributeTargets.Field)]
public sealed class StrictAttribute : Attribute;
