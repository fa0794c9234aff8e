namespace Duzu;

/// <summary>Words of one script that follow one another. An amount in rupees stands alone.</summary>
public sealed class Phrase
{
    public string text = "";
    public Languages language;
    public bool isRupee;
}

// Sentences in which scripts meet: a name in another one, a price, a word that stays English.
public partial class TWLanguageManager
{
    /// <summary>
    /// What makes a text readable for the fonts of a language. Those that come with the game read every text as it is; a font with codes
    /// of its own has its converter in <see cref="ConverterFactory"/>.
    /// </summary>
    public Dictionary<Languages, LanguageConverter> lcMap { get; } = Enum.GetValues<Languages>()
        .ToDictionary(l => l, _ => ConverterFactory.Instance.DefaultConverterInstance);

    /// <summary>The folder of the fonts that a language is written in.</summary>
    public static string GetFontPathFromLanguage(Languages lang) => lang switch
    {
        Languages.HINDI => "Devanagari",
        Languages.BANGLA => "Bangla",
        Languages.ARABIC => "Arabic",
        _ => "Latin",
    };

    public static bool isRupee(string str) => str.Contains('₹');

    public List<Phrase> GetSmartWords(string str)
    {
        var phrases = new List<Phrase>();
        foreach (var word in str.Split(' ', StringSplitOptions.RemoveEmptyEntries))
        {
            var language = isRupee(word) ? Languages.NONE : LanguageUtils.FindMatchingLanguage(word, Language);
            if (language != Languages.NONE && phrases.Count > 0 && phrases[^1].language == language) phrases[^1].text += " " + word;
            else phrases.Add(new() { text = word, language = language, isRupee = language == Languages.NONE });
        }
        return phrases;
    }

    public string SmartConvert(Phrase ph) => lcMap[ph.language].convert(ph.text);

    /// <summary>Gives the arguments of a text in Hindi or Bangla the label's English look.</summary>
    public IReadOnlyDictionary<string, string>? argsTreatment(IReadOnlyDictionary<string, string>? arguments, ScriptCustom[]? scs)
    {
        if (arguments == null || Language is not (Languages.HINDI or Languages.BANGLA)) return arguments;
        var english = ScriptCustom.GetScriptCustomByLangStrict(scs, Languages.ENGLISH);
        return arguments.ToDictionary(a => a.Key, a => LanguageUtils.RichTreatment(english, a.Value));
    }
}
