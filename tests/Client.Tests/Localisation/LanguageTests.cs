/*
 * Checks how a token becomes the text on screen: fallbacks between languages, filled-in values,
 * plural forms, writing direction, and texts that arrive after the start. Some tests read a label
 * made from view markup, others ask the managers or a token table directly. The current language
 * belongs to a shared manager, so a test that depends on it sets it first.
 */
namespace Duzu.Tests;

public sealed class LanguageTests : ClientWorld
{
    private static Label Make(string view = """<text token="OKAY_TOKEN"/>""")
    {
        var label = Views.Read(view);
        label.MoveTo(Stage.Current.Scenes.Active);
        return label.GetComponent<Label>()!;
    }

    [Fact]
    public void Every_visible_text_follows_the_language_and_a_restart_keeps_it()
    {
        LanguageManager.Instance.ChangeLanguage(Languages.ENGLISH);
        var (ok, player, literal) = (Make(), Make("<text/>"), Make("<text/>"));
        player.UpdateTokenAndRefresh("PLAYER_ID", ("ID", "77"));
        literal.UpdateTextAndRefresh("as it is");
        var heard = 0;
        void Hear() => heard++;
        LanguageManager.OnLanguageSet.Add(Hear);
        LanguageManager.Instance.ChangeLanguage(Languages.GERMAN, true);
        LanguageManager.Instance.ChangeLanguage(Languages.GERMAN);
        // Only the first change to German is heard, since the second changes nothing. The player
        // label keeps its token and value and is translated; the literal has no token and stays.
        Assert.Equal(("Spieler-ID: 77", "as it is", 1), (player.Text, literal.Text, heard));
        LanguageManager.Instance.ChangeLanguage(Languages.ARABIC);
        Assert.Equal(("حسنًا", true), (ok.Text, ok.RightToLeft));
        // Whatever stands around it, the hours come first.
        Assert.Equal("\u20672س 5د\u2069", Utils.FormatTwoTime(7500));
        // The list of listeners is static and would keep the handler after this test.
        LanguageManager.OnLanguageSet.Remove(Hear);
        Restart();
        Assert.Equal(Languages.ARABIC, DuzuCache.Language);
    }

    /// <summary>
    /// U+2068 and U+2069 shield a value from the direction of the text around it. They are expected
    /// only where its letters run against the sentence: Ben is wrapped in Arabic, 500 has no
    /// letters and is not. The sentence's own script decides, so an English one shown under Arabic
    /// leaves Ben bare.
    /// </summary>
    [Theory]
    [InlineData(Languages.ENGLISH, "%NAME% has joined.", "خالد", false, "\u2068خالد\u2069 has joined.")]
    [InlineData(Languages.ENGLISH, "%NAME% has joined.", "Ben", false, "Ben has joined.")]
    [InlineData(Languages.ARABIC, "انضم %NAME%.", "Ben!", true, "انضم \u2068Ben!\u2069.")]
    [InlineData(Languages.ARABIC, "%NAME% انضم.", "500", true, "500 انضم.")]
    // A text that is only there in English, and one of a language that is laid out the other way.
    [InlineData(Languages.ARABIC, "%NAME% has joined.", "Ben", false, "Ben has joined.")]
    [InlineData(Languages.URDU, "%NAME% شامل ہو گئے!", "Ben", true, "\u2068Ben\u2069 شامل ہو گئے!")]
    [InlineData(Languages.URDU, "Duzu میں %NAME%", "Ben", true, "Duzu میں \u2068Ben\u2069")]
    public void A_name_stays_whole_in_a_sentence_that_runs_the_other_way(Languages language, string sentence, string name, bool runsLeft, string shown)
    {
        LanguageManager.Instance.ChangeLanguage(language);
        LanguageManager.AddDynamicText(language, "JOINED_TEST", sentence);
        var label = Make("<text/>");
        label.UpdateTokenAndRefresh("JOINED_TEST", ("NAME", name));
        Assert.Equal((runsLeft, shown), (label.RightToLeft, label.Text));
    }

    /// <summary>Singular or plural goes by the number of points, not by the tier's number, nor by a value that the text doesn't use.</summary>
    [Theory]
    [InlineData("1", "4", "1 point to tier 4", "1 Punkt bis Stufe 4")]
    [InlineData("3", "1", "3 points to tier 1", "3 Punkte bis Stufe 1")]
    public void One_is_said_otherwise_than_many(string points, string tier, string english, string german)
    {
        // LEFT has no place in the text. With 3 points, both other values are 1 and the plural
        // must still come out.
        var values = new Dictionary<string, string> { ["NUM"] = points, ["TIER"] = tier, ["LEFT"] = "1" };
        LanguageManager.Instance.ChangeLanguage(Languages.ENGLISH);
        var label = Make("<text/>");
        label.UpdateTokenAndRefresh("SEASON_POINTS_TO_TIER", values);
        Assert.Equal((english, english), (label.Text, LanguageManager.Instance.GetText("SEASON_POINTS_TO_TIER", values)));
        LanguageManager.Instance.ChangeLanguage(Languages.GERMAN);
        Assert.Equal(german, label.Text);
    }

    /// <summary>
    /// Letters decide, not digits or currency signs: ₹500 Ben is English even under Hindi. One
    /// Arabic letter after Ben makes the text Arabic. Devanagari gives Hindi under English but
    /// Bangla under Bangla, and an empty text counts as English.
    /// </summary>
    [Theory]
    [InlineData("₹500 Ben", Languages.HINDI, Languages.ENGLISH)]
    [InlineData("Benخ", Languages.ENGLISH, Languages.ARABIC)]
    [InlineData("किताব", Languages.ENGLISH, Languages.HINDI)]
    [InlineData("किताব", Languages.BANGLA, Languages.BANGLA)]
    [InlineData("", Languages.ARABIC, Languages.ENGLISH)]
    public void A_text_tells_its_script(string text, Languages current, Languages script) =>
        Assert.Equal(script, LanguageUtils.FindMatchingLanguage(text, current));

    [Fact]
    public void A_new_item_has_its_English_name_until_texts_come()
    {
        // The name comes in capitals and is shown with only its first letter large. German falls
        // back to it until it has a text of its own.
        LanguageManager.filldDynamicTableForInventoryItemNamesWithEnglishNames("GOLDENTIGER_TEST", "GOLDEN TIGER");
        Assert.Equal("Golden tiger", TWLanguageManager.Instance.GetText("GOLDENTIGER_TEST", Languages.GERMAN));
        LanguageManager.AddDynamicText(Languages.GERMAN, "GOLDENTIGER_TEST", "Goldener Tiger");
        Assert.Equal("Goldener Tiger", TWLanguageManager.Instance.GetText("GOLDENTIGER_TEST", Languages.GERMAN));
    }

    [Fact]
    public void A_text_stands_below_its_token_in_every_language()
    {
        var table = new TokenTable();
        // The line before the first token is dropped. In A, a backslash and an n become a line
        // break; B has Windows line ends and keeps its quotation marks. C has only English, D's
        // German is empty and E is missing, so these three give null.
        table.Add("  de lost\nA\n  en one\n  de eins\\nzwei\n\nB\r\n  den no\r\n  de x = \"y\"\r\nC\n  en three\n\nD\n  de");
        Assert.Equal(["eins\nzwei", "x = \"y\"", null, null, null], new[] { "A", "B", "C", "D", "E" }.Select(token => table.Find(token, Languages.GERMAN)));
    }

    [Fact]
    public void Texts_from_servers_fill_gaps_and_correct_the_English()
    {
        var manager = TWLanguageManager.Instance;
        TWLanguageManager.Instance.ProcessLanguage.WaitForProcessing();
        // GAP1 comes under a short and a long key, and the long one wins. Quotation marks in GAP2
        // turn into spaces. GAP3 is null, so its token is shown. German and Italian have no text
        // here and take the English one.
        LanguageManager.AddToDynamicTable(JSONNode.Parse("""
            {"Localized_en": {"GAP1": "short", "GAP2": "say \"hi\""}, "Localized_ENGLISH": {"GAP1": "long", "GAP3": null}, "Localized_FRENCH": {"GAP1": "français"}}
            """));
        LanguageManager.AddDynamicText(Languages.ENGLISH, "OKAY_TOKEN", "corrected");
        // For OKAY_TOKEN, ENGLISH still gives the shipped text, and NONE gives the added one.
        Assert.Equal(["long", "say  hi ", "GAP3", "français", "long", "OK", "corrected"], [
            manager.GetText("GAP1", Languages.ENGLISH), manager.GetText("GAP2", Languages.GERMAN), manager.GetText("GAP3", Languages.ENGLISH),
            manager.GetText("GAP1", Languages.FRENCH),
            manager.GetText("GAP1", Languages.ITALIAN), manager.GetText("OKAY_TOKEN", Languages.ENGLISH), manager.GetText("OKAY_TOKEN", Languages.NONE)]);

        // A blank translation counts as none, so ISO shows its token in English.
        LanguageManager.Instance.AddLocalizationsByISOCode(new Dictionary<string, Dictionary<string, string>>
        {
            ["pt-BR"] = new() { ["ISO"] = "sim" }, ["en"] = new() { ["ISO"] = "  " },
        });
        // The language's name is matched in small letters, too. An entry without a translation
        // leaves PORT2 showing its token.
        LanguageManager.Instance.AddLocalizationForLanguage([new() { Token = "PORT", Translation = "ja" }, new() { Token = "PORT2" }], "german");
        Assert.Equal(["sim", "ISO", "ja", "PORT2"], [
            manager.GetText("ISO", Languages.BRAZIL_PORTUGESE), manager.GetText("ISO", Languages.ENGLISH), manager.GetText("PORT", Languages.GERMAN),
            manager.GetText("PORT2", Languages.GERMAN)]);
    }

    [Fact]
    public void A_feature_brings_its_own_texts()
    {
        var asset = new Vantor.LocalizeFeatureAsset
        {
            LocalizationObjs = [
            new() { language = "GERMAN", localization = [new() { Token = "RACE", Translation = "Rennen" }] }, new() { language = "KLINGON" }]
        };
        Vantor.VantorController.ResetInstance();
        // Before Init the fresh controller lets no texts through, so the same call has to be made
        // again afterwards.
        asset.Initialize();
        Assert.Null(LanguageManager.DynamicText("RACE", Languages.GERMAN));
        Vantor.VantorController.Instance.Init(new TKVantorBridge());
        asset.Initialize();
        Assert.Equal("Rennen", LanguageManager.DynamicText("RACE", Languages.GERMAN));
    }
}
