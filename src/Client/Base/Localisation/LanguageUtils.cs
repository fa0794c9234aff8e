using System.Globalization;
using System.Text.RegularExpressions;

namespace Duzu;

public static partial class LanguageUtils
{
    [GeneratedRegex("[\u0600-\u06ff\u0750-\u077f\ufb50-\ufc3f\ufe70-\ufefc]")] private static partial Regex Arabic { get; }
    [GeneratedRegex("[\u0900-\u097f]")] private static partial Regex Hindi { get; }
    [GeneratedRegex("[\u0981-\u0983\u0985-\u0994\u0995-\u09b9\u09be-\u09cd\u09ce\u09d7\u09dc-\u09df]")] private static partial Regex Bangla { get; }

    /// <summary>The language whose script a text is written in; ENGLISH stands for all that has no script of its own.</summary>
    /// <param name="globalLanguage">Decides where a text has both Hindi and Bangla letters.</param>
    public static Languages FindMatchingLanguage(string str, Languages globalLanguage)
    {
        if (Arabic.IsMatch(str)) return Languages.ARABIC;
        if (Bangla.IsMatch(str) && (globalLanguage == Languages.BANGLA || !Hindi.IsMatch(str))) return Languages.BANGLA;
        return Hindi.IsMatch(str) ? Languages.HINDI : Languages.ENGLISH;
    }

    /// <summary>Several things in one sentence, as the language lists them.</summary>
    public static string List(IEnumerable<string> things) =>
        string.Join(LanguageTable.RunsLeft(TWLanguageManager.Instance.Language) ? "، " : ", ", things);

    /// <summary>Gives a piece of a text the font, size and spacing of a language's look.</summary>
    public static string RichTreatment(ScriptCustom? sc, string input)
    {
        if (sc is not { FontAssetPath.Length: > 0 }) return input;
        var folder = TWLanguageManager.GetFontPathFromLanguage(sc.Lang);
        var (open, close) = sc.FontPresetName.Length > 0 ? ($"<material=\"{folder}/Materials/{sc.FontPresetName}\">", "</material>") : ("", "");
        return string.Create(CultureInfo.InvariantCulture,
            $"<cspace={sc.CharacterSpacing}><size={sc.FSize}><font=\"{folder}/{sc.getFontAssetName()}\">{open}{input}{close}</font></size></cspace>");
    }
}
