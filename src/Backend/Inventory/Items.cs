using Duzu.Backend.Store;
using Engine;

namespace Duzu.Backend.Inventory;

/// <summary>What players own beside money. It changes only here, within a change.</summary>
[Service]
public sealed class Items(Database database)
{
    private static Catalogue Catalogue => Catalogue.Shipped;

    /// <summary>The levels of all that the player owns, by kind and id. Whoever has all emojis of a pack has the pack.</summary>
    public Dictionary<string, Dictionary<string, int>> Levels(string pid)
    {
        var levels = Catalogue.All.Select(item => item.Kind).Distinct().ToDictionary(kind => kind, _ => new Dictionary<string, int>());
        foreach (var item in Catalogue.All.Where(item => item.IsFree)) levels[item.Kind][item.Id] = 1;
        foreach (var (kind, id, level) in Rows("SELECT kind, id, level FROM items WHERE pid = $pid", pid)) levels[kind][id] = level;
        foreach (var pack in Catalogue.All.Where(item => item.Emojis.Length > 0 && item.Emojis.All(levels["emoji"].ContainsKey))) levels[pack.Kind][pack.Id] = 1;
        return levels;
    }

    public bool Has(string pid, Item item) => Levels(pid)[item.Kind].ContainsKey(item.Id);

    /// <summary>False when the player had it already.</summary>
    public bool Add(string pid, Item item)
    {
        if (Has(pid, item)) return false;
        foreach (var id in item.Emojis.DefaultIfEmpty(item.Id))
            database.Execute("INSERT OR IGNORE INTO items (pid, kind, id) VALUES ($pid, $kind, $id)", ("$pid", pid), ("$kind", item.Emojis.Length > 0 ? "emoji" : item.Kind), ("$id", id));
        return true;
    }

    /// <summary>How many pieces the player has of each thing, by kind and id.</summary>
    public Dictionary<string, Dictionary<string, int>> Fragments(string pid) =>
        Rows("SELECT kind, id, count FROM fragments WHERE pid = $pid", pid).GroupBy(row => row.Kind).ToDictionary(kind => kind.Key, kind => kind.ToDictionary(row => row.Id, row => row.Number));

    public void AddFragments(string pid, Item item, int count) => database.Execute("""
        INSERT INTO fragments (pid, kind, id, count) VALUES ($pid, $kind, $id, $count) ON CONFLICT DO UPDATE SET count = count + $count
        """, ("$pid", pid), ("$kind", item.Kind), ("$id", item.Id), ("$count", count));

    /// <summary>For which things of that rarity the player can still use pieces, and how many.</summary>
    public List<(Item Item, int Missing)> MissingFragments(string pid, string rarity)
    {
        var (levels, fragments) = (Levels(pid), Fragments(pid));
        return [.. from item in Catalogue.All
                   where item.Price.purchaseWithNew == PurchaseType.FRAGMENTS && item.Rarity == rarity && !levels[item.Kind].ContainsKey(item.Id)
                   let missing = item.Price.amount - (fragments.GetValueOrDefault(item.Kind)?.GetValueOrDefault(item.Id) ?? 0)
                   where missing > 0
                   select (item, missing)];
    }

    /// <summary>What the player plays with and everybody sees, by kind.</summary>
    public Dictionary<string, string> Equipped(string pid) =>
        database.Query("SELECT kind, id FROM equipped WHERE pid = $pid", row => (row.GetString(0), row.GetString(1)), ("$pid", pid)).ToDictionary();

    /// <summary>Only what the player has; false for anything else.</summary>
    public bool Equip(string pid, Item item)
    {
        if (!Has(pid, item)) return false;
        database.Execute("INSERT OR REPLACE INTO equipped (pid, kind, id) VALUES ($pid, $kind, $id)", ("$pid", pid), ("$kind", item.Kind), ("$id", item.Id));
        return true;
    }

    private List<(string Kind, string Id, int Number)> Rows(string sql, string pid) => database.Query(sql, row => (row.GetString(0), row.GetString(1), row.GetInt32(2)), ("$pid", pid));
}
