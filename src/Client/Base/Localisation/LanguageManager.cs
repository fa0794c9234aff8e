/*
 * Keeps the chosen language and carries out a change of it. ChangeLanguage stores it in DuzuCache,
 * then LoadLanguage hands it to TWLanguageManager, has the labels refreshed and tells
 * OnLanguageSet. Lookups of texts go on to TWLanguageManager.
 */
namespace Duzu;

/// <summary>Loads, changes and stores the chosen language, and tells listeners when it has changed.</summary>
public partial class LanguageManager : Component, Vantor.ExposedInterface.ILanguageManager
{
    private static LanguageManager? instance_;

    public static News OnLanguageSet { get; } = new();

    public Languages CurrentLanguage { get; private set; }
    public Languages DefaultLanguage { get; set; } = Languages.ENGLISH;
    internal bool changeAsync { get; private set; }

    public static LanguageManager Instance
    {
        get
        {
            if (instance_.Exists()) return instance_;
            // Assigned before LoadLanguage runs, because the reload asks for Instance again to
            // read changeAsync and would otherwise create another object.
            instance_ = new SceneObject("LanguageManager").AddComponent<LanguageManager>();
            instance_.Object.SurviveSceneChanges();
            instance_.LoadLanguage(DuzuCache.Language == Languages.NONE ? instance_.DefaultLanguage : DuzuCache.Language);
            return instance_;
        }
    }

    public void ChangeLanguage(Languages lang, bool async = false)
    {
        DuzuCache.Language = lang;
        // Set only around LoadLanguage, during which updateAllTextBoxes reads it and passes it to
        // RefreshLabels.
        changeAsync = async;
        LoadLanguage(lang);
        changeAsync = false;
        TW.StatsController.SetLanguageV2($"{lang}");
    }

    public void LoadLanguage(Languages lang)
    {
        TWLanguageManager.Instance.Language = lang;
        TWLanguageManager.Instance.Reload();
        // Labels are refreshed even for an unchanged language, but listeners aren't told.
        // CurrentLanguage changes before they are, since GetText with arguments reads it.
        if (lang == CurrentLanguage) return;
        CurrentLanguage = lang;
        OnLanguageSet.Tell();
    }

    public string GetText(string key, bool skipProcess = false) => TWLanguageManager.Instance.GetText(key, skipProcess);
    public string GetText(string key, IReadOnlyDictionary<string, string>? paramz) => TWLanguageManager.Instance.GetText(key, paramz, CurrentLanguage);
    public string GetText(string key, params (string Name, string Value)[] words) => GetText(key, Texts.Named(words));
}
