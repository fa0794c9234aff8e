namespace Duzu;

/// <summary>Reads lines of the form: TOKEN = "text"; with \n for a line break.</summary>
public static class TokenTable
{
    public static Dictionary<string, string> Parse(string text, string name)
    {
        var table = new Dictionary<string, string>(StringComparer.Ordinal);
        foreach (var line in text.AsSpan().EnumerateLines())
        {
            if (line.IsWhiteSpace()) continue;
            var cut = line.IndexOf('=');
            // One bad line costs its own text, not the language.
            if (cut < 0 || line.Length < cut + 5) { TWLogger.LogException(new FormatException($"{name}: '{line}' is not a token and its text")); continue; }
            table[line[..cut].Trim().ToString()] = line[(cut + 3)..^2].Trim().ToString().Replace("\\n", "\n");
        }
        return table;
    }

    /// <summary>Puts the fragments of sentences that stay in Latin letters in their places. Lines of the form: LANGUAGE|TOKEN|NAME="text";</summary>
    public static void FillSubTokens(Dictionary<string, string> table, Languages language, string text)
    {
        foreach (var line in text.Split('\n', StringSplitOptions.RemoveEmptyEntries | StringSplitOptions.TrimEntries))
        {
            var cut = line.IndexOf('=');
            if (cut < 0 || line.Length < cut + 4 || line[..cut].Trim().Split('|') is not [var name, var token, var place, ..]) continue;
            if (name == $"{language}" && table.TryGetValue(token, out var sentence))
                table[token] = sentence.Replace($"%{place}%", line[(cut + 2)..^2].Trim(), StringComparison.Ordinal);
        }
    }
}
