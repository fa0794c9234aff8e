using System.Collections.Concurrent;
using System.Reflection.Metadata;
using System.Reflection.PortableExecutable;
using System.Text;
using SkiaSharp;
using SkiaSharp.HarfBuzz;

namespace Engine;

/// <summary>The typefaces: Inter for what it has, the fonts under "Fonts/" for other scripts, then those of the system.</summary>
public static class Fonts
{
    private static readonly Lazy<Dictionary<int, SKTypeface>> inter_ = new(LoadInter);
    private static readonly Lazy<(SKTypeface Regular, SKTypeface Bold)[]> shipped_ = new(LoadShipped);
    private static readonly ConcurrentDictionary<(int Rune, int Weight), SKTypeface> fallbacks_ = new();
    private static readonly ConcurrentDictionary<SKTypeface, SKShaper> shapers_ = new();

    public static SKTypeface Inter(int weight)
    {
        var fonts = inter_.Value;
        if (fonts.TryGetValue(weight, out var exact)) return exact;
        return fonts.MinBy(f => Math.Abs(f.Key - weight)).Value;
    }

    /// <summary>The typeface that has the character.</summary>
    public static SKTypeface For(Rune rune, int weight)
    {
        var main = Inter(weight);
        if (rune.Value < 0x250 || Has(main, rune.Value)) return main;
        return fallbacks_.GetOrAdd((rune.Value, weight), static key =>
        {
            foreach (var (regular, bold) in shipped_.Value)
                if (Has(regular, key.Rune)) return key.Weight >= 600 ? bold : regular;
            return SKFontManager.Default.MatchCharacter(null, new SKFontStyle(key.Weight, 5, SKFontStyleSlant.Upright), null, key.Rune) ?? Inter(key.Weight);
        });
    }

    private static readonly ConcurrentDictionary<SKTypeface, SKFont> probes_ = new();
    internal static bool Has(SKTypeface face, int rune) => probes_.GetOrAdd(face, static f => new SKFont(f)).ContainsGlyph(rune);

    internal static SKShaper Shaper(SKTypeface face) => shapers_.GetOrAdd(face, static f => new SKShaper(f));

    private static (SKTypeface, SKTypeface)[] LoadShipped() => [.. Resources.List("Fonts", ".ttf").Where(f => f.EndsWith("-Regular")).Select(f =>
    {
        var regular = SKTypeface.FromFile(Resources.Find(f, ".ttf"));
        return (regular, Resources.Find(f.Replace("-Regular", "-Bold"), ".ttf") is { } bold ? SKTypeface.FromFile(bold) : regular);
    })];

    // The package keeps its fonts in one resource of its assembly: an index, then the files.
    private static Dictionary<int, SKTypeface> LoadInter()
    {
        using var assembly = typeof(Fonts).Assembly.GetManifestResourceStream("InterFonts") ?? throw new FileNotFoundException("The font Inter was not built in");
        using var image = new PEReader(assembly);
        var metadata = image.GetMetadataReader();
        var resource = metadata.ManifestResources.Select(metadata.GetManifestResource).First(r => metadata.GetString(r.Name) == "!AvaloniaResources");
        var section = image.GetSectionData(image.PEHeaders.CorHeader!.ResourcesDirectory.RelativeVirtualAddress).GetContent((int)resource.Offset, 4);
        var length = BitConverter.ToInt32([.. section]);
        var bytes = image.GetSectionData(image.PEHeaders.CorHeader.ResourcesDirectory.RelativeVirtualAddress).GetContent((int)resource.Offset + 4, length).ToArray();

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
        return fonts;
    }
}
