
namespace Duzu.Backend.Bundles;

/// <summary>The store's catalogue, as clients read it.</summary>
internal static class StoreCatalogue
{
    private const string Exclusive = "exclusive";

    /// <param name="packs">The packs, with one thing each, for money, and the milliseconds that are left: 0 for a pack that stays, and null when players only
    /// see that it was there.</param>
    /// <param name="known">The version that the client has.</param>
    public static StoreCatalogueLogin Of(IEnumerable<(Bundle Pack, double? Left)> packs, string known)
    {
        var (told, catalogue) = (new StoreCatalogueLogin { storeItems = [], storeItemViewMeta = new() { [Exclusive] = [] } }, new NewStoreConfiguration());
        foreach (var (pack, left) in packs)
        {
            var (kind, things) = pack.Items[0][0].ToNode()["assets"]["reward"].Entries.FirstOrDefault();
            if (kind == null) continue;
            var granted = new Dictionary<string, string> { [kind] = things["id"][0].Text };
            if (things.Has("level")) granted[$"{kind}_level"] = things["level"].Text;
            catalogue.packs.Add(new()
            {
                Type = Exclusive, Pkg_Id = pack.Id, Purchase_Type = "money", Price = [Bundle.Rupees(pack.Price), pack.Price],
                GrantItems = granted, ProductName = pack.Title,
            });
            told.storeItems.Add(pack.Id);
            // What stays has no time.
            if (left == 0) continue;
            told.storeItemViewMeta[Exclusive][pack.Id] = new() { SaleMeta = new() { SaleId = pack.Id, TimeDelta = (long)(left ?? 0) } };
            if (left != null) told.currentSaleItem ??= new() { SaleId = pack.Id, PkgId = pack.Id, StoreItemType = Exclusive };
        }
        var version = DocumentVersion.Of(catalogue);
        told.storeItemsConfig = new() { version = version, config = version == known ? null : catalogue };
        return told;
    }
}
