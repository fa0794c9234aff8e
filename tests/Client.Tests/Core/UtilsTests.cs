/*
 * Pins down the text that the shared helpers produce for numbers, prices, durations, codes, links
 * and names. Most cases compare whole strings, so separators, spaces and cut digits all count. The
 * language test changes the language of the shared LanguageManager before it formats.
 */
namespace Duzu.Tests;

public sealed class UtilsTests : ClientWorld
{
    /// <summary>
    /// Digits are cut, not rounded: 123,456,789 gives 123.4 M, though 123.456 would round to 123.5.
    /// Just below the next unit it does go up, so 999,999,999 gives 1 B. A whole result has no
    /// decimals.
    /// </summary>
    [Theory]
    [InlineData(999, "999")]
    [InlineData(1500, "1,500")]
    [InlineData(2_000_000, "2 M")]
    [InlineData(1_234_567, "1.23 M")]
    [InlineData(123_456_789, "123.4 M")]
    [InlineData(1_500_000_000, "1.50 B")]
    [InlineData(999_999_999, "1 B")]
    [InlineData(-1_234, "-1,234")]
    public void Whole_numbers_are_shortened(long number, string text) => Assert.Equal(text, Utils.GetLocaleNumber(number));

    [Fact]
    public void Numbers_follow_their_options()
    {
        Assert.Equal("1.50 K", Utils.GetLocaleNumber(1500, compressToK: true));
        Assert.Equal("1.5 K", Utils.GetLocaleNumber(1500, compressToK: true, maxDecimalPoints: 1));
        Assert.Equal("1.50K", Utils.GetLocaleNumber(1500, compressToK: true, spaceForCompression: false));
        // Without compression a billion is still shortened, while the 1,234,567 further down keeps
        // all its digits.
        Assert.Equal("1.50 B", Utils.GetLocaleNumber(1_500_000_000, compress: false));
        // A lakh is 100,000 and a crore 10,000,000, so 150,000 is 1.50 L and 5,000,000,000 is 500
        // Cr.
        Assert.Equal("1.50 L", Utils.GetLocaleNumber(150_000, numberFormating: "IND"));
        Assert.Equal("1.50 Lakh", Utils.GetLocaleNumber(150_000, fullEng: true, numberFormating: "IND"));
        Assert.Equal("500 Cr", Utils.GetLocaleNumber(5_000_000_000, numberFormating: "IND"));
        // Indian grouping takes the last three digits together and then pairs.
        Assert.Equal("12,34,567", Utils.GetLocaleNumber(1_234_567, compress: false, numberFormating: "IND"));
        // Doubles have an overload of their own, which keeps two decimals here where the whole
        // number gives 123.4 M.
        Assert.Equal("123.45 M", Utils.GetLocaleNumber(123_456_789.0));
        Assert.Equal("1.50K", Utils.GetLocaleNumber(1500.0, compressToK: true, removeSpace: true));
        // removeSpace closes up the K above, but leaves the space before L.
        Assert.Equal("1.50 L", Utils.GetLocaleNumber(150_000.0, compressToK: true, removeSpace: true, numberFormating: "IND"));
        Assert.Equal(["9,999", "12.5 K", "238.9 K", "1.2 M"], new long[] { 9999, 12_500, 238_900, 1_234_567 }.Select(n => Utils.GetShortNumber(n)));
        // Up to three decimals, cut as well: 1.234567 becomes 1.234, not 1.235.
        Assert.Equal(["1,000", "1,005", "999", "2.5 M", "1.234 M"],
            new long[] { 1000, 1005, 999, 2_500_000, 1_234_567 }.Select(n => Utils.GetNewLocaleNumber(n, "US")));
        Assert.Equal(["25 L", "1.23 Cr"], new long[] { 2_500_000, 12_345_678 }.Select(n => Utils.GetNewLocaleNumber(n, "IND")));
    }

    [Fact]
    public void Numbers_are_separated_as_the_players_language_does()
    {
        string Write(Languages language)
        {
            LanguageManager.Instance.ChangeLanguage(language);
            return $"{Utils.GetLocaleNumber(5315)} {Utils.GetLocaleNumber(1_234_567)} {Utils.GetNewLocaleNumber(1_234_567, "US")} {Utils.GetPrice("$", 4.99)} {Utils.GetDecimals(2.5)}%";
        }

        const string English = "5,315 1.23 M 1.234 M $4.99 2.5%", German = "5.315 1,23 M 1,234 M 4,99\u00a0$ 2,5%",
            French = "5\u00a0315 1,23 M 1,234 M 4,99\u00a0$ 2,5%", Brazilian = "5.315 1,23 M 1,234 M $4,99 2,5%";
        // The lists are compared in order, so the order of LanguageTable.All is checked too.
        Assert.Equal(
            [
                (Languages.ENGLISH, English), (Languages.HINDI, English), (Languages.BANGLA, English), (Languages.ITALIAN, German), (Languages.GERMAN, German),
                (Languages.BAHASA, Brazilian), (Languages.MALAY, English), (Languages.PORTUGESE, French), (Languages.BRAZIL_PORTUGESE, Brazilian),
                (Languages.ARABIC, English), (Languages.URDU, English), (Languages.SPANNISH, German), (Languages.FRENCH, French),
            ], LanguageTable.All.Select(language => (language, Write(language))));
    }

    /// <summary>
    /// The strings are the two largest units, the largest alone, days to minutes, and the lobby
    /// card's form. 90061 is 86400 + 3600 + 60 + 1, one of each unit. The space at the end of "1h
    /// 0m " is part of the result.
    /// </summary>
    [Theory]
    [InlineData(0, "0s", "0s", "0m", "0s")]
    [InlineData(45, "45s", "45s", "0m", "45s")]
    [InlineData(125, "2m 5s", "2m", "2m", "2m 5s")]
    [InlineData(3600, "1h 0m ", "1h", "1h", "1h")]
    [InlineData(86400, "1d 0h ", "1d", "1d", "1d")]
    [InlineData(90061, "1d 1h ", "1d", "1d 1h 1m", "1d 1h")]
    public void Durations_are_written_in_each_form(long seconds, string two, string one, string all, string shown) =>
        Assert.Equal((two, one, all, shown),
            (Utils.FormatTwoTime(seconds), Utils.FormatOneTime(seconds), Utils.FormatDurationDaysHoursMinutes(seconds), LobbyCard.TimeText(seconds)));

    [Fact]
    public void Sign_in_codes_follow_their_standard()
    {
        // The challenge is the SHA-256 hash of the verifier in URL-safe base64 without padding.
        Assert.Equal("E9Melhoa2OwvFrEMTJguCHaoeK1t8URWbuGJSstw-cM", Utils.GenerateCodeChallenge("dBjftJeZ4CVP-mB92K27uhbUJU1p1r_wW1gFWFOEjXk"));
        // Zero to three bytes cover each length of padding. The last text has four bytes, and its
        // plain base64 contains a slash, which the URL-safe form must replace.
        foreach (var text in new[] { "", "a", "ab", "abc", "é?>" })
            Assert.Equal(text, Utils.Base64UrlDecode(Utils.Base64UrlEncode(System.Text.Encoding.UTF8.GetBytes(text))));
        // 32 bytes are 256 bits, which take 43 characters of 6 bits when no padding follows.
        Assert.Equal(43, Utils.GenerateRandomBase64Url(32).Length);
    }

    [Fact]
    public void Each_kind_of_link_has_its_own_parameters()
    {
        static string Show(Dictionary<string, string> found) => string.Join(" ", found.Select(p => $"{p.Key}={p.Value}"));
        // Values are trimmed, and parts without a key or an equals sign are dropped.
        Assert.Equal("a=1 b=2", Show(Utils.ParseQueryString("?a=1&&b= 2 &=3&c")));
        // Here the last of two equal keys wins, and values stay as written, neither trimmed nor
        // decoded.
        Assert.Equal("a=2 b= %20", Show(Utils.ParseQueryParams("a=1&a=2&c&b= %20")));
        // The first value stands: neither its repeat nor the fragment replaces it. With no query,
        // as in the next line, the fragment is read and decoded.
        Assert.Equal("a=1", Show(Utils.ParseQueryParamsFromUrl("x://y?a=1&a=3#a=2")));
        Assert.Equal("a=b c", Show(Utils.ParseQueryParamsFromUrl("x://y#a=b%20c")));
        // Query and fragment are joined, the query's value wins, and a key without a value is kept
        // as empty.
        Assert.Equal("a=1 b= c=2", Show(Utils.ParseParams("x://y?a=1#a=5&b&c=2")));
    }

    [Fact]
    public void Names_are_cut_and_checked()
    {
        // The limit includes the three dots: seven letters and the dots make ten. Null gives an
        // empty string.
        Assert.Equal(["Alexand...", "Ann", ""], new[] { "Alexandrina", "Ann", null }.Select(n => Utils.TruncateString(n)));
        // Lengths count characters as a reader sees them, so an emoji made of several code points
        // is one and is not split. With a limit of 4, one astronaut and three dots remain.
        Assert.Equal(["🧑🏽‍🚀...", "मिता...", "मिताली"], new[]
        {
            Utils.TruncateString("🧑🏽‍🚀🧑🏽‍🚀🧑🏽‍🚀🧑🏽‍🚀🧑🏽‍🚀", 4), Utils.TruncateString("मिताली राज", 5),
            Utils.TruncateString("मिताली", 3),
        });
        // More than the text has, or a negative count, gives a fixed word instead of an exception.
        Assert.Equal(["ef", "error", "excp"], new[] { 2, 7, -1 }.Select(n => Utils.EndSubstring("abcdef", n)));
        // The flag turns down names like Guest1, even behind a space. Blank names fail without it.
        Assert.Equal([false, true, false, true], new[]
        {
            Utils.ValidateUserName(" Guest1", true), Utils.ValidateUserName(" Guest1"), Utils.ValidateUserName("  "),
            Utils.ValidateUserName(" Ann "),
        });
        var list = new List<int> { 1, 2, 3 };
        Utils.MoveToFirst(list, 3);
        // 9 isn't in the list, which must stay as it is.
        Utils.MoveToFirst(list, 9);
        Assert.Equal([3, 1, 2], list);
    }
}
