namespace Duzu;

/// <summary>What the store sells beside coins and cash, and for how long.</summary>
public sealed class StoreCatalogueLogin
{
    public StoreItemsConfig? storeItemsConfig;
    /// <summary>What this player sees of the catalogue, in that order.</summary>
    public List<string>? storeItems;
    /// <summary>The sales of things that are sold only for a while, by type and package. An entry stays when its sale is over.</summary>
    public Dictionary<string, Dictionary<string, ItemViewMeta>>? storeItemViewMeta;
    public CurrentSaleMeta? currentSaleItem;
    /// <summary>For how many milliseconds packages can still be bought, by their ids.</summary>
    public Dictionary<string, long>? timeLeftForStorePacks;
}

public sealed class StoreItemsConfig
{
    public string version = "";
    /// <summary>The catalogue; comes only when the client has another version.</summary>
    public NewStoreConfiguration? config;
}

public sealed class NewStoreConfiguration
{
    public List<NewStoreConfig> packs = [];
}

/// <summary>One entry of the store's catalogue.</summary>
public sealed class NewStoreConfig
{
    /// <summary>"starter", "promo", "item" or "exclusive".</summary>
    [Key("type")] public string Type = "";
    [Key("pkg_id")] public string Pkg_Id = "";
    /// <summary>"money", "coins" or "cash".</summary>
    [Key("purchase_type")] public string Purchase_Type = "";
    /// <summary>The price in rupees and dollars; one number for coins and cash.</summary>
    [Key("price")] public List<double> Price = [];
    [Key("assetBundle")] public string AssetBundleName = "";
    /// <summary>The contents: by kind the id, or how many coins ("chips") and cash.</summary>
    [Key("grantItems")] public Dictionary<string, string> GrantItems = [];
    /// <summary>The token of the product's name.</summary>
    [Key("product_name")] public string ProductName = "";
}

public sealed class ItemViewMeta
{
    [Key("saleMeta")] public SaleMeta? SaleMeta;
}

public sealed class SaleMeta
{
    [Key("saleId")] public string SaleId = "";
    /// <summary>How many milliseconds of the sale were left when the server told it.</summary>
    [Key("timeDelta")] public long TimeDelta;
    /// <summary>
    /// How many pieces there are said to be; 0 for no such number. It falls in the last <see cref="CountDownDur"/> milliseconds of the sale.
    /// </summary>
    [Key("maxSaleCount")] public int MaxSaleCount;
    [Key("saleDur")] public long SaleDur;
    [Key("countDownDur")] public long CountDownDur;

    private readonly long localCurrentTimeNow = new DateTimeOffset(Clock.UtcNow).ToUnixTimeSeconds();

    /// <summary>When the sale ends, in seconds since 1970.</summary>
    public long EndTime => localCurrentTimeNow + TimeDelta / 1000;
}

/// <summary>The one thing that is on sale now.</summary>
public sealed class CurrentSaleMeta
{
    [Key("saleId")] public string SaleId = "";
    [Key("pkgId")] public string PkgId = "";
    [Key("storeItemType")] public string StoreItemType = "";
    /// <summary>How often the lobby tells of the sale in all. When <see cref="PromoMaxShowCount"/> is -1, there is no limit.</summary>
    [Key("promoDayFreq")] public int PromoDayFreq;
    [Key("promoMaxShowCount")] public int PromoMaxShowCount = -1;
    /// <summary>Whether the lobby tells of the sale more than once a day.</summary>
    [Key("byPassDayCheck")] public bool ByPassDayCheck;
}

/// <summary>Buys an entry of the catalogue for coins or cash.</summary>
public sealed class PurchaseStoreItem
{
    public string packId = "";
}
