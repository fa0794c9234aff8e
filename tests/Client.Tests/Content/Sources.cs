using System.Text.RegularExpressions;

namespace Duzu.Tests.Content;

/// <summary>Looks for names of texts, sounds and so on in the client's code and views.</summary>
internal static class Sources
{
    /// <summary>Fails with everything that the pattern's group finds but is not there.</summary>
    public static void AssertExist(string pattern, Func<string, bool> exists)
    {
        var root = new DirectoryInfo(AppContext.BaseDirectory);
        while (!File.Exists(Path.Combine(root.FullName, "Duzu.slnx"))) root = root.Parent!;
        AssertNone(from file in Directory.EnumerateFiles(Path.Combine(root.FullName, "src", "Client"), "*.*", SearchOption.AllDirectories)
            where Path.GetExtension(file) is ".cs" or ".xml" && !file.Split(Path.DirectorySeparatorChar).Any(f => f is "obj" or "bin")
            from Match match in Regex.Matches(File.ReadAllText(file), pattern)
            let name = match.Groups.Values.Skip(1).First(g => g.Success).Value
            where !exists(name)
            select $"{Path.GetFileName(file)}: {name}");
    }

    /// <summary>Names them all: who adds twenty texts wants to know of each.</summary>
    public static void AssertNone(IEnumerable<string> missing)
    {
        var lines = missing.Distinct().ToArray();
        Assert.True(lines.Length == 0, string.Join('\n', lines.Prepend("Missing:")));
    }
}
