/*
 * Translates a label whose written text serves as its token, and fits its font to the language.
 * Init captures token, font and size from the label; UpdateTranslation looks the token up and then
 * calls UpdateFontForLocale. The start, a language change and SetLocaleKey all lead through
 * UpdateTranslation, which does nothing while no label has been captured.
 */
namespace Duzu;

/// <summary>What a label changes about itself in one language; 0 and empty leave it as it is.</summary>
public sealed record Fontcustomize(Languages Languages, float FontSize = 0, float CharacterSpacing = 0, float WordSpacing = 0,
    float LineSpacing = 0, string FontAsset = "");

/// <summary>A label whose own text is the token: for views that are written as plain texts.</summary>
public class UILocalizeText : Component
{
    public Fontcustomize[] Fontcustomizes { get; set; } = [];

    private Label? TextToTranslate;
    private string TranslationKey = "", initialFontAsset_ = "";
    private IReadOnlyDictionary<string, string>? argsMap_;
    private float initialFontSize_;

    protected override void OnCreated() => Follow(LanguageManager.OnLanguageSet, UpdateTranslation);

    protected override void OnStarted()
    {
        Init();
        UpdateTranslation();
    }

    private void Init()
    {
        // Captures only once: after the first translation the label holds translated text, which a
        // second reading would take for the token.
        if (TextToTranslate != null || GetComponent<Label>() is not { } label) return;
        TextToTranslate = label;
        (TranslationKey, initialFontAsset_, initialFontSize_) = (label.Text, label.Font, label.FontSize);
    }

    public void SetLocaleKey(string key, IReadOnlyDictionary<string, string>? argsMap = null)
    {
        // Capturing comes first; otherwise Init in OnStarted would overwrite a key that was set
        // earlier with the label's own text.
        Init();
        (TranslationKey, argsMap_) = (key, argsMap);
        UpdateTranslation();
    }

    public void UpdateTranslation()
    {
        if (TextToTranslate is not { } label || TranslationKey.Length == 0) return;
        label.Text = LanguageManager.Instance.GetText(TranslationKey, argsMap_);
        UpdateFontForLocale(DuzuCache.Language);
    }

    /// <summary>
    /// Starts from the captured size and font, so one language's values don't carry over: with 40
    /// captured and 36 for Hindi, a change to English without an entry gives 40 again.
    /// </summary>
    public void UpdateFontForLocale(Languages languages)
    {
        if (TextToTranslate is not { } label) return;
        (label.FontSize, label.Font) = (initialFontSize_, initialFontAsset_);
        if (Array.Find(Fontcustomizes, f => f.Languages == languages) is not { } own) return;
        if (own.FontSize != 0) label.FontSize = own.FontSize;
        if (own.FontAsset.Length > 0) label.Font = own.FontAsset;
        if (own.CharacterSpacing != 0) label.CharacterSpacing = own.CharacterSpacing;
        if (own.WordSpacing != 0) label.WordSpacing = own.WordSpacing;
        if (own.LineSpacing != 0) label.LineSpacing = own.LineSpacing;
    }
}
