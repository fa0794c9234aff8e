using Engine;

namespace Gallery;

/// <summary>The texts of one language, straight from its table.</summary>
internal static class Languages
{
    public static void Use(string name)
    {
        var table = Resources.List("Localizations", ".txt").FirstOrDefault(p => p.EndsWith(name, StringComparison.OrdinalIgnoreCase))
            ?? throw new ArgumentException($"There are no texts in '{name}'");
        var texts = new Dictionary<string, string>();
        foreach (var line in File.ReadLines(Resources.Find(table, ".txt")!))
            if (line.IndexOf('=') is var cut and > 0) texts[line[..cut].Trim()] = line[(cut + 1)..].Trim().TrimEnd(';').Trim('"').Replace("\\n", "\n");
        Texts.Find = token => texts.GetValueOrDefault(token, token);
    }
}
