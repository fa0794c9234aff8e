/*
 * Holds the current language and carries out a change of it. ChangeLanguage stores the choice and
 * calls LoadLanguage, which has TWLanguageManager read the table and refresh the labels, and then
 * tells the listeners of OnLanguageSet. The first use of Instance creates the component and loads
 * the stored language, or the default if none is stored. Texts added at run time are kept here by
 * language and token, and TWLanguageManager asks for them when its own table has no answer.
 */
using System.Collections.Concurrent;
using Engine;

namespace Duzu;

/// <summary>The choice of a language: kept, changed, and told to whoever shows texts.</summary>
public class LanguageManager : Component
{
    private static LanguageManager? instance_;
    private static readonly ConcurrentDictionary<Languages, ConcurrentDictionary<string, string>> dynamic_ = new();

    public static event Action? OnLanguageSet;

    public Languages CurrentLanguage { get; private set; }
    public Languages DefaultLanguage { get; set; } = Languages.ENGLISH;
    internal bool changeAsync { get; private set; }

    public static LanguageManager Instance
    {
        get
        {
            if (instance_.Exists()) return instance_;
            instance_ = new SceneObject("LanguageManager").AddComponent<LanguageManager>();
            instance_.Object.SurviveSceneChanges();
            // Must come after instance_ is assigned: the reload reads Instance again for
            // changeAsync, and would otherwise create a second manager, and so on without end.
            instance_.LoadLanguage(DuzuCache.Language == Languages.NONE ? instance_.DefaultLanguage : DuzuCache.Language);
            return instance_;
        }
    }

    public void ChangeLanguage(Languages lang, bool async = false)
    {
        DuzuCache.Language = lang;
        // Holds only during this load, where updateAllTextBoxes reads it and passes it to the
        // labels.
        changeAsync = async;
        LoadLanguage(lang);
        changeAsync = false;
    }

    public void LoadLanguage(Languages lang)
    {
        TWLanguageManager.Instance.Language = lang;
        TWLanguageManager.Instance.Reload();
        // The same language again still reloads and refreshes the labels, but listeners hear only
        // of a real change. CurrentLanguage starts as NONE, so the first load of a language counts
        // as one.
        if (lang == CurrentLanguage) return;
        CurrentLanguage = lang;
        foreach (var listener in OnLanguageSet?.GetInvocationList() ?? []) Log.Guard((Action)listener);
    }

    public string GetText(string key, bool skipProcess = false) => TWLanguageManager.Instance.GetText(key, skipProcess);
    public string GetText(string key, IReadOnlyDictionary<string, string>? paramz) => TWLanguageManager.Instance.GetText(key, paramz, CurrentLanguage);

    public static string GetLangISOCode(Languages lang) => LanguageTable.IsoCode(lang);
    public string GetCurrentLangISOCode() => LanguageTable.IsoCode(CurrentLanguage);

    /// <summary>Texts that features add while the game runs; they fill gaps in the tables.</summary>
    public static void AddDynamicText(Languages lang, string token, string text) => dynamic_.GetOrAdd(lang, _ => new())[token] = text;
    /// <summary>
    /// Null, not the token, tells GetText to try its next source.
    /// </summary>
    internal static string? DynamicText(string token, Languages lang) => dynamic_.TryGetValue(lang, out var table) && table.TryGetValue(token, out var text) ? text : null;
}
