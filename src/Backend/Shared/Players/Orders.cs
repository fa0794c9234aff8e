namespace Duzu.Backend.Players;

/// <summary>All orders that were ever paid.</summary>
[Service]
public sealed class Orders(Database database)
{
    private const int CountedDays = 30, Fewest = 20;

    private sealed record Count(long Day, Dictionary<string, long> Times);
    private volatile Count count_ = new(0, []);

    /// <summary>How often a pack was bought in thirty days, counted once a day; 0 for what only a few have bought.</summary>
    public long TimesBought(string pack)
    {
        var now = ServerTime.Now.ToUnixTimeMilliseconds();
        if (count_.Day != now / ServerTime.Day)
            count_ = new(now / ServerTime.Day, database.Query("SELECT pack, COUNT(*) FROM orders WHERE at > $since GROUP BY pack HAVING COUNT(*) >= $fewest",
                row => (row.GetString(0), row.GetInt64(1)),
                ("$since", now - CountedDays * ServerTime.Day), ("$fewest", Fewest)).ToDictionary());
        return count_.Times.GetValueOrDefault(pack);
    }

    /// <summary>The packs that a player has bought.</summary>
    /// <param name="pid">The buyer.</param>
    /// <returns>When each pack was bought, in milliseconds since 1970.</returns>
    public ILookup<string, long> Of(string pid) =>
        database.Query("SELECT pack, at FROM orders WHERE pid = $pid", row => (Pack: row.GetString(0), At: row.GetInt64(1)), ("$pid", pid))
            .ToLookup(order => order.Pack, order => order.At);
}
