namespace Engine;

/// <summary>
/// What ships with the game, by path without an ending ("Art/coin", "Popups/Common/Toast"), case-exactly.
/// </summary>
public static class Resources
{
    private static readonly Lock lock_ = new();
    private static Dictionary<string, string>? files_;

    /// <summary>The folders that are searched. A file that several of them have is taken from the first.</summary>
    public static List<string> Folders { get; } = [Path.Combine(AppContext.BaseDirectory, "Resources")];

    /// <summary>Looks at the folders afresh: after one was added, or its files changed.</summary>
    public static void Rescan()
    {
        lock (lock_) files_ = null;
    }

    private static Dictionary<string, string> Files
    {
        get
        {
            lock (lock_)
            {
                if (files_ != null) return files_;
                files_ = new(StringComparer.Ordinal);
                foreach (var folder in Folders.Where(Directory.Exists))
                    foreach (var file in Directory.EnumerateFiles(folder, "*", SearchOption.AllDirectories))
                        files_.TryAdd(Path.GetRelativePath(folder, file).Replace('\\', '/'), file);
                return files_;
            }
        }
    }

    /// <summary>The file of that path and ending (".svg"), or null.</summary>
    public static string? Find(string path, string ending) => Files.GetValueOrDefault(path.TrimStart('/') + ending);
    public static bool Exists(string path, string ending) => Find(path, ending) != null;

    /// <summary>The paths below a folder that have the ending, sorted, without it.</summary>
    public static IEnumerable<string> List(string folder, string ending) =>
        Files.Keys.Where(f => (folder.Length == 0 || f.StartsWith(folder.TrimEnd('/') + "/", StringComparison.Ordinal))
            && f.EndsWith(ending, StringComparison.Ordinal))
            .Select(f => f[..^ending.Length]).Order(StringComparer.Ordinal);

    public static string ReadText(string path, string ending) => File.ReadAllText(Need(path, ending));

    private static string Need(string path, string ending) => Find(path, ending) ?? throw new FileNotFoundException($"There is no resource '{path}{ending}'");
}
