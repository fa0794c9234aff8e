/*
 * Holds the catalogue of frames and of the packs that sell them, as arrays, and turns it into
 * lookups by id. Initialize has to run once the arrays are filled: until then the lookups are
 * empty and GetFrameInfo returns null for any id. A pack leads to its frame by assetId, and a
 * frame to its looks at higher levels by upgradeFrameAssetInfo.
 */
namespace Duzu;

public sealed class UpgradeFrameAssetBundleInfo
{
    /// <summary>
    /// Empty means that the level has no look of its own: GetUpgradeAssetBundleInfoForLevel passes
    /// over such an entry.
    /// </summary>
    public string assetBundleName = "";
    public uint level, version;
}

public sealed class FrameInfo
{
    public string Id = "", Name = "", AssetBundleName = "", Description = "";
    public uint Version, Crc;
    public UpgradeFrameAssetBundleInfo[] upgradeFrameAssetInfo = [];
}

public sealed class FramePackInfo
{
    public string Id = "", Name = "", assetId = "", description = "";
    public uint minClientVersion;
    public bool locked;
    public PurchaseInfo purchaseInfo = new();
}

/// <summary>The frames of profile pictures, and the packs they're sold in.</summary>
public sealed class FrameConfiguration : PurchasePackOverrideConfiguration<FramePackInfo>
{
    public FrameInfo[] Frames = [];
    public FramePackInfo[] FramePacks = [];
    public OrderInfo[] Orders = [];
    public LocalizationInfo[] EnglishLocalization = [], SpanishLocalization = [];
    public LocalizationObj[] OtherLanguages = [];

    /// <summary>
    /// Derived from Frames by Initialize, so it isn't serialized; a later change of the array
    /// doesn't reach it.
    /// </summary>
    [NonSerialized] public Dictionary<string, FrameInfo> FrameList = [];
    [NonSerialized] public Dictionary<string, FramePackInfo> FramePackList = [];

    public void Initialize()
    {
        FrameList = Frames.Index(frame => frame.Id);
        FramePackList = FramePacks.Index(pack => pack.Id);
        OrderList = Orders.Index();
        ItemTexts.Add(Languages.ENGLISH, EnglishLocalization);
        ItemTexts.Add(Languages.SPANNISH, SpanishLocalization);
        foreach (var texts in OtherLanguages) ItemTexts.Add(texts.language, texts.localization);
    }

    protected override Dictionary<string, FramePackInfo> getPackDictionary() => FramePackList;

    /// <summary>
    /// A product takes its name from the frame that assetId points to, not from the pack; the name
    /// is null when no frame has that id.
    /// </summary>
    public TW.ConfigObj GetPaymentConfig() => FramePacks.Products(pack => pack.purchaseInfo, pack => FrameList.GetValueOrDefault(pack.assetId)?.Name);

    /// <summary>The look of a frame at a level; null when the level has none of its own.</summary>
    public UpgradeFrameAssetBundleInfo? GetUpgradeAssetBundleInfoForLevel(string frameId, uint level) =>
        Array.Find(GetFrameInfo(frameId)?.upgradeFrameAssetInfo ?? [], upgrade => upgrade.level == level && upgrade.assetBundleName.Length > 0);

    public FrameInfo? GetFrameInfo(string frameId) => FrameList.GetValueOrDefault(frameId);
}
