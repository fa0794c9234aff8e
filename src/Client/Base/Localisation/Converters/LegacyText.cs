using System.Text.RegularExpressions;

namespace Duzu;

/// <summary>
/// Turns Hindi and Bangla in the codes of old fonts, which servers still send and mark with the font's name, into ordinary text that every label can show.
/// </summary>
public static partial class LegacyText
{
    [GeneratedRegex("<font=\"(Devanagari|Bangla)/[^\"]*\">(.*?)</font>", RegexOptions.Singleline)] private static partial Regex Marked { get; }
    [GeneratedRegex(@"<[^<>]*>|%\w+%")] private static partial Regex Tag { get; }

    /// <summary>Decodes what stands in one of the old fonts; everything else stays as it is.</summary>
    public static string Decode(string text) => !text.Contains("<font=", StringComparison.Ordinal) ? text
        : Marked.Replace(text, m => Decode(m.Groups[2].Value, m.Groups[1].Value == "Bangla" ? Languages.BANGLA : Languages.HINDI));

    /// <summary>Decodes a whole text of a table. One that has the language's own letters isn't in the old codes.</summary>
    public static string Decode(string text, Languages language) => language switch
    {
        Languages.HINDI when !text.Any(c => c is >= '\u0900' and <= '\u097f') => OutsideTags(text, UnicodeToKrutidev.Decode),
        Languages.BANGLA when !text.Any(c => c is >= '\u0980' and <= '\u09ff') => OutsideTags(text, BanglaGlyph.Decode),
        _ => text,
    };

    /// <summary>Converts a text, but not its tags and placeholders.</summary>
    internal static string OutsideTags(string text, Func<string, string> convert)
    {
        var (result, from) = (new System.Text.StringBuilder(), 0);
        foreach (System.Text.RegularExpressions.Match tag in Tag.Matches(text))
        {
            result.Append(convert(text[from..tag.Index])).Append(tag.Value);
            from = tag.Index + tag.Length;
        }
        return result.Append(convert(text[from..])).ToString();
    }
}
