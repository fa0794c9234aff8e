/*
 * Describes single emojis and the packs they come in. Emojis are indexed on first use, while packs
 * need Initialize once they are read, because their dictionaries are empty until then. Initialize
 * also takes packs that are too new for this client out of the orders and joins the custom packs
 * with the ordinary ones.
 */
namespace Duzu;

public sealed class EmojiInfo
{
    public string Id = "", Name = "", SpriteName = "", AssetBundleName = "", SkeletonName = "", SoundName = "";
    public uint Version, Crc, MinClientVersion;
    public bool isFree, isUsable;
    public float AnimTimeScale;
    public string description = "";
}

public sealed class EmojiConfiguration
{
    public uint Version = 1;
    public EmojiInfo[] Emojis = [];
    public OrderInfo[] Orders = [];
    private Dictionary<string, EmojiInfo>? emojiList;

    /// <summary>
    /// Kept after the first read, so later changes to Emojis don't show here.
    /// </summary>
    public Dictionary<string, EmojiInfo> EmojiList => emojiList ??= Emojis.Index(emoji => emoji.Id);
    public Dictionary<string, string[]> OrderList => field ??= Orders.Index();

    /// <summary>The emoji of an id; an empty record for an unknown one.</summary>
    public EmojiInfo GetInfo(string id) => EmojiList.GetValueOrDefault(id) ?? new();
}

public sealed class EmojiPackInfo
{
    public string Id = "", Name = "", assetId = "", assetName = "", assetBundleName = "", description = "";
    public uint Version, Crc;
    /// <summary>The ids of the emojis in the pack.</summary>
    public string[] emojis = [];
    public uint MinClientVersion;
    public bool locked;
    public PurchaseInfo purchaseInfo = new();
}

public sealed class EmojiPackConfiguration
{
    public uint Version = 1;
    public EmojiPackInfo[] EmojiPackInfo = [];
    public EmojiPackInfo[] CustomEmojiPackInfo = [];
    public OrderInfo[] Orders = [];
    public LocalizationInfo[] EnglishLocalization = [], SpanishLocalization = [];

    [NonSerialized] public Dictionary<string, EmojiPackInfo> EmojiPackList = [];
    [NonSerialized] public Dictionary<string, EmojiPackInfo> CustomEmojiPackList = [];
    [NonSerialized] public Dictionary<string, string[]> OrderList = [];

    public void Initialize()
    {
        // Goes first because it rewrites Orders, from which OrderList is built below.
        CheckMinVersionPacks();
        EmojiPackList = EmojiPackInfo.Index(pack => pack.Id);
        CustomEmojiPackList = CustomEmojiPackInfo.Index(pack => pack.Id);
        // For an id in both lists, EmojiPackList keeps the pack from EmojiPackInfo; the custom one
        // stays reachable through CustomEmojiPackList.
        foreach (var (id, pack) in CustomEmojiPackList) EmojiPackList.TryAdd(id, pack);
        OrderList = Orders.Index();
        ItemTexts.Add(Languages.ENGLISH, EnglishLocalization);
        ItemTexts.Add(Languages.SPANNISH, SpanishLocalization);
    }

    /// <summary>Removes from the orders the packs that this version of the game can't play. Players who own such a pack keep it.</summary>
    private void CheckMinVersionPacks()
    {
        // A pack that needs exactly this version stays: with ClientVersion 11, a MinClientVersion
        // of 11 is kept and 12 is dropped.
        var tooNew = EmojiPackInfo.Where(pack => pack.MinClientVersion > DuzuCache.ClientVersion).Select(pack => pack.Id).ToHashSet();
        // Just the ids in the orders go; the pack itself remains in EmojiPackInfo, so
        // EmojiPackList still finds it.
        foreach (var order in Orders) order.Orders = [.. order.Orders.Where(id => !tooNew.Contains(id))];
    }

    /// <summary>
    /// Custom packs yield no products, though the search for a name by assetId covers them too.
    /// </summary>
    public TW.ConfigObj GetPaymentConfig() => EmojiPackInfo.Products(pack => pack.purchaseInfo, pack => EmojiPackList.GetValueOrDefault(pack.assetId)?.Name);
}
