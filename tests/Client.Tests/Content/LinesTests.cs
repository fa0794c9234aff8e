using System.Text.RegularExpressions;

namespace Duzu.Tests;

/// <summary>What the compiler and its analyzers let pass.</summary>
public sealed partial class LinesTests
{
    /// <summary>As .editorconfig has it; tests, benchmarks and tools hold sample data, which may be broader.</summary>
    private const int Width = 160, WidthOfSamples = 200;

    /// <summary>Finds a catch that does nothing, on however many lines, without a comment above or in it.</summary>
    [GeneratedRegex(@"(?<!//.*\n.*)catch(\s*\(Exception\))?\s*\{\s*\}")]
    private static partial Regex Silence();

    private static IEnumerable<(string Name, string Text)> Files(string folder) =>
        from path in Directory.EnumerateFiles(Sources.Inside(folder), "*.cs", SearchOption.AllDirectories)
        let name = Path.GetRelativePath(Sources.Inside(), path)
        where !name.Split(Path.DirectorySeparatorChar).Any(part => part is "obj" or "bin")
        select (name, File.ReadAllText(path));

    private static IEnumerable<(string Place, string Line)> Lines(string folder) =>
        from file in Files(folder)
        from line in file.Text.Split('\n').Index()
        select ($"{file.Name}:{line.Index + 1}", line.Item);

    [Theory]
    [InlineData("src", Width)]
    [InlineData("tests", WidthOfSamples)]
    [InlineData("bench", WidthOfSamples)]
    [InlineData("tools", WidthOfSamples)]
    public void Lines_keep_their_width(string folder, int width) =>
        AssertNone(from line in Lines(folder) where line.Line.Length > width select $"{line.Place} has {line.Line.Length} letters, and room for {width}");

    [Fact]
    public void Whoever_passes_over_any_failure_says_why() =>
        AssertNone(from file in Files("src")
                   from silence in Silence().Matches(file.Text)
                   select $"{file.Name}:{file.Text[..silence.Index].Count(letter => letter == '\n') + 1} passes over any failure without a word why");

    private static void AssertNone(IEnumerable<string> faults)
    {
        var found = faults.ToArray();
        Assert.True(found.Length == 0, string.Join('\n', found));
    }
}
