/*
 * Checks letters from two sides: those for all players, which come from letters.json in the
 * content folder, and those sent to one player through the Letters service. The first test
 * rewrites the file while the backend runs and looks at what two guests are shown; the second one
 * reads the letters table itself.
 */
using Duzu.Backend.Inbox;

namespace Duzu.Backend.Tests;

public sealed class LetterTests : RunningBackend
{
    private void Write(params string[] letters) =>
        File.WriteAllText(Path.Combine(Directory.CreateDirectory(Path.Combine(folder_, "content")).FullName, "letters.json"),
            $$"""{ "amends": { "coins": 1 }, "letters": [{{string.Join(',', letters)}}] }""");

    /// <summary>
    /// What's given as more goes in as it stands between two fields, so it must end with a comma.
    /// </summary>
    private static string Letter(string name, int coins, string title = "LETTER_WELCOME_TITLE", string picture = "cup", string more = "") =>
        $$"""{ "name": "{{name}}", "picture": "{{picture}}", "title": "{{title}}", "text": "LETTER_WELCOME_TEXT", {{more}} "gift": { "coins": {{coins}} } }""";

    [Fact]
    public async Task A_letter_to_all_changes_and_goes_with_its_row_until_it_is_opened()
    {
        Write(Letter("a", 10), Letter("b", 20));
        var (first, second) = (await Guest(), await Guest());
        // Cuts the seven characters of LETTER_ off and sorts, so "LETTER_WELCOME_TITLE" with 10
        // coins reads "WELCOME_TITLE:10" in whatever order the letters come.
        async Task<string> Letters((string Pid, string Token) player, string path = "/receipt/get") =>
            string.Join(' ', (await Post(path, ("pid", player.Pid), ("access_token", player.Token))).Payload["letters"]
                .Select(letter => $"{letter["title"].Text[7..]}:{letter["gift"]["coins"].Int}").Order());
        Assert.Equal("WELCOME_TITLE:10 WELCOME_TITLE:20", await Letters(first));
        await Letters(second);
        // From here on the second player has opened both letters, while the first has only listed
        // them.
        await Letters(second, "/inbox/read");

        // Changes a and leaves b out, which the first player sees and the second doesn't.
        Write(Letter("a", 15, "LETTER_DAY1_TITLE"));
        Assert.Equal("DAY1_TITLE:15", await Letters(first));
        Assert.Equal("WELCOME_TITLE:10 WELCOME_TITLE:20", await Letters(second));

        // What nobody could read, or see, isn't sent.
        foreach (var slip in new[]
        {
            Letter("a", 1, "LETTER_WELCOM_TITLE"), Letter("a", 1, picture: "cupp"), Letter("a", 1) + "," + Letter("a", 2),
            Letter("a", 1, more: "\"from\": \"2027-01-02T00:00:00Z\", \"until\": \"2027-01-01T00:00:00Z\","),
        })
        {
            Write(slip);
            Assert.Equal("DAY1_TITLE:15", await Letters(first));
        }
    }

    [Fact]
    public async Task What_nobody_can_read_any_more_goes_and_gifts_stay()
    {
        var (pid, letters) = ((await Guest()).Pid, Service<Letters>());
        void Send(string name, Reward? gift = null) => letters.Send(pid, name, new("cup", "LETTER_WELCOME_TITLE", "LETTER_WELCOME_TEXT") { Gift = gift });
        Send("monday");
        Send("prize", Reward.Of(coins: 5));
        // Puts the end of both letters far into the past; after the next one is sent, the prize is
        // left because it holds a gift.
        Change(() => host_.Database.Execute("UPDATE letters SET until = 1"));
        Send("tuesday");
        Assert.Equal(["prize", "tuesday"],
            host_.Database.Query("SELECT name FROM letters WHERE pid = $pid AND NOT isForAll ORDER BY name", row => row.GetString(0), ("$pid", pid)));
    }
}
