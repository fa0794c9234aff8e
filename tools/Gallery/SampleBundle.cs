using System.IO.Compression;

namespace Gallery;

/// <summary>A look that servers bring, as if it had just come from one.</summary>
internal static class SampleBundle
{
    private static readonly Dictionary<string, DateTime> stored_ = [];

    /// <param name="folder">The folder below the back end's features; its name is that of the bundle.</param>
    public static void Store(string folder)
    {
        if (Sources.Root.Length == 0) return;
        folder = Path.Combine(Sources.Root, "src/Backend/Features", folder);
        var changed = Directory.EnumerateFiles(folder, "*", SearchOption.AllDirectories).Max(File.GetLastWriteTimeUtc);
        if (stored_.GetValueOrDefault(folder) == changed) return;
        stored_[folder] = changed;
        var zip = new MemoryStream();
        ZipFile.CreateFromDirectory(folder, zip);
        DownloadManager.Bundles.Store(Path.GetFileName(folder), 1, zip.ToArray());
    }
}
