using System.Collections.Concurrent;

namespace Duzu;

// Texts that arrive while the game runs: names of new items, events, surveys, corrected pages. They fill gaps in the tables.
public partial class LanguageManager
{
    private const string KeyPrefix = "Localized_";

    private static readonly Dictionary<string, Languages> shortKeys_ = new()
    {
        ["Localized_en"] = Languages.ENGLISH,
        ["Localized_sp"] = Languages.SPANNISH,
        ["Localized_fr"] = Languages.FRENCH,
        ["Localized_arb"] = Languages.ARABIC,
        ["Localized_hindi"] = Languages.HINDI,
        ["Localized_bangla"] = Languages.BANGLA,
    };

    private static readonly ConcurrentDictionary<Languages, ConcurrentDictionary<string, string>> dynamicTables = new();

    public static void AddDynamicText(Languages lang, string token, string text) => dynamicTables.GetOrAdd(lang, _ => new())[token] = text;
    internal static string? DynamicText(string token, Languages lang) =>
        dynamicTables.TryGetValue(lang, out var table) && table.TryGetValue(token, out var text) ? text : null;

    /// <summary>Names an item in English where no text does: "GOLDEN TIGER" becomes "Golden tiger".</summary>
    public static void filldDynamicTableForInventoryItemNamesWithEnglishNames(string token, string input)
    {
        if (input.Length > 0 && DynamicText(token, Languages.ENGLISH) == null)
            AddDynamicText(Languages.ENGLISH, token, input[0] + input[1..].ToLowerInvariant());
    }

    /// <summary>
    /// Adds texts, which stand by language and then by token. A language is written "Localized_FRENCH" or "Localized_fr"; where both are there, the long one
    /// counts.
    /// </summary>
    public static void AddToDynamicTable(JSONNode localizationData)
    {
        // Under these keys Hindi and Bangla come in the codes of their old fonts.
        foreach (var (key, language) in shortKeys_) Add(localizationData[key], language, text => LegacyText.Decode(text, language).Replace('"', ' '));
        foreach (var language in Enum.GetValues<Languages>()) Add(localizationData[KeyPrefix + language], language, text => SanitizeTokenValue(language, text));
    }

    private static void Add(JSONNode texts, Languages language, Func<string, string> read)
    {
        foreach (var (token, text) in texts.Entries)
            if (text.Exists) AddDynamicText(language, token, read(text.Text));
    }

    /// <summary>A text as the fonts of its language read it, without quotation marks.</summary>
    public static string SanitizeTokenValue(Languages lang, string tokenValue) =>
        TWLanguageManager.Instance.lcMap[lang].convert(LegacyText.Decode(tokenValue)).Replace('"', ' ');

    public static void AddLocalizationForLanguage(IEnumerable<LocalizationInfo> localization, Languages lang)
    {
        foreach (var text in localization)
            if (!string.IsNullOrEmpty(text.Token) && !string.IsNullOrEmpty(text.Translation)) AddDynamicText(lang, text.Token, text.Translation);
    }

    /// <param name="language">The name of a language; any other adds nothing.</param>
    public void AddLocalizationForLanguage(IEnumerable<LocalizationInfo> localization, string language)
    {
        if (!Enum.TryParse<Languages>(language, true, out var lang) || !Enum.IsDefined(lang)) return;
        if (lang is Languages.HINDI or Languages.BANGLA)
            localization = localization.Select(t => new LocalizationInfo { Token = t.Token, Translation = SanitizeTokenValue(lang, t.Translation) });
        AddLocalizationForLanguage(localization, lang);
    }

    /// <param name="localizations">Texts by ISO code and token.</param>
    public void AddLocalizationsByISOCode(IReadOnlyDictionary<string, Dictionary<string, string>> localizations)
    {
        foreach (var language in LanguageTable.All)
            if (localizations.TryGetValue(LanguageTable.GetLangISOCode(language), out var texts))
                AddLocalizationForLanguage(
                    texts.Where(t => !string.IsNullOrWhiteSpace(t.Value)).Select(t => new LocalizationInfo { Token = t.Key, Translation = t.Value }),
                    $"{language}");
    }
}
