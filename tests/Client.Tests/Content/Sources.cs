using System.Text.RegularExpressions;

namespace Duzu.Tests.Content;

/// <summary>Looks for names of texts, sounds and so on in the client's code and views.</summary>
internal static class Sources
{
    /// <summary>What the pattern's group finds but is not there.</summary>
    public static List<(string File, string Name)> Missing(string pattern, Func<string, bool> exists)
    {
        var root = new DirectoryInfo(AppContext.BaseDirectory);
        while (!File.Exists(Path.Combine(root.FullName, "Duzu.slnx"))) root = root.Parent!;
        return [.. (from file in Directory.EnumerateFiles(Path.Combine(root.FullName, "src", "Client"), "*.*", SearchOption.AllDirectories)
                where Path.GetExtension(file) is ".cs" or ".xml" && !file.Split(Path.DirectorySeparatorChar).Any(f => f is "obj" or "bin")
                from Match match in Regex.Matches(File.ReadAllText(file), pattern)
                let name = match.Groups.Values.Skip(1).First(g => g.Success).Value
                where !exists(name)
                select (Path.GetFileName(file), name)).Distinct()];
    }
}
