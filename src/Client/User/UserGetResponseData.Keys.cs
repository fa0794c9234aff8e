/*
 * Table-driven half of reading a login answer: each entry pairs a key with a small function that
 * converts the node and stores it in a member, often of another name. Deserialize hands the table
 * the object and the whole answer, and ReadKeys lists the names it covers.
 */
namespace Duzu;

/// <summary>The keys that need more than their name to be read.</summary>
public sealed partial class UserGetResponseData
{
    /// <summary>
    /// To support another key, add an entry here. In notificationPermissionGap, entries whose key
    /// is no whole number are dropped before int.Parse sees them: "3" is kept, "abc" is skipped.
    /// </summary>
    private static readonly KeyReaders<UserGetResponseData> keys_ = new()
    {
        { "chips_free", (u, n) => u.chips_free = Amount(n) },
        { "gems", (u, n) => u.gems = Amount(n) },
        { "xp", (u, n) => u.xp = Amount(n) },
        { "duzuBets", (u, n) => u.duzuBets = ReadBets(n["newBets"]) },
        { "experiments", (u, n) => u.experiments = Maps.Ints(n) },
        { "ruleUI", (u, n) => u.ruleUI = Maps.ByEnum<RuleType, RuleUIConfig>(n, RuleUIConfig.From) },
        { "notificationPermissionGap", (u, n) => u.notificationPermissionGap = n.Entries.Where(e => int.TryParse(e.Key, out _)).ToDictionary(e => int.Parse(e.Key), e => e.Value.Int) },
        { "gameServerMapping", (u, n) => u.gameServerMapping = GameServerMappingInfo.List(n) },
        { "games_played_per_mode", (u, n) => u.games_played_per_mode = Maps.ByEnum<RuleType, Dictionary<GameType, long>>(n, Counts) },
        { "gamesWonPerMode", (u, n) => u.gameWinsPerMode = Counts(n) },
        { "firstGameData", (u, n) => u.FirstGameData = n },
        { "firstGameDataV2", (u, n) => u.FirstGameDataV2 = n },
        { "piggy_wallet_config", (u, n) => u.piggy_wallet_config = [.. n.Select(Records.Read<PiggyWalletConfig>)] },
        { "days_since_account_create", (u, n) => u.daysSinceAccountCreated = n.Int },
        { "last_login_at", (u, n) => u.lastLoginTimestamp = n.Long },
        { "profileMeta", (u, n) => u.profileMeta = new(n) },
        { "inventoryPackOverride", (u, n) => u.InventoryPackOverrideMapping = Maps.Of(n, Maps.Texts) },
        { "reconnectParams", (u, n) => (u.reconnectionParams = new()).Deserialise(n) },
    };

    /// <summary>
    /// Null keeps an unreadable amount apart from a real balance of 0: the text "250" passes the
    /// parse, "abc" gives null.
    /// </summary>
    private static long? Amount(JSONNode node) => node.Kind == JSONKind.Number || long.TryParse(node.Text, out _) ? node.Long : null;

    /// <summary>
    /// Serves gamesWonPerMode directly, and games_played_per_mode as the reader of each rule's
    /// inner map.
    /// </summary>
    private static Dictionary<GameType, long> Counts(JSONNode node) => Maps.ByEnum<GameType, long>(node, count => count.Long);
}
