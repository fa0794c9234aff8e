/*
 * Builds one row per language by switching the global language, reading the texts while it is
 * active and finally switching back.
 */
namespace Gallery;

/// <summary>Shows one sentence in every language, with a name that may be in another script.</summary>
internal sealed class LanguagesPage : Component
{
    private static readonly string[] names_ = ["Ben", "خالد!", "राहुल"];

    [Bound] private SceneObject Rows = null!;
    [Bound] private SceneObject Row = null!;

    protected override void OnStarted()
    {
        var count = 0;
        // Remembered before the loop, which leaves the last language of the table loaded.
        var (languages, own) = (TWLanguageManager.Instance, LanguageManager.Instance.CurrentLanguage);
        foreach (var language in LanguageTable.All)
        {
            LanguageManager.Instance.LoadLanguage(language);
            var row = Row.Copy(Rows);
            row.SetActive(true);
            row.Find("Language")!.GetComponent<Label>()!.UpdateTextAndRefresh(LanguageTable.OwnName(language));
            // Names take turns by row, so rows 0 and 3 both get Ben. The 3 must match the length
            // of names_.
            var values = new Dictionary<string, string> { ["NAME"] = Label.Quote(names_[count++ % 3]), ["CHIPS"] = "2,500" };
            row.Find("Sentence")!.GetComponent<Label>()!.UpdateTextAndRefresh(languages.GetText("REMATCH_INVITE_TEXT", values));
        }
        LanguageManager.Instance.LoadLanguage(own);
    }
}
