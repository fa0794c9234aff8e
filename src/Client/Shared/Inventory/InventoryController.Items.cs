namespace Duzu;

/// <param name="Picture">As <see cref="Art.Pictures.Named"/> finds it.</param>
/// <param name="Title">The token of its name.</param>
/// <param name="Description">The token of what is said of it; there may be no such text.</param>
/// <param name="viewName">The name under which the catalogue lists it.</param>
public sealed record ItemInfo(string Picture, string Title, string Description, PurchaseInfo purchaseInfo, string viewName);

public sealed partial class InventoryController
{
    private const string EmojiPackPrefix = "emoji_pack_";

    /// <summary>What cards show of a thing; null when this version of the game doesn't know it.</summary>
    /// <param name="kind">As the server spells it: "dice", "frame", "board", "pawn", "trail", "emojiPack" or "emoji".</param>
    public ItemInfo? GetAssetInfo(string kind, string id)
    {
        var all = ConfigurationController.Instance;
        return kind switch
        {
            DICESTRING when all.DiceConfiguration.GetDiceInfo(id) is { } die => Named(die.inventoryImageName, die.name, die.description, "DICE",
                all.DiceConfiguration.DicePackList.Values.FirstOrDefault(pack => pack.assetId == id) is { } pack ? (pack.id, pack.purchaseInfo) : default),
            FRAMESTRING when all.FrameConfiguration.GetFrameInfo(id) is { } frame => Named(
                frame.AssetBundleName, frame.Name, frame.Description, "FRAME",
                all.FrameConfiguration.FramePackList.Values.FirstOrDefault(pack => pack.assetId == id) is { } pack ? (pack.Id, pack.purchaseInfo) : default),
            BOARDSTRING when all.BoardConfiguration.BoardList.GetValueOrDefault(id) is { } board => Named(board.InventoryImgName, board.BoardName, "", "BOARD",
                all.BoardConfiguration.BoardPacks.FirstOrDefault(pack => pack.AssetId == id) is { } pack ? (pack.PackId, pack.PurchaseInfo) : default),
            PAWNSTRING => Collectible(ConfigurationController.Pawn.Config, id, token => token.ToUpperInvariant() + "_PAWN"),
            TRAILSTRING => Collectible(ConfigurationController.TileTrail.Config, id, static token => token),
            EMOJIPACKSTRING when getEmojiPackInfo(id) is { } pack => Named(pack.assetBundleName, pack.Name, pack.description, "EMOJIPACK",
                (pack.Id, pack.purchaseInfo)),
            EMOJISTRING when all.EmojiConfiguration.EmojiList.GetValueOrDefault(id) is { } emoji => Named(
                emoji.SpriteName, emoji.Name, emoji.description, "EMOJI",
                (id, all.EmojiPackConfiguration.EmojiPackInfo.FirstOrDefault(pack => pack.emojis.Contains(id))?.purchaseInfo)),
            _ => null,
        };
    }

    /// <summary>What cards show of an item whose tokens are made from its name: "Maple Dice" gives the same ones as "Maple".</summary>
    private static ItemInfo Named(string picture, string name, string description, string kind, (string Id, PurchaseInfo? Price) pack)
    {
        var token = $"{name.Replace(" ", "").ToUpperInvariant().Replace(kind, "")}_{kind}";
        LanguageManager.filldDynamicTableForInventoryItemNamesWithEnglishNames(token, name);
        // The list of boards has no descriptions.
        return new(picture, token, description.Length > 0 || kind != "BOARD" ? description : token + "_INFO", pack.Price ?? new(), pack.Id ?? "");
    }

    private static ItemInfo? Collectible(CollectibleConfiguration? things, string id, Func<string, string> titleOf)
    {
        if (things?.AssetInfo.GetValueOrDefault(id) is not { } thing) return null;
        var pack = things.Packs.Values.FirstOrDefault(pack => pack.assetId == id);
        return new(thing.invImgDlc.bundleName, titleOf(thing.nameTextToken), thing.flavourTextToken, pack?.purchaseInfo ?? new(), pack?.id ?? "");
    }
}
