namespace Duzu;

/// <summary>Reads objects of an answer as dictionaries.</summary>
internal static class Maps
{
    /// <summary>Reads a node; null when the answer doesn't have that key.</summary>
    public static T? As<T>(this JSONNode node, Func<JSONNode, T> read) => node.Exists ? read(node) : default;

    public static Dictionary<string, T> Of<T>(JSONNode node, Func<JSONNode, T> value) => node.Entries.ToDictionary(e => e.Key, e => value(e.Value));

    /// <summary>Reads a node by the typed serializer; null when there is none.</summary>
    public static T? Typed<T>(JSONNode node) where T : class => node.Exists ? Records.ReadTyped<T>(node) : null;

    public static Dictionary<string, int> Ints(JSONNode node) => Of(node, value => value.Int);
    public static Dictionary<string, string> Texts(JSONNode node) => Of(node, value => value.Text);

    /// <summary>A map whose keys are members by name or number; anything else counts as the member 0.</summary>
    public static Dictionary<TKey, TValue> ByEnum<TKey, TValue>(JSONNode node, Func<JSONNode, TValue> value) where TKey : struct, Enum
    {
        var map = new Dictionary<TKey, TValue>();
        foreach (var (text, entry) in node.Entries)
        {
            Enum.TryParse<TKey>(text, out var key);
            map[key] = value(entry);
        }
        return map;
    }
}
