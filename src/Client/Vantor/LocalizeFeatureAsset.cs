using Duzu;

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

    /// <summary>Hands the texts to the game.</summary>
    public virtual void Initialize()
    {
        if (VantorController.Instance.VantorBridge?.LanguageManager is not { } languages)
        {
            TWLogger.LogException("[LocalizeFeatureAsset] Provided LanguageManager is NULL!");
            return;
        }
        TWLogger.Log("[LocalizeFeatureAsset] Initializing with: " + languages.GetType().Name);
        foreach (var texts in LocalizationObjs) languages.AddLocalizationForLanguage(texts.localization, texts.language);
    }
}
