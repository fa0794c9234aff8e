using System.Text.Json;

namespace TW;

/// <summary>Reads a JSON text into the type that the text itself names. Only types that are a <typeparamref name="T"/> can be made.</summary>
/// <param name="fqTypeField">The member that holds the full type name.</param>
public sealed class JSONSerDe<T>(string fqTypeField) where T : class
{
    private static readonly JsonSerializerOptions options_ = new() { IncludeFields = true };
    private static readonly Dictionary<string, Type> sharedTypeCache = typeof(T).Assembly.GetTypes()
        .Where(type => !type.IsAbstract && !type.ContainsGenericParameters && typeof(T).IsAssignableFrom(type)).ToDictionary(type => type.FullName!);

    public string Serialize(object o) => JsonSerializer.Serialize(o, options_);

    public T DeSerialize(string jsonData)
    {
        using var document = JsonDocument.Parse(jsonData);
        var name = document.RootElement.GetProperty(fqTypeField).GetString() ?? "";
        if (!sharedTypeCache.TryGetValue(name, out var type)) throw new TWException($"Unable to find type {name} for data {jsonData}");
        return (T)document.Deserialize(type, options_)!;
    }
}
