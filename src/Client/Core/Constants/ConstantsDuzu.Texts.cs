/*
 * Holds the fixed texts that features share: message templates, tokens, asset names and
 * identifiers. Some go to players after formatting, others are compared or looked up and must keep
 * their exact spelling and case. Lists read by position must keep their order; PresetChatText
 * starts at index 0 with QUICK_MESSAGE_1, so a token's number is its index plus one.
 */
namespace Duzu;

public static partial class ConstantsDuzu
{
    public const string JOIN_THROUGH_CODE = "join_through_code";
    public const string JOIN_THROUGH_LINK = "join_via_link";

    /// <summary>Tokens of the ready-made chat messages.</summary>
    public static readonly IReadOnlyList<string> PresetChatText = [.. Enumerable.Range(1, 12).Select(i => $"QUICK_MESSAGE_{i}")];

    /// <summary>The animated emojis, by their number.</summary>
    public static readonly IReadOnlyList<string> EmojiText =
    [
        "Angrydata.asset", "Crying.asset", "Laughasset.asset", "teasing_SkeletonData.asset", "yawning_SkeletonData.asset", "eye_rolling_SkeletonData.asset",
        "nailBite.asset", "phew_SkeletonData.asset", "Thug_SkeletonData.asset", "laughing_short_SkeletonData.asset", "Cry_SkeletonData.asset", "Bangara.asset",
    ];

    /// <summary>Countries that hear the Middle-East music.</summary>
    public static readonly IReadOnlyList<string> ME_REGION_COUNTRIES = ["SA", "AE", "KW", "QA", "OM", "JO"];

    public const string ANALYTICS_EARN_VIRTUAL_CURRENCY = "earn_virtual_currency";
    public const string ANALYTICS_SPEND_VIRTUAL_CURRENCY = "spend_virtual_currency";

    // The invitation link follows the final blank.
    public const string SHARE_MATCH_VICTORY_TOURNAMENT_TEXT = "Hey!!! I just played a Tournament match in Tokkara! Come and join me at ";
    /// <summary>
    /// Needs three arguments, the third being the coins. SHARE_MATCH_TEXT has the same first two
    /// and no third.
    /// </summary>
    public const string SHARE_MATCH_VICTORY_TEXT = "Hey!!! I just won a match of {0} {1} in Tokkara and earned {2} Coins. Come and join me at ";
    public const string SHARE_MATCH_TEXT = "Hey!!! I just played a match of {0} {1} in Tokkara. Come and join me at ";
    /// <summary>
    /// Takes the league and then the rank; SHARE_LEAGUE_TEXT takes the league alone.
    /// </summary>
    public const string SHARE_LEAGUE_PROMOTION_TEXT = "I just got promoted to the {0} League in Tokkara by securing a rank of {1}. Celebrate with me at ";
    public const string SHARE_LEAGUE_TEXT = "I am playing in the {0} League in Tokkara. Come and play with me at ";

    public const string CHEST_FEATURE_ID_VICTORY = "victoryChest";
    public const string CHEST_FEATURE_ID_STORE = "storeChest";
    /// <summary>
    /// Spelled with a capital P, unlike REWARD_TYPE.TOKKARA_PASS, so an ordinal comparison of the
    /// two fails.
    /// </summary>
    public const string CHEST_FEATURE_ID_TOKKARAPASS = "tokkaraPass";
    public static readonly IReadOnlyList<string> SupportedRarity = ["common", "epic", "rare", "elite", "legendary"];

    public const string GUEST_LUCKY_KEY_PREFIX = "pid_";
    public const string LUCKY_VIRAL_ID = "4";
    /// <summary>
    /// The tokens are texts, not numbers, so they compare with "1" and not with 1. They leave out
    /// "4", which is the value of LUCKY_VIRAL_ID.
    /// </summary>
    public const string LUCKYCARD_VALID_TOKEN = "1";
    public const string LUCKYCARD_CLAIMED_TOKEN = "2";
    public const string LUCKYCARD_EXPIRED_TOKEN = "3";
    public const string LUCKYCARD_GUEST_TOKEN = "5";
    /// <summary>
    /// Eight ids in one text. Split it at the bars before looking for one: a plain search would
    /// also find "234", which is only part of an id.
    /// </summary>
    public const string LUCKYCARD_FTUE_IDS = "1234|2345|3456|4567|5678|1231|1232|1233";
}
