namespace Duzu;

/// <summary>The names and descriptions that come with the items, so that a new item needs no new version of the game.</summary>
internal static class ItemTexts
{
    public static void Add(Languages language, IEnumerable<LocalizationInfo> texts)
    {
        foreach (var text in texts) LanguageManager.AddDynamicText(language, text.Token, text.Translation);
    }
}
