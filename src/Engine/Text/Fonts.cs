using System.Collections.Concurrent;
using System.Text;
using SkiaSharp;

namespace Engine;

/// <summary>The typefaces: Inter for the characters that it has, the others under "Fonts/" for other scripts, then those of the system.</summary>
public static class Fonts
{
    private sealed record Family(string Name, SKTypeface Regular, SKTypeface Bold, bool HasBold)
    {
        public SKTypeface For(int weight) => weight >= 600 ? Bold : Regular;
    }

    private const string Main = "Fonts/Inter-";
    private static readonly Lazy<Dictionary<int, SKTypeface>> inter_ = new(LoadInter);
    private static readonly Lazy<Family[]> shipped_ = new(LoadShipped);
    private static readonly ConcurrentDictionary<(int Rune, int Weight), SKTypeface> fallbacks_ = new();
    /// <summary>The language tag that asks for a font with coloured emoji; without it one with plain outlines may come first.</summary>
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

    /// <summary>Whether this regular typeface is also used for bold text, because its family has no bold one.</summary>
    internal static bool IsTooThin(SKTypeface face) => shipped_.IsValueCreated && Array.Exists(shipped_.Value, f => !f.HasBold && f.Bold == face);

    // Fonts without a bold typeface come last: they have letters of all kinds.
    private static Family[] LoadShipped() => [.. Resources.List("Fonts", ".ttf").Where(f => f.EndsWith("-Regular") && !f.StartsWith(Main)).Select(f =>
    {
        var file = Resources.Find(f, ".ttf");
        var bold = Resources.Find(f.Replace("-Regular", "-Bold"), ".ttf");
        return new Family(Path.GetFileName(f).Replace("-Regular", ""), SKTypeface.FromFile(file), SKTypeface.FromFile(bold ?? file), bold != null);
    }).OrderByDescending(f => f.HasBold)];

    private static Dictionary<int, SKTypeface> LoadInter() => new Dictionary<int, string>
    {
        [100] = "Thin", [300] = "Light", [400] = "Regular", [500] = "Medium", [600] = "SemiBold", [700] = "Bold", [800] = "ExtraBold",
    }.ToDictionary(font => font.Key, font => SKTypeface.FromFile(Resources.Find(Main + font.Value, ".ttf") ?? Resources.Find(Main + font.Value, ".otf")
        ?? throw new FileNotFoundException($"There is no {Main}{font.Value}")));
}
