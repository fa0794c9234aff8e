using System.Numerics;

namespace Duzu;

/// <summary>How a label looks in one language. A language without a look of its own has the English one.</summary>
public sealed class ScriptCustom
{
    public Languages Lang = Languages.ENGLISH;
    /// <summary>The path of a font; without one the label keeps its own.</summary>
    public string FontAssetPath = "";
    /// <summary>Outline and shadow, by the name of a registered <see cref="TextLook"/>.</summary>
    public string FontPresetName = "";
    public TextLook? FontPreset;
    /// <summary>Whether a text that doesn't fit shrinks.</summary>
    public bool AutoSize;
    public float FSize = 50, LineSpacing, WordSpacing, CharacterSpacing;
    /// <summary>The alignment; it counts on labels that fall back to the look of the language.</summary>
    public TextAlign? Alignment;
    /// <summary>Left, top, right, bottom.</summary>
    public Vector4 Margin;

    public string getFontAssetName() => FontAssetPath[(FontAssetPath.LastIndexOf('/') + 1)..];
    public bool hasFontPreset() => FontPresetName.Length > 0 || FontPreset != null;

    /// <summary>The outline and shadow that the preset stands for.</summary>
    public TextLook? ResolveFontPreset() =>
        FontPreset ??= TextLook.Find($"{TWLanguageSupport.MaterialDirForPresetName(FontPresetName)}/Materials/{FontPresetName}");

    public static ScriptCustom? GetScriptCustomByLangStrict(ScriptCustom[]? scriptCustoms, Languages lang) =>
        Array.Find(scriptCustoms ?? [], s => s.Lang == lang);
}
