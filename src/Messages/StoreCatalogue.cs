namespace Duzu;

/// <summary>What the store sells beside coins and cash, and for how long.</summary>
public sealed class StoreCatalogueLogin
{
    public StoreItemsConfig? storeItemsConfig;
    /// <summary>What this player sees of the catalogue, in that order.</summary>
    public List<string>? storeItems;
    /// <summary>How things are sold for a while, by type and package: what was ever on sale so has one.</summary>
    public Dictionary<string, Dictionary<string, ItemViewMeta>>? storeItemViewMeta;
    public CurrentSaleMeta? currentSaleItem;
    /// <summary>Milliseconds that packages can still be had.</summary>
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
    /// <summary>A text.</summary>
    [Key("product_name")] public string ProductName = "";
}

public sealed class ItemViewMeta
{
    [Key("saleMeta")] public SaleMeta? SaleMeta;
}

public sealed class SaleMeta
{
    [Key("saleId")] public string SaleId = "";
    /// <summary>Milliseconds that were left when it was told.</summary>
    [Key("timeDelta")] public long TimeDelta;
    /// <summary>How many there are said to be; 0 for nothing of the kind. They become fewer in the last part of the sale, all in milliseconds.</summary>
    [Key("maxSaleCount")] public int MaxSaleCount;
    [Key("saleDur")] public long SaleDur;
    [Key("countDownDur")] public long CountDownDur;

    private readonly long localCurrentTimeNow = new DateTimeOffset(Clock.UtcNow).ToUnixTimeSeconds();

    /// <summary>When it ends, in seconds since 1970.</summary>
    public long EndTime => localCurrentTimeNow + TimeDelta / 1000;
}

/// <summary>The one thing that is on sale now.</summary>
public sealed class CurrentSaleMeta
{
    [Key("saleId")] public string SaleId = "";
    [Key("pkgId")] public string PkgId = "";
    [Key("storeItemType")] public string StoreItemType = "";
    /// <summary>How often the lobby tells of it; the second number is -1 when there is no limit.</summary>
    [Key("promoDayFreq")] public int PromoDayFreq;
    [Key("promoMaxShowCount")] public int PromoMaxShowCount = -1;
    /// <summary>Whether the lobby tells of it more than once a day.</summary>
    [Key("byPassDayCheck")] public bool ByPassDayCheck;
}

/// <summary>Buys an entry of the catalogue for coins or cash.</summary>
public sealed class PurchaseStoreItem
{
    public string packId = "";
}
