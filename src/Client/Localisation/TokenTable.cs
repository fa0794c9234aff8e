namespace Duzu;

/// <summary>Parts of sentences that stay in Latin letters: by token, then by the name of their place.</summary>
public sealed class SubTokens : Dictionary<string, Dictionary<string, string>>;

/// <summary>Reads lines of the form: TOKEN = "text"; with \n for a line break.</summary>
public static class TokenTable
{
    public static Dictionary<string, string> Parse(string text, string name)
    {
        var table = new Dictionary<string, string>(StringComparer.Ordinal);
        foreach (var line in text.AsSpan().EnumerateLines())
            if (Split(line, 3, name, out var token, out var value)) table[token.ToString()] = value.ToString().Replace("\\n", "\n");
        return table;
    }

    /// <summary>Lines of the form: LANGUAGE|TOKEN|NAME="text"; Only Hindi and Bangla need them.</summary>
    public static Dictionary<Languages, SubTokens> ParseSubTokens(string text, string name)
    {
        var all = new Dictionary<Languages, SubTokens> { [Languages.HINDI] = [], [Languages.BANGLA] = [] };
        foreach (var line in text.AsSpan().EnumerateLines())
        {
            if (!Split(line, 2, name, out var key, out var value) || key.ToString().Split('|') is not [var lang, var token, var place, ..]) continue;
            if (!Enum.TryParse<Languages>(lang, out var language) || !all.TryGetValue(language, out var texts)) continue;
            if (!texts.TryGetValue(token, out var places)) texts[token] = places = [];
            places[place] = value.ToString();
        }
        return all;
    }

    /// <param name="skip">How many characters from the "=" on come before the text.</param>
    private static bool Split(ReadOnlySpan<char> line, int skip, string name, out ReadOnlySpan<char> key, out ReadOnlySpan<char> value)
    {
        key = value = default;
        if (line.IsWhiteSpace()) return false;
        var cut = line.IndexOf('=');
        if (cut < 0 || line.Length < cut + skip + 2)
        {
            // One bad line costs its own text, not the language.
            TWLogger.LogException(new FormatException($"{name}: '{line}' is not a token and its text"));
            return false;
        }
        key = line[..cut].Trim();
        value = line[(cut + skip)..^2].Trim();
        return true;
    }
}
