using System.Text.RegularExpressions;

namespace Duzu;

/// <summary>
/// Servers still send Hindi and Bangla in the codes of old fonts, marked with the font's name. Here it becomes ordinary text,
/// which every label can show.
/// </summary>
public static partial class LegacyText
{
    [GeneratedRegex("<font=\"(Devanagari|Bangla)/[^\"]*\">(.*?)</font>", RegexOptions.Singleline)] private static partial Regex Marked { get; }
    [GeneratedRegex(@"<[^<>]*>|%\w+%")] private static partial Regex Tag { get; }

    /// <summary>What stands in one of the old fonts; everything else stays as it is.</summary>
    public static string Decode(string text) => !text.Contains("<font=", StringComparison.Ordinal) ? text
        : Marked.Replace(text, m => Decode(m.Groups[2].Value, m.Groups[1].Value == "Bangla" ? Languages.BANGLA : Languages.HINDI));

    /// <summary>A whole text of a table in the old codes. One that has the language's own letters isn't.</summary>
    public static string Decode(string text, Languages language) => language switch
    {
        Languages.HINDI when !text.Any(c => c is >= '\u0900' and <= '\u097f') => OutsideTags(text, UnicodeToKrutidev.Decode),
        Languages.BANGLA when !text.Any(c => c is >= '\u0980' and <= '\u09ff') => OutsideTags(text, BanglaGlyph.Decode),
        _ => text,
    };

    /// <summary>Tags and the places of values aren't text.</summary>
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
