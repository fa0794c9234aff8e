/*
 * Checks what a label finally shows, its text together with its font size, when language, token or
 * values change. Make builds a label from view markup in the active scene. Shown switches the
 * shared language before it reads the label, so the order of languages in a test is part of what
 * is tested.
 */
namespace Duzu.Tests;

public sealed class LabelTests : ClientWorld
{
    private Label Make(string view)
    {
        var made = Views.Read(view);
        made.MoveTo(stage.Scenes.Active);
        stage.Step(.02);
        return made.GetComponent<Label>()!;
    }

    private static string Shown(Label label, Languages language)
    {
        LanguageManager.Instance.ChangeLanguage(language);
        return $"{label.Text} {label.FontSize}";
    }

    [Fact]
    public void A_label_has_another_look_in_some_languages()
    {
        LanguageManager.Instance.ChangeLanguage(Languages.ENGLISH);
        LanguageManager.AddDynamicText(Languages.ENGLISH, "ONLY_ENGLISH", "English");
        // The looks ask for 42 in German and 72 in Arabic, which show as 40 and 70. French has no
        // look and goes back to 60, even right after Arabic.
        var label = Make("""<text component="TWLangComponentInjector" fontSize="60" m_text="OKAY_TOKEN" looks="lang=GERMAN fontSize=42 | lang=ARABIC fontSize=72"/>""");
        Assert.Equal(["OK 60", "OK 40", "حسنًا 70", "OK 60"], new[] { Languages.ENGLISH, Languages.GERMAN, Languages.ARABIC, Languages.FRENCH }.Select(l =>
            Shown(label, l)));
        label.UpdateTokenAndRefresh("ONLY_ENGLISH");
        // German has no such text, so the English one is shown, and in the plain size 60 instead
        // of the German 40.
        Assert.Equal("English 60", Shown(label, Languages.GERMAN));
    }

    [Fact]
    public void Hindi_sentences_keep_names_and_english_words_in_their_own_letters()
    {
        LanguageManager.Instance.ChangeLanguage(Languages.HINDI);
        TWLanguageManager.Instance.ProcessLanguage.WaitForProcessing();
        var label = Make("""<text token="OKAY_TOKEN"/>""");
        var support = label.GetComponent<TWLanguageSupport>()!;
        support.ScriptCustoms = [new() { FontAssetPath = "Fonts/LATIN", FontPresetName = "BLACK", FSize = 50 }];
        support.UpdateTextAndRefresh("Rahul ने ₹500 जीते");
        const string Open = "<cspace=0><size=50><font=\"Latin/LATIN\"><material=\"Latin/Materials/BLACK\">", Close = "</material></font></size></cspace>";
        Assert.Equal($"{Open}Rahul{Close} ने ₹500 जीते", label.Text);
        LanguageManager.AddDynamicText(Languages.HINDI, "WON", "%NAME% जीते");
        // A filled-in value gets the custom font whatever its script: this name is in Devanagari
        // and is wrapped just as Rahul was.
        support.SetLocaleKey("WON", new Dictionary<string, string> { ["NAME"] = "राहुल" });
        Assert.Equal($"{Open}राहुल{Close} जीते", label.Text);
        // Texts of other programs may still come in the codes of an old font.
        support.UpdateTextAndRefresh("<font=\"Devanagari/HINDI\">fdrkc</font>");
        // The font tag marks the codes and is gone once they are decoded.
        Assert.Equal("किताब", label.Text);
    }

    [Fact]
    public void A_plain_text_can_be_the_token()
    {
        LanguageManager.Instance.ChangeLanguage(Languages.ENGLISH);
        var label = Make("""<text component="UILocalizeText" text="PLAYER_ID" fontSize="30"/>""");
        var text = label.GetComponent<UILocalizeText>()!;
        // Two entries for one language: the first, 24, wins over 99.
        text.Fontcustomizes = [new(Languages.GERMAN, 24), new(Languages.GERMAN, 99)];
        text.SetLocaleKey("PLAYER_ID", new Dictionary<string, string> { ["ID"] = "7" });
        Assert.Equal(["Player ID: 7 30", "Spieler-ID: 7 24", "Player ID: 7 30"], new[] { Languages.ENGLISH, Languages.GERMAN, Languages.ENGLISH }.Select(l =>
            Shown(label, l)));
    }
}
