/*
 * Turns text with angle-bracket tags into a flat list of spans, each carrying the whole style it
 * is drawn with. Parse walks the text once, gathering plain letters under the current style. At a
 * "<" it lets Tag decide whether a known tag stands there; Apply then derives the next style, with
 * Colour and Length reading the values. The styles from before the open tags wait on a stack, so
 * closing a tag goes back to a saved style and undoes nothing by hand.
 */
using System.Globalization;
using System.Text;
using SkiaSharp;

namespace Engine;

/// <summary>How a stretch of text looks; what is not set comes from the label.</summary>
internal record struct TextStyle(float Size, int Weight, SKColor? Color = null, float Spacing = 0, float LineHeight = 0, bool Underline = false,
    bool Strike = false, string? Link = null, bool Italic = false, string? Font = null, TextLook? Look = null, bool EvenDigits = false);

/// <param name="Sprite">A picture in the line, in place of text.</param>
internal readonly record struct TextSpan(string Text, TextStyle Style, string? Sprite = null);

/// <summary>
/// Reads the tags that texts may carry: b, i, u, s, size, color, font, material, link, sprite, cspace, line-height, br.
/// Anything else between angle brackets is text.
/// </summary>
internal static class RichText
{
    public static List<TextSpan> Parse(string text, TextStyle start)
    {
        var spans = new List<TextSpan>();
        var open = new Stack<(string Tag, TextStyle Before)>();
        var style = start;
        var plain = new StringBuilder();
        // Has to run before the style changes, since the gathered letters belong to the style they
        // were read under.
        void Flush()
        {
            if (plain.Length == 0) return;
            spans.Add(new(plain.ToString(), style));
            plain.Clear();
        }
        for (var i = 0; i < text.Length; i++)
        {
            // Only the "<" itself is kept when no tag follows, and reading goes on right after it.
            // So "<<b>" gives a plain "<" and then opens b.
            var end = text[i] == '<' ? text.IndexOf('>', i) : -1;
            if (end < 0 || !Tag(text[(i + 1)..end], out var name, out var value, out var closes))
            {
                plain.Append(text[i]);
                continue;
            }
            Flush();
            i = end;
            if (closes)
            {
                // A closing tag that nothing opened is dropped without a trace.
                if (!open.Any(o => o.Tag == name)) continue;
                // Closing an outer tag closes the ones inside it too: after "<b><i>x</b>y" the y
                // is neither bold nor italic, and a later "</i>" finds nothing to close.
                while (open.TryPop(out var top))
                {
                    style = top.Before;
                    if (top.Tag == name) break;
                }
                continue;
            }
            // The newline joins the letters that follow, and nothing goes on the stack, as br has
            // no closing tag to wait for.
            if (name == "br") { plain.Append('\n'); continue; }
            if (name == "sprite") { spans.Add(new("", style, value)); continue; }
            open.Push((name, style));
            style = Apply(name, value, style, start);
        }
        Flush();
        return spans;
    }

    private static bool Tag(string inner, out string name, out string value, out bool closes)
    {
        closes = inner.StartsWith('/');
        inner = inner.TrimStart('/');
        var cut = inner.AsSpan().IndexOfAny('=', ' ');
        name = (cut < 0 ? inner : inner[..cut]).ToLowerInvariant();
        value = cut < 0 ? "" : inner[(cut + 1)..].Trim();
        // Both sprite="coin" and sprite name="coin" end up as coin.
        if (value.StartsWith("name=", StringComparison.Ordinal)) value = value[5..];
        value = value.Trim('"', '\'', ' ');
        return name is "b" or "i" or "u" or "s" or "size" or "color" or "link" or "sprite" or "cspace" or "line-height" or "font" or "material" or "br"
            or "nobr";
    }

    /// <summary>
    /// Percent and em sizes are taken from the starting size, so nested ones don't multiply: with a
    /// start of 20, "50%" gives 10 even inside a size of 40. Spacing and line height go by the
    /// current size. A value that can't be read leaves the style as it was.
    /// </summary>
    private static TextStyle Apply(string name, string value, TextStyle style, TextStyle start) => name switch
    {
        "b" => style with { Weight = 800 },
        "i" => style with { Italic = true },
        "font" => style with { Font = Fonts.Name(value) },
        "material" => style with { Look = TextLook.Find(value) ?? style.Look },
        "u" => style with { Underline = true },
        "s" => style with { Strike = true },
        "link" => style with { Link = value },
        "size" => style with { Size = Length(value, style.Size, start.Size) },
        "color" => Colour(value) is { } color ? style with { Color = color } : style,
        "cspace" => style with { Spacing = Length(value, style.Spacing, style.Size) },
        "line-height" => style with { LineHeight = Length(value, style.LineHeight, style.Size) },
        _ => style,
    };

    private static readonly Dictionary<string, SKColor> colours_ = new(StringComparer.OrdinalIgnoreCase)
    {
        ["black"] = SKColors.Black, ["blue"] = SKColors.Blue, ["green"] = SKColors.Green, ["orange"] = SKColors.Orange,
        ["purple"] = SKColors.Purple, ["red"] = SKColors.Red, ["white"] = SKColors.White, ["yellow"] = SKColors.Yellow,
    };

    // "#C4501D", "#C4501D80" with the opacity last, "red"
    private static SKColor? Colour(string value)
    {
        if (colours_.TryGetValue(value, out var known)) return known;
        // Skia reads the opacity first, so "#C4501D80" is turned into "#80C4501D".
        if (value.Length == 9 && value[0] == '#') value = $"#{value[7..]}{value[1..7]}";
        return SKColor.TryParse(value, out var color) ? color : null;
    }

    // "40", "120%", "1.5em", "+4"
    private static float Length(string value, float now, float whole)
    {
        var number = value.TrimEnd('%', 'e', 'm', 'p', 'x');
        // An empty value fails here as well, which is why value[0] below has a character to look
        // at.
        if (!float.TryParse(number, NumberStyles.Float, CultureInfo.InvariantCulture, out var amount)) return now;
        if (value.EndsWith('%')) return whole * amount / 100;
        if (value.EndsWith("em", StringComparison.Ordinal)) return whole * amount;
        // A sign makes a plain number relative: at 20, "+4" gives 24 and "4" gives 4. With a unit
        // it is only the sign of the amount.
        return value[0] is '+' or '-' ? now + amount : amount;
    }

    /// <summary>The text without its tags.</summary>
    public static string Plain(string text) => string.Concat(Parse(text, default).Select(s => s.Text));
}
