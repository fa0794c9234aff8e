namespace Duzu.Tests.Content;

/// <summary>A feature can be added, changed and thrown away in its folder.</summary>
public sealed class FoldersTests
{
    /// <summary>Features that others stand on.</summary>
    private static readonly HashSet<string> shared_ =
    [
        "Ads", "Boosters", "Bundles", "EventHub", "EventMultipliers", "Friends", "Inbox", "Inventory", "Loading", "Lobby", "Login", "Notifications", "Payments",
        "Previews", "Profiles", "Referral", "Rewards", "Settings", "Store", "TaskTray", "Theme", "Vantor",
    ];

    private static readonly IReadOnlyList<UsedTypes.Use> uses_ = UsedTypes.Of(typeof(Feature).Assembly);

    [Fact]
    public void What_all_stand_on_looks_at_nobody() => AssertOnly("base", from use in uses_
        where use.From.StartsWith("Base/", StringComparison.Ordinal) && use.To.StartsWith("Table/", StringComparison.Ordinal) | use.To.StartsWith("Features/", StringComparison.Ordinal)
        select $"{use.From}/{use.File} uses {use.To}", """
        What stands in Base is for everybody, and knows nothing of who uses it. Let features add rows or listen to events, or move the file to where it belongs.
        """);

    [Fact]
    public void No_folder_reaches_into_a_features() => AssertOnly("features", from use in uses_
        where use.To.StartsWith("Features/", StringComparison.Ordinal) && !use.From.StartsWith("Base/", StringComparison.Ordinal) && !shared_.Contains(use.To["Features/".Length..])
        select $"{use.From} uses {use.What} of {use.To}", """
        A feature's folder is its own. What it needs of others it hears through its Feature, rows of data and events of Base; what several features share goes into a folder of its own.
        """);

    /// <summary>What was so before stands in a list that only gets shorter.</summary>
    private static void AssertOnly(string list, IEnumerable<string> uses, string why)
    {
        var (found, known) = (uses.Distinct().Order(StringComparer.Ordinal).ToArray(), File.ReadAllLines(Sources.Inside("tests", "Client.Tests", "Content", $"FoldersTests.{list}.txt")));
        Assert.True(!found.Except(known).Any(), $"{string.Join('\n', found.Except(known))}\n\n{why}");
        Assert.True(!known.Except(found).Any(), $"Good: this is no longer so. Take it out of FoldersTests.{list}.txt:\n{string.Join('\n', known.Except(found))}");
    }
}
