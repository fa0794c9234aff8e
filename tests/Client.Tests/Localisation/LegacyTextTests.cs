/*
 * Checks the way from Unicode text to the letter codes of old Hindi and Bangla fonts and back, and
 * the joined forms of Arabic letters. Tables of pairs pin down single rules of the converters.
 * Then our own texts are encoded, decoded by LegacyText and compared, after AsTheFontsSeeIt has
 * levelled what the codes can't tell apart. The last test covers which incoming texts are decoded
 * at all.
 */
using System.Text.RegularExpressions;

namespace Duzu.Tests;

public sealed class LegacyTextTests
{
    /// <summary>
    /// Codes go by the place on the line, not by the order in Unicode: in किताब the short i, f,
    /// comes before its consonant, d. The r of कर्म moves to the end as Z, and in कर्मों it even
    /// follows the vowel sign.
    /// </summary>
    [Theory]
    [InlineData("हिंदी", "fganh")]
    [InlineData("किताब", "fdrkc")]
    [InlineData("क्ति", "fDr")]
    [InlineData("कर्म", "deZ")]
    [InlineData("कर्मों", "deksaZ")]
    [InlineData("मर्त्य चैन", "eR;Z pSu")]
    [InlineData("समय:", "le;%")]
    [InlineData("(क)", "¼d½")]
    [InlineData("'a'", "^a*")]
    [InlineData("\"हाँ\"", "ßgk¡Þ")]
    // The same letters in a later word, a lone quotation mark, an R at the end, tags and places of values.
    [InlineData("गति शक्ति", "xfr 'kfDr")]
    [InlineData("क'", "d'")]
    [InlineData("कर्", "dj~")]
    [InlineData("<color=#FF0000>क</color> %AMOUNT%", "<color=#FF0000>d</color> %AMOUNT%")]
    [InlineData("", "")]
    public void Hindi_in_the_codes_of_its_old_font(string text, string codes) =>
        Assert.Equal(codes, ConverterFactory.Instance.HindiConverterInstance.convert(text));

    /// <summary>
    /// Here, too, the short i of কি, w, goes before its consonant. The vowel of কো is split in two
    /// around the K.
    /// </summary>
    [Theory]
    [InlineData("কি", "wK")]
    [InlineData("ক্তি", "w³")]
    [InlineData("ক্তিকি", "w³wK")]
    [InlineData("কো", "‡Kv")]
    [InlineData("কর্ম", "Kg©")]
    [InlineData("ধর্মি", "awg©")]
    [InlineData("বাংলা", "evsjv")]
    [InlineData("র্কি", "w©K")]
    [InlineData("কয়ে", "K‡q")]
    [InlineData("র্য", "h©")]
    [InlineData("রু", "iæ")]
    [InlineData("ি", "w")]
    [InlineData("১০ %NUM%", "10 %NUM%")]
    public void Bangla_in_the_codes_of_its_old_font(string text, string codes) =>
        Assert.Equal(codes, ConverterFactory.Instance.BanglaConverterInstance.convert(text));

    /// <summary>
    /// A letter's form depends on its neighbours. سلام turns from four letters into three
    /// characters, since lam and alef share one; the vowel marks of كِتَاب are dropped.
    /// </summary>
    [Theory]
    [InlineData("سلام", "\ufeb3\ufefc\ufee1")]
    [InlineData("دار 15", "\ufea9\ufe8d\ufead 15")]
    [InlineData("كِتَاب", "\ufedb\ufe98\ufe8e\ufe8f")]
    [InlineData("ب ب،", "\ufe8f \ufe8f،")]
    [InlineData("ماء پی", "\ufee3\ufe8e\ufe80 \ufb58\ufbfd")]
    [InlineData("Ben", "Ben")]
    public void Arabic_letters_in_the_forms_they_take_together(string text, string joined) =>
        Assert.Equal(joined, ConverterFactory.Instance.ArabicConverterInstance.convert(text));

    /// <summary>
    /// What the old fonts can't tell apart: the dots below some letters, an ellipsis and a three, a colon, a percent sign and a visarga, a
    /// slash and a letter, whose digits.
    /// </summary>
    private static string AsTheFontsSeeIt(string text, Languages language) => language == Languages.HINDI
        ? Regex.Replace(Regex.Replace(text, "(?<=[कखगजनफयर])\u093c", ""), "(?<!<)/", "ध्").Replace('…', '३').Replace(':', 'ः').Replace("%%", "%ः")
        : Regex.Replace(text, "(?<!%\\w*)[0-9]", d => $"{(char)(d.Value[0] - '0' + '০')}");

    [Theory]
    [InlineData(Languages.HINDI)]
    [InlineData(Languages.BANGLA)]
    public void Every_text_of_ours_comes_back_from_the_old_codes(Languages language)
    {
        var table = TokenTable.Read();
        var wrong = new List<string>();
        // Placeholders and tags aside, a text is tried only if it has a character from U+0900 to
        // U+09FF and no Latin letter. Find gives null for a missing text, on which Regex.Replace
        // throws, so each token needs a text in both languages.
        foreach (var text in table.Tokens.Select(token => table.Find(token, language)!)
            .Where(t => Regex.IsMatch(Regex.Replace(t, "%\\w+%|<[^>]+>", ""), "^[^A-Za-z]*[\u0900-\u09ff][^A-Za-z]*$")))
        {
            var codes = (language == Languages.HINDI ? ConverterFactory.Instance.HindiConverterInstance : ConverterFactory.Instance.BanglaConverterInstance)
                .convert(text);
            var back = LegacyText.Decode(codes, language);
            // Failures are gathered, so that one run lists them all with text, result and codes.
            if (back != AsTheFontsSeeIt(text, language)) wrong.Add($"{text} | {back} | {codes}");
        }
        Assert.True(wrong.Count == 0, $"{wrong.Count}\n" + string.Join('\n', wrong));
    }

    [Fact]
    public void Only_what_is_marked_is_decoded()
    {
        // Texts under the key in small letters are decoded unless they are in Devanagari already;
        // those under the key in capitals are taken as they are.
        LanguageManager.AddToDynamicTable(JSONNode.Parse("""{"Localized_hindi": {"OLD": "fdrkc %N%", "NEW": "किताब"}, "Localized_HINDI": {"LONG": "fdrkc"}}"""));
        Assert.Equal(["किताब %N%", "किताब", "fdrkc"], new[] { "OLD", "NEW", "LONG" }.Select(t => LanguageManager.DynamicText(t, Languages.HINDI)!));
        // Without a language, only the part inside the old font's tag is decoded, and the tag is
        // dropped.
        Assert.Equal("Rahul: किताब 500", LegacyText.Decode("Rahul: <font=\"Devanagari/KRUTI\">fdrkc</font> 500"));
        Assert.Equal("fdrkc <b>x</b>", LegacyText.Decode("fdrkc <b>x</b>"));
    }
}
