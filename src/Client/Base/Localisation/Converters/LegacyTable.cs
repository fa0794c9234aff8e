using System.Text;

namespace Duzu;

/// <summary>Letters and the codes that an old font has for them, one pair a line, in the order in which they are replaced.</summary>
internal sealed class LegacyTable
{
    private readonly List<(string Letters, string Codes)> pairs_ = [];
    private readonly Dictionary<string, string> lettersOf_ = [];
    private readonly int longest_;

    /// <param name="name">The name of the table's file below the localisations.</param>
    /// <param name="rare">Letters that share their code with a more common one.</param>
    public LegacyTable(string name, string rare)
    {
        foreach (var line in Resources.ReadText("Localizations/" + name, ".txt").Split('\n', StringSplitOptions.RemoveEmptyEntries))
            if (line.TrimEnd('\r').Split('\t') is [var letters, var codes]) pairs_.Add((letters, codes));
        foreach (var (letters, codes) in pairs_.OrderBy(p => p.Letters.IndexOfAny(rare.ToCharArray()) >= 0)) lettersOf_.TryAdd(codes, letters);
        longest_ = lettersOf_.Keys.Max(k => k.Length);
    }

    public string Encode(string text)
    {
        foreach (var (letters, codes) in pairs_) text = text.Replace(letters, codes, StringComparison.Ordinal);
        return text;
    }

    /// <summary>Turns the font's codes back into letters: at each place, the longest code that fits.</summary>
    public string Decode(string text)
    {
        var result = new StringBuilder(text.Length);
        for (var i = 0; i < text.Length;)
        {
            var length = Math.Min(longest_, text.Length - i);
            while (length > 0 && !lettersOf_.ContainsKey(text.Substring(i, length))) length--;
            result.Append(length > 0 ? lettersOf_[text.Substring(i, length)] : text[i].ToString());
            i += Math.Max(1, length);
        }
        return result.ToString();
    }
}
