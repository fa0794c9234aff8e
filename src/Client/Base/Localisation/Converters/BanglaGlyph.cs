using System.Text.RegularExpressions;

namespace Duzu;

/// <summary>
/// Bangla for its old fonts, where letters sit on Latin codes in the order in which they are seen: some vowel signs stand before their letters, and an R that
/// begins a syllable stands behind it.
/// </summary>
public static partial class BanglaGlyph
{
    private const string Letter = @"[\u0981-\u0983\u0995-\u09b9\u09ce\u09dc-\u09df]";
    private const string Cluster = $@"(?:{Letter}\u09cd)*{Letter}\u09bc?";
    private const string FrontSigns = "[\u09bf\u09c7\u09c8]";

    private static readonly Lazy<LegacyTable> aM = new(() => new("bangla_cfg/aM", ""));

    private static readonly (string, string)[] composed_ =
        [("\u09c7\u09be", "\u09cb"), ("\u09c7\u09d7", "\u09cc"), ("\u09df", "\u09af\u09bc"), ("\u09dc", "\u09a1\u09bc"), ("\u09dd", "\u09a2\u09bc")];

    [GeneratedRegex($@"(?<=[^\u09cd])\u09b0\u09cd(?:({Cluster})({FrontSigns})|({Cluster}|.))|({Cluster})({FrontSigns})")]
    private static partial Regex Moved { get; }
    [GeneratedRegex($"({Cluster})\ue000")] private static partial Regex CodedLeadingR { get; }
    [GeneratedRegex($"({FrontSigns})({Cluster})")] private static partial Regex CodedFrontSign { get; }

    public static string Convert(string line) => aM.Value.Encode(ci(line.Replace("\u09cb", "\u09c7\u09be").Replace("\u09cc", "\u09c7\u09d7")));

    /// <summary>Puts everything in the order in which it is seen.</summary>
    public static string ci(string w) => Moved.Replace(w, m =>
        m.Groups[4].Success ? m.Groups[5].Value + m.Groups[4].Value
        : m.Groups[3].Success ? m.Groups[3].Value + "\u09b0\u09cd"
        : m.Groups[2].Value + m.Groups[1].Value + "\u09b0\u09cd");

    /// <summary>Turns the font's codes back into Unicode. Digits are those that the font draws.</summary>
    public static string Decode(string text)
    {
        text = aM.Value.Decode(text.Replace('æ', '“').Replace("©", "\ue000"));
        text = text.Replace('—', '\u09dc');
        text = CodedLeadingR.Replace(text, "\u09b0\u09cd$1");
        text = CodedFrontSign.Replace(text, "$2$1");
        foreach (var (parts, whole) in composed_) text = text.Replace(parts, whole);
        return text;
    }
}
