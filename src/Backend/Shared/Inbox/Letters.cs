namespace Duzu.Backend.Inbox;

/// <summary>A letter to a player.</summary>
/// <param name="Picture">The name of the letter's picture: "mascot-wave".</param>
/// <param name="Title">The name of the text above the letter; <paramref name="Text"/> is the name of the text in it.</param>
public sealed record Letter(string Picture, string Title, string Text)
{
    /// <summary>The player whom it comes from: their face is on the stamp.</summary>
    public string From { get; init; } = "";
    /// <summary>The values in its texts, by name.</summary>
    public Dictionary<string, string> Args { get; init; } = [];
    /// <summary>The gift in it, which waits until it's taken; a letter without one goes by itself.</summary>
    public Reward? Gift { get; init; }
}

/// <summary>Keeps letters to players, whether they are there or not.</summary>
[Service]
public sealed class Letters(Database database, Grants grants)
{
    private static readonly TimeSpan newsStay_ = TimeSpan.FromDays(14);

    private static long Now => ServerTime.Now.ToUnixTimeMilliseconds();

    private static string Write(Letter letter) => Records.Write(new InboxLetter
    {
        picture = letter.Picture, from = letter.From, title = letter.Title, text = letter.Text, args = letter.Args,
    });

    private static long EndOf(Letter letter) => letter.Gift == null ? Now + (long)newsStay_.TotalMilliseconds : long.MaxValue;

    /// <summary>Changes or takes back letters that were sent to everybody, until the player has opened them.</summary>
    /// <param name="all">These letters as they stand now, by name.</param>
    internal void Correct(string pid, IReadOnlyDictionary<string, Letter> all)
    {
        if (!database.CanWrite) return;
        foreach (var (id, name, text, gift) in database.Query(
            "SELECT id, name, letter, gift FROM letters WHERE pid = $pid AND isForAll AND isNew AND NOT isDone",
            row => (row.GetInt32(0), row.GetString(1), row.GetString(2), row.IsDBNull(3) ? null : row.GetString(3)), ("$pid", pid)))
            if (!all.TryGetValue(name, out var letter)) database.Change(() => database.Execute("DELETE FROM letters WHERE id = $id", ("$id", id)));
            else if (text != Write(letter) || gift != letter.Gift?.ToNode().ToString())
                database.Change(() => database.Execute("UPDATE letters SET letter = $letter, gift = $gift, until = $until WHERE id = $id", ("$id", id),
                    ("$letter", Write(letter)), ("$gift", letter.Gift?.ToNode().ToString()), ("$until", EndOf(letter))));
    }

    /// <summary>Sends a letter.</summary>
    /// <param name="name">The letter's name: a player gets only one of each, however often it's sent. "league 2026-51".</param>
    /// <param name="isForAll">Whether everybody gets it, and <see cref="Correct"/> may change it.</param>
    public void Send(string pid, string name, Letter letter, bool isForAll = false) => database.Change(() =>
    {
        // Some are sent at every sign-in: what is there already needs no writing.
        if (database.Query("SELECT 1 FROM letters WHERE pid = $pid AND name = $name", _ => true, ("$pid", pid), ("$name", name)).Count > 0) return;
        // Friends send one a day, which nobody sees any more by then.
        database.Execute("DELETE FROM letters WHERE pid = $pid AND gift IS NULL AND NOT isForAll AND until <= $now", ("$pid", pid), ("$now", Now));
        database.Execute("INSERT INTO letters (pid, name, letter, gift, until, isForAll) VALUES ($pid, $name, $letter, $gift, $until, $isForAll)",
            ("$pid", pid), ("$name", name), ("$letter", Write(letter)), ("$gift", letter.Gift?.ToNode().ToString()), ("$until", EndOf(letter)),
            ("$isForAll", isForAll));
    });

    internal InboxLetters ListOf(string pid) => new()
    {
        letters = database.Query("SELECT id, letter, gift, isNew FROM letters WHERE pid = $pid AND NOT isDone AND until > $now ORDER BY id DESC", row =>
        {
            var letter = Records.Read<InboxLetter>(row.GetString(1));
            (letter.id, letter.isNew) = (row.GetInt32(0), row.GetBoolean(3));
            if (!row.IsDBNull(2)) letter.gift = JSONNode.Parse(row.GetString(2));
            return letter;
        }, ("$pid", pid), ("$now", Now)),
    };

    /// <summary>Gives, within the call's change, what is in the letter, or in all when the id is 0. False when there is nothing any more.</summary>
    internal bool Take(Api.ApiCall call, int id)
    {
        var gifts = database.Query("SELECT id, name, gift FROM letters WHERE pid = $pid AND NOT isDone AND gift IS NOT NULL AND $id IN (id, 0)",
            row => (Id: row.GetInt32(0), Name: row.GetString(1), Gift: row.GetString(2)), ("$pid", call.Pid), ("$id", id));
        foreach (var letter in gifts)
        {
            database.Execute("UPDATE letters SET isDone = 1 WHERE id = $id", ("$id", letter.Id));
            grants.Give(call, "letter " + letter.Name, Reward.Parse(letter.Gift));
        }
        return gifts.Count > 0;
    }

    /// <summary>Whether the player has had a letter of that name.</summary>
    public bool WasSent(string pid, string name) =>
        database.Query("SELECT 1 FROM letters WHERE pid = $pid AND name = $name", _ => true, ("$pid", pid), ("$name", name)).Count > 0;

    /// <summary>Whether a letter waits that still holds something.</summary>
    public bool HasGift(string pid) =>
        database.Query("SELECT 1 FROM letters WHERE pid = $pid AND NOT isDone AND gift IS NOT NULL LIMIT 1", _ => true, ("$pid", pid)).Count > 0;

    internal void MarkRead(string pid) => database.Execute("UPDATE letters SET isNew = 0 WHERE pid = $pid AND isNew", ("$pid", pid));
}
