/*
 * Keeps rows of statistics in one table, each with its kind and sender, and reads them back in the
 * order of their ids. `Add` opens a change of its own, but `Forget` has to be called within one,
 * as `Database.Execute` throws outside of it.
 */
using Duzu.Backend.Store;

namespace Duzu.Backend.Statistics;

/// <summary>What players' clients counted, a row each.</summary>
public sealed class StatisticsStore
{
    private readonly Database database_;

    public StatisticsStore(Database database)
    {
        database_ = database;
        database.Ensure("CREATE TABLE IF NOT EXISTS statistics (id INTEGER PRIMARY KEY, kind TEXT NOT NULL, sender TEXT NOT NULL, row TEXT NOT NULL)");
    }

    public void Add(string kind, string sender, IEnumerable<string> rows) => database_.Change(() =>
    {
        // Within one change, so a row that fails takes the others of the call with it.
        foreach (var row in rows)
            database_.Execute("INSERT INTO statistics (kind, sender, row) VALUES ($kind, $sender, $row)", ("$kind", kind), ("$sender", sender), ("$row", row));
    });

    /// <summary>Drops what came from that player's clients. Senders begin with the player's id.</summary>
    public void Forget(string pid) => database_.Execute("DELETE FROM statistics WHERE sender GLOB $pid || ',*'", ("$pid", pid));

    public List<(string Kind, string Sender, string Row)> All() =>
        database_.Query("SELECT kind, sender, row FROM statistics ORDER BY id", row => (row.GetString(0), row.GetString(1), row.GetString(2)));
}
