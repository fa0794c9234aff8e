/*
 * Turns the packs on offer into what a client is told of the store: their ids, sale data for those
 * with a time limit, and a catalogue under a version. `Of` fills both objects in one pass over the
 * packs, then hashes the catalogue to see whether the client needs it.
 */
using System.Security.Cryptography;
using System.Text;
using Engine;

namespace Duzu.Backend.Shop;

/// <summary>The store's catalogue, as clients read it.</summary>
internal static class Catalogue
{
    private const string Exclusive = "exclusive";
    private const int RupeesToDollar = 90;

    /// <param name="packs">One thing each, for money.</param>
    /// <param name="known">The version that the client has.</param>
    public static StoreCatalogueLogin Of(IEnumerable<BundlePackData> packs, string known)
    {
        var (told, catalogue) = (new StoreCatalogueLogin { storeItems = [], storeItemViewMeta = new() { [Exclusive] = [] } }, new NewStoreConfiguration());
        foreach (var pack in packs)
        {
            var (kind, things) = pack.items[0]["assets"]["reward"].Entries.FirstOrDefault();
            if (kind == null) continue;
            // The first price is in rupees, rounded and less one: 4.99 dollars make 449.1, then
            // 449, then 448.
            catalogue.packs.Add(new() { Type = Exclusive, Pkg_Id = pack.id, Purchase_Type = "money", Price = [Math.Round(pack.price * RupeesToDollar) - 1, pack.price], GrantItems = new() { [kind] = things["id"][0].Text }, ProductName = pack.title });
            told.storeItems.Add(pack.id);
            // What stays has no time.
            if (pack is { timeLeft: 0, isOver: false }) continue;
            told.storeItemViewMeta[Exclusive][pack.id] = new() { SaleMeta = new() { SaleId = pack.id, TimeDelta = pack.timeLeft } };
            if (!pack.isOver) told.currentSaleItem ??= new() { SaleId = pack.id, PkgId = pack.id, StoreItemType = Exclusive };
        }
        // Made from the contents, so it changes when they do; a client that names the same version
        // gets no config.
        var version = Convert.ToHexStringLower(SHA256.HashData(Encoding.UTF8.GetBytes(Records.Write(catalogue))))[..16];
        told.storeItemsConfig = new() { version = version, config = version == known ? null : catalogue };
        return told;
    }
}
