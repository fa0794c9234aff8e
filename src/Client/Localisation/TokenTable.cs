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
}
