using System.Collections.Concurrent;
using System.IO.Compression;
using System.Reflection;
using Duzu.Backend.Api;

namespace Duzu.Backend.Store;

/// <summary>Folders that ship within the back end, as the bundles that clients fetch.</summary>
public static class ShippedBundles
{
    private static readonly Assembly files_ = typeof(ShippedBundles).Assembly;
    private static readonly ConcurrentDictionary<string, byte[]?> made_ = new();

    /// <param name="type">As clients call them, which is the name of their folder, too.</param>
    public static void MapBundles(this Routes routes, string type) => routes.Endpoints.MapGet($"/content/assets/bundles/Android/{type}/{{version}}/{{name}}",
        (string name) => Make(type, name) is { } zip ? Results.File(zip, "application/octet-stream") : Results.NotFound());

    /// <summary>Always the same bytes, so that they have a checksum; null when there is no such bundle.</summary>
    public static byte[]? Make(string type, string name) => made_.GetOrAdd($"{type}/{name}/", static folder =>
    {
        var files = files_.GetManifestResourceNames().Where(file => file.StartsWith(folder, StringComparison.Ordinal)).Order(StringComparer.Ordinal).ToArray();
        if (files.Length == 0) return null;
        var zip = new MemoryStream();
        using (var archive = new ZipArchive(zip, ZipArchiveMode.Create, leaveOpen: true))
            foreach (var file in files)
            {
                var entry = archive.CreateEntry(file[folder.Length..]);
                entry.LastWriteTime = new(2026, 1, 1, 0, 0, 0, TimeSpan.Zero);
                using var part = entry.Open();
                using var resource = files_.GetManifestResourceStream(file)!;
                resource.CopyTo(part);
            }
        return zip.ToArray();
    });
}
