using Duzu.Backend.Store;

namespace Duzu.Backend.Players;

/// <summary>All orders that were ever paid.</summary>
[Service]
public sealed class Orders(Database database)
{
    /// <param name="pid">The buyer.</param>
    /// <returns>The packs, and when they were bought, in milliseconds.</returns>
    public ILookup<string, long> Of(string pid) =>
        database.Query("SELECT pack, at FROM orders WHERE pid = $pid", row => (Pack: row.GetString(0), At: row.GetInt64(1)), ("$pid", pid)).ToLookup(order => order.Pack, order => order.At);
}
