/*
 * Holds the kind strings that go with a bundle's name when it is requested, as AssetController
 * does with EVENT.
 */
namespace Duzu;

/// <summary>Kinds of content; part of a bundle's address.</summary>
public static class AssetBundleType
{
    public const string GENERIC = "generic", DICE = "dice", DICEOBJ = "diceObj", DICEINVENTORYIMG = "diceInventoryImg", FRAME = "frame", EMOJI = "emoji";
    /// <summary>The bundle of an emoji pack; <see cref="EMOJI_PACK"/> is the item.</summary>
    public const string EMOJIPACK = "emojipack";
    /// <summary>
    /// Differs from the value of EMOJIPACK only in its capital P, so comparisons must respect case.
    /// </summary>
    public const string EMOJI_PACK = "emojiPack";
    /// <summary>
    /// Names and values don't always match: EVENT is "events" and FAKENAMEINGOLD is
    /// "fakeNameInGoldConfig". Compare with the constant, not with a string guessed from its name.
    /// </summary>
    public const string EVENT = "events", GIFT = "gift", BOARD = "board", BOARDIMG = "boardInventoryImg", BOARDICON = "boardicon", MINIEVENT = "minievent",
        TOKKARAPASS = "tokkarapass", SPECIALOFFER = "specialoffer", THEMEBUNDLE = "themeBundle", FAKENAMEINGOLD = "fakeNameInGoldConfig",
        PAWN = "pawn", PAWNINVENTORYIMG = "pawnInventoryImg", TRAIL = "trail", TRAILINVENTORYIMG = "trailInventoryImg",
        COLLECTIONEVENT = "collectionevent", STARTERPACKBG = "starterPackBg", CO_OP_EVENT_BASE = "co_op_event_base", CO_OP_EVENT_THEME = "co_op_event_theme",
        RACE_EVENT_ASSET = "race_event_asset", MINI_GAME = "mini_game";
}
