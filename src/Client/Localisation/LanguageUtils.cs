namespace Duzu;

public static class LanguageUtils
{
    /// <summary>The language whose script a text is written in; ENGLISH stands for all that has no script of its own.</summary>
    /// <param name="globalLanguage">Decides where a text has both Hindi and Bangla letters.</param>
    public static Languages FindMatchingLanguage(string str, Languages globalLanguage)
    {
        if (str.Any(c => c is >= '\u0600' and <= '\u06ff' or >= '\u0750' and <= '\u077f' or >= '\ufb50' and <= '\ufc3f' or >= '\ufe70' and <= '\ufefc')) return Languages.ARABIC;
        var (hindi, bangla) = (str.Any(c => c is >= '\u0900' and <= '\u097f'), str.Any(c => c is >= '\u0981' and <= '\u09df'));
        if (bangla && (globalLanguage == Languages.BANGLA || !hindi)) return Languages.BANGLA;
        return hindi ? Languages.HINDI : Languages.ENGLISH;
    }
}
