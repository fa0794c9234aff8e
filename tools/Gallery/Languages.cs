using Duzu;
using Engine;

namespace Gallery;

/// <summary>The texts of one language, straight from its table.</summary>
internal static class Languages
{
    public static void Use(string name)
    {
        var path = Resources.List("Localizations", ".txt").FirstOrDefault(p => p.EndsWith("_" + name, StringComparison.OrdinalIgnoreCase))
            ?? throw new ArgumentException($"There are no texts in '{name}'");
        var texts = TokenTable.Parse(Resources.ReadText(path, ".txt"), path);
        Texts.Find = token => texts.GetValueOrDefault(token, token);
        // For views that ask the game itself.
        DuzuCache.Language = Enum.Parse<Duzu.Languages>(name, true);
        Texts.RightToLeft = name.Equals(nameof(Duzu.Languages.ARABIC), StringComparison.OrdinalIgnoreCase);
    }
}
