using System.Collections.Concurrent;
using System.IO.Compression;
using System.Reflection;
using System.Text;

namespace Duzu.Backend.Store;

/// <summary>Makes bundles for clients, from folders that ship within the back end.</summary>
public static class ShippedBundles
{
    private const string Manifest = "manifest.json";

    private static readonly Assembly files_ = typeof(ShippedBundles).Assembly;
    private static readonly string[] names_ = [.. files_.GetManifestResourceNames().Order(StringComparer.Ordinal)];
    private static readonly ConcurrentDictionary<string, byte[]> made_ = new();
    private static readonly ConcurrentDictionary<(string Type, string Name), uint> checksums_ = new();

    /// <summary>A bundle's checksum; 0 when there is no such bundle.</summary>
    public static uint ChecksumOf(string type, string name) =>
        checksums_.GetOrAdd((type, name), bundle => Make(bundle.Type, bundle.Name) is { } zip ? Checksum.Crc32(zip) : 0);

    /// <summary>
    /// A bundle, always of the same bytes, so that its checksum stays the same; null when there is no such bundle. Without a manifest it has pictures that are
    /// called like their files.
    /// </summary>
    public static byte[]? Make(string type, string name)
    {
        var folder = $"{type}/{name}/";
        var found = Array.FindAll(names_, file => file.StartsWith(folder, StringComparison.Ordinal));
        return found.Length == 0 ? null : made_.GetOrAdd(folder, _ =>
        {
            var files = found.Select(file => (Name: file[folder.Length..], Bytes: File(file)!)).ToList();
            if (!files.Exists(file => file.Name == Manifest)) files.Add((Manifest, Encoding.UTF8.GetBytes(List(files.Select(file => file.Name)))));
            return Zip(files);
        });
    }

    private static string List(IEnumerable<string> pictures) =>
        $$"""{"assets":[{{string.Join(',', pictures.Select(file =>
            $$"""{"name":"{{Path.GetFileNameWithoutExtension(file)}}","type":"picture","file":"{{file}}"}"""))}}]}""";

    public static byte[] Zip(IEnumerable<(string Name, byte[] Bytes)> files)
    {
        var zip = new MemoryStream();
        using (var archive = new ZipArchive(zip, ZipArchiveMode.Create, leaveOpen: true))
            foreach (var (name, bytes) in files)
            {
                var entry = archive.CreateEntry(name);
                entry.LastWriteTime = new(2026, 1, 1, 0, 0, 0, TimeSpan.Zero);
                using var part = entry.Open();
                part.Write(bytes);
            }
        return zip.ToArray();
    }

    /// <summary>A file that ships; null when there is none.</summary>
    public static byte[]? File(string name)
    {
        using var file = files_.GetManifestResourceStream(name);
        if (file == null) return null;
        var bytes = new MemoryStream();
        file.CopyTo(bytes);
        return bytes.ToArray();
    }
}
