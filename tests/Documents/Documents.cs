namespace Duzu.Tests;

/// <summary>
/// Examples of what is said: a folder a feature, below this one. All is about one player, Meera, and one moment, <see cref="Now"/>.
/// </summary>
public static class Documents
{
    public static readonly DateTime Now = new(2026, 12, 24, 14, 0, 0, DateTimeKind.Utc);

    /// <param name="path">"DailyChallenge/login.json".</param>
    public static JSONNode Read(string path) => JSONNode.Parse(File.ReadAllText(PathOf(path)));

    private static string PathOf(string path) => Path.Combine(AppContext.BaseDirectory, "Documents", path);

    /// <summary>One of the answers that all features make together.</summary>
    /// <param name="name">"login", "extended" or "receipt".</param>
    /// <param name="features">The features that may have a part in it.</param>
    public static JSONNode Merge(string name, IEnumerable<string> features)
    {
        var whole = JSONNode.Object();
        foreach (var path in features.Select(feature => $"{feature}/{name}.json").Where(path => File.Exists(PathOf(path)))) Lay(whole, Read(path));
        return whole;
    }

    private static void Lay(JSONNode below, JSONNode above)
    {
        foreach (var (key, value) in above.Entries)
            if (value.IsObject && below[key].IsObject) Lay(below[key], value);
            else below[key] = value;
    }

    /// <summary>What is asked of a path, and what is answered, in all the cases there are.</summary>
    public static (JSONNode[] Requests, JSONNode[] Answers) Calls(string feature, string path)
    {
        var call = Read($"{feature}/calls.json")[path];
        JSONNode[] All(string one, string more) =>
            [.. new[] { call[one] }.Concat(call[more].IsArray ? call[more] : call[more].Entries.Select(entry => entry.Value)).Where(node => node.IsObject)];
        return (All("request", "more requests"), All("answer", "more answers"));
    }

    /// <summary>What a record doesn't know of a document, or reads as something else: "tasks.0.taskID".</summary>
    public static IEnumerable<string> Lost<T>(JSONNode document) where T : new() => Differences(document, Records.ToNode(Records.Read<T>(document)));

    /// <summary>The parts of a document that are missing in the record that was read from it.</summary>
    public static IEnumerable<string> Forgotten(JSONNode document, object read) => Differences(document, Records.ToNode(read));

    private static IEnumerable<string> Differences(JSONNode said, JSONNode read)
    {
        if (said.IsObject) return said.Entries.SelectMany(part => Differences(part.Value, read[part.Key]).Select(rest => $"{part.Key}.{rest}".TrimEnd('.')));
        if (said.IsArray) return said.SelectMany((part, i) => Differences(part, read[i]).Select(rest => $"{i}.{rest}".TrimEnd('.')));
        return said.Text == read.Text ? [] : [""];
    }
}
