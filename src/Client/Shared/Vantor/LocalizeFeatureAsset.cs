using Duzu;

namespace Vantor;

/// <summary>The texts of a feature in one language.</summary>
public sealed class LocalizationObject
{
    public string language = "";
    public LocalizationInfo[] localization = [];
}

/// <summary>An outline or shadow for the feature's labels in one script, by its name.</summary>
public sealed class ScriptCustomMaterial
{
    public string FontPreset = "";
}

/// <summary>Sizes and spacing for the feature's labels in one script.</summary>
public sealed class ScriptCustomLayout
{
    public int FSize;
    public TextAlign? Alignment;
    public float LineSpacing, WordSpacing, CharacterSpacing;
    public bool AutoSize;
}

/// <summary>The configuration of a feature that brings its own texts, so that they need no new version of the game.</summary>
public class LocalizeFeatureAsset : IBringsTexts
{
    public List<LocalizationObject> LocalizationObjs = [];
    /// <summary>Materials for the feature's own views; the game has no use for them.</summary>
    public List<ScriptCustomMaterial> CustomMaterials = [];
    public List<ScriptCustomLayout> CustomLayouts = [];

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
