using System.Collections.Concurrent;
using System.IO.Compression;
using SkiaSharp;
using Svg.Skia;

namespace Engine;

/// <summary>
/// Assets that came later than the game: a zip with a "manifest.json" that lists them,
/// <c>{"assets":[{"name":"brick","type":"picture","file":"brick.svg"}]}</c>. Types are picture, text, or the name of a record class.
/// </summary>
public sealed class Bundle
{
    private const int MostBytes = 64 << 20;

    private sealed record Asset(string Name, string Type, string File);

    private readonly List<Asset> assets_;
    private readonly Dictionary<string, byte[]> files_ = new(StringComparer.Ordinal);
    private readonly ConcurrentDictionary<string, object?> loaded_ = new();

    /// <exception cref="InvalidDataException">It is damaged or no bundle.</exception>
    public Bundle(string name, byte[] zip)
    {
        Name = name;
        using var archive = new ZipArchive(new MemoryStream(zip));
        var left = MostBytes;
        foreach (var entry in archive.Entries)
        {
            // Read no further than the bundle may be long, whatever its table says.
            using var stream = entry.Open();
            var bytes = new MemoryStream();
            var buffer = new byte[1 << 16];
            for (int read; (read = stream.Read(buffer)) > 0; bytes.Write(buffer, 0, read))
                if ((left -= read) < 0) throw new InvalidDataException($"The bundle '{name}' is too large");
            files_[entry.FullName] = bytes.ToArray();
        }
        if (!files_.TryGetValue("manifest.json", out var manifest)) throw new InvalidDataException($"The bundle '{name}' has no manifest");
        try { assets_ = [.. JSONNode.Parse(Read(manifest))["assets"].Select(a => new Asset(a["name"].Text, a["type"].Text, a["file"].Text))]; }
        catch (System.Text.Json.JsonException exception) { throw new InvalidDataException($"The manifest of the bundle '{name}' can't be read", exception); }
    }

    public string Name { get; }
    /// <summary>False once it was unloaded.</summary>
    public bool IsLoaded { get; private set; } = true;
    public IEnumerable<string> AssetNames => assets_.Select(a => a.Name);
    public bool Contains(string asset) => Find(asset) != null;

    private Asset? Find(string name) => assets_.Find(a => string.Equals(a.Name, name, StringComparison.OrdinalIgnoreCase));

    public SKImage? Picture(string asset) => Load(asset, "picture", static (name, bytes) =>
    {
        if (!name.EndsWith(".svg", StringComparison.OrdinalIgnoreCase)) return SKImage.FromEncodedData(bytes);
        using var svg = new SKSvg();
        if (svg.Load(new MemoryStream(bytes)) is not { } picture) return null;
        // Twice its own size stays sharp on most screens.
        var size = picture.CullRect.Size;
        return SKImage.FromPicture(picture, new((int)(size.Width * 2), (int)(size.Height * 2)), SKMatrix.CreateScale(2, 2));
    });

    public string? Text(string asset) => Load(asset, "text", static (_, bytes) => Read(bytes));

    /// <summary>The record of that name and class, or the first of the class without a name; null when there is none.</summary>
    public T? Record<T>(string? asset = null) where T : class, new() =>
        (asset ?? assets_.Find(a => a.Type == typeof(T).Name)?.Name) is { } name ? Load(name, typeof(T).Name, static (_, bytes) => Records.Read<T>(Read(bytes))) : null;

    private T? Load<T>(string name, string type, Func<string, byte[], T?> read) where T : class
    {
        if (!IsLoaded || assets_.Find(a => a.Type == type && string.Equals(a.Name, name, StringComparison.OrdinalIgnoreCase)) is not { } asset) return null;
        return loaded_.GetOrAdd(asset.File, file => files_.TryGetValue(file, out var bytes) ? read(file, bytes) : null) as T;
    }

    private static string Read(byte[] bytes) => new StreamReader(new MemoryStream(bytes)).ReadToEnd();

    /// <summary>Lets go of everything in it. Pictures that a view still shows live on there.</summary>
    public void Unload()
    {
        IsLoaded = false;
        files_.Clear();
        loaded_.Clear();
    }
}
