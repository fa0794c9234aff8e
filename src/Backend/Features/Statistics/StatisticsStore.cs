namespace Duzu.Backend.Statistics;

/// <summary>A row for each thing that was counted, in a file of their own: however many come, no game waits for them.</summary>
public sealed class StatisticsStore : IDisposable
{
    private const int MostRows = 1_000_000, LongestRow = 4000;
    private static readonly TimeSpan longestAge_ = TimeSpan.FromDays(90);

    private readonly Database database_;

    /// <param name="players">The database of the players, where an older back end has kept the rows.</param>
    public StatisticsStore(string path, Database players)
    {
        database_ = Open(path);
        Migrations.Run(database_, "OwnFile");
        if (players.Query("SELECT 1 FROM sqlite_master WHERE name = 'statistics'", _ => true).Count == 0) return;
        var rows = players.Query("SELECT kind, sender, row FROM (SELECT * FROM statistics ORDER BY id DESC LIMIT 100000) ORDER BY id",
            row => (Kind: row.GetString(0), Sender: row.GetString(1), Row: row.GetString(2)));
        database_.Change(() =>
        {
            foreach (var group in rows.GroupBy(row => (row.Kind, row.Sender))) Add(group.Key.Kind, group.Key.Sender, group.Select(row => row.Row));
        });
        players.Change(() => players.Execute("DROP TABLE statistics"));
    }

    /// <summary>Opens the file, or a new one in place of a damaged one: nobody loses anything with it, as it holds only counts.</summary>
    private static Database Open(string path)
    {
        try { return new(path); }
        catch (DamagedFileException damaged)
        {
            Engine.Log.Print($"{damaged.Message} It's kept as {path}.damaged, and counting begins anew.");
            File.Move(path, path + ".damaged", true);
            // What SQLite has put beside it belongs to it.
            foreach (var rest in (string[])["-wal", "-shm"]) File.Delete(path + rest);
            return new(path);
        }
    }

    public void Add(string kind, string sender, IEnumerable<string> rows) => database_.Change(() =>
    {
        var now = ServerTime.Now;
        foreach (var row in rows)
            database_.Execute("INSERT INTO statistics (at, kind, sender, row) VALUES ($at, $kind, $sender, $row)",
                ("$at", now.ToUnixTimeSeconds()), ("$kind", kind), ("$sender", sender), ("$row", row.Length > LongestRow ? row[..LongestRow] : row));
        // The oldest go as new ones come, a piece at a time.
        database_.Execute("""
            DELETE FROM statistics WHERE id IN (SELECT id FROM statistics ORDER BY id LIMIT 10000)
            AND (at < $oldest OR id <= (SELECT max(id) FROM statistics) - $most)
            """, ("$oldest", (now - longestAge_).ToUnixTimeSeconds()), ("$most", MostRows));
    });

    /// <summary>Drops what came from that player's clients. Senders begin with the player's id.</summary>
    public void Forget(string pid) => database_.Change(() => database_.Execute("DELETE FROM statistics WHERE sender GLOB $pid || ',*'", ("$pid", pid)));

    public List<(string Kind, string Sender, string Row)> All() =>
        database_.Query("SELECT kind, sender, row FROM statistics ORDER BY id", row => (row.GetString(0), row.GetString(1), row.GetString(2)));

    public void Dispose() => database_.Dispose();
}
