namespace Duzu.Backend.Inventory;

/// <param name="Kind">"dice", "frame", "board", "pawn", "trail", "emojiPack" or "emoji".</param>
/// <param name="Emojis">The emojis in a pack.</param>
public sealed record Item(string Kind, string Id, PurchaseInfo Price, string[] Emojis)
{
    public string Rarity => Price.Rarity;
    /// <summary>Whether everybody has the thing.</summary>
    public bool IsFree => Price.purchaseWithNew == PurchaseType.NONE;
}

/// <summary>All things that can be owned, by the records that ship with the game. <see cref="ItemPrices"/> knows what they cost by now.</summary>
public sealed class Catalogue
{
    /// <summary>The place of a kind's records, and what their fields are called.</summary>
    /// <param name="Version">The key under which clients are told the version of the records.</param>
    /// <param name="Type">The class that clients make of it.</param>
    /// <param name="Asset">The name for which clients look in a bundle.</param>
    internal sealed record List(string Kind, string File, string Version, string Type, string Asset, string Packs, string Id = "assetId",
        string Price = "purchaseInfo")
    {
        public IEnumerable<Item> Read(JSONNode records) =>
            records[Packs].Select(pack => new Item(Kind, pack[Id].Text, Records.Read<PurchaseInfo>(pack[Price]), pack["emojis"].Texts()));
    }

    internal static IReadOnlyList<List> Lists { get; } =
    [
        new("dice", "DiceConfiguration", "diceConfigurationVersion", "DiceConfiguration", "DiceConfiguration.asset", "DicePacks"),
        new("frame", "FrameConfiguration", "frameConfigurationVersion", "FrameConfiguration", "FrameConfiguration.asset", "FramePacks"),
        new("board", "BoardConfiguration", "boardConfigurationVersion", "BoardConfiguration", "BoardConfiguration.asset", "BoardPacks", "AssetId",
            "PurchaseInfo"),
        new("pawn", "pawnskinconfiguration", "pawnConfigurationVersion", "PawnSkinConfiguration", "pawnskinconfiguration", "packs"),
        new("trail", "tiletrailconfiguration", "trailConfigurationVersion", "TileTrailConfiguration", "tiletrailconfiguration", "packs"),
        new("emojiPack", "EmojiPackConfiguration", "emojiPackConfigurationVersion", "EmojiPackConfiguration", "EmojiPackConfiguration.asset", "EmojiPackInfo"),
    ];

    /// <summary>The place of a kind's records; null for single emojis: their packs have a price.</summary>
    internal static List? ListOf(string kind) => Lists.FirstOrDefault(list => list.Kind == kind);

    private static readonly Lazy<Catalogue> shipped_ = new(() => new());
    public static Catalogue Shipped => shipped_.Value;

    private readonly Dictionary<(string Kind, string Id), Item> items_ = [];

    private Catalogue()
    {
        foreach (var item in Lists.SelectMany(list => list.Read(LaterItems.Read(list.File)))) items_.Add((item.Kind, item.Id), item);
        foreach (var pack in items_.Values.Where(item => item.Emojis.Length > 0).ToArray())
            foreach (var emoji in pack.Emojis) items_.TryAdd(("emoji", emoji), new("emoji", emoji, pack.Price, []));
    }

    public IEnumerable<Item> All => items_.Values;

    /// <summary>The thing with an id, or null. For packs of emojis the id may lack its beginning, "emoji_pack_".</summary>
    public Item? Find(string kind, string id) => items_.GetValueOrDefault((kind, id)) ?? items_.GetValueOrDefault((kind, "emoji_pack_" + id));
}
