using System.Collections.Concurrent;
using System.IO.Compression;
using SkiaSharp;

namespace Engine;

/// <summary>
/// Assets that came later than the game: a zip with a "manifest.json" that lists them,
/// <c>{"assets":[{"name":"brick","type":"picture","file":"brick.svg"}]}</c>. Types are picture, text, or what a record's class is called.
/// </summary>
public sealed class Bundle
{
    private const int MostBytes = 64 << 20;
    private const string PictureType = "picture", TextType = "text";
    /// <summary>How much larger than its own size vector art is drawn, to be sharp on most screens.</summary>
    private const float Sharpness = 2;

    private sealed record Entry(string Name, string Type, string File);

    private readonly List<Entry> assets_ = [];
    private readonly Func<string, string?>? findArt_;
    private readonly Dictionary<string, byte[]> files_ = new(StringComparer.Ordinal);
    private readonly ConcurrentDictionary<string, object?> loaded_ = new();

    /// <exception cref="InvalidDataException">The file is damaged, or no bundle.</exception>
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
            var file = files_[entry.FullName] = bytes.ToArray();
            if (Checksum.Crc32(file) != entry.Crc32) throw new InvalidDataException($"'{entry.FullName}' in the bundle '{name}' is damaged");
        }
        if (!files_.TryGetValue("manifest.json", out var manifest)) throw new InvalidDataException($"The bundle '{name}' has no manifest");
        try
        {
            var assets = JSONNode.Parse(Read(manifest))["assets"];
            if (!assets.IsArray) throw new InvalidDataException($"The manifest of the bundle '{name}' has no list of assets");
            assets_ = [.. assets.Select(a => new Entry(a["name"].Text, a["type"].Text, a["file"].Text))];
        }
        catch (System.Text.Json.JsonException exception) { throw new InvalidDataException($"The manifest of the bundle '{name}' can't be read", exception); }
    }

    /// <summary>A bundle that ships with the game: its pictures are resources.</summary>
    /// <param name="findArt">The resource path of an asset's picture, or null.</param>
    public Bundle(string name, Func<string, string?> findArt) => (Name, findArt_) = (name, findArt);

    public string Name { get; }
    /// <summary>Whether the bundle can be read, which it can't after <see cref="Unload"/>.</summary>
    public bool IsLoaded { get; private set; } = true;
    /// <summary>The names of its pictures; none for one that ships with the game.</summary>
    public IEnumerable<string> Pictures => assets_.Where(asset => asset.Type == PictureType).Select(asset => asset.Name);
    public bool Contains(string asset) =>
        findArt_?.Invoke(asset) != null || assets_.Exists(a => string.Equals(a.Name, asset, StringComparison.OrdinalIgnoreCase));

    public SKImage? Picture(string asset)
    {
        if (IsLoaded && findArt_ != null) return findArt_(asset) is { } own ? Draw(own) : null;
        return Load(asset, PictureType, (_, bytes) => ArtPath(asset) is { } path ? Draw(path) : SKImage.FromEncodedData(bytes));
    }

    private static SKImage? Draw(string path)
    {
        var size = Art.Size(path);
        var image = Art.Image(path, (int)(size.Width * Sharpness), (int)(size.Height * Sharpness));
        if (image != null) Art.Know(image, path);
        return image;
    }

    /// <summary>A resource path under which pictures show the asset in just the size they need; null when it's no vector art.</summary>
    public string? ArtPath(string asset)
    {
        if (!IsLoaded || Find(asset, PictureType) is not { } entry || !entry.File.EndsWith(".svg", StringComparison.OrdinalIgnoreCase)
            || !files_.TryGetValue(entry.File, out var svg))
            return null;
        // Another version of the bundle may have other art by that name.
        var path = $"{Name}/{entry.File}/{Checksum.Crc32(svg)}";
        Art.Give(path, Read(svg));
        return path;
    }

    private Entry? Find(string name, string type) => assets_.Find(a => a.Type == type && string.Equals(a.Name, name, StringComparison.OrdinalIgnoreCase));

    public string? Text(string asset) => Load(asset, TextType, static (_, bytes) => Read(bytes));

    /// <summary>The record of that name, whatever its class is called elsewhere; without a name the first of the class. Null when there is none.</summary>
    public T? Record<T>(string? asset = null) where T : class
    {
        var found = asset == null ? assets_.Find(a => a.Type == typeof(T).Name)
            : Find(asset, typeof(T).Name)
                ?? assets_.Find(a => a.Type is not (PictureType or TextType) && string.Equals(a.Name, asset, StringComparison.OrdinalIgnoreCase));
        return found == null ? null : Load(found.Name, found.Type, static (_, bytes) =>
        {
            var record = Activator.CreateInstance<T>();
            Records.Fill(record, JSONNode.Parse(Read(bytes)));
            return record;
        });
    }

    /// <summary>The asset of that name as a picture, a text or a record, as the class says.</summary>
    public T? Asset<T>(string asset) where T : class =>
        typeof(T) == typeof(SKImage) ? Picture(asset) as T : typeof(T) == typeof(string) ? Text(asset) as T : Record<T>(asset);

    private T? Load<T>(string name, string type, Func<string, byte[], T?> read) where T : class
    {
        if (!IsLoaded || Find(name, type) is not { } asset) return null;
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
