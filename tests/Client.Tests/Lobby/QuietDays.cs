using System.Text.RegularExpressions;

namespace Duzu.Tests;

/// <summary>What comes and goes by the calendar stays away: a test goes the same way on every day. Nor are newcomers taught or asked anything.</summary>
public static partial class QuietDays
{
    private static readonly string[] events_ = ["winStreak", "collectionEvent", "race", "puzzles", "miniEvents", "coOp", "referralProgramme"];

    /// <summary>What the back end is told instead of what it ships, by the file.</summary>
    public static IEnumerable<(string Name, string Json)> Content => events_.Select(name => (name, BeginAt(new(2090, 1, 1), Shipped(name))))
        .Append(("tournaments", Shipped("tournaments").Split("\"cups\"")[0] + "\"cups\": [] }"))
        .Append(("presents", "[]")).Append(("chests", Shipped("chests").Replace("\"lesson\": true", "\"lesson\": false")))
        .Append(("login.experiments", Shipped("login.experiments").Replace("\"duzu_curated_ads_consent\": 2", "\"duzu_curated_ads_consent\": 1")));

    /// <summary>What a file of the back end says for everybody.</summary>
    public static string Shipped(string name)
    {
        using var file = new StreamReader(typeof(ContentFiles).Assembly.GetManifestResourceStream(name + ".json")!);
        return file.ReadToEnd();
    }

    /// <summary>The same, but all it announces begins then.</summary>
    public static string BeginAt(DateTime time, string json) => Beginning().Replace(json, $"\"begins\": \"{time:s}Z\"");

    [GeneratedRegex("\"begins\": \"[^\"]*\"")]
    private static partial Regex Beginning();
}
