using System.Text.Json;
using System.Text.Json.Serialization;

namespace Duzu.Backend.Store;

internal interface INamedRows
{
    /// <summary>The names of rows that mean nothing: the others hold without them.</summary>
    IReadOnlyList<string> LeftOut { get; }
}

/// <summary>
/// Content with a row for each of some names. Rows with other names are left out, and the log says so: a misspelt one would just have no effect.
/// </summary>
/// <param name="needed">The names without which something fails.</param>
/// <param name="others">Further names that mean something; null for any.</param>
public abstract class NamedRows<T>(IEnumerable<string> needed, IEnumerable<string>? others = null) : Dictionary<string, T>, INamedRows, IJsonOnDeserialized
{
    private string[] leftOut_ = [];
    IReadOnlyList<string> INamedRows.LeftOut => leftOut_;

    void IJsonOnDeserialized.OnDeserialized()
    {
        if (others != null) leftOut_ = [.. Keys.Except(needed).Except(others)];
        if (needed.Except(Keys).FirstOrDefault() is { } missing)
            throw new JsonException(leftOut_ is [var odd, ..] ? $"\"{odd}\" means nothing here" : $"\"{missing}\" is missing");
        foreach (var name in leftOut_) Remove(name);
    }
}
