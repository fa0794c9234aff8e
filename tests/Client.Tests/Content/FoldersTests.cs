namespace Duzu.Tests.Content;

/// <summary>A feature can be added, changed and thrown away in its folder.</summary>
public sealed class FoldersTests
{
    private static readonly IReadOnlyList<UsedTypes.Use> uses_ = UsedTypes.Of(typeof(Feature).Assembly);
    /// <summary>Each may use those before it.</summary>
    private static readonly string[] order_ = ["Base", "Shared", "Table", "Features"];

    private static int PlaceOf(string folder) => Array.IndexOf(order_, folder.Split('/')[0]);

    private static void AssertNone(Func<UsedTypes.Use, bool> isWrong, string advice)
    {
        var found = uses_.Where(isWrong).Select(use => $"{use.From}/{use.File} uses {use.What} of {use.To}").Distinct().Order(StringComparer.Ordinal).ToArray();
        Assert.True(found.Length == 0, $"{string.Join('\n', found)}\n\n{advice}");
    }

    [Fact]
    public void Nobody_looks_up() => AssertNone(use => PlaceOf(use.From) >= 0 && PlaceOf(use.To) > PlaceOf(use.From), """
        The order is Base, Shared, Table, Features. What stands below knows nothing of who uses it: let those above add rows, or hear of it through Feature; or move the file to where it belongs.
        `Match` tells everybody of the game that is on.
        """);

    [Fact]
    public void No_folder_reaches_into_a_features() => AssertNone(use => PlaceOf(use.To) == order_.Length - 1, """
        A feature's folder is its own. What it needs of others it hears through its Feature, rows of data and events of Base; what several features share goes into Shared.
        """);
}
