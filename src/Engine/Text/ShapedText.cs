using System.Collections.Concurrent;
using SkiaSharp;
using SkiaSharp.HarfBuzz;

namespace Engine;

/// <summary>A few letters of one typeface, ready to be drawn. The same ones are shaped only once.</summary>
internal sealed class ShapedText
{
    private const int Most = 8000;
    private readonly record struct Key(string Text, SKTypeface Face, float Size, float Spacing, bool Italic, bool RightToLeft);

    private static readonly ConcurrentDictionary<Key, ShapedText> kept_ = new();
    private static readonly ConcurrentDictionary<SKTypeface, SKShaper> shapers_ = new();
    private static readonly ConcurrentDictionary<(SKTypeface, float, bool), SKFont> fonts_ = new();

    public SKTextBlob? Blob { get; private init; }
    public float Width { get; private init; }

    public static ShapedText Of(string text, SKTypeface face, TextStyle style, bool rightToLeft)
    {
        var key = new Key(text, face, style.Size, style.Spacing, style.Italic, rightToLeft);
        if (kept_.TryGetValue(key, out var found)) return found;
        if (kept_.Count >= Most) kept_.Clear();
        return kept_[key] = Shape(key);
    }

    private static SKFont Font(Key key) => fonts_.GetOrAdd((key.Face, key.Size, key.Italic), static k =>
        new SKFont(k.Item1, k.Item2) { Subpixel = true, Edging = SKFontEdging.Antialias, Hinting = SKFontHinting.None, SkewX = k.Item3 ? -.2f : 0 });

    private static ShapedText Shape(Key key)
    {
        var font = Font(key);
        var shaper = shapers_.GetOrAdd(key.Face, static f => new SKShaper(f));
        using var buffer = new HarfBuzzSharp.Buffer();
        buffer.AddUtf16(key.Text);
        buffer.Direction = key.RightToLeft ? HarfBuzzSharp.Direction.RightToLeft : HarfBuzzSharp.Direction.LeftToRight;
        buffer.GuessSegmentProperties();
        SKShaper.Result shaped;
        lock (shaper) shaped = shaper.Shape(buffer, font);
        var glyphs = Array.ConvertAll(shaped.Codepoints, c => (ushort)c);
        var points = shaped.Points;
        var (letters, cluster) = (0, uint.MaxValue);
        // Spacing goes between letters, not between a letter and its marks.
        for (var i = 0; i < glyphs.Length; i++)
        {
            if (shaped.Clusters[i] != cluster) letters++;
            cluster = shaped.Clusters[i];
            points[i].X += key.Spacing * (letters - 1);
        }
        if (glyphs.Length == 0) return new();
        using var builder = new SKTextBlobBuilder();
        builder.AddPositionedRun(glyphs, font, points);
        return new() { Blob = builder.Build(), Width = shaped.Width + key.Spacing * letters };
    }
}
