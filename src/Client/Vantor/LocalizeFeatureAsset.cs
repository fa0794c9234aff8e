using Duzu;
using Vantor.ExposedInterface;

namespace Vantor;

/// <summary>The texts of a feature in one language.</summary>
public sealed class LocalizationObject
{
    public string language = "";
    public LocalizationInfo[] localization = [];
}

/// <summary>The configuration of a feature that brings its own texts, so that they need no new version of the game.</summary>
public class LocalizeFeatureAsset
{
    public List<LocalizationObject> LocalizationObjs = [];

    public virtual void Initialize(ILanguageManager? languageManager)
    {
        if (languageManager == null)
        {
            TWLogger.LogException("[LocalizeFeatureAsset] Provided LanguageManager is NULL!");
            return;
        }
        foreach (var texts in LocalizationObjs) languageManager.AddLocalizationForLanguage(texts.localization, texts.language);
    }
}
