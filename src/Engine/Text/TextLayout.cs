/*
 * Breaks styled spans into lines and places them for drawing. Build cuts the spans at newlines
 * into paragraphs; for each, Words makes words of shaped runs and AddParagraph fills lines with as
 * many as fit. Arrange then puts the runs of a line in the order they are seen and gives each its
 * X. Place comes last, because heights, baselines and alignment need the finished lines and the
 * widest of them. Runs carry their index in the text along, so that carets can be found after the
 * reordering.
 */
using System.Globalization;
using System.Text;
using SkiaSharp;

namespace Engine;

/// <summary>Start and End follow the direction of the text.</summary>
public enum TextAlign { Center, Left, Right, Start, End }
public enum TextAnchor { Middle, Top, Bottom }

/// <summary>Shaped text, broken into lines, in the order it's drawn.</summary>
internal sealed class TextLayout
{
    /// <summary>Letters of one typeface, style and direction, a blank, or a sprite.</summary>
    /// <param name="Start">Its place in the text.</param>
    internal readonly record struct Run(TextStyle Style, SKTextBlob? Blob, string? Sprite, float Width, byte Level, bool IsBlank,
        int Start, float[]? Carets = null)
    {
        public float X { get; init; }
        /// <summary>
        /// Letters have one caret more than characters; a blank or a sprite has none and covers one
        /// index.
        /// </summary>
        public int End => Start + (Carets?.Length - 1 ?? 1);

        /// <summary>From the line's left, where a caret stands before the character of that index.</summary>
        public float Caret(int index) => X + (Carets?[index - Start] ?? (index > Start != ((Level & 1) == 1) ? Width : 0));
    }

    internal sealed class Line
    {
        public readonly List<Run> Runs = [];
        public float X, Baseline, Top, Width, Height;
        /// <summary>
        /// The index of the first run in reading order, which need not be the leftmost one.
        /// </summary>
        public int Start;
    }

    /// <summary>Letters that stay together on a line, with the blank after them.</summary>
    private sealed class Word
    {
        public readonly List<Run> Runs = [];
        /// <summary>
        /// The blank is counted apart from the letters, since it takes no room when the word ends a
        /// line.
        /// </summary>
        public float Width, Blank;
        /// <summary>
        /// Set when a word was cut between any two letters. A cut at a soft hyphen doesn't count,
        /// so SplitsWords stays false for it.
        /// </summary>
        public bool IsPiece;
    }

    public List<Line> Lines { get; } = [];
    public float Size { get; private init; }
    public float Width { get; private set; }
    public float Height { get; private set; }
    /// <summary>A word was too long for a line and goes on in the next one.</summary>
    public bool SplitsWords { get; private set; }

    public static TextLayout Build(List<TextSpan> spans, TextStyle style, float width, bool wraps, TextAlign align, bool rightToLeft,
        float lineSpacing, float wordSpacing)
    {
        var layout = new TextLayout { Size = style.Size };
        var paragraph = new List<TextSpan>();
        var from = 0;
        foreach (var span in spans)
        {
            var start = 0;
            // Each newline ends a paragraph, even an empty one: "a\n\nb" gives three lines.
            // Without wrapping the width is unlimited, so that only newlines break.
            for (int end; span.Sprite == null && (end = span.Text.IndexOf('\n', start)) >= 0; start = end + 1)
            {
                paragraph.Add(span with { Text = span.Text[start..end] });
                layout.AddParagraph(paragraph, start, style, wraps ? width : float.MaxValue, rightToLeft, wordSpacing);
                paragraph.Clear();
            }
            from = start;
            if (start < span.Text.Length || span.Sprite != null) paragraph.Add(start == 0 ? span : span with { Text = span.Text[start..] });
        }
        // Runs even with nothing left over, so an empty text or one that ends in a newline still
        // gets its last line.
        layout.AddParagraph(paragraph, from, style, wraps ? width : float.MaxValue, rightToLeft, wordSpacing);
        layout.Place(style, width, align, rightToLeft, lineSpacing);
        return layout;
    }

    private void Place(TextStyle style, float width, TextAlign align, bool rightToLeft, float lineSpacing)
    {
        var top = 0f;
        foreach (var line in Lines)
        {
            // The largest letters decide height and baseline for the whole line. A line whose only
            // run was a dropped blank has no runs left and goes by the label's style.
            var largest = line.Runs.Count > 0 ? line.Runs.MaxBy(r => r.Style.Size).Style : style;
            // Letters of size 20 with no line height set get a line of 25, and their baseline lies
            // 12.5 + 7.26 = 19.76 below its top.
            line.Height = largest.LineHeight > 0 ? largest.LineHeight : largest.Size * 1.25f;
            line.Top = top;
            // Inter's capitals stand in the middle of their line.
            line.Baseline = top + line.Height / 2 + largest.Size * .363f;
            top += line.Height + lineSpacing;
            Width = Math.Max(Width, line.Width);
        }
        // The spacing added after the last line is taken off again.
        Height = Math.Max(0, top - lineSpacing);
        var side = align switch
        {
            TextAlign.Start => rightToLeft ? TextAlign.Right : TextAlign.Left,
            TextAlign.End => rightToLeft ? TextAlign.Left : TextAlign.Right,
            _ => align,
        };
        // Where nothing is mirrored the lines stand at the left together, and each begins at its right.
        var room = rightToLeft && !Texts.RightToLeft ? Width : 0;
        // A line wider than the box gets a negative X when centred or set right, and so sticks out
        // on both sides or at the left.
        foreach (var line in Lines)
            line.X = side switch { TextAlign.Left => Math.Max(0, room - line.Width), TextAlign.Right => width - line.Width, _ => (width - line.Width) / 2 };
    }

    /// <param name="from">Where the paragraph begins in the text.</param>
    private void AddParagraph(List<TextSpan> spans, int from, TextStyle style, float width, bool rightToLeft, float wordSpacing)
    {
        var words = Words(spans, from, width, rightToLeft, wordSpacing);
        SplitsWords |= words.Exists(w => w.IsPiece);
        for (var first = 0; first < words.Count;)
        {
            // The first word is taken whether it fits or not, so each round uses up at least one.
            var (end, used) = (first + 1, words[first].Width);
            // The blank before a word counts, the one after it doesn't. With a width of 80, words
            // of 40, 30 and 30 and blanks of 5, the second fits at 75 and the third would need
            // 110. The .01 forgives rounding.
            while (end < words.Count && used + words[end - 1].Blank + words[end].Width <= width + .01f)
            {
                used += words[end - 1].Blank + words[end].Width;
                end++;
            }
            Lines.Add(Arrange(words, first, end, used));
            first = end;
        }
        // The empty blank gives the line a style to take its height from and a place for the
        // caret.
        if (words.Count == 0) Lines.Add(new Line { Runs = { new(style, null, null, 0, 0, true, from) }, Start = from });
    }

    /// <summary>Puts the runs of a line in the order they're seen: what runs to the left is turned round as a whole.</summary>
    private static Line Arrange(List<Word> words, int first, int end, float width)
    {
        var line = new Line { Width = width, Start = words[first].Runs[0].Start };
        var runs = line.Runs;
        // Blanks of the last word are left out, in step with the width AddParagraph counted.
        for (var i = first; i < end; i++)
            foreach (var run in words[i].Runs)
                if (!run.IsBlank || i < end - 1) runs.Add(run);
        var highest = 0;
        foreach (var run in runs) highest = Math.Max(highest, run.Level);
        // From the highest level down, each stretch of at least that level is reversed. Runs A B C
        // D with levels 0 1 2 1 become A D C B. Whole runs move; the glyphs within them already
        // stand as they are seen.
        for (var level = highest; level > 0; level--)
            for (var i = 0; i < runs.Count; i++)
            {
                var start = i;
                while (i < runs.Count && runs[i].Level >= level) i++;
                if (i - start > 1) runs.Reverse(start, i - start);
            }
        var x = 0f;
        for (var i = 0; i < runs.Count; i++)
        {
            runs[i] = runs[i] with { X = x };
            x += runs[i].Width;
        }
        return line;
    }

    private const char SoftHyphen = '\u00ad';

    private static List<Word> Words(List<TextSpan> spans, int from, float width, bool rightToLeft, float wordSpacing)
    {
        // A sprite stands in as one character, so an index into this text fits the levels and the
        // places of the runs alike.
        var text = spans.Count == 1
            ? spans[0].Sprite != null ? "\ufffc" : spans[0].Text
            : string.Concat(spans.Select(s => s.Sprite != null ? "\ufffc" : s.Text));
        var levels = Bidi.Levels(text, rightToLeft);
        var words = new List<Word>();
        var word = new Word();
        // Does nothing to the list when the word is still empty, so closing twice does no harm.
        void Close()
        {
            if (word.Runs.Count > 0) words.Add(word);
            word = new Word();
        }
        var at = 0;
        foreach (var span in spans)
        {
            if (span.Sprite != null)
            {
                // The word isn't closed here, so a sprite stays on one line with letters that
                // touch it.
                word.Runs.Add(new(span.Style, null, span.Sprite, span.Style.Size * 1.15f, levels?[at] ?? 0, false, from + at++));
                word.Width += span.Style.Size * 1.15f;
                continue;
            }
            for (var i = 0; i < span.Text.Length;)
            {
                if (IsGap(text, at + i))
                {
                    // A blank is as wide as Inter's space whatever the font, and a tab is no
                    // wider.
                    var blank = ShapedText.Of(" ", Fonts.Inter(span.Style.Weight), span.Style, false).Width + wordSpacing;
                    word.Runs.Add(new(span.Style, null, null, blank, levels?[at + i] ?? 0, true, from + at + i));
                    word.Blank += blank;
                    i++;
                    // Several blanks in a row belong to the same word, which ends after the last
                    // of them or at the end of the span.
                    if (i == span.Text.Length || !IsGap(text, at + i)) Close();
                    continue;
                }
                // A zero-width space lets the line end here and leaves no run behind.
                if (span.Text[i] == '\u200b') { Close(); i++; continue; }
                var start = i++;
                // The first character is taken unseen, so the loop moves on. A blank that IsGap
                // refuses, as in "Quoi !", stays among the letters and holds both sides together.
                while (i < span.Text.Length && span.Text[i] != '\u200b' && !IsGap(text, at + i) && !BreaksBefore(span.Text, i)
                    && (levels == null || levels[at + i] == levels[at + start])) i++;
                var level = levels?[at + start] ?? 0;
                // Looks only within the span, so "<b>He</b>llo" stays one word of two runs.
                if (word.Runs.Count > 0 && BreaksBefore(span.Text, start)) Close();
                Shape(word, span.Text[start..i], from + at + start, span.Style, level);
                if (word.Width > width) Split(words, ref word, span, start, i, from + at + start, level, width);
            }
            at += span.Text.Length;
        }
        Close();
        return words;
    }

    /// <summary>No line begins with these, though a blank stands before them: in French before punctuation, in many languages before per cent.</summary>
    private const string NeverFirst = "!?:;»·%٪";

    /// <summary>Where a line may end.</summary>
    private static bool IsGap(string text, int index) => text[index] == '\t' || text[index] == ' '
        && (index + 1 == text.Length || !NeverFirst.Contains(text[index + 1])) && (index == 0 || text[index - 1] != '«');

    /// <summary>
    /// "well-known" may break after its hyphen, while "3-4" and "-x" stay whole. Ideographs may
    /// part on either side, but not before punctuation.
    /// </summary>
    private static bool BreaksBefore(string text, int index) => index > 0
        && ((IsIdeograph(text[index]) || IsIdeograph(text[index - 1])) && !char.IsPunctuation(text[index])
            || text[index - 1] == '-' && index > 1 && char.IsLetter(text[index - 2]) && char.IsLetter(text[index]));
    /// <summary>
    /// Looks at single UTF-16 units, so characters written as surrogate pairs are not included.
    /// </summary>
    private static bool IsIdeograph(char c) => c is >= '\u3040' and <= '\u9fff' or >= '\uac00' and <= '\ud7af';

    /// <summary>A word wider than the line goes on in the next one.</summary>
    private static void Split(List<Word> words, ref Word word, TextSpan span, int start, int end, int from, byte level, float width)
    {
        // Starts again from the text, as the word handed in isn't in the list yet and its shaped
        // run is replaced by the pieces. Nothing is split when the line is no wider than the
        // letter size.
        var rest = span.Text[start..end];
        // A word that began in another style or direction is left to stick out.
        if (word.Runs[0].Start < from || width <= span.Style.Size) return;
        while (rest.Length > 0)
        {
            // A soft hyphen is tried first each round; cutting between letters is for when none
            // has room.
            if (Hyphenate(rest, from, span.Style, level, width) is var (head, length))
            {
                words.Add(head);
                (rest, from) = (rest[length..], from + length);
                word = new Word();
                Shape(word, rest, from, span.Style, level);
                // The rest stays open in word, so that what follows in the text can still join it.
                if (word.Width <= width) return;
                continue;
            }
            // One whole text element is taken even if it is too wide, or the loop would not end.
            var fits = StringInfo.GetNextTextElementLength(rest);
            word = new Word();
            // Each try is shaped anew, because letters side by side can differ in width from the
            // same ones apart. With a width of 50 and letters of 12, "abcdefghij" becomes "abcd",
            // "efgh" and "ij".
            for (var next = fits; next < rest.Length;)
            {
                next += StringInfo.GetNextTextElementLength(rest.AsSpan(next));
                var probe = new Word();
                Shape(probe, rest[..next], from, span.Style, level);
                if (probe.Width > width) break;
                fits = next;
            }
            Shape(word, rest[..fits], from, span.Style, level);
            (rest, from) = (rest[fits..], from + fits);
            word.IsPiece = true;
            // The last piece isn't added here; the caller goes on with it.
            if (rest.Length > 0) words.Add(word);
        }
    }

    /// <summary>The longest part of a word that has room and ends at a soft hyphen; null when there is none.</summary>
    private static (Word Head, int Length)? Hyphenate(string text, int from, TextStyle style, byte level, float width)
    {
        for (var at = text.LastIndexOf(SoftHyphen); at > 0; at = text.LastIndexOf(SoftHyphen, at - 1))
        {
            var head = new Word();
            // The drawn hyphen takes the soft hyphen's index, so carets still match the text. Its
            // width counts towards the fit.
            Shape(head, text[..at] + '-', from, style, level);
            if (head.Width <= width) return (head, at + 1);
        }
        return null;
    }

    /// <summary>
    /// Adds the text to the word as one run for each stretch of a single typeface, since shaping
    /// works with one face at a time.
    /// </summary>
    private static void Shape(Word word, string text, int from, TextStyle style, byte level)
    {
        var (start, at) = (0, 0);
        SKTypeface? face = null;
        void Add(int end)
        {
            if (end <= start) return;
            var shaped = ShapedText.Of(start == 0 && end == text.Length ? text : text[start..end], face!, style, (level & 1) == 1);
            word.Runs.Add(new(style, shaped.Blob, null, shaped.Width, level, false, from + start, shaped.Carets));
            word.Width += shaped.Width;
            start = end;
        }
        foreach (var rune in text.EnumerateRunes())
        {
            if (rune.Value is SoftHyphen or 0x200e or 0x200f or 0x2060 or (>= 0x202a and <= 0x202e) or (>= 0x2066 and <= 0x2069))
            {
                // These only say which way to run, or keep letters apart.
                Add(at);
                // These take one UTF-16 unit each. It is counted though not drawn, so later runs
                // keep their right index.
                start = ++at;
                continue;
            }
            // Marks, joiners, commas and the like stay with the letters before them.
            if (face == null || !(IsMark(rune) && (rune.Value is 0x200c or 0x200d or 0xfe0f || Fonts.Has(face, rune.Value))))
            {
                // Reached by a mark only if the current face lacks it; joiners stay in any case,
                // so that a joined emoji isn't torn apart.
                var wanted = Fonts.For(rune, style.Weight, style.Font);
                if (face != null && wanted != face) Add(at);
                face = wanted;
            }
            // Counts UTF-16 units, two for a surrogate pair, to match string indexes.
            at += rune.Utf16SequenceLength;
        }
        Add(at);
    }

    private static bool IsMark(Rune rune) =>
        Rune.IsPunctuation(rune)
            || Rune.GetUnicodeCategory(rune) is UnicodeCategory.NonSpacingMark or UnicodeCategory.SpacingCombiningMark or UnicodeCategory.Format;
}
