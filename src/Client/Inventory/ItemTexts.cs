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
public static class ItemTexts
{
    /// <summary>Where they go: language, token, text.</summary>
    public static event Action<Languages, string, string>? Added;

    internal static void Add(Languages language, IEnumerable<LocalizationInfo> texts)
    {
        foreach (var text in texts) Added?.Invoke(language, text.Token, text.Translation);
    }
}
