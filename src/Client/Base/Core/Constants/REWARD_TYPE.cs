/*
 * Holds the exact strings for kinds of reward and for events with multipliers; changing one
 * changes what it matches.
 */
namespace Duzu;

/// <summary>Kinds of reward, as the server spells them.</summary>
public static class REWARD_TYPE
{
    public const string COINS = "coins";
    public const string CASH = "cash";
    public const string GEMS = "gems";
    public const string XP = "xp";
    public const string CHEST = "chest";
    public const string DICE = "dice";
    public const string ALBUM_CARD = "albumCardPack";
}

/// <summary>Events whose points a multiplier can raise.</summary>
public static class EventMultiplierEvents
{
    public const string STREAK = "streakEvent";
    public const string MINIEVENT = "miniEvent";
    public const string PUZZLE = "puzzleMania";
    /// <summary>
    /// The same text as ConstantsDuzu.CHEST_FEATURE_ID_PASS, but declared separately.
    /// </summary>
    public const string GOLDPASS = "tokkaraPass";
    public const string COLLECTIONEVENT = "collectionEvent";
    public const string RANKINGPOINTS = "rankingPoints";

    /// <summary>
    /// Listed by hand: a new constant above isn't included until it is added here too.
    /// </summary>
    public static readonly IReadOnlyList<string> All = [STREAK, MINIEVENT, GOLDPASS, PUZZLE, COLLECTIONEVENT, RANKINGPOINTS];
}
