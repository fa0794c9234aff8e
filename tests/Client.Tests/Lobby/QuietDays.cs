using System.Text.RegularExpressions;

namespace Duzu.Tests;

/// <summary>
/// Content without anything that comes and goes by the calendar: a test goes the same way on every day. Nor are newcomers taught or asked anything.
/// </summary>
public static partial class QuietDays
{
    private static readonly string[] events_ = ["winStreak", "collectionEvent", "race", "puzzles", "miniEvents", "coOp", "referralProgramme"];

    private static readonly (string Name, Func<string, string> Quieten)[] changes_ =
    [
        .. events_.Select(name => (name, (Func<string, string>)(json => BeginAt(new(2090, 1, 1), json)))),
        ("tournaments", json => json.Split("\"cups\"")[0] + "\"cups\": [] }"), ("presents", _ => "[]"),
        ("chests", json => json.Replace("\"lesson\": true", "\"lesson\": false")),
        ("login.experiments", json => json.Replace("\"duzu_curated_ads_consent\": 2", "\"duzu_curated_ads_consent\": 1")),
    ];

    /// <summary>The files that the back end gets in the place of those that it ships.</summary>
    public static IEnumerable<(string Name, string Json)> Content =>
        from change in changes_
        where IsThere(change.Name)
        select (change.Name, change.Quieten(Shipped(change.Name)));

    /// <summary>The text of a content file that ships with the back end.</summary>
    public static string Shipped(string name)
    {
        using var file = new StreamReader(Open(name) ?? throw new FileNotFoundException($"The back end ships no {name}.json: what needs it goes with its feature"));
        return file.ReadToEnd();
    }

    /// <summary>Whether the back end ships a content file of this name. A feature that was taken away has no files.</summary>
    public static bool IsThere(string name) => Open(name) != null;

    private static Stream? Open(string name) => typeof(ContentFiles).Assembly.GetManifestResourceStream(name + ".json");

    /// <summary>A file's text in which all it announces begins at that time.</summary>
    public static string BeginAt(DateTime time, string json) => Beginning().Replace(json, $"\"begins\": \"{time:s}Z\"");

    [GeneratedRegex("\"begins\": \"[^\"]*\"")]
    private static partial Regex Beginning();
}
