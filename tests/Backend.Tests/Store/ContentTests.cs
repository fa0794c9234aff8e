/*
 * Checks what ContentFiles gives out while files in the content folder are written, broken,
 * deleted or misnamed. Each test has a folder of its own, and the class is itself the logger, so
 * what gets logged lands in faults_ and can be counted. Write gives each file a later time than
 * the one before, and the next read of Now or Always has to show it, while a deletion takes hold
 * only after a while.
 */
using Microsoft.Extensions.Logging;

namespace Duzu.Backend.Tests;

/// <summary>Tests content files by the one that says what new players have: it's little more than a number of coins.</summary>
public sealed class ContentTests : IDisposable, ILogger<ContentFiles>
{
    /// <summary>
    /// Coins has no default, so {} is a fault, while a file with nothing but coins is whole.
    /// </summary>
    private sealed record Bonus(long Coins, long Cash = 0, long Xp = 0);
    /// <summary>
    /// The newPlayer file that ships has no pearls, so opening it as this type has to throw.
    /// </summary>
    private sealed record OtherBonus(long Pearls);
    /// <summary>
    /// The first list holds the rows that must be there, the second those that may be missing:
    /// without lake the file is refused, without sea it's used.
    /// </summary>
    private sealed class ByPlace() : NamedRows<Bonus>(["lake"], ["sea"]);
    /// <summary>
    /// Floor is marked as one that may go below zero; coins and everyDays aren't, and a negative
    /// one is a fault.
    /// </summary>
    private sealed record Prizes(Recurring When, Reward[] Days, [property: BelowZero] int Floor = 0);

    private readonly string folder_ = Directory.CreateTempSubdirectory("duzu").FullName;
    private readonly List<string> faults_ = [];
    private readonly Content<Bonus> bonus_;
    private DateTime changedAt_ = Calendar.Now.UtcDateTime;

    public ContentTests()
    {
        Directory.CreateDirectory(Path.Combine(folder_, "content"));
        bonus_ = new ContentFiles(new(folder_), this).Open<Bonus>("newPlayer");
    }

    public void Dispose() => Directory.Delete(folder_, true);

    IDisposable? ILogger.BeginScope<TState>(TState state) => null;
    bool ILogger.IsEnabled(LogLevel level) => true;
    /// <summary>
    /// An exception's own message is kept in place of the text logged with it, and the level isn't
    /// looked at, so an empty faults_ means that nothing was logged at all.
    /// </summary>
    void ILogger.Log<TState>(LogLevel level, EventId id, TState state, Exception? exception, Func<TState, Exception?, string> format) =>
        faults_.Add(exception?.Message ?? format(state, null));

    private void Write(string text, string name = "newPlayer")
    {
        var file = Path.Combine(folder_, "content", name + ".json");
        File.WriteAllText(file, text);
        // Also where the file system counts in seconds.
        File.SetLastWriteTimeUtc(file, changedAt_ += TimeSpan.FromSeconds(2));
    }

    [Fact]
    public void What_lies_in_the_folder_holds_at_once_and_only_in_its_time()
    {
        Assert.Equal(5000, bonus_.Always.Coins);
        Write("""{ "coins": 600 }""");
        Assert.Equal(600, bonus_.Always.Coins);
        Write("""[{ "until": "2020-01-01", "coins": 1 }, { "from": "2020-01-01", "until": "2999-01-01T12:00Z", "coins": 2 }, { "coins": 3 }]""");
        // The first row is over, and the third has no time limit; of the two that hold now, the
        // earlier one in the list wins.
        Assert.Equal(2, bonus_.Now!.Coins);
        // An event can be ended early; what there must always be is there as it ships.
        Write("""{ "until": "2020-01-01", "coins": 1 }""");
        // The only row is over, so Now has nothing to give and Always falls back to what ships.
        Assert.Equal((null, 5000), (bonus_.Now, bonus_.Always.Coins));
        // An editor may be writing it anew.
        Write("""{ "coins": 600 }""");
        Assert.Equal(600, bonus_.Always.Coins);
        File.Delete(Path.Combine(folder_, "content/newPlayer.json"));
        Assert.Equal(600, bonus_.Always.Coins);
        // The 600 of the deleted file still held a moment ago; the shipped 5000 come back only
        // when the file has stayed away for a while.
        Waiting.Until(() => bonus_.Now!.Coins == 5000);
        Assert.Empty(faults_);
    }

    [Fact]
    public void What_nobody_reads_is_named_and_what_is_wrong_also_while_nobody_asks_for_it()
    {
        // newPlayer lacks its coins and newPlayr is read by nobody, which makes two faults; spring
        // must not be a third, as the order in quests names it.
        foreach (var (name, text) in new[] { ("newPlayer", "{}"), ("newPlayr", "{}"), ("quests", """{ "order": ["spring"] }"""), ("spring", "{}") })
            File.WriteAllText(Path.Combine(folder_, "content", name + ".json"), text);
        using var files = new ContentFiles(new(folder_), this);
        _ = files.Open<Bonus>("newPlayer");
        files.NameFaults();
        Waiting.Until(() => faults_.Count > 1);
        Assert.Equal(2, faults_.Count);
        Assert.Contains("newPlayer.json isn't used, because of $ (line 1): ", faults_[0]);
        Assert.Contains("newPlayr.json isn't used", faults_[1]);
    }

    /// <summary>With a fault in a file that ships the back end can't start, and whoever has just written it wants to know why.</summary>
    [Fact]
    public void What_ships_wrong_is_named() =>
        Assert.StartsWith("newPlayer.json: ", Assert.Throws<InvalidDataException>(() => new ContentFiles(new(folder_), this).Open<OtherBonus>("newPlayer")).Message);

    [Theory]
    [InlineData("""{ "coins": 7""")]
    [InlineData("""{ "coin": 7 }""")]
    [InlineData("""{ "coins": "7" }""")]
    [InlineData("""{ "coins": 7, "colour": 1 }""")]
    [InlineData("""{ "coins": 7, "from": "soon" }""")]
    [InlineData("""{ "coins": 7, "from": 5 }""")]
    [InlineData("""{ "coins": 7, "from": "2021-01-01", "until": "2020-01-01" }""")]
    [InlineData("""[7]""")]
    [InlineData("")]
    public void A_file_that_is_wrong_leaves_what_was_there_and_is_told_once(string text)
    {
        Write("""{ "coins": 600 }""");
        Assert.Equal(600, bonus_.Always.Coins);
        Write(text);
        // Read twice on purpose: the second read meets the same wrong file and must not log it
        // again.
        Assert.Equal((600, 600), (bonus_.Always.Coins, bonus_.Always.Coins));
        Assert.Single(faults_);
        // Also for the next start, until it's put right.
        var restarted = new ContentFiles(new(folder_), this).Open<Bonus>("newPlayer");
        // This object has never seen the file while it was right, so the 600 can only come from
        // what was kept in the folder.
        Assert.Equal(600, restarted.Always.Coins);
        Write("""{ "coins": 700 }""");
        Assert.Equal((700, 700), (bonus_.Always.Coins, restarted.Always.Coins));
        // What was taken away on purpose doesn't come back.
        File.Delete(Path.Combine(folder_, "content/newPlayer.json"));
        Waiting.Until(() => bonus_.Always.Coins == 5000);
        Write(text);
        // The wait above lets the deletion take hold, which has to drop the good version that was
        // kept too; otherwise the wrong file would bring back 700.
        Assert.Equal((5000, 5000), (bonus_.Always.Coins, new ContentFiles(new(folder_), this).Open<Bonus>("newPlayer").Always.Coins));
    }

    [Theory]
    [InlineData("lake", "sae", true, "\"sae\" means nothing in content/places.json, and is left out; the rest is used")]
    [InlineData("laek", "sea", false, "\"laek\" means nothing here")]
    [InlineData("sea", "sae", false, "\"sae\" means nothing here")]
    [InlineData("sea", "", false, "\"lake\" is missing")]
    public void A_misspelt_row_is_named_and_takes_only_what_needs_it_with_it(string one, string other, bool isUsed, string fault)
    {
        Write($$"""{ "{{one}}": { "coins": 1 }{{(other == "" ? "" : $", \"{other}\": {{ \"coins\": 2 }}")}} }""", "places");
        var places = new ContentFiles(new(folder_), this).Open<ByPlace>("places");
        Assert.Equal(isUsed ? ["lake"] : null, places.Now?.Keys.ToArray());
        Assert.EndsWith(fault, Assert.Single(faults_));
    }

    [Theory]
    [InlineData("$.days[1].coin (line 5): There is no reward \"coin\"", """{ "coin": 5 }""")]
    [InlineData("$.days[1].coins (line 5): A number below zero means nothing here", """{ "coins": -5 }""")]
    [InlineData("$.days[1].assets.reward.dice (line 5): ", """{ "assets": { "reward": { "dice": 7 } } }""")]
    [InlineData("line 6: ", """{ "coins": 5 """)]
    [InlineData("$.when (line 2): ", "{}", "\"hours\": 2, \"everyDays\": 7")]
    [InlineData("$.when.everyDays (line 2): A number below zero means nothing here", "{}", "\"begins\": \"2026-01-02\", \"hours\": 2, \"everyDays\": -7")]
    public void Whoever_keeps_it_reads_where_a_fault_stands(string place, string reward, string when = "\"begins\": \"2026-01-02\", \"hours\": 2, \"everyDays\": 7")
    {
        Write($$"""
            { // What comes each day.
              "when": { {{when}} },
              "days": [
                { "coins": 5 },
                {{reward}}
              ],
              "floor": -3
            }
            """, "prizes");
        Assert.Null(new ContentFiles(new(folder_), this).Open<Prizes>("prizes").Now);
        Assert.StartsWith($"content/prizes.json isn't used, because of {place}", Assert.Single(faults_));
    }
}
