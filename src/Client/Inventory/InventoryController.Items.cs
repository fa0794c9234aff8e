/*
 * Looks up an item's picture, name token and price in the catalogue of its kind. FindItem picks
 * the configuration by kind; Named and Collectible then build the record in one shape for the
 * cards. Unknown kinds and ids give null, which GetInventoryCardInfo passes on so that lists drop
 * them.
 */
namespace Duzu;

/// <param name="Picture">As <see cref="Art.Pictures.Named"/> finds it.</param>
/// <param name="Title">The token of its name.</param>
public sealed record ItemInfo(string Picture, string Title, PurchaseInfo Price);

public sealed partial class InventoryController
{
    /// <summary>
    /// Pack ids may come with or without this prefix; FindItem adds it when missing, so "7" and
    /// "emoji_pack_7" find the same pack.
    /// </summary>
    private const string EmojiPackPrefix = "emoji_pack_";

    /// <summary>What cards show of a thing; null when this version of the game doesn't know it.</summary>
    /// <param name="kind">As the server spells it: "dice", "frame", "board", "pawn", "trail", "emojiPack" or "emoji".</param>
    public ItemInfo? FindItem(string kind, string id)
    {
        var all = ConfigurationController.Instance;
        // A failed guard falls through to null. An emoji has no price of its own and takes that of
        // the first pack containing it.
        return kind switch
        {
            "dice" when all.DiceConfiguration.GetDiceInfo(id) is { } die => Named(die.inventoryImageName, die.name, "DICE", all.DiceConfiguration.DicePackList.Values.FirstOrDefault(pack => pack.assetId == id)?.purchaseInfo),
            "frame" when all.FrameConfiguration.GetFrameInfo(id) is { } frame => Named(frame.AssetBundleName, frame.Name, "FRAME", all.FrameConfiguration.FramePackList.Values.FirstOrDefault(pack => pack.assetId == id)?.purchaseInfo),
            "board" when all.BoardConfiguration.BoardList.GetValueOrDefault(id) is { } board => Named(board.InventoryImgName, board.BoardName, "BOARD", all.BoardConfiguration.BoardPacks.FirstOrDefault(pack => pack.AssetId == id)?.PurchaseInfo),
            "pawn" => Collectible(ConfigurationController.Pawn.Config, id, "_PAWN"),
            "trail" => Collectible(ConfigurationController.TileTrail.Config, id, ""),
            "emojiPack" when all.EmojiPackConfiguration.EmojiPackList.GetValueOrDefault(id.StartsWith(EmojiPackPrefix, StringComparison.Ordinal) ? id : EmojiPackPrefix + id) is { } pack => Named(pack.assetBundleName, pack.Name, "EMOJIPACK", pack.purchaseInfo),
            "emoji" when all.EmojiConfiguration.EmojiList.GetValueOrDefault(id) is { } emoji => Named(emoji.SpriteName, emoji.Name, "EMOJI", all.EmojiPackConfiguration.EmojiPackInfo.FirstOrDefault(pack => pack.emojis.Contains(id))?.purchaseInfo),
            _ => null,
        };
    }

    /// <summary>
    /// Builds the token from the display name: "Blue Sky" with "DICE" gives "BLUESKY_DICE".
    /// Renaming an item therefore changes its token.
    /// </summary>
    private static ItemInfo Named(string picture, string name, string kind, PurchaseInfo? price) => new(picture, $"{name.Replace(" ", "").ToUpperInvariant()}_{kind}", price ?? new());

    /// <summary>
    /// These items bring their own token, so only the ending is added. A configuration that isn't
    /// loaded gives null, like an unknown id.
    /// </summary>
    private static ItemInfo? Collectible(CollectibleConfiguration? things, string id, string ending) =>
        things?.AssetInfo.GetValueOrDefault(id) is { } thing ? new(thing.invImgDlc.bundleName, thing.nameTextToken + ending, things.Packs.Values.FirstOrDefault(pack => pack.assetId == id)?.purchaseInfo ?? new()) : null;
}
