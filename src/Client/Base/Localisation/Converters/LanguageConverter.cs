namespace Duzu;

/// <summary>Turns ordinary text into what a font of another kind reads.</summary>
public interface LanguageConverter
{
    string convert(string text);
}

/// <summary>
/// The converters by script. Labels don't need them: their fonts read ordinary text in every script and shape it themselves.
/// They are for whatever draws with the fonts that Hindi and Bangla had before, or doesn't join Arabic letters.
/// </summary>
public sealed class ConverterFactory
{
    private static readonly Lazy<ConverterFactory> instance_ = new(() => new());

    public static ConverterFactory Instance => instance_.Value;

    public LanguageConverter ArabicConverterInstance { get; } = ArabicConverter.GetInstance();
    public LanguageConverter HindiConverterInstance { get; } = HindiConverter.GetInstance();
    public LanguageConverter BanglaConverterInstance { get; } = BanglaConverter.GetInstance();
    public LanguageConverter DefaultConverterInstance { get; } = DefaultConverter.GetInstance();
}

/// <summary>Leaves the text as it is, for fonts that read ordinary text.</summary>
public sealed class DefaultConverter : LanguageConverter
{
    private static readonly DefaultConverter instance_ = new();
    public static DefaultConverter GetInstance() => instance_;
    public string convert(string text) => text;
}

/// <summary>Hindi in the codes of its old fonts, which have a visarga where others have a colon.</summary>
public sealed class HindiConverter : LanguageConverter
{
    private static readonly HindiConverter instance_ = new();
    public static HindiConverter GetInstance() => instance_;
    public string convert(string text) => LegacyText.OutsideTags(text, part => UnicodeToKrutidev.UnicodeToKrutiDev(part.Replace(':', '%')));
}

/// <summary>Bangla in the codes of its old fonts.</summary>
public sealed class BanglaConverter : LanguageConverter
{
    // How the fonts write a letter with a dot below it, and an R with a U.
    private static readonly (string From, string To)[] tweaks_ = [("h\u09bc", "q"), ("“", "æ"), ("W\u09bc", "—")];

    private static readonly BanglaConverter instance_ = new();
    public static BanglaConverter GetInstance() => instance_;
    public string convert(string text) => LegacyText.OutsideTags(text, convertAndTweakEncodedChars);

    private static string convertAndTweakEncodedChars(string text)
    {
        text = BanglaGlyph.Convert(text);
        foreach (var (from, to) in tweaks_) text = text.Replace(from, to, StringComparison.Ordinal);
        return text.StartsWith("©h", StringComparison.Ordinal) ? text.Replace("©h", "h©") : text;
    }
}
