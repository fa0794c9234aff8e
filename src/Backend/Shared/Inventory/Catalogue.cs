namespace Duzu.Backend.Inventory;

/// <param name="Kind">"dice", "frame", "board", "pawn", "trail", "emojiPack" or "emoji".</param>
/// <param name="Emojis">What is in a pack.</param>
public sealed record Item(string Kind, string Id, PurchaseInfo Price, string[] Emojis)
{
    public string Rarity => Price.Rarity;
    /// <summary>Everybody has it.</summary>
    public bool IsFree => Price.purchaseWithNew == PurchaseType.NONE;
}

/// <summary>All that can be owned, with its price: the records that the client shows.</summary>
public sealed class Catalogue
{
    private static readonly Lazy<Catalogue> shipped_ = new(() => new());
    public static Catalogue Shipped => shipped_.Value;

    private readonly Dictionary<(string Kind, string Id), Item> items_ = [];

    private Catalogue()
    {
        Add("dice", "DiceConfiguration", "DicePacks", "assetId", "purchaseInfo");
        Add("frame", "FrameConfiguration", "FramePacks", "assetId", "purchaseInfo");
        Add("board", "BoardConfiguration", "BoardPacks", "AssetId", "PurchaseInfo");
        Add("pawn", "pawnskinconfiguration", "packs", "assetId", "purchaseInfo");
        Add("trail", "tiletrailconfiguration", "packs", "assetId", "purchaseInfo");
        Add("emojiPack", "EmojiPackConfiguration", "EmojiPackInfo", "assetId", "purchaseInfo");
        foreach (var pack in items_.Values.Where(item => item.Emojis.Length > 0).ToArray())
            foreach (var emoji in pack.Emojis) items_.TryAdd(("emoji", emoji), new("emoji", emoji, pack.Price, []));
    }

    private void Add(string kind, string file, string packs, string id, string price)
    {
        foreach (var pack in LaterItems.Read(file)[packs])
        {
            var item = new Item(kind, pack[id].Text, Records.Read<PurchaseInfo>(pack[price]), pack["emojis"].Texts());
            items_.Add((kind, item.Id), item);
        }
    }

    public IEnumerable<Item> All => items_.Values;

    /// <summary>Null when there is no such thing. Packs of emojis may leave out what all their ids begin with.</summary>
    public Item? Find(string kind, string id) => items_.GetValueOrDefault((kind, id)) ?? items_.GetValueOrDefault((kind, "emoji_pack_" + id));
}
