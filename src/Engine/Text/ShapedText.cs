/*
 * Shapes short texts with HarfBuzz and keeps the results for reuse. Of looks a text up by all that
 * affects its shape and calls Shape when it is missing. Shape gets glyphs and advances in font
 * units, scales them to the wanted size, and builds a Skia blob along with the caret positions.
 * The caches are static and shared by all callers, so a HarfBuzz font is locked while it shapes.
 */
using System.Collections.Concurrent;
using SkiaSharp;
using SkiaSharp.HarfBuzz;
using Buffer = HarfBuzzSharp.Buffer;

namespace Engine;

/// <summary>A few letters of one typeface, ready to be drawn. The same ones are shaped only once.</summary>
internal sealed class ShapedText
{
    private const int Most = 8000;
    /// <summary>
    /// Holds everything Shape reads. A style setting that comes to change glyphs or widths must be
    /// added here, or texts would share the wrong result; colour and underline don't matter to the
    /// blob.
    /// </summary>
    private readonly record struct Key(string Text, SKTypeface Face, float Size, float Spacing, bool Italic, bool RightToLeft, bool EvenDigits);

    private static readonly ConcurrentDictionary<Key, ShapedText> kept_ = new();
    /// <summary>
    /// One for each typeface is enough, because shaping is done in font units and not in pixels.
    /// </summary>
    private static readonly ConcurrentDictionary<SKTypeface, HarfBuzzSharp.Font> shapers_ = new();
    private static readonly HarfBuzzSharp.Feature[] evenDigits_ = [HarfBuzzSharp.Feature.Parse("tnum")];
    private static readonly ConcurrentDictionary<(SKTypeface, float, bool), SKFont> fonts_ = new();

    public SKTextBlob? Blob { get; private init; }
    public float Width { get; private init; }
    /// <summary>From the left, where a caret stands before each character and after the last.</summary>
    public float[] Carets { get; private init; } = [0];

    public static ShapedText Of(string text, SKTypeface face, TextStyle style, bool rightToLeft)
    {
        var key = new Key(text, face, style.Size, style.Spacing, style.Italic, rightToLeft, style.EvenDigits);
        if (kept_.TryGetValue(key, out var found)) return found;
        if (kept_.Count >= Most)
        {
            // Only the references go; a layout that holds a shaped text keeps it.
            kept_.Clear();
            // Text that grows leaves one for every size.
            fonts_.Clear();
        }
        return kept_[key] = Shape(key);
    }

    private static SKFont Font(Key key) => fonts_.GetOrAdd((key.Face, key.Size, key.Italic), static k =>
        new SKFont(k.Item1, k.Item2)
        {
            Subpixel = true, Edging = SKFontEdging.Antialias, Hinting = SKFontHinting.None, SkewX = k.Item3 ? -.2f : 0,
            Embolden = Fonts.IsTooThin(k.Item1),
        });

    private static HarfBuzzSharp.Font Shaper(SKTypeface typeface) => shapers_.GetOrAdd(typeface, static t =>
    {
        using var stream = t.OpenStream(out var index);
        using var data = stream.ToHarfBuzzBlob();
        var font = new HarfBuzzSharp.Font(new HarfBuzzSharp.Face(data, index) { UnitsPerEm = t.UnitsPerEm });
        // With this scale positions come out in font units, which Shape turns into pixels.
        font.SetScale(t.UnitsPerEm, t.UnitsPerEm);
        font.SetFunctionsOpenType();
        return font;
    });

    private static ShapedText Shape(Key key)
    {
        using var buffer = new Buffer();
        buffer.AddUtf16(key.Text);
        buffer.Direction = key.RightToLeft ? HarfBuzzSharp.Direction.RightToLeft : HarfBuzzSharp.Direction.LeftToRight;
        // Fills in script and language from the letters; the direction set above stays.
        buffer.GuessSegmentProperties();
        var shaper = Shaper(key.Face);
        lock (shaper) shaper.Shape(buffer, key.EvenDigits ? evenDigits_ : []);
        var infos = buffer.GetGlyphInfoSpan();
        if (infos.Length == 0) return new();
        var places = buffer.GetGlyphPositionSpan();
        var (glyphs, points) = (new ushort[infos.Length], new SKPoint[infos.Length]);
        // At size 20 with 1000 units to the em, a unit is .02, so an advance of 600 is 12 wide.
        var (x, y, unit) = (0f, 0f, key.Size / key.Face.UnitsPerEm);
        var carets = new float[key.Text.Length + 1];
        // Glyphs come from left to right, so in right-to-left text the first one belongs to the
        // end of the text. That is why "before" starts at the text's length.
        var (start, before) = (0f, key.Text.Length);
        for (var i = 0; i < glyphs.Length; i++)
        {
            // What no font on this machine has is a dot instead of a box.
            glyphs[i] = infos[i].Codepoint != 0 ? (ushort)infos[i].Codepoint : Font(key).GetGlyph('•');
            // HarfBuzz counts upwards and Skia downwards, hence the minus for y.
            points[i] = new(x + places[i].XOffset * unit, y - places[i].YOffset * unit);
            x += places[i].XAdvance * unit;
            y -= places[i].YAdvance * unit;
            // Spacing goes between letters, not between a letter and its marks.
            var first = (int)infos[i].Cluster;
            if (i + 1 < glyphs.Length && infos[i + 1].Cluster == first) continue;
            x += key.Spacing;
            // Letters drawn as one share its width.
            var last = key.RightToLeft ? before : i + 1 < glyphs.Length ? (int)infos[i + 1].Cluster : key.Text.Length;
            // Two letters drawn as one glyph 10 wide get carets at 0, 5 and 10. From right to
            // left, two glyphs 6 and 4 wide give 10, 6 and 0, as the text begins at the right.
            for (var at = first; at <= last; at++)
            {
                var part = (x - start) * (at - first) / Math.Max(1, last - first);
                carets[at] = key.RightToLeft ? x - part : start + part;
            }
            (start, before) = (x, first);
        }
        using var builder = new SKTextBlobBuilder();
        builder.AddPositionedRun(glyphs, Font(key), points);
        return new() { Blob = builder.Build(), Width = x, Carets = carets };
    }
}
