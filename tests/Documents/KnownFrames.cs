namespace Duzu.Tests;

/// <summary>What the game's line can say: all messages with all their keys, learnt from "Game/frames.json".</summary>
public static class KnownFrames
{
    /// <summary>Parts whose keys are ids or names: what stands below each key has the same form.</summary>
    private static readonly HashSet<string> maps_ =
    [
        "PI", "PSC", "GMS", "LMS", "SBM", "UNGP", "QAU", "QAL", "questAssetUsed", "questAssetUsedLevel", "AO", "assetSelectedData", "EPM",
    ];
    /// <summary>Parts in which each feature says what it likes; "GFD" can stand in any message. "CPGS" is what a popup says.</summary>
    private static readonly HashSet<string> free_ = ["GFD", "ASR", "FGM", "VTR", "VTRAR", "GTP", "UXP", "FTS", "CPGS"];
    /// <summary>Parts that look the same wherever they stand, though examples show only some of their keys.</summary>
    private static readonly HashSet<string> alike_ = ["GFD", "PI", "PWM", "PRM", "CM", "SCM", "PH", "highlight", "DRC", "NDM", "DR"];

    /// <summary>
    /// Parts that are known though no example has them. "LE" is the level of who joins, so the league goes by its long name; an item looks as its
    /// level does; any turn can bring a nudge, and what a feature answers the purse.
    /// </summary>
    private static readonly HashSet<string> beside_ = ["RE.League", "EAU.QAL", "PPA.PUPN", "PPA.PUCF", "IGFA.purse"];

    private sealed class Shape
    {
        public Dictionary<string, Shape> Keys { get; } = [];
        public Shape Key(string key) => Keys.TryGetValue(key, out var shape) ? shape : Keys[key] = new();
    }

    private const string Any = "*";
    private static readonly Shape shared_ = new();
    private static readonly Dictionary<string, Shape> messages_ = Learn();

    private static Dictionary<string, Shape> Learn()
    {
        var messages = new Dictionary<string, Shape>();
        foreach (var (side, frames) in Documents.Read("Game/frames.json").Entries)
            foreach (var frame in frames)
            {
                var name = Name(side, frame);
                Learn(messages.TryGetValue(name, out var shape) ? shape : messages[name] = new(), frame["MP"], "");
            }
        return messages;
    }

    /// <summary>
    /// The name under which messages of one form are learnt. Who comes back to a game hears the same as who joins, and whether there still is one.
    /// </summary>
    private static string Name(string side, JSONNode frame)
    {
        var id = frame["MI"].Text;
        var name = id is "ia" or "fa" or "RU" ? $"{id} {frame["MP"]["PT"].Text}" : id == "RK" ? "RA" : id;
        return side.StartsWith("to server") ? "> " + name : name;
    }

    private static void Learn(Shape shape, JSONNode said, string key)
    {
        foreach (var (name, value) in Parts(said, key)) Learn(Below(shape, name), value, name == Any ? "" : name);
    }

    private static Shape Below(Shape shape, string name) => alike_.Contains(name) ? shared_.Key(name) : shape.Key(name);

    private static IEnumerable<(string Name, JSONNode Value)> Parts(JSONNode said, string key)
    {
        if (free_.Contains(key)) return [];
        if (said.IsArray) return said.Select(value => (Any, value));
        if (!said.IsObject) return [];
        var isMap = maps_.Contains(key) || said.Entries.All(entry => entry.Key.All(char.IsAsciiDigit));
        return said.Entries.Select(entry => (isMap ? Any : entry.Key, entry.Value));
    }

    /// <returns>The ways to all that isn't known, such as "RA.PI.*.hat", and what to do.</returns>
    public static IEnumerable<string> Unknown(string frame, bool toServer = false)
    {
        var said = JSONNode.Parse(frame);
        var name = Name(toServer ? "to server" : "", said);
        var unknown = messages_.TryGetValue(name, out var shape) ? Unknown(shape, said["MP"], "").Select(rest => name + rest).Except(beside_) : [name];
        return unknown.Select(way => $"{way} (a new key needs an example in tests/Documents/Game/frames.json)");
    }

    private static IEnumerable<string> Unknown(Shape shape, JSONNode said, string key) => Parts(said, key).SelectMany(part =>
        alike_.Contains(part.Name) || shape.Keys.ContainsKey(part.Name)
            ? Unknown(Below(shape, part.Name), part.Value, part.Name == Any ? "" : part.Name).Select(rest => $".{part.Name}{rest}")
            : [$".{part.Name}"]);
}
