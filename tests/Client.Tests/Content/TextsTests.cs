using System.Text.RegularExpressions;
using Engine;

namespace Duzu.Tests.Content;

public partial class TextsTests
{
    private const string Folder = "Localizations/Localized_";
    private static readonly Dictionary<string, string> english_ = Table("ENGLISH");

    private static IEnumerable<string> Names => Resources.List("Localizations", ".txt").Where(p => p.StartsWith(Folder)).Select(p => p[Folder.Length..]);
    public static TheoryData<string> Languages => [.. Names];

    [GeneratedRegex("^([^=]+) = \"(.*)\";$")] private static partial Regex Line { get; }
    [GeneratedRegex("%[A-Za-z0-9_]+%")] private static partial Regex Placeholder { get; }

    [Theory, MemberData(nameof(Languages))]
    public void EveryTableSaysWhatTheEnglishOneSays(string language)
    {
        var names = Subtokens(language);
        foreach (var (token, text) in Table(language))
        {
            Assert.True(english_.TryGetValue(token, out var original), $"{token} has no English text");
            Assert.True(text.Trim() != "", $"{token} is empty");
            var own = Placeholders(text).Where(p => !names.Contains($"{token}|{p.Trim('%')}"));
            Assert.True(Placeholders(original!).SequenceEqual(own), $"{token}: '{text}' has other placeholders than '{original}'");
        }
    }

    [Fact]
    public void NoLanguageLacksWhatAnotherHas()
    {
        var tables = Names.Where(name => name != "ENGLISH").Select(name => (name, Table(name))).ToList();
        var tokens = tables.SelectMany(t => t.Item2.Keys).ToHashSet();
        Assert.Equal(12, tables.Count);
        Sources.AssertNone(tables.SelectMany(t => tokens.Where(token => !t.Item2.ContainsKey(token)).Select(token => $"{t.name}: {token}")));
    }

    [Fact]
    public void WhatIsShownWhileTheTablesLoadIsTheSameAsLater()
    {
        var loading = JSONNode.Parse(Resources.ReadText("Localizations/loadingTokens", ".json"));
        foreach (var language in Names)
        {
            var table = Table(language);
            Assert.Contains("STATE_START_DESCR_TEXT", loading[language].Keys);
            foreach (var token in loading[language].Keys) Assert.Equal(table[token], loading[language][token].Text);
        }
    }

    [Fact]
    public void EveryTextThatTheGameAsksForExists() => Sources.AssertExist(
        """(?:GetText|SetLocaleKey|UpdateTokenAndRefresh)\(\s*"([^"]+)"|"([A-Z0-9_]+_TOKENS?)"|\btoken="([^"{]+)""", english_.ContainsKey);

    [Fact]
    public void NothingThatPlayersReadIsOnlyInEnglish()
    {
        var others = Names.Select(Table).ToList();
        Assert.All(CountriesConfiguration.Shipped.countries, country => Assert.All(others, table => Assert.Contains(country.Token, table.Keys)));
        Sources.AssertExist("\"([^\"\\s]+)\"", name => !english_.ContainsKey(name) || others.TrueForAll(table => table.ContainsKey(name)));
    }

    private static IEnumerable<string> Placeholders(string text) => Placeholder.Matches(text).Select(m => m.Value).Order(StringComparer.Ordinal);

    private static Dictionary<string, string> Table(string language)
    {
        var table = new Dictionary<string, string>();
        foreach (var line in File.ReadLines(Resources.Find(Folder + language, ".txt")!))
        {
            var match = Line.Match(line);
            Assert.True(match.Success, $"{language}: '{line}' is not a line of a table");
            Assert.True(table.TryAdd(match.Groups[1].Value, match.Groups[2].Value), $"{language}: {match.Groups[1].Value} stands there twice");
        }
        return table;
    }

    private static HashSet<string> Subtokens(string language) =>
        [.. File.ReadLines(Resources.Find("Localizations/Subtokens", ".txt")!).Where(l => l.StartsWith(language + "|")).Select(l => l[(language.Length + 1)..l.IndexOf('=')])];
}
