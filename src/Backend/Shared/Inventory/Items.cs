namespace Duzu.Backend.Inventory;

/// <summary>What others see of a player at a table.</summary>
/// <param name="Used">The ids of what is in use, by kind.</param>
/// <param name="Name">The shine of the name, "gold" or "diamond"; empty for none.</param>
/// <param name="League">The player's league; 0 without one.</param>
public sealed record Looks(Dictionary<string, string> Used, Dictionary<string, int> Levels, string Name = "", int League = 0, string Picture = "");

/// <summary>Something that was lent to a player.</summary>
/// <param name="Until">When the thing goes back, in milliseconds since 1970.</param>
public sealed record Loan(string Kind, string Id, long Until, RentSource Source);

/// <summary>Keeps what players own beside money. It changes only here, within a change.</summary>
[Service]
public sealed class Items(Database database, ContentFiles content)
{
    private static Catalogue Catalogue => Catalogue.Shipped;
    private static readonly string[] kinds_ = [.. Catalogue.All.Select(item => item.Kind).Distinct()];
    private static readonly Item[] free_ = [.. Catalogue.All.Where(item => item.IsFree)], packs_ = [.. Catalogue.All.Where(item => item.Emojis.Length > 0)];

    public ItemPrices Prices { get; } = new(content, database);

    private readonly Content<AssetUpgradeConfig> upgrades_ = content.Open<AssetUpgradeConfig>("upgrades");
    public AssetUpgradeConfig Upgrades => upgrades_.Always;

    /// <summary>The levels of all that the player owns, by kind and id. Whoever has all emojis of a pack has the pack.</summary>
    public Dictionary<string, Dictionary<string, int>> Levels(string pid)
    {
        var levels = kinds_.ToDictionary(kind => kind, _ => new Dictionary<string, int>());
        foreach (var item in free_) levels[item.Kind][item.Id] = 1;
        foreach (var (kind, id, level) in Rows("SELECT kind, id, level FROM items WHERE pid = $pid", pid)) levels[kind][id] = level;
        foreach (var pack in packs_.Where(pack => pack.Emojis.All(levels["emoji"].ContainsKey))) levels[pack.Kind][pack.Id] = 1;
        return levels;
    }

    public bool Has(string pid, Item item) => Levels(pid)[item.Kind].ContainsKey(item.Id);

    /// <summary>The emojis that the player can use in chat, also those of a borrowed pack.</summary>
    public HashSet<string> Emojis(string pid) =>
        [.. Levels(pid)["emoji"].Keys, .. Rented(pid).GetValueOrDefault("emojiPack", []).Keys.SelectMany(pack => Catalogue.Find("emojiPack", pack)!.Emojis)];

    /// <summary>Tells of any thing whether the player has it; asked for once, it serves many things.</summary>
    public Func<Item, bool> Having(string pid)
    {
        var levels = Levels(pid);
        return item => levels[item.Kind].ContainsKey(item.Id);
    }

    /// <summary>Gives the player a thing. False when they had it already.</summary>
    public bool Add(string pid, Item item, int level = 1)
    {
        if (Has(pid, item)) return false;
        var isUsed = InUse(pid).Borrowed.GetValueOrDefault(item.Kind) == item.Id;
        foreach (var id in item.Emojis.DefaultIfEmpty(item.Id))
            database.Execute("INSERT OR IGNORE INTO items (pid, kind, id, level) VALUES ($pid, $kind, $id, $level)", ("$pid", pid),
                ("$kind", item.Emojis.Length > 0 ? "emoji" : item.Kind), ("$id", id), ("$level", level));
        // What was borrowed and in use stays in use.
        if (isUsed) Equip(pid, item);
        return true;
    }

    /// <summary>How many pieces the player has of each thing, by kind and id.</summary>
    public Dictionary<string, Dictionary<string, int>> Fragments(string pid) =>
        Rows("SELECT kind, id, count FROM fragments WHERE pid = $pid", pid).GroupBy(row => row.Kind)
            .ToDictionary(kind => kind.Key, kind => kind.ToDictionary(row => row.Id, row => row.Number));

    public void AddFragments(string pid, Item item, int count) => database.Execute("""
        INSERT INTO fragments (pid, kind, id, count) VALUES ($pid, $kind, $id, $count) ON CONFLICT DO UPDATE SET count = count + $count
        """, ("$pid", pid), ("$kind", item.Kind), ("$id", item.Id), ("$count", count));

    /// <summary>Takes pieces of a thing. False when the player has too few.</summary>
    public bool TakeFragments(string pid, Item item, int count) => database.Execute("""
        UPDATE fragments SET count = count - $count WHERE pid = $pid AND kind = $kind AND id = $id AND count >= $count
        """, ("$pid", pid), ("$kind", item.Kind), ("$id", item.Id), ("$count", count)) > 0;

    public void Raise(string pid, Item item) =>
        database.Execute("UPDATE items SET level = level + 1 WHERE pid = $pid AND kind = $kind AND id = $id", ("$pid", pid),
            ("$kind", item.Kind), ("$id", item.Id));

    /// <summary>The things of a rarity for which the player can still use pieces, and how many: to put them together, or to make them better.</summary>
    public List<(Item Item, int Missing)> MissingFragments(string pid, string rarity)
    {
        var (levels, fragments, upgrades, priceOf) = (Levels(pid), Fragments(pid), Upgrades, Prices.For(pid));
        int Needed(Item item)
        {
            var level = levels[item.Kind].GetValueOrDefault(item.Id);
            if (level == 0) return priceOf(item) is { purchaseWithNew: PurchaseType.FRAGMENTS } price ? price.amount : 0;
            return upgrades.GetFragmentsToTop(item.Kind, item.Id, item.Rarity, level);
        }
        return [.. from item in Catalogue.All
                   where item.Rarity == rarity
                   let missing = Needed(item) - (fragments.GetValueOrDefault(item.Kind)?.GetValueOrDefault(item.Id) ?? 0)
                   where missing > 0
                   select (item, missing)];
    }

    public int MissingFragments(string pid, Item item) => MissingFragments(pid, item.Rarity).Find(one => one.Item == item).Missing;

    /// <summary>
    /// What the player plays with and everybody sees, by kind. What is borrowed goes before the player's own thing, which comes back by itself.
    /// </summary>
    public Dictionary<string, string> Equipped(string pid)
    {
        var (used, borrowed) = InUse(pid);
        foreach (var (kind, id) in borrowed) used[kind] = id;
        return used;
    }

    /// <summary>What is in use of the player's own things, and of borrowed ones.</summary>
    public (Dictionary<string, string> Own, Dictionary<string, string> Borrowed) InUse(string pid) =>
        (database.Query("SELECT kind, id FROM equipped WHERE pid = $pid", row => (row.GetString(0), row.GetString(1)), ("$pid", pid)).ToDictionary(),
        database.Query("SELECT kind, id FROM rentals WHERE pid = $pid AND isUsed AND until > $now", row => (row.GetString(0), row.GetString(1)),
            ("$pid", pid), ("$now", Now))
            .ToDictionary());

    /// <summary>What others see of the player at a table.</summary>
    public Looks LooksOf(string pid)
    {
        var (used, levels) = (Equipped(pid), Levels(pid));
        return new(used, used.ToDictionary(item => item.Key, item => levels[item.Key].GetValueOrDefault(item.Value, 1)));
    }

    /// <summary>Puts a thing to use that the player has, or has borrowed; false for anything else, and for packs: their emojis are chosen one by one.</summary>
    public bool Equip(string pid, Item item)
    {
        if (item.Emojis.Length > 0) return false;
        var owns = Has(pid, item);
        if (!owns && !Rented(pid).GetValueOrDefault(item.Kind, []).ContainsKey(item.Id)) return false;
        database.Execute("UPDATE rentals SET isUsed = (NOT $owns AND id = $id) WHERE pid = $pid AND kind = $kind", ("$pid", pid), ("$kind", item.Kind),
            ("$id", item.Id), ("$owns", owns));
        if (owns)
            database.Execute("INSERT OR REPLACE INTO equipped (pid, kind, id) VALUES ($pid, $kind, $id)",
                ("$pid", pid), ("$kind", item.Kind), ("$id", item.Id));
        return true;
    }

    /// <summary>What is borrowed, and for how many more milliseconds, by kind and id.</summary>
    public Dictionary<string, Dictionary<string, long>> Rented(string pid) =>
        database.Query("SELECT kind, id, until FROM rentals WHERE pid = $pid AND until > $now",
            row => (Kind: row.GetString(0), Id: row.GetString(1), Until: row.GetInt64(2)), ("$pid", pid), ("$now", Now))
            .GroupBy(row => row.Kind).ToDictionary(kind => kind.Key, kind => kind.ToDictionary(row => row.Id, row => row.Until - Now));

    /// <summary>Lends a thing, or gives more time for one that is borrowed already.</summary>
    public void Rent(string pid, Item item, long milliseconds, RentSource source) => database.Execute("""
        INSERT INTO rentals (pid, kind, id, until, source) VALUES ($pid, $kind, $id, $now + $time, $source)
        ON CONFLICT DO UPDATE SET source = $source, isUsed = isUsed AND until > $now, until = max(until, $now) + $time
        """, ("$pid", pid), ("$kind", item.Kind), ("$id", item.Id), ("$now", Now), ("$time", milliseconds), ("$source", $"{source}"));

    /// <summary>All loans that the player has had, also those that went back; the one that lasts longest comes first.</summary>
    public List<Loan> Loans(string pid) => database.Query("SELECT kind, id, until, source FROM rentals WHERE pid = $pid ORDER BY until DESC",
        row => new Loan(row.GetString(0), row.GetString(1), row.GetInt64(2), Enum.Parse<RentSource>(row.GetString(3))), ("$pid", pid));

    private static long Now => ServerTime.Now.ToUnixTimeMilliseconds();

    private List<(string Kind, string Id, int Number)> Rows(string sql, string pid) =>
        database.Query(sql, row => (row.GetString(0), row.GetString(1), row.GetInt32(2)), ("$pid", pid));
}
