using System.Text.RegularExpressions;

namespace Duzu;

/// <summary>
/// Hindi for its old fonts, where letters sit on Latin codes in the order in which they are seen: the sign for I stands before its letters as "f", and an R
/// that begins a syllable stands behind it as "Z".
/// </summary>
public static partial class UnicodeToKrutidev
{
    private const string Cluster = @"(?:[\u0915-\u0939\u0958-\u095f]\u094d)*[\u0915-\u0939\u0958-\u095f]";
    private const string Signs = "[ािीुूृेैोौंँॅॉ]*";

    private static readonly Lazy<LegacyTable> table_ = new(() => new("Krutidev", "µ\u093c\u0929\u0931\u0958\u0959\u095a\u095b\u095e\u095f"));

    // A letter and the dot below it are one letter in the table.
    private static readonly (string Pair, string Letter)[] dotted_ = [.. "कखगजडढनफयर".Zip("\u0958\u0959\u095a\u095b\u095c\u095d\u0929\u095e\u095f\u0931",
        (l, d) => ($"{l}\u093c", $"{d}"))];

    // A lone quotation mark stays as it is.
    [GeneratedRegex("'([^']*)'")] private static partial Regex SingleQuotes { get; }
    [GeneratedRegex("\"([^\"]*)\"")] private static partial Regex DoubleQuotes { get; }
    [GeneratedRegex($"({Cluster})\u093f")] private static partial Regex SignI { get; }
    [GeneratedRegex($"(?<!^)\u0930\u094d(f?{Cluster}{Signs})")] private static partial Regex LeadingR { get; }
    [GeneratedRegex($"f({Cluster})")] private static partial Regex CodedSignI { get; }
    [GeneratedRegex($"(f?{Cluster}{Signs})Z")] private static partial Regex CodedLeadingR { get; }

    public static string UnicodeToKrutiDev(string text)
    {
        text = SingleQuotes.Replace(text, "^$1*");
        text = DoubleQuotes.Replace(text, "ß$1Þ");
        foreach (var (pair, letter) in dotted_) text = text.Replace(pair, letter);
        text = SignI.Replace(text, "f$1");
        text = LeadingR.Replace(text, "$1Z");
        return table_.Value.Encode(text);
    }

    /// <summary>Turns the font's codes back into Unicode. Letters that the font has only once come back as the common one.</summary>
    public static string Decode(string text)
    {
        text = table_.Value.Decode(text);
        text = CodedLeadingR.Replace(text, "\u0930\u094d$1");
        text = CodedSignI.Replace(text, "$1\u093f");
        foreach (var (pair, letter) in dotted_) text = text.Replace(letter, pair);
        return text;
    }
}

/// <summary>Turns the text of a label into the codes of its font: for a label in one of the old fonts, whose text is ordinary Hindi.</summary>
public sealed class hindiGlyph : Component
{
    protected override void OnStarted()
    {
        if (GetComponent<Label>() is { } hindiText) hindiText.Text = UnicodeToKrutidev.UnicodeToKrutiDev(hindiText.Text);
    }
}
