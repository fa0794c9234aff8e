using System.Text;
using HarfBuzzSharp;
using SkiaSharp;
using SkiaSharp.HarfBuzz;

namespace Engine;

public enum TextAlign { Center, Left, Right, Start, End }
public enum TextAnchor { Middle, Top, Bottom }

/// <summary>Shaped text, broken into lines, in the order it's drawn.</summary>
internal sealed class TextLayout
{
    /// <summary>Glyphs of one typeface and style, or a sprite.</summary>
    internal sealed class Run
    {
        public required TextStyle Style;
        public SKTextBlob? Blob;
        public SKFont? Font;
        public string? Sprite;
        public float X, Width;
        public ushort[] Glyphs = [];
        public SKPoint[] Points = [];
    }

    internal sealed class Line
    {
        public List<Run> Runs = [];
        public float X, Baseline, Top, Width, Height;
    }

    private sealed class Word
    {
        public List<Run> Runs = [];
        public float Width;
        public float Blank;
        public sbyte Direction;
        public bool Breaks;
    }

    public List<Line> Lines { get; } = [];
    public float Width { get; private set; }
    public float Height { get; private set; }

    public static TextLayout Build(List<TextSpan> spans, float width, bool wraps, TextAlign align, bool rightToLeft, float lineSpacing, float wordSpacing)
    {
        var layout = new TextLayout();
        var paragraph = new List<Word>();
        foreach (var word in Words(spans, wordSpacing))
        {
            paragraph.Add(word);
            if (!word.Breaks) continue;
            layout.Add(paragraph, wraps ? width : float.MaxValue, rightToLeft);
            paragraph.Clear();
        }
        if (paragraph.Count > 0 || layout.Lines.Count == 0) layout.Add(paragraph, wraps ? width : float.MaxValue, rightToLeft);

        var top = 0f;
        var fallback = spans.Count > 0 ? spans[^1].Style : default;
        foreach (var line in layout.Lines)
        {
            var style = line.Runs.Count > 0 ? line.Runs.MaxBy(r => r.Style.Size)!.Style : fallback;
            line.Height = style.LineHeight > 0 ? style.LineHeight : style.Size * 1.25f;
            line.Top = top;
            // Inter's capitals stand in the middle of their line.
            line.Baseline = top + line.Height / 2 + style.Size * .363f;
            top += line.Height + lineSpacing;
            layout.Width = Math.Max(layout.Width, line.Width);
        }
        layout.Height = Math.Max(0, top - lineSpacing);
        var side = align switch
        {
            TextAlign.Start => rightToLeft ? TextAlign.Right : TextAlign.Left,
            TextAlign.End => rightToLeft ? TextAlign.Left : TextAlign.Right,
            _ => align,
        };
        foreach (var line in layout.Lines)
            line.X = side switch { TextAlign.Left => 0, TextAlign.Right => width - line.Width, _ => (width - line.Width) / 2 };
        return layout;
    }

    private void Add(List<Word> words, float width, bool rightToLeft)
    {
        var first = 0;
        while (first < words.Count)
        {
            var (last, used) = (first, words[first].Width);
            while (last + 1 < words.Count && used + words[last].Blank + words[last + 1].Width <= width + .01f)
            {
                used += words[last].Blank + words[last + 1].Width;
                last++;
            }
            Lines.Add(Arrange(words.GetRange(first, last - first + 1), rightToLeft, used));
            first = last + 1;
        }
        if (words.Count == 0) Lines.Add(new Line());
    }

    /// <summary>Words of one direction stay together; the line's own direction orders these groups.</summary>
    private static Line Arrange(List<Word> words, bool rightToLeft, float width)
    {
        var line = new Line { Width = width };
        sbyte own = (sbyte)(rightToLeft ? -1 : 1);
        var groups = new List<(sbyte Direction, List<Word> Words)>();
        for (var i = 0; i < words.Count; i++)
        {
            var direction = words[i].Direction;
            if (direction == 0)
            {
                // What has no direction follows its neighbours when they agree.
                var before = groups.Count > 0 ? groups[^1].Direction : own;
                var after = words.Skip(i + 1).Select(w => w.Direction).FirstOrDefault(d => d != 0, own);
                direction = before == after ? before : own;
            }
            if (groups.Count == 0 || groups[^1].Direction != direction) groups.Add((direction, []));
            groups[^1].Words.Add(words[i]);
        }
        if (own < 0) groups.Reverse();
        var ordered = groups.SelectMany(g => g.Direction < 0 ? Enumerable.Reverse(g.Words) : g.Words).ToList();
        var x = 0f;
        for (var i = 0; i < ordered.Count; i++)
        {
            foreach (var run in ordered[i].Runs)
            {
                run.X = x;
                x += run.Width;
                line.Runs.Add(run);
            }
            // The blank belongs between two words whichever way they run.
            if (i + 1 < ordered.Count) x += own < 0 || ordered[i].Direction < 0 ? ordered[i + 1].Blank > 0 ? ordered[i + 1].Blank : ordered[i].Blank : ordered[i].Blank;
        }
        return line;
    }

    private static IEnumerable<Word> Words(List<TextSpan> spans, float wordSpacing)
    {
        var word = new Word();
        foreach (var span in spans)
        {
            if (span.Sprite != null)
            {
                var size = span.Style.Size * 1.15f;
                word.Runs.Add(new Run { Style = span.Style, Sprite = span.Sprite, Width = size });
                word.Width += size;
                continue;
            }
            var start = 0;
            for (var i = 0; i <= span.Text.Length; i++)
            {
                var c = i < span.Text.Length ? span.Text[i] : '\0';
                var blank = c is ' ' or '\n' or '\t' or '\u200b';
                if (i < span.Text.Length && !blank && !(IsIdeograph(c) && i > start)) continue;
                if (i > start) Shape(word, span.Text[start..i], span.Style);
                if (i == span.Text.Length) break;
                start = blank ? i + 1 : i;
                if (c == '\u200b') { }
                else if (blank && c != '\n') word.Blank = BlankWidth(span.Style) + wordSpacing;
                word.Breaks = c == '\n';
                yield return word;
                word = new Word();
            }
        }
        if (word.Runs.Count > 0) yield return word;
    }

    private static bool IsIdeograph(char c) => c is >= '\u3000' and <= '\u9fff' or >= '\uac00' and <= '\ud7af';

    private static readonly Dictionary<(SKTypeface, float), SKFont> fonts_ = [];

    private static SKFont FontOf(SKTypeface face, TextStyle style)
    {
        lock (fonts_)
        {
            if (fonts_.TryGetValue((face, style.Size), out var font)) return font;
            font = new SKFont(face, style.Size) { Subpixel = true, Edging = SKFontEdging.Antialias, Hinting = SKFontHinting.None };
            return fonts_[(face, style.Size)] = font;
        }
    }

    private static float BlankWidth(TextStyle style) => FontOf(Fonts.Inter(style.Weight), style).MeasureText(" ") + style.Spacing;

    private static bool IsRightToLeft(Rune rune) => rune.Value is >= 0x590 and <= 0x8ff or >= 0xfb1d and <= 0xfdff or >= 0xfe70 and <= 0xfeff;

    private static void Shape(Word word, string text, TextStyle style)
    {
        // Marks without a script of their own stay with the letters before them.
        var (start, at) = (0, 0);
        SKTypeface? face = null;
        var first = word.Runs.Count;
        foreach (var rune in text.EnumerateRunes())
        {
            if (word.Direction == 0 && Rune.IsLetter(rune)) word.Direction = (sbyte)(IsRightToLeft(rune) ? -1 : 1);
            var joins = face != null && (rune.Value is 0x200c or 0x200d or 0xfe0f || (Rune.GetUnicodeCategory(rune) is System.Globalization.UnicodeCategory.NonSpacingMark or System.Globalization.UnicodeCategory.SpacingCombiningMark && Fonts.Has(face, rune.Value)));
            var wanted = joins ? face! : Fonts.For(rune, style.Weight);
            if (face != null && wanted != face)
            {
                AddRun(word, text[start..at], face, style);
                start = at;
            }
            face = wanted;
            at += rune.Utf16SequenceLength;
        }
        if (at > start) AddRun(word, text[start..at], face!, style);
        // Pieces of a right-to-left word that need other fonts run the same way.
        if (word.Direction < 0 && word.Runs.Count - first > 1) word.Runs.Reverse(first, word.Runs.Count - first);
    }

    private static void AddRun(Word word, string text, SKTypeface face, TextStyle style)
    {
        var font = FontOf(face, style);
        using var buffer = new HarfBuzzSharp.Buffer();
        buffer.AddUtf16(text);
        buffer.GuessSegmentProperties();
        SKShaper.Result shaped;
        lock (fonts_) shaped = Fonts.Shaper(face).Shape(buffer, font);
        var glyphs = Array.ConvertAll(shaped.Codepoints, c => (ushort)c);
        var points = shaped.Points;
        if (style.Spacing != 0)
            for (var i = 0; i < points.Length; i++) points[i].X += style.Spacing * i;
        var width = shaped.Width + style.Spacing * glyphs.Length;
        using var builder = new SKTextBlobBuilder();
        if (glyphs.Length > 0) builder.AddPositionedRun(glyphs, font, points);
        word.Runs.Add(new Run { Style = style, Font = font, Blob = builder.Build(), Width = width, Glyphs = glyphs, Points = points });
        word.Width += width;
    }
}
