/*
 * Checks the text tables of the client and the server: each language complete, placeholders alike,
 * no line malformed or doubled, and no text asked for that is missing. Both tables are filled
 * once, before the first test, and then only read. The test for doubled lines reads the raw files
 * instead, because the loaded table no longer shows them.
 */
using System.Text.RegularExpressions;

namespace Duzu.Tests;

public partial class TextsTests
{
    private static readonly TokenTable texts_ = TokenTable.Read(), serverTexts_ = new();

    /// <summary>
    /// Runs after the field initializers, so serverTexts_ is there to be filled; the server's texts
    /// are spread over many files.
    /// </summary>
    static TextsTests()
    {
        foreach (var file in Directory.EnumerateFiles(Sources.Inside("src", "Backend"), "Texts.txt", SearchOption.AllDirectories))
            serverTexts_.Add(File.ReadAllText(file));
    }

    public static TheoryData<Languages> Every => [.. LanguageTable.All];

    /// <summary>
    /// Three kinds of line pass: a token without spaces at its ends (group 1), two spaces with a
    /// language code and its text (group 2), or nothing.
    /// </summary>
    [GeneratedRegex("^(?:([^ ].*[^ ])|  ([a-z]{2}(?:-[A-Z]{2})?) [^ ].*|)$")] private static partial Regex Line { get; }
    [GeneratedRegex("%[A-Za-z0-9_]+%")] private static partial Regex Placeholder { get; }

    [Theory, MemberData(nameof(Every))]
    public void Every_text_exists_in_every_language_with_the_same_placeholders(Languages language)
    {
        // Comes first so that the lookups below cannot meet a missing text.
        Sources.AssertNone(from table in new[] { texts_, serverTexts_ } from token in table.Tokens where table.Find(token, language) == null select token);
        foreach (var table in new[] { texts_, serverTexts_ })
            foreach (var token in table.Tokens)
            {
                var (original, text) = (table.Find(token, Languages.ENGLISH)!, table.Find(token, language)!);
                Assert.True(Placeholders(original).SequenceEqual(Placeholders(text)), $"{token}: '{text}' has other placeholders than '{original}'");
            }
    }

    /// <summary>What the reader would skip or replace without a word.</summary>
    [Fact]
    public void Each_token_stands_there_once_with_each_language_once()
    {
        var codes = LanguageTable.All.Select(LanguageTable.GetLangISOCode).ToHashSet();
        var seen = new HashSet<string>();
        foreach (var file in Resources.List(TokenTable.Folder, ".txt"))
        {
            // Holds the last token seen, to which the indented lines after it belong.
            var token = "";
            foreach (var line in Resources.ReadText(file, ".txt").Split('\n'))
            {
                var match = Line.Match(line);
                Assert.True(match.Success, $"{file}: '{line}' is neither a token nor a language and its text");
                if (match.Groups[1].Success) token = match.Value;
                var code = match.Groups[2].Value;
                Assert.True(code == "" || codes.Contains(code), $"{file}: '{line}': there is no such language");
                // A token's own line has no code, so "A_B " is kept for it and "A_B en" for its
                // English text; either one met again fails, even in another file.
                Assert.True(line == "" || seen.Add($"{token} {code}"), $"{file}: {token} {code} stands there twice");
            }
        }
    }

    /// <summary>
    /// AssertExist takes the first group that matched, so each alternative has one. The last looks
    /// back from a quoted name to a call that shows text, within the same statement.
    /// </summary>
    [Fact]
    public void Every_text_that_the_game_asks_for_exists() => Sources.AssertExist(
        """(?:GetText|SetLocaleKey|UpdateTokenAndRefresh)\(\s*"([^"]+)"|"([A-Z0-9_]+_TOKENS?)"|\btoken="([^"{]+)"""
        // Whoever shows a text may be given several, in any place.
        + """|"([A-Z][A-Z0-9]*(?:_[A-Z0-9]+)+)"(?<=(?:Toast\.Show|GenericPopup\.Create|TitleText|Token|Tooltip\.Show)[^;]*(?:[^(]|\w\()"\4")""",
        texts_.Tokens.Contains);

    [Fact]
    public void Every_country_has_a_name() => Assert.All(CountriesConfiguration.Shipped.countries, country => Assert.Contains(country.Token, texts_.Tokens));

    /// <summary>
    /// Sorted, as another language may need another order; how often each occurs must still agree.
    /// </summary>
    private static IEnumerable<string> Placeholders(string text) => Placeholder.Matches(text).Select(m => m.Value).Order(StringComparer.Ordinal);
}
