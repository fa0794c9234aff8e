using System.Text.Json;
using System.Text.Json.Serialization;

namespace Duzu.Backend.Store;

/// <summary>Content with a row for each of some names. Without a check a misspelt one would just have no effect.</summary>
/// <param name="needed">Without these something fails.</param>
/// <param name="others">Further ones that mean something; null for any.</param>
public abstract class NamedRows<T>(IEnumerable<string> needed, IEnumerable<string>? others = null) : Dictionary<string, T>, IJsonOnDeserialized
{
    void IJsonOnDeserialized.OnDeserialized()
    {
        if (others != null && Keys.Except(needed).Except(others).FirstOrDefault() is { } odd) throw new JsonException($"\"{odd}\" means nothing here");
        if (needed.Except(Keys).FirstOrDefault() is { } missing) throw new JsonException($"\"{missing}\" is missing");
    }
}
