using Engine;

namespace Gallery;

/// <summary>Views are read from the source folders, so that a change shows without a build.</summary>
internal static class Sources
{
    public static IReadOnlyList<string> Folders { get; private set; } = [];

    public static void Use()
    {
        var folder = new DirectoryInfo(AppContext.BaseDirectory);
        while (folder != null && !File.Exists(Path.Combine(folder.FullName, "Duzu.slnx"))) folder = folder.Parent;
        if (folder == null) return;
        Folders = [Path.Combine(folder.FullName, "src/Client/Resources"), Path.Combine(folder.FullName, "tools/Gallery/Resources")];
        Resources.Folders.InsertRange(0, Folders);
    }

    /// <summary>When a view, style, sample or text was last changed.</summary>
    public static DateTime Newest => Folders.SelectMany(f => Directory.EnumerateFiles(f, "*", SearchOption.AllDirectories))
        .Where(f => Path.GetExtension(f) is ".xml" or ".json" or ".svg" or ".txt").Select(File.GetLastWriteTimeUtc).DefaultIfEmpty().Max();
}
