namespace Duzu;

/// <summary>
/// The texts of all features. Their files hold a token, and below it a line for each language, such as "  de Weiter", with \n for a line break.
/// </summary>
public sealed class TokenTable
{
    public const string Folder = "Texts";

    /// <summary>The file of each token, and where its texts begin there. A text is read only when it's asked for.</summary>
    private readonly Dictionary<string, (string File, int Start)> entries_ = new(1024, StringComparer.Ordinal);

    public IEnumerable<string> Tokens => entries_.Keys;

    public static TokenTable Read()
    {
        var table = new TokenTable();
        foreach (var file in Resources.List(Folder, ".txt")) Log.Guard(() => table.Add(Resources.ReadText(file, ".txt")));
        return table;
    }

    public void Add(string file)
    {
        for (int start = 0, end; start < file.Length; start = end + 1)
        {
            end = file.IndexOf('\n', start);
            if (end < 0) end = file.Length;
            if (end > start && file[start] is not (' ' or '\r')) entries_[file[start..end].TrimEnd()] = (file, end);
        }
    }

    public string? Find(string token, Languages language)
    {
        if (!entries_.TryGetValue(token, out var entry)) return null;
        var code = LanguageTable.GetLangISOCode(language);
        foreach (var line in entry.File.AsSpan(entry.Start).TrimStart("\r\n").EnumerateLines())
        {
            if (!line.StartsWith("  ")) return null;
            var text = line[2..];
            if (text.StartsWith(code) && text.Length > code.Length && text[code.Length] == ' ')
                return text[code.Length..].Trim().ToString().Replace("\\n", "\n").Replace("\\-", "\u00ad");
        }
        return null;
    }
}
