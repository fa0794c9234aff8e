/*
 * Describes the dice, their bodies and the packs that sell them, as read from a configuration.
 * Initialize has to run after reading: it turns the arrays into dictionaries by id, on which the
 * lookups, the payment products and the pack overrides rely. Looking up an unknown id gives null
 * instead of an exception. The look for an upgraded level is searched for in the die's own list,
 * with the die's ordinary bundle to fall back on.
 */
namespace Duzu;

/// <summary>The bundle that shows an item at one of its levels.</summary>
public sealed class UpgradeDiceAssetBundleInfo
{
    public string assetBundleName = "";
    public uint level, version;
}

public sealed class DiceInfo
{
    public string id = "", name = "", assetBundleName = "", assetName = "", objId = "", description = "", logoName = "";
    public uint version, minClientVersion, crc;
    /// <summary>The bundle with the picture for the inventory.</summary>
    public string inventoryImageName = "";
    public uint inventoryImageVersion;
    public UpgradeDiceAssetBundleInfo[] upgradeDiceAssetInfo = [];
}

/// <summary>The body of a die; several dice can share it.</summary>
public sealed class DiceObjInfo
{
    public string id = "", name = "", assetName = "", assetBundleName = "", version = "";
    public uint crc;
    /// <summary>
    /// Text that isn't a whole number in the range of uint counts as 0: "12" gives 12, while "1.2"
    /// and "-1" give 0.
    /// </summary>
    public uint Version => uint.TryParse(version, out var number) ? number : 0;
}

public sealed class DicePackInfo
{
    public string id = "", name = "", assetId = "", description = "";
    public uint minClientVersion;
    public bool locked;
    public PurchaseInfo purchaseInfo = new();
}

/// <summary>The dice there are, and the packs they're sold in.</summary>
public sealed class DiceConfiguration : PurchasePackOverrideConfiguration<DicePackInfo>
{
    public DiceInfo[] Dices = [];
    public DiceObjInfo[] DiceObj = [];
    public DicePackInfo[] DicePacks = [];
    public OrderInfo[] Orders = [];
    public LocalizationInfo[] EnglishLocalization = [], SpanishLocalization = [];
    public LocalizationObj[] OtherLanguages = [];

    /// <summary>
    /// These three dictionaries aren't serialized and stay empty until Initialize, so lookups
    /// before that find nothing.
    /// </summary>
    [NonSerialized] public Dictionary<string, DiceInfo> DiceList = [];
    [NonSerialized] public Dictionary<string, DicePackInfo> DicePackList = [];
    [NonSerialized] public Dictionary<string, DiceObjInfo> DiceObjList = [];

    /// <summary>
    /// Can run again on a record in use, as TakeOverrides does: it builds new dictionaries from the
    /// arrays, so entries replaced in the old DicePackList are gone before new overrides are
    /// applied.
    /// </summary>
    public void Initialize()
    {
        DiceList = Dices.Index(dice => dice.id);
        DicePackList = DicePacks.Index(pack => pack.id);
        DiceObjList = DiceObj.Index(body => body.id);
        OrderList = Orders.Index();
        ItemTexts.Add(Languages.ENGLISH, EnglishLocalization);
        ItemTexts.Add(Languages.SPANNISH, SpanishLocalization);
        foreach (var texts in OtherLanguages) ItemTexts.Add(texts.language, texts.localization);
    }

    protected override Dictionary<string, DicePackInfo> getPackDictionary() => DicePackList;

    public TW.ConfigObj GetPaymentConfig() => DicePacks.Products(pack => pack.purchaseInfo, pack => DiceList.GetValueOrDefault(pack.assetId)?.name);

    public DiceObjInfo? GetInfo(string id) => DiceObjList.GetValueOrDefault(id);
    public DiceInfo? GetDiceInfo(string diceId) => DiceList.GetValueOrDefault(diceId);

    /// <summary>The look of a die at a level; null when the level has none of its own.</summary>
    public UpgradeDiceAssetBundleInfo? GetUpgradeAssetBundleInfoForLevel(DiceInfo diceInfo, uint level) =>
        Array.Find(diceInfo.upgradeDiceAssetInfo, upgrade => upgrade.level == level && upgrade.assetBundleName.Length > 0);

    /// <summary>
    /// At level 3, a die with no entry for 3, or only entries with an empty bundle name, gives its
    /// ordinary assetBundleName.
    /// </summary>
    public string GetUpgradeAssetBundleNameOrDefault(DiceInfo diceInfo, uint level) =>
        GetUpgradeAssetBundleInfoForLevel(diceInfo, level)?.assetBundleName ?? diceInfo.assetBundleName;
}
