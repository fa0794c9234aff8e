using System.Collections.Concurrent;
using System.Reflection.Metadata;
using System.Reflection.PortableExecutable;
using System.Text;
using SkiaSharp;

namespace Engine;

/// <summary>
/// The typefaces: Inter for what it has, the fonts under "Fonts/" for other scripts, then those of the system.
/// </summary>
public static class Fonts
{
    private sealed record Family(string Name, SKTypeface Regular, SKTypeface Bold, bool HasBold)
    {
        public SKTypeface For(int weight) => weight >= 600 ? Bold : Regular;
    }

    private static readonly Lazy<Dictionary<int, SKTypeface>> inter_ = new(LoadInter);
    private static readonly Lazy<Family[]> shipped_ = new(LoadShipped);
    private static readonly ConcurrentDictionary<(int Rune, int Weight), SKTypeface> fallbacks_ = new();
    /// <summary>How a font for coloured pictures is asked for; else one with plain outlines may come first.</summary>
    private static readonly string[] emoji_ = ["und-Zsye"];
    private static readonly ConcurrentDictionary<int, SKTypeface> weights_ = new();
    private static readonly ConcurrentDictionary<SKTypeface, SKFont> probes_ = new();

    public static SKTypeface Inter(int weight) => weights_.GetOrAdd(weight, static w => inter_.Value.MinBy(f => Math.Abs(f.Key - w)).Value);

    /// <summary>A font's name at the end of its path.</summary>
    internal static string Name(string path) => path[(path.LastIndexOf('/') + 1)..];

    /// <summary>The typeface that has the character; the one asked for by name when it does.</summary>
    public static SKTypeface For(Rune rune, int weight, string? name = null)
    {
        if (name != null && Array.Find(shipped_.Value, f => f.Name == name) is { } family && Has(family.Regular, rune.Value)) return family.For(weight);
        var main = Inter(weight);
        if (rune.Value < 0x250 || Has(main, rune.Value)) return main;
        return fallbacks_.GetOrAdd((rune.Value, weight), static key =>
            Array.Find(shipped_.Value, f => Has(f.Regular, key.Rune))?.For(key.Weight)
                ?? SKFontManager.Default.MatchCharacter(null, new SKFontStyle(key.Weight, 5, SKFontStyleSlant.Upright),
                    key.Rune >= 0x1f000 ? emoji_ : null, key.Rune)
                ?? Inter(key.Weight));
    }

    internal static bool Has(SKTypeface face, int rune) => probes_.GetOrAdd(face, static f => new SKFont(f)).ContainsGlyph(rune);

    /// <summary>Whether a typeface stands in for a bold one that there isn't.</summary>
    internal static bool IsTooThin(SKTypeface face) => shipped_.IsValueCreated && Array.Exists(shipped_.Value, f => !f.HasBold && f.Bold == face);

    // Those with letters of all kinds and no bold ones come last.
    private static Family[] LoadShipped() => [.. Resources.List("Fonts", ".ttf").Where(f => f.EndsWith("-Regular")).Select(f =>
    {
        var file = Resources.Find(f, ".ttf");
        var bold = Resources.Find(f.Replace("-Regular", "-Bold"), ".ttf");
        return new Family(Path.GetFileName(f).Replace("-Regular", ""), SKTypeface.FromFile(file), SKTypeface.FromFile(bold ?? file), bold != null);
    }).OrderByDescending(f => f.HasBold)];

    // The package keeps its fonts in one resource of its assembly: an index, then the files.
    private static Dictionary<int, SKTypeface> LoadInter()
    {
        using var assembly = typeof(Fonts).Assembly.GetManifestResourceStream("InterFonts")
            ?? throw new FileNotFoundException("The font Inter was not built in");
        using var image = new PEReader(assembly);
        var metadata = image.GetMetadataReader();
        var resource = metadata.ManifestResources.Select(metadata.GetManifestResource).First(r => metadata.GetString(r.Name) == "!AvaloniaResources");
        var section = image.GetSectionData(image.PEHeaders.CorHeader!.ResourcesDirectory.RelativeVirtualAddress).GetContent((int)resource.Offset, 4);
        var length = BitConverter.ToInt32([.. section]);
        var bytes = image.GetSectionData(image.PEHeaders.CorHeader.ResourcesDirectory.RelativeVirtualAddress)
            .GetContent((int)resource.Offset + 4, length).ToArray();

        using var reader = new BinaryReader(new MemoryStream(bytes));
        var data = reader.ReadInt32() + 4;
        reader.ReadInt32();
        var weights = new Dictionary<string, int> { ["Thin"] = 100, ["Light"] = 300, ["Regular"] = 400, ["Medium"] = 500, ["SemiBold"] = 600, ["Bold"] = 700 };
        var fonts = new Dictionary<int, SKTypeface>();
        for (var count = reader.ReadInt32(); count > 0; count--)
        {
            var name = Path.GetFileNameWithoutExtension(reader.ReadString());
            var (offset, size) = (reader.ReadInt32(), reader.ReadInt32());
            if (weights.TryGetValue(name.Replace("Inter-", ""), out var weight))
                fonts[weight] = SKTypeface.FromStream(new MemoryStream(bytes, data + offset, size, false));
        }
        if (Resources.Find("Fonts/Inter-ExtraBold", ".otf") is { } heaviest) fonts[800] = SKTypeface.FromFile(heaviest);
        return fonts;
    }
}
