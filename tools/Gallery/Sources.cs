namespace Gallery;

/// <summary>Views are read from the source folders, so that a change shows without a build.</summary>
internal static class Sources
{
    private static string client_ = "";
    /// <summary>The folder with the game's sources; empty when there are none.</summary>
    public static string Root { get; private set; } = "";
    private static IReadOnlyList<string> folders_ = [];

    private static IEnumerable<string> Texts => client_.Length == 0 ? [] : Directory.EnumerateFiles(client_, "Texts.txt", SearchOption.AllDirectories);

    public static void Use()
    {
        var folder = new DirectoryInfo(AppContext.BaseDirectory);
        while (folder != null && !File.Exists(Path.Combine(folder.FullName, "Duzu.slnx"))) folder = folder.Parent;
        if (folder == null) return;
        Root = folder.FullName;
        client_ = Path.Combine(Root, "src/Client");
        folders_ = [.. Directory.GetDirectories(client_).SelectMany(Directory.GetDirectories).Append(client_)
            .Append(Path.Combine(folder.FullName, "tools/Gallery")).Select(f => Path.Combine(f, "Resources")).Where(Directory.Exists)];
        Resources.Folders.InsertRange(0, folders_);
    }

    public static void ReadAgain()
    {
        Resources.Rescan();
        foreach (var file in Texts) Duzu.TWLanguageManager.Instance.ProcessLanguage.Texts.Add(File.ReadAllText(file));
    }

    /// <summary>When a view, style, sample or text was last changed.</summary>
    public static DateTime Newest => folders_.SelectMany(f => Directory.EnumerateFiles(f, "*", SearchOption.AllDirectories))
        .Where(f => Path.GetExtension(f) is ".xml" or ".json" or ".svg").Concat(Texts).Select(File.GetLastWriteTimeUtc).DefaultIfEmpty().Max();
}
