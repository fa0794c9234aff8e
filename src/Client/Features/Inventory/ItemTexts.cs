namespace Duzu;

public sealed class LocalizationInfo
{
    public string Token = "", Translation = "";
}

/// <summary>Texts of one language.</summary>
public sealed class LanguageLocalization
{
    public Languages language;
    public LocalizationInfo[] localizationInfos = [];
}

/// <summary>The same in the older configurations.</summary>
public sealed class LocalizationObj
{
    public Languages language;
    public LocalizationInfo[] localization = [];
}

/// <summary>Names and descriptions come with the items, so that a new item needs no new game.</summary>
internal static class ItemTexts
{
    public static void Add(Languages language, IEnumerable<LocalizationInfo> texts)
    {
        foreach (var text in texts) LanguageManager.AddDynamicText(language, text.Token, text.Translation);
    }
}
