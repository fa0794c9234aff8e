namespace Duzu;

/// <summary>Every visible text, by its token, in the language that was chosen.</summary>
public partial class TWLanguageManager : AbstractController<TWLanguageManager>
{
    protected override bool BelongsToDevice => true;

    /// <summary>Told when all texts must be shown anew, which labels do by themselves. True allows that to happen in the background.</summary>
    public static News<bool> RefreshLabels { get; } = new();

    private Languages language_ = Languages.ENGLISH;

    public Languages Language
    {
        get => language_;
        set
        {
            language_ = value;
            Texts.SentencesRunLeft = LanguageTable.RunsLeft(value);
            Texts.RightToLeft = IsLanguageTypeRTL();
        }
    }

    public Languages DefaultLanguage { get; set; } = Languages.ENGLISH;
    public LanguageProcessor ProcessLanguage { get; private set; } = null!;

    protected override void Initialize()
    {
        base.Initialize();
        ProcessLanguage = new();
        CountLoading(DefaultLanguage);
        Language = DuzuCache.Language == Languages.NONE ? DefaultLanguage : DuzuCache.Language;
        Texts.Find = token => GetText(token, false);
        Follow(RefreshLabels, static _ => Texts.Refresh());
        DynamicLqController.Instance.Init();
    }

    private void CountLoading(Languages lang)
    {
        var isReady = ProcessLanguage.isExecutionCompleted();
        TW.StatsController.CountV2("debug", 1, "lang", "load", $"{lang}", $"{isReady}");
        TWLogger.Log($"TWLanguageManager::loadLocalizationTable::lang:{lang}:threadStatus:{isReady}");
    }

    public void Reload()
    {
        CountLoading(Language);
        updateAllTextBoxes();
    }

    public void updateAllTextBoxes() => RefreshLabels.Tell(LanguageManager.Instance.changeAsync);

    public string GetText(string? key, Languages lang)
    {
        if (string.IsNullOrEmpty(key))
        {
            TWLogger.Log("[TWLanguageManager][GetText] key is null or empty. for language: " + lang);
            return "";
        }
        return Find(key, lang) ?? LanguageManager.DynamicText(key, lang) ?? LanguageManager.DynamicText(key, Languages.ENGLISH)
            ?? Find(key, Languages.ENGLISH) ?? key;
    }

    private string? Find(string key, Languages lang) => lang == Languages.NONE ? null : ProcessLanguage.Texts.Find(key, lang);

    /// <param name="skipProcess">Whether English takes the place of Hindi and Bangla, for what isn't a label of ours and may have no letters for them.</param>
    public string GetText(string? key, bool skipProcess = false) =>
        GetText(key, skipProcess && Language is Languages.HINDI or Languages.BANGLA ? Languages.ENGLISH : Language);
    public string GetText(string? key, IReadOnlyDictionary<string, string>? paramz) => GetText(key, paramz, Language);
    public string GetText(string? key, IReadOnlyDictionary<string, string>? paramz, Languages lang) =>
        ApplyArguments(GetText(key == null ? null : Count(key, paramz), lang), paramz);

    /// <summary>The token for a number of things: the one that ends in _ONE, when there is such a text and the number is 1.</summary>
    public string Count(string token, IReadOnlyDictionary<string, string>? paramz)
    {
        var one = token + "_ONE";
        bool IsLeftOut(string name) => GetText(token).Contains($"%{name}%") && !GetText(one).Contains($"%{name}%");
        return paramz != null && ContainsToken(one) && paramz.Any(value => value.Value == "1" && IsLeftOut(value.Key)) ? one : token;
    }

    /// <summary>The token that a server has sent, or <paramref name="other"/> when the game has no text for it: players never read a token.</summary>
    public string KnownOr(string token, string other) =>
        token.Length > 0 && token.All(static letter => char.IsAsciiLetterUpper(letter) || char.IsAsciiDigit(letter) || letter == '_')
            && GetText(token) == token
            ? other
            : token;

    public bool ContainsToken(string? key) => key != null && (Find(key, Language) ?? LanguageManager.DynamicText(key, Language)) != null;

    /// <summary>Puts values in the place of %NAME%, one after another.</summary>
    public string ApplyArguments(string inText, IReadOnlyDictionary<string, string>? paramz) => Texts.Fill(inText, paramz);

    public LanguageDirection GetLanguageDirection() => Language == Languages.ARABIC ? LanguageDirection.RTL : LanguageDirection.LTR;
    public bool IsLanguageTypeRTL() => GetLanguageDirection() == LanguageDirection.RTL;
}
