namespace Duzu;

/// <summary>A bundle to be fetched.</summary>
public sealed class DlcAsset
{
    public string bundleName = "";
    public uint version;
}

public enum AnimSpawnPos { None, Left, Right }

/// <summary>One pawn skin or trail.</summary>
public sealed class InventoryItemAssetInfo
{
    public DlcAsset assetDlc = new();
    /// <summary>The bundle with the picture for the inventory.</summary>
    public DlcAsset invImgDlc = new();
    public int minClientVersion;
    public string id = "", nameTextToken = "", flavourTextToken = "";
    public bool increaseShortingOrder = true;
    public AnimSpawnPos animSpawnPos;
}

public sealed class CollectiblePack
{
    public string id = "", assetId = "";
    public PurchaseInfo purchaseInfo = new();
}

/// <summary>The items of one collectible kind, their packs and orders.</summary>
public abstract class CollectibleConfiguration : IInitializableConfig
{
    public InventoryItemAssetInfo[] assetInfoList = [];
    public CollectiblePack[] packs = [];
    public OrderInfo[] orders = [];
    public LanguageLocalization[] localizations = [];

    [NonSerialized] public Dictionary<string, InventoryItemAssetInfo> AssetInfo = [];
    [NonSerialized] public Dictionary<string, CollectiblePack> Packs = [];
    [NonSerialized] public Dictionary<string, string[]> Orders = [];

    public void Init()
    {
        // Things that this version of the game can't show are left out.
        AssetInfo = assetInfoList.Where(item => item.minClientVersion <= DuzuCache.ClientVersion).Index(item => item.id);
        Packs = packs.Where(pack => AssetInfo.ContainsKey(pack.assetId)).Index(pack => pack.id);
        Orders = orders.Index();
        foreach (var texts in localizations) ItemTexts.Add(texts.language, texts.localizationInfos);
    }

    /// <summary>The packs that are sold for money.</summary>
    public TW.ConfigObj GetProductsToFetch() => Packs.Values.Products(pack => pack.purchaseInfo, _ => null);

    /// <summary>Ids of things, in the order with that name.</summary>
    public IEnumerable<string?> GetOrder(string name) => Orders.Named(name).Select(pack => Packs.GetValueOrDefault(pack)?.assetId);
}

public sealed class PawnSkinConfiguration : CollectibleConfiguration;
public sealed class TileTrailConfiguration : CollectibleConfiguration;
