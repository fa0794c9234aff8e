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

/// <summary>Texts of one language, as older configurations have them.</summary>
public sealed class LocalizationObj
{
    public Languages language;
    public LocalizationInfo[] localization = [];
}
