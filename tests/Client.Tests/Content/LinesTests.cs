using System.Text.RegularExpressions;

namespace Duzu.Tests.Content;

/// <summary>What the compiler and its analyzers let pass.</summary>
public sealed partial class LinesTests
{
    /// <summary>As .editorconfig has it; tests, benchmarks and tools hold sample data, which may be broader.</summary>
    private const int Width = 160, WidthOfSamples = 200;

    [GeneratedRegex(@"catch( \(Exception\))? \{ \}")]
    private static partial Regex Silence();

    private static IEnumerable<(string Place, string Line, string Before)> Lines(string folder) =>
        from path in Directory.EnumerateFiles(Sources.Inside(folder), "*.cs", SearchOption.AllDirectories)
        let name = Path.GetRelativePath(Sources.Inside(), path)
        where !name.Split(Path.DirectorySeparatorChar).Any(part => part is "obj" or "bin")
        let lines = File.ReadAllLines(path)
        from line in lines.Index()
        select ($"{name}:{line.Index + 1}", line.Item, line.Index > 0 ? lines[line.Index - 1] : "");

    [Theory]
    [InlineData("src", Width)]
    [InlineData("tests", WidthOfSamples)]
    [InlineData("bench", WidthOfSamples)]
    [InlineData("tools", WidthOfSamples)]
    public void Lines_keep_their_width(string folder, int width) =>
        AssertNone(Lines(folder).Where(line => line.Line.Length > width), line => $"has {line.Line.Length} letters, and room for {width}");

    /// <summary>What fails in it ends the program, and a test run waits for it.</summary>
    [Fact]
    public void Work_that_nobody_waits_for_is_watched() =>
        AssertNone(Lines("src").Where(line => line.Line.Contains(" async void ", StringComparison.Ordinal)), _ => "should be a Task for Log.Watch");

    [Fact]
    public void Whoever_passes_over_any_failure_says_why() =>
        AssertNone(Lines("src").Where(line => Silence().IsMatch(line.Line) && !line.Before.TrimStart().StartsWith("//")), _ => "passes over any failure without a word why");

    private static void AssertNone(IEnumerable<(string Place, string Line, string Before)> lines, Func<(string Place, string Line, string Before), string> fault)
    {
        var found = lines.Select(line => $"{line.Place} {fault(line)}").ToArray();
        Assert.True(found.Length == 0, string.Join('\n', found));
    }
}
