using System.Text.RegularExpressions;

namespace Duzu.Tests;

/// <summary>Looks for names of texts, sounds and so on in the client's code and views.</summary>
internal static class Sources
{
    /// <summary>Fails with everything that the pattern's group finds but is not there.</summary>
    public static void AssertExist(string pattern, Func<string, bool> exists)
    {
        AssertNone(from file in Files(".cs", ".xml")
                   from match in Regex.Matches(File.ReadAllText(file.Path), pattern)
                   let name = match.Groups.Values.Skip(1).First(g => g.Success).Value
                   where !exists(name)
                   select $"{Path.GetFileName(file.Path)}: {name}");
    }

    /// <summary>A path from the root of the repository.</summary>
    public static string Inside(params string[] path)
    {
        var root = new DirectoryInfo(AppContext.BaseDirectory);
        while (!File.Exists(Path.Combine(root.FullName, "Duzu.slnx"))) root = root.Parent!;
        return Path.Combine([root.FullName, .. path]);
    }

    /// <summary>The client's files, each with the feature's folder that it lies in.</summary>
    public static IEnumerable<(string Path, string Folder)> Files(params string[] extensions)
    {
        var client = Inside("src", "Client");
        return from path in Directory.EnumerateFiles(client, "*.*", SearchOption.AllDirectories)
               let folders = Path.GetRelativePath(client, path).Split(Path.DirectorySeparatorChar)
               where extensions.Contains(Path.GetExtension(path)) && folders[0] is not ("obj" or "bin")
               select (path, folders[folders[0] == "Resources" || folders.Length == 1 ? 0 : 1]);
    }

    /// <summary>Fails when anything is missing, and names all of it: whoever adds twenty texts wants to know of each.</summary>
    public static void AssertNone(IEnumerable<string> missing)
    {
        var lines = missing.Distinct().ToArray();
        Assert.True(lines.Length == 0, string.Join('\n', lines.Prepend("Missing:")));
    }
}
