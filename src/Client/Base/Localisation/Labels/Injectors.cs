/*
 * Builds labels from plain settings that a view fills in before the component starts.
 * TWLangComponentInjector parses its looks into ScriptCustomInjector records, and in OnStarted
 * turns them into ScriptCustom objects for the object's TWLanguageSupport, which then gets the
 * text. TextComponentInjector adds a Label itself and copies its settings over once. In both, text
 * set before the start waits in a field, and later text goes straight to the component.
 */
using SkiaSharp;

namespace Duzu;

/// <summary>The look of a label in one language, as text: the form in which views and downloaded assets have it.</summary>
public sealed class ScriptCustomInjector
{
    public string m_lang = "ENGLISH", m_fontAssetPath = "", m_materialPresetType = "LATIN_BLACK_SDF";
    public bool m_autoSize;
    public int m_fontSize = 50;
    public float m_lineSpacing, m_wordSpacing, m_characterSpacing;
    public TextAlign? m_alignment;
    /// <summary>Left, top, right, bottom.</summary>
    public float[] m_margin = [0, 0, 0, 0];

    /// <summary>
    /// Enum.Parse throws on a language name that it doesn't know or that differs in case, so a
    /// wrong name fails here and not when the look is read.
    /// </summary>
    public ScriptCustom GetScriptCustom() => new()
    {
        Lang = Enum.Parse<Languages>(m_lang), FontAssetPath = m_fontAssetPath, FontPresetName = m_materialPresetType, AutoSize = m_autoSize, FSize = m_fontSize,
        LineSpacing = m_lineSpacing, WordSpacing = m_wordSpacing, CharacterSpacing = m_characterSpacing, Alignment = m_alignment, Margin = new(m_margin),
    };
}

/// <summary>
/// Gives a label its text and its looks by language from what a view says: m_text="OKAY_TOKEN" looks="lang=GERMAN fontSize=40 | lang=ARABIC fontSize=72".
/// </summary>
public class TWLangComponentInjector : Component
{
    public string m_text = "";
    public ScriptCustomInjector[] m_scriptCustoms = [];
    public bool m_doTokenHunt = true, m_smartScriptCheck, m_fallBackToScriptCustom, m_forceSmartCheckForLatin;
    private IReadOnlyDictionary<string, string>? m_argaMapPersisted;
    private TWLanguageSupport? m_TWLanguageSupport;

    /// <summary>
    /// Splits at each bar; an empty string still gives one look, with no values set.
    /// </summary>
    public string Looks { set => m_scriptCustoms = [.. value.Split('|').Select(ReadLook)]; }

    private static ScriptCustomInjector ReadLook(string text)
    {
        var values = JSONNode.Object();
        // A value can't hold a space or an equals sign: a piece that isn't exactly name=value is
        // skipped without an error. "fontSize=40" sets m_fontSize to 40.
        foreach (var pair in text.Split(' ', StringSplitOptions.RemoveEmptyEntries))
            if (pair.Split('=') is [var name, var value]) values["m_" + name] = value;
        return Records.Read<ScriptCustomInjector>(values);
    }

    protected override void OnStarted()
    {
        // Looks and flags go in before the text, since setting the text also refreshes the label.
        m_TWLanguageSupport = GetComponent<TWLanguageSupport>() ?? AddComponent<TWLanguageSupport>();
        m_TWLanguageSupport.ScriptCustoms = [.. m_scriptCustoms.Select(s => s.GetScriptCustom())];
        (m_TWLanguageSupport.SmartScriptCheck, m_TWLanguageSupport.FallBackToScriptCustom) = (m_smartScriptCheck, m_fallBackToScriptCustom);
        // Without the token hunt, m_text is shown as it stands, even if UpdateTokenAndRefresh put
        // it there before the start.
        if (m_doTokenHunt) UpdateTokenAndRefresh(m_text, m_argaMapPersisted, m_forceSmartCheckForLatin);
        else m_TWLanguageSupport.UpdateTextAndRefresh(m_text);
    }

    /// <summary>Sets the token of the label's text; kept until there is a label.</summary>
    public void UpdateTokenAndRefresh(string token, IReadOnlyDictionary<string, string>? argsMap = null, bool forceSmartCheckForLatin = false)
    {
        if (m_TWLanguageSupport != null) m_TWLanguageSupport.UpdateTokenAndRefresh(token, argsMap, forceSmartCheckForLatin);
        else (m_text, m_argaMapPersisted, m_forceSmartCheckForLatin) = (token, argsMap, forceSmartCheckForLatin);
    }
}

/// <summary>Makes the label of an object that has only settings for one.</summary>
public class TextComponentInjector : Component
{
    public string m_text = "", m_fontAssetType = "", m_materialPresetType = "LATIN_BLACK_SDF";
    public int m_fontWeight = 500;
    public bool m_autoSize, m_wordWrapping = true;
    public float m_fontSize = 36, m_minFontSize = 10, m_maxFontSize = 100, m_lineSpacing = 1;
    public TextAlign m_textAlignment;
    public SKColor m_vertexColor = SKColors.White;
    private Label? label_;

    public string text
    {
        get => m_text;
        set
        {
            // Kept even without a label, because OnStarted reads it from here.
            m_text = value;
            if (label_ != null) label_.Text = value;
        }
    }

    protected override void OnStarted()
    {
        // The other settings are read only now, so changing those fields later doesn't reach the
        // label.
        label_ = AddComponent<Label>();
        (label_.Text, label_.Font, label_.FontWeight, label_.Wraps) = (m_text, m_fontAssetType, m_fontWeight, m_wordWrapping);
        (label_.FontSize, label_.SmallestSize) = m_autoSize ? (m_maxFontSize, m_minFontSize) : (m_fontSize, 0);
        (label_.Align, label_.Color, label_.LineSpacing) = (m_textAlignment, m_vertexColor, m_lineSpacing);
        // When no look has that name, the label keeps its own outline and shadow.
        if (TextLook.Find("Latin/Materials/" + m_materialPresetType) is { } look)
            (label_.Outline, label_.OutlineColor, label_.ShadowOffset, label_.ShadowColor) =
                (look.Outline, look.OutlineColor, look.ShadowOffset, look.ShadowColor);
    }
}
