namespace Duzu.Tests.Content;

/// <summary>A feature can be added, changed and thrown away in its folder.</summary>
public sealed class FoldersTests
{
    private static readonly IReadOnlyList<UsedTypes.Use> uses_ = UsedTypes.Of(typeof(Feature).Assembly);

    [Fact]
    public void What_all_stand_on_looks_at_nobody()
    {
        var up = uses_.Where(use => use.From.StartsWith("Base/", StringComparison.Ordinal) && !use.To.StartsWith("Base/", StringComparison.Ordinal)
            && !use.To.StartsWith("obj/", StringComparison.Ordinal));
        Assert.True(!up.Any(), $"""
            {string.Join('\n', up.Select(use => $"{use.From}/{use.File} uses {use.What} of {use.To}").Distinct().Order(StringComparer.Ordinal))}

            What stands in Base is for everybody, and knows nothing of who uses it. Let features add rows, or hear of it through Feature; or move the file to where it belongs.
            """);
    }

    [Fact]
    public void No_folder_reaches_into_a_features()
    {
        var found = uses_.Where(use => use.To.StartsWith("Features/", StringComparison.Ordinal));
        Assert.True(!found.Any(), $"""
            {string.Join('\n', found.Select(use => $"{use.From}/{use.File} uses {use.What} of {use.To}").Distinct().Order(StringComparer.Ordinal))}

            A feature's folder is its own. What it needs of others it hears through its Feature, rows of data and events of Base; what several features share goes into Shared.
            """);
    }
}
