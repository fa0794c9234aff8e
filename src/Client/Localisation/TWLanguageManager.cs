/*
 * Finds the text for a token and keeps one table for each language, parsed in a background task.
 * Initialize starts the default and the chosen language without waiting; Reload does wait, and
 * then has the labels render again. GetText goes through several sources until one has the token,
 * so it can answer before a table is ready. LanguageManager sets Language and then calls Reload,
 * in that order, since Reload loads whatever Language holds.
 */
using System.Collections.Concurrent;
using Engine;

namespace Duzu;

/// <summary>Every visible text, by its token, in the language that was chosen.</summary>
public partial class TWLanguageManager : AbstractController<TWLanguageManager>
{
    private readonly ConcurrentDictionary<Languages, Dictionary<string, string>> allTextTables = new();
    /// <summary>
    /// One task for each language, kept after it ends, so that its table isn't read a second time.
    /// </summary>
    private readonly ConcurrentDictionary<Languages, Task> parses_ = new();
    private JSONNode loadingTokens = JSONNode.None;

    /// <summary>Asks every label to render itself anew; true allows it to do so in the background.</summary>
    public static event Action<bool>? RefreshLabels;

    private Languages language_ = Languages.ENGLISH;

    public Languages Language
    {
        get => language_;
        set
        {
            language_ = value;
            // Comes after the assignment, because the direction is worked out from Language.
            Texts.RightToLeft = IsLanguageTypeRTL();
        }
    }

    public Languages DefaultLanguage { get; set; } = Languages.ENGLISH;

    protected override void Initialize()
    {
        base.Initialize();
        // Parsed at once and not in a task, so that these texts are there while the tables are
        // still being read.
        loadingTokens = JSONNode.Parse(Resources.ReadText("Localizations/loadingTokens", ".json"));
        loadLocalizationTable(DefaultLanguage);
        Language = DuzuCache.Language == Languages.NONE ? DefaultLanguage : DuzuCache.Language;
        // Adds no second task if the chosen language is the default one.
        loadLocalizationTable(Language);
        Texts.Find = token => GetText(token, false);
        DynamicLqController.Instance.Init();
    }

    /// <summary>Starts reading a language's table, once.</summary>
    public void loadLocalizationTable(Languages lang)
    {
        // Serves only the counter below: whether all earlier parses had ended at this moment.
        var isReady = parses_.Values.All(p => p.IsCompleted);
        TW.StatsController.CountV2("debug", 1, "lang", "load", $"{lang}", $"{isReady}");
        var path = "Localizations/Localized_" + lang;
        // A language without a file gets no table, and GetText falls back on its other sources.
        if (!Resources.Exists(path, ".txt")) return;
        // The table is stored only when Read has finished, sub-tokens included, so no lookup meets
        // a half-filled one.
        parses_.GetOrAdd(lang, _ => Task.Run(() => allTextTables[lang] = Read(lang, path)));
    }

    private static Dictionary<string, string> Read(Languages lang, string path)
    {
        var table = TokenTable.Parse(Resources.ReadText(path, ".txt"), path);
        if (lang is Languages.HINDI or Languages.BANGLA) TokenTable.FillSubTokens(table, lang, Resources.ReadText("Localizations/Subtokens", ".txt"));
        return table;
    }

    /// <summary>Waits for the tables that are being read.</summary>
    public void WaitForProcessing()
    {
        foreach (var parse in parses_.Values)
        {
            // Wait wraps what the task threw. It is logged here and the loop goes on, so one
            // failed table doesn't keep the others from being waited for.
            try { parse.Wait(); }
            catch (AggregateException exception) { TWLogger.LogException(exception.InnerException!); }
        }
    }

    public void Reload()
    {
        loadLocalizationTable(Language);
        // Without the wait the labels would render with fallback texts, or with the bare token.
        WaitForProcessing();
        updateAllTextBoxes();
    }

    public void updateAllTextBoxes()
    {
        Log.Tell(RefreshLabels, LanguageManager.Instance.changeAsync);
        Texts.Refresh();
    }

    public string GetText(string? key, Languages lang)
    {
        if (string.IsNullOrEmpty(key))
        {
            TWLogger.Log("[TWLanguageManager][GetText] key is null or empty. for language: " + lang);
            return "";
        }
        // For HINDI the order is: its table, added texts in HINDI, added texts in ENGLISH, loading
        // texts in HINDI, loading texts in ENGLISH, the ENGLISH table. A token that none of them
        // has is returned itself, so the result is never null.
        return Find(key, lang) ?? LanguageManager.DynamicText(key, lang) ?? LanguageManager.DynamicText(key, Languages.ENGLISH)
            ?? Loading(key, lang) ?? Loading(key, Languages.ENGLISH) ?? Find(key, Languages.ENGLISH) ?? key;
    }

    private string? Find(string key, Languages lang) => allTextTables.TryGetValue(lang, out var table) ? table.GetValueOrDefault(key) : null;
    /// <summary>
    /// The loading texts are grouped by the enum's name, such as "HINDI", and then by token.
    /// </summary>
    private string? Loading(string key, Languages lang) => loadingTokens[lang.ToString()] is var texts && texts.Has(key) ? texts[key].Text : null;

    /// <param name="skipProcess">Kept for callers that show the text in a plain field; every field can show every script.</param>
    public string GetText(string? key, bool skipProcess = false) => GetText(key, Language);
    public string GetText(string? key, IReadOnlyDictionary<string, string>? paramz) => ApplyArguments(GetText(key, Language), paramz);
    public string GetText(string? key, IReadOnlyDictionary<string, string>? paramz, Languages lang) => ApplyArguments(GetText(key, lang), paramz);

    /// <summary>
    /// Looks only at the current language: a token that GetText would answer from ENGLISH alone
    /// counts as missing here.
    /// </summary>
    public bool ContainsToken(string? key) => key != null && (Loading(key, Language) ?? Find(key, Language) ?? LanguageManager.DynamicText(key, Language)) != null;

    /// <summary>Puts values in the place of %NAME%, one after another.</summary>
    public string ApplyArguments(string inText, IReadOnlyDictionary<string, string>? paramz) => Texts.Fill(inText, paramz);

    public LanguageDirection GetLanguageDirection() => Language == Languages.ARABIC ? LanguageDirection.RTL : LanguageDirection.LTR;
    public bool IsLanguageTypeRTL() => GetLanguageDirection() == LanguageDirection.RTL;
}
