using System.Collections.Concurrent;
using System.IO.Compression;

namespace Duzu.Backend.Inventory;

/// <summary>What things cost: by the records that ship, or by newer ones that "content/versions.json" names and clients fetch.</summary>
public sealed class ItemPrices(ContentFiles content, Database database)
{
    private sealed record Published(DateTime ChangedAt, long Length, Dictionary<string, PurchaseInfo> Prices);

    private readonly ToldContent<JSONNode> versions_ = new(content, database, "versions");
    private readonly ConcurrentDictionary<string, Published> published_ = [];

    /// <summary>The versions that were published by hand. From now on the player sees their prices.</summary>
    public JSONNode Tell(string pid) => versions_.Tell(pid).Copy();

    /// <summary>What a thing costs a player who signs in now.</summary>
    public PurchaseInfo Of(Item item) => In(versions_.Always, item);

    /// <summary>Tells what things cost, as the player sees it; asked for once, it serves many things.</summary>
    public Func<Item, PurchaseInfo> For(string pid)
    {
        var versions = versions_.For(pid);
        var kinds = Catalogue.Lists.ToDictionary(list => list.Kind, list => PricesIn(versions, list));
        return item => kinds.GetValueOrDefault(item.Kind)?.GetValueOrDefault(item.Id) ?? item.Price;
    }

    /// <summary>The thing that was sold for money under an order's name.</summary>
    public Item? Find(Order order) => versions_.Find(order, versions => Catalogue.Shipped.All.FirstOrDefault(item =>
        In(versions, item) is { purchaseWithNew: PurchaseType.MONEY } price && price.packageId == order.Pack));

    private PurchaseInfo In(JSONNode versions, Item item) =>
        Catalogue.ListOf(item.Kind) is { } list ? PricesIn(versions, list).GetValueOrDefault(item.Id, item.Price) : item.Price;

    // Clients take nothing but a number for a version.
    private Dictionary<string, PurchaseInfo> PricesIn(JSONNode versions, Catalogue.List list) =>
        int.TryParse(versions[list.Version].Text, out var version) ? PricesIn(list, content.Asset(LaterItems.PathOf(list.File, $"{version}"))) : [];

    private Dictionary<string, PurchaseInfo> PricesIn(Catalogue.List list, FileInfo file)
    {
        // As long as it isn't there, and when it can't be read, clients have what ships.
        if (!file.Exists) return [];
        if (published_.TryGetValue(file.FullName, out var known) && (known.ChangedAt, known.Length) == (file.LastWriteTimeUtc, file.Length))
            return known.Prices;
        var prices = new Dictionary<string, PurchaseInfo>();
        try
        {
            prices = list.Read(Open(file, list)).ToDictionary(item => item.Id, item => item.Price);
            if (prices.Values.Any(price => price.amount < 0)) throw new InvalidDataException("A price is below zero");
        }
        catch (Exception fault)
        {
            content.TellDamaged(file, fault);
            prices = [];
        }
        published_[file.FullName] = new(file.LastWriteTimeUtc, file.Length, prices);
        return prices;
    }

    /// <summary>The records in a bundle, at the place where clients find them.</summary>
    private static JSONNode Open(FileInfo file, Catalogue.List list)
    {
        using var bundle = ZipFile.OpenRead(file.FullName);
        JSONNode Read(string name)
        {
            using var reader = new StreamReader((bundle.GetEntry(name) ?? throw new InvalidDataException($"There is no {name} in it")).Open());
            return JSONNode.Parse(reader.ReadToEnd());
        }
        var entry = Read("manifest.json")["assets"].FirstOrDefault(one =>
            one["type"].Text == list.Type && string.Equals(one["name"].Text, list.Asset, StringComparison.OrdinalIgnoreCase));
        return Read(entry?["file"].Text ?? throw new InvalidDataException($"There is no {list.Type} called {list.Asset} in it"));
    }
}
