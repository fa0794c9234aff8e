namespace Duzu;

/// <summary>Kinds of content; part of a bundle's address.</summary>
public static class AssetBundleType
{
    public const string GENERIC = "generic", DICE = "dice", DICEOBJ = "diceObj", DICEINVENTORYIMG = "diceInventoryImg", FRAME = "frame",
        EMOJI = "emoji", EMOJIPACK = "emojipack";
    public const string EVENT = "events", GIFT = "gift", BOARD = "board", BOARDIMG = "boardInventoryImg", BOARDICON = "boardicon", THEMEBUNDLE = "themeBundle",
        TOKKARAPASS = "tokkarapass", MINIEVENT = "minievent", COLLECTIONEVENT = "collectionevent", SPECIALOFFER = "specialoffer", PAWN = "pawn",
        PAWNINVENTORYIMG = "pawnInventoryImg", TRAIL = "trail", TRAILINVENTORYIMG = "trailInventoryImg";

    /// <summary>Whether bundles of this type have pictures of things that players can own.</summary>
    public static bool IsOfItem(string type) =>
        type is DICE or DICEINVENTORYIMG or FRAME or EMOJI or EMOJIPACK or GIFT or BOARD or BOARDIMG or BOARDICON or PAWN or PAWNINVENTORYIMG or TRAIL
            or TRAILINVENTORYIMG;
}
