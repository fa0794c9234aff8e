/*
 * Names the kinds of reward and the events that a multiplier can raise, and maps short packet
 * codes to those events. The names are compared as text, so case and spelling count. A packet's
 * code leads through eventMapping to an event name, which AllSet can confirm as a known one. A new
 * event needs its constant, a place in All and a code in eventMapping; AllSet follows from All.
 */
namespace Duzu;

/// <summary>Kinds of reward, as the server spells them.</summary>
public static class REWARD_TYPE
{
    public const string COINS = "coins";
    public const string CASH = "cash";
    public const string GEMS = "gems";
    public const string XP = "xp";
    public const string VOICE_GAME = "voice_game";
    public const string VOICE_TIME = "voice_time";
    /// <summary>
    /// A text of its own, so a test for null or an empty string doesn't catch it.
    /// </summary>
    public const string NONE = "none";
    public const string CHEST = "chest";
    public const string FRAGMENTS = "fragments";
    public const string BOOSTER = "booster";
    public const string BUNDLE = "bundle";
    public const string NO_ADS_PACK = "noAdsPack";
    /// <summary>
    /// All lower case, whereas EventMultiplierEvents.GOLDPASS is "tokkaraPass"; the two don't match
    /// in an ordinal comparison.
    /// </summary>
    public const string TOKKARA_PASS = "tokkarapass";
    public const string TASK_PROGRESS = "task_progress";
    /// <summary>
    /// Distinct from RENT below: "rentedItems" and "rent" are separate kinds.
    /// </summary>
    public const string RENTED_ITEMS = "rentedItems";
    public const string RENT = "rent";
    public const string DICE = "dice";
    public const string PAWN = "pawn";
    public const string FRAME = "frame";
    public const string EMOJI = "emoji";
    public const string EMOJI_PACK = "emojiPack";
    public const string BOARD = "board";
    public const string VCR = "vcr_currency";
    public const string EVENT_PASS = "eventpass";
    /// <summary>
    /// The value names the pack, not a single card, and equals VantorRewards.AlbumCardPack.
    /// </summary>
    public const string ALBUM_CARD = "albumCardPack";
    public const string POWERUP = "powerup";
    public const string REROLL = "reroll";
}

/// <summary>Events whose points a multiplier can raise.</summary>
public static class EventMultiplierEvents
{
    public const string STREAK = "streakEvent";
    public const string MINIEVENT = "miniEvent";
    public const string PUZZLE = "puzzleMania";
    public const string GOLDPASS = "tokkaraPass";
    public const string COLLECTIONEVENT = "collectionEvent";
    public const string RANKINGPOINTS = "rankingPoints";

    public static readonly IReadOnlyList<string> All = [STREAK, MINIEVENT, PUZZLE, GOLDPASS, COLLECTIONEVENT, RANKINGPOINTS];
    /// <summary>
    /// Must stay below All. Static fields are set in the order they are written, so above it All
    /// would still be null and the HashSet constructor would throw. The set compares ordinally:
    /// "streakEvent" is in it, "StreakEvent" isn't.
    /// </summary>
    public static readonly IReadOnlySet<string> AllSet = new HashSet<string>(All);
}

/// <summary>
/// Turns a code into the event's full name: "SE" gives "streakEvent". The six codes cover the six
/// events of All.
/// </summary>
public static class EventMultiplierPacketClass
{
    /// <summary>Codes of the multiplier packets.</summary>
    public static readonly IReadOnlyDictionary<string, string> eventMapping = new Dictionary<string, string>
    {
        ["SE"] = EventMultiplierEvents.STREAK, ["ME"] = EventMultiplierEvents.MINIEVENT, ["PM"] = EventMultiplierEvents.PUZZLE,
        ["TP"] = EventMultiplierEvents.GOLDPASS, ["CE"] = EventMultiplierEvents.COLLECTIONEVENT, ["RP"] = EventMultiplierEvents.RANKINGPOINTS,
    };
}
