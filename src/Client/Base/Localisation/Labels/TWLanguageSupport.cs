using Vantor;

namespace Duzu;

/// <summary>The text of a label, by its token and arguments or as it stands, and how it looks in each language. Every label with a token has one.</summary>
public sealed class TWLanguageSupport : AbstractTWLanguageSupport
{
    // Sizes were chosen for fonts that come out a little larger.
    private const float Tightening = 2;
    private const float SmallestSize = 18;

    /// <summary>Looks for some languages. Without any, the label always has that of its view.</summary>
    public ScriptCustom[] ScriptCustoms { get; set; } = [];
    /// <summary>Whether the token is looked up; otherwise it's the text itself.</summary>
    public bool DoTokenHunt { get; set; } = true;
    /// <summary>Whether words in other scripts have the look of their own language.</summary>
    public bool ProcessStringRealTime { get; set; }
    /// <summary>
    /// Whether words in other scripts have the look of their own language only while the chosen language has its own script, or the text has a price in
    /// rupees.
    /// </summary>
    public bool SmartScriptCheck { get; set; }
    /// <summary>Whether every text has the look of the current language, whatever its script. That look may then align the text, too.</summary>
    public bool FallBackToScriptCustom { get; set; }

    private bool forceSmartCheckForLatin, perFormArgsRichTextModification = true;
    private IReadOnlyDictionary<string, string>? argaMapOriginal;
    private ScriptCustom? own_;

    private Label? txt => GetComponent<Label>();
    private static TWLanguageManager Languages => TWLanguageManager.Instance;

    private bool SmartScriptCheckF => forceSmartCheckForLatin
        || SmartScriptCheck
            && (Languages.Language is Duzu.Languages.HINDI or Duzu.Languages.BANGLA or Duzu.Languages.ARABIC || TWLanguageManager.isRupee(Token));

    public void SetLocaleKey(string key, IReadOnlyDictionary<string, string>? argsMap = null) => UpdateTokenAndRefresh(key, argsMap);

    /// <param name="forceSmartCheckForLatin">Words in other scripts have the look of their own language.</param>
    /// <param name="argsTreatment">In Hindi and Bangla sentences, arguments have the label's English look.</param>
    public override void UpdateTokenAndRefresh(string token, IReadOnlyDictionary<string, string>? argsMap = null, bool forceSmartCheckForLatin = false,
        bool argsTreatment = true)
    {
        (argaMapOriginal, this.forceSmartCheckForLatin, perFormArgsRichTextModification, DoTokenHunt) = (argsMap, forceSmartCheckForLatin, argsTreatment, true);
        Show(Languages.Count(token, argsMap));
    }

    /// <summary>Shows a text as it stands, and goes on to do so when the language changes.</summary>
    public override void UpdateTextAndRefresh(string text)
    {
        Show("");
        smartApply(text);
    }

    /// <summary>The folder of an outline or shadow: its name begins with the script that it is made for.</summary>
    public static string MaterialDirForPresetName(string presetName) =>
        presetName.StartsWith("HINDI", StringComparison.Ordinal) ? "Devanagari"
        : presetName.StartsWith("BANGLA", StringComparison.Ordinal) ? "Bangla"
        : presetName.StartsWith("ARABIC", StringComparison.Ordinal) ? "Arabic" : "Latin";

    public override string GetText() => txt?.Text ?? "";

    public override void Refresh()
    {
        if (Token.Length == 0) return;
        if (!DoTokenHunt)
        {
            smartApply(Token);
            return;
        }
        Arguments = perFormArgsRichTextModification ? Languages.argsTreatment(argaMapOriginal, ScriptCustoms) : argaMapOriginal;
        base.Refresh();
        if (ScriptCustoms.Length == 0) return;
        // A text that is only there in English looks as English does.
        ApplyScriptCustom(Look(Languages.ContainsToken(Token) ? Languages.Language : Languages.DefaultLanguage) ?? Look(Languages.DefaultLanguage));
        if (ProcessStringRealTime || SmartScriptCheckF) smartApply(GetText());
    }

    private ScriptCustom? Look(Languages language) => ScriptCustom.GetScriptCustomByLangStrict(ScriptCustoms, language);

    private void smartApply(string translatedText)
    {
        if (txt is not { } label) return;
        translatedText = LegacyText.Decode(translatedText);
        label.Text = ConvertPhrasesToSentence(translatedText);
        if (ScriptCustoms.Length == 0) return;
        var look = Look(Languages.Language);
        if (look != null) label.Margins = look.Margin;
        if (FallBackToScriptCustom || Languages.IsLanguageTypeRTL()) ApplyScriptCustom(look);
    }

    /// <summary>The text with each stretch of a script in the look of its language.</summary>
    public string ConvertPhrasesToSentence(string sentence) =>
        Array.Exists(ScriptCustoms, s => s.FontAssetPath.Length > 0 && s.hasFontPreset())
            ? string.Join(' ', SplitWords(sentence).Select(p => p.text))
            : sentence;

    public List<Phrase> SplitWords(string translatedText)
    {
        var phrases = Languages.GetSmartWords(translatedText);
        foreach (var phrase in phrases)
        {
            var current = Languages.Language;
            if (FallBackToScriptCustom
                || phrase.language == Duzu.Languages.ENGLISH && current is not (Duzu.Languages.ARABIC or Duzu.Languages.HINDI or Duzu.Languages.BANGLA))
                phrase.language = current;
            phrase.text = Languages.SmartConvert(phrase);
            if (Look(phrase.language) is not { FontAssetPath.Length: > 0 } look || !look.hasFontPreset()) continue;
            phrase.text = LanguageUtils.RichTreatment(look, phrase.text);
            if (phrase.language == Duzu.Languages.BANGLA) phrase.text = $"<line-height=100%>{phrase.text}</line-height>";
        }
        return phrases;
    }

    private void ApplyScriptCustom(ScriptCustom? sc)
    {
        if (txt is not { } label) return;
        // Where the language has no look of its own, the label looks as its view says.
        own_ ??= new()
        {
            FontAssetPath = label.Font, FontPreset = new(label.Outline, label.OutlineColor, label.ShadowOffset, label.ShadowColor),
            AutoSize = label.SmallestSize > 0,
            FSize = label.FontSize + Tightening, LineSpacing = label.LineSpacing, WordSpacing = label.WordSpacing,
            CharacterSpacing = label.CharacterSpacing + Tightening, Alignment = label.Align,
        };
        sc ??= own_;
        if (sc.FontAssetPath.Length > 0 || sc == own_) label.Font = sc.FontAssetPath;
        if (sc.ResolveFontPreset() is { } look)
            (label.Outline, label.OutlineColor, label.ShadowOffset, label.ShadowColor) = (look.Outline, look.OutlineColor, look.ShadowOffset, look.ShadowColor);
        label.FontSize = sc.FSize - Tightening;
        label.SmallestSize = sc.AutoSize ? SmallestSize : 0;
        (label.LineSpacing, label.WordSpacing, label.CharacterSpacing) = (sc.LineSpacing, sc.WordSpacing, sc.CharacterSpacing - Tightening);
        if (sc.Alignment is { } align && FallBackToScriptCustom) label.Align = align;
    }
}
