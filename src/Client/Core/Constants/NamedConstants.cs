/*
 * Groups small sets of constants by the feature or unit they belong to, so that callers name a
 * value instead of repeating it. The time classes hold the same spans in seconds and in
 * milliseconds, and the class name is the only sign of the unit. Their types grow with the values,
 * from uint to ulong, which matters in arithmetic.
 */
namespace Duzu;

/// <summary>The experiment that a rule waits for.</summary>
public static class GAME_RULE_ELIGIBILTY
{
    /// <summary>
    /// A rule without an entry has no experiment named here, and the indexer throws for it; ask
    /// with TryGetValue.
    /// </summary>
    public static readonly IReadOnlyDictionary<RuleType, string> experimentName = new Dictionary<RuleType, string>
    {
        [RuleType.BOLT] = ExperimentNames.BOLT_MODE_SWITCH,
        [RuleType.DASH_DEATH] = ExperimentNames.DASH_MODE_SWITCH,
    };
}

/// <summary>Views of the power-play button.</summary>
public static class VIEW_HELPER_CONSTANTS
{
    public const string LOBBYREDDOT = "lobbyreddot";
    public const string GAMEREDDOT = "gamereddot";
    public const string POPUP = "popup";
    public const string NUDGE_UNCOLLECTED = "nudge_uncollected";
    public const string NUDGE_COLLECTED = "nudge_collected";
}

/// <summary>By these the action queue finds each scene's holder.</summary>
public static class GAME_OBJECT_TAGS
{
    public const string LobbyComponentHolder = "lobbyComponentHolder";
    public const string LoadingComponentHolder = "loadingComponentHolder";
    public const string ComponentHolder = "componentHolder";
}

public static class UserRefresh
{
    public const string FRAGMENT_ON_STORE_CONFIG = "1";
}

public static class VantorRewards
{
    public const string TYPE_STR = "vantor";
    /// <summary>
    /// The same text as REWARD_TYPE.ALBUM_CARD; changing one alone would separate them.
    /// </summary>
    public const string AlbumCardPack = "albumCardPack";
}

public static class DelayConstants
{
    public const float TOOL_TIP_VISIBLE_DURATION = 2;
    public const float FTUE_NEXT_AUTO_STEP_DELAY = TIME_IN_MILLISECONDS.SECOND;
    public const float PIGGY_FULL_REWARDS_HUB_FOCUS_DURATION = 3;
}

public static class DATE_TIME_VALUES
{
    /// <summary>Of a rule that is always open.</summary>
    public static readonly IReadOnlyList<DateTime> BASE_RULES_TIME_WINDOW = [DateTime.MinValue, DateTime.MaxValue];
}

public static class TIME_IN_SECONDS
{
    /// <summary>
    /// Unsigned: taking a larger uint from one of these at run time wraps round to a huge number in
    /// unchecked code, instead of going below zero.
    /// </summary>
    public const uint MINUTE = 60, HOUR = 3600, DAY = 86400, WEEK = 604800;
    /// <summary>30 days.</summary>
    public const uint MONTH = 2592000;
}

public static class TIME_IN_MILLISECONDS
{
    /// <summary>
    /// A uint ends at 4294967295. WEEK times 7 is 4233600000 and still fits; times 8 it is
    /// 4838400000 and doesn't, so widen to long or ulong before multiplying.
    /// </summary>
    public const uint SECOND = 1000, MINUTE = 60000, HOUR = 3600000, DAY = 86400000, TWO_DAY = 172800000, WEEK = 604800000;
    /// <summary>30 days; more than a signed int holds.</summary>
    public const uint MONTH = 2592000000;
    /// <summary>365 days.</summary>
    public const ulong YEAR = 31536000000;
}
