namespace Duzu;

/// <summary>The keys that need more than their name to be read.</summary>
public sealed partial class UserGetResponseData
{
    private static readonly KeyReaders<UserGetResponseData> keys_ = new()
    {
        { "chips_free", (u, n) => u.chips_free = Amount(n) },
        { "gems", (u, n) => u.gems = Amount(n) },
        { "xp", (u, n) => u.xp = Amount(n) },
        { "starterQuest", (u, n) => u.StarterQuest = StarterQuestStatus.Deserialize(n) },
        { "duzuBets", (u, n) => u.duzuBets = ReadBets(n["newBets"]) },
        { "leagueDefs", (u, n) => u.ldefs = [.. n.Select(LeagueDef.FromLogin)] },
        { "leagueHistoryStats", (u, n) => u.historyStats_ = LeagueHistoryStats.From(n) },
        { "experiments", (u, n) => u.experiments = Maps.Ints(n) },
        { "ruleUI", (u, n) => u.ruleUI = Maps.ByEnum<RuleType, RuleUIConfig>(n, RuleUIConfig.From) },
        { "notificationPermissionGap", (u, n) => u.notificationPermissionGap = n.Entries.Where(e => int.TryParse(e.Key, out _)).ToDictionary(e => int.Parse(e.Key), e => e.Value.Int) },
        { "storeItemsConfig", (u, n) => (u.NewStoreConfigVersion, u.NewStoreConfig) = Versioned(n, "version") },
        { "leaderboardConfig", (u, n) => (u.LeaderboardConfigVersion, u.LeaderboardConfigs) = Versioned(n, "version") },
        { "questConfig", (u, n) => (u.QuestConfigVersion, u.QuestConfig) = VersionedObject(n, "tolviVersion") },
        { "achievementConfig", (u, n) => (u.AchievementConfigVersion, u.AchievementConfig) = VersionedObject(n, "version") },
        { "achievementData", (u, n) => u.AchievementData = u.achievementId.Length > 0 ? new(n, u.achievementId) : null },
        { "dailyChallengeData", (u, n) => u.dailyChallengeData = n.IsObject ? DailyChallengeData.DeserializeNewEntries(n) : null },
        { "starterPack", ReadStarterPack },
        { "storeTagsV2", (u, n) => (u.storeTagConfigVersion, u.storeTagConfig) = (n["version"].Text, n) },
        { "eventData", (u, n) => u.EventsData = DuzuEvent.Map(n) },
        { "questSkipObj", (u, n) => u.SkipConfig = Maps.Of(n, skips => new DuzuSkipConfig(skips)) },
        { "newQuestRewards", (u, n) => u.EventReward = EventRewardData.Map(n) },
        { "sn_friend_list", (u, n) => u.sn_friend_list = [.. n.IsArray ? n.Texts() : []] },
        { "sn_friend_list_obj", ReadSocialFriends },
        { "in_app_friend_list", (u, n) => u.in_app_friend_list = [.. n.IsArray ? n.Texts() : []] },
        { "gameServerMapping", (u, n) => u.gameServerMapping = GameServerMappingInfo.List(n) },
        { "games_played_per_mode", (u, n) => u.games_played_per_mode = Maps.ByEnum<RuleType, Dictionary<GameType, long>>(n, Counts) },
        { "gamesWonPerMode", (u, n) => u.gameWinsPerMode = Counts(n) },
        { "cashOnAdsSurfacing", ReadCashOnAds },
        { "firstGameData", (u, n) => u.FirstGameData = n },
        { "firstGameDataV2", (u, n) => u.FirstGameDataV2 = n },
        { "referralMeta", (u, n) => u.referralRewardMap = ReferralRewards.Read(n["referralRewardMap"]) },
        { "assetUpgradeConfig", (u, n) => u.assetUpgradeConfig = n },
        { "piggy_wallet_config", (u, n) => (u.PiggyConfig, u.piggy_wallet_config) = (n, [.. n.Select(Records.Read<PiggyWalletConfig>)]) },
        { "piggy_wallet_config_version", (u, n) => u.PiggyConfigVersion = n.Text },
        { "isZuzaredEligible", (u, n) => u.isClientIsZuzaredEligible = n.Bool },
        { "days_since_account_create", (u, n) => u.daysSinceAccountCreated = n.Int },
        { "last_login_at", (u, n) => u.lastLoginTimestamp = n.Long },
        { "chest_config_version", (u, n) => u.ChestConfigVersion = n.Text },
        { "chest_config", (u, n) => u.ChestConfig = n },
        { "noAdsVersion", (u, n) => u.NoAdsConfigVersion = n.Text },
        { "noAdsConfig", (u, n) => u.NoAdsConfig = n },
        // As JSON: a text keeps its quotation marks.
        { "rentConfigVersion", (u, n) => u.RentItemConfigVersion = n.ToString() },
        { "rentConfig", (u, n) => u.RentItemConfig = n },
        { "playPointsConfig", (u, n) => (u.PlayPointConfigVersion, u.playPointsData) = (n["version"].Text, n) },
        { "bundleConfig", (u, n) => (u.BundleConfigVersion, u.BundleData) = (n["bundleConfig"]["bundleConfigVersion"].Text, n) },
        { "dynamicLqPageConfig", (u, n) => (u.DynamicLqPageConfigJson, u.DynamicLqPageConfig) = (n, Records.Read<DynamicLqPageConfig>(n)) },
        { "linkConfig", (u, n) => u.LinkConfigJson = n },
        { "loginAccountConfig", (u, n) => u.LoginAccountConfig = Maps.Typed<LoginAccountConfig>(n) },
        { "luckySpinner", (u, n) => (u.LuckySpinnerConfigVersion, u.LuckySpinnerConfig) = (n["version"].Text, n["config"]) },
        { "voiceChatInfo", (u, n) => u.voiceChatInfo = new(n) },
        { "luckySpinnerUserData", (u, n) => u.LuckySpinnerUserData = new(n) },
        { "community_config_version", (u, n) => u.CommunityConfigVersion = n.Text },
        { "community_config", (u, n) => u.CommunityConfig = n },
        { "miniEventsData", (u, n) => u.miniEventsData = MiniEventsData.From(n) },
        { "miniEventsUncollectedRewards", (u, n) => u.miniEventsUncollectedRewards = MiniEventsUncollectedRewards.From(n) },
        { "tokkaraPassData", (u, n) => (u.tokkaraPassData = new()).Deserialize(n) },
        { "tokkaraPassUncollectedRewards", (u, n) => u.tokkaraPassUncollectedRewards = TokkaraPassReward.DeserializeBulk(n) },
        { "profileMeta", (u, n) => u.profileMeta = new(n) },
        { "inventoryPackOverride", (u, n) => u.InventoryPackOverrideMapping = Maps.Of(n, Maps.Texts) },
        { "rr_pop_cd", (u, n) => u.rerollPopupCooldown = n.Long },
        { "rrToggle", (u, n) => u.rerollToggleConfig = n },
        { "reconnectParams", (u, n) => (u.reconnectionParams = new()).Deserialise(n) },
        { "login_reward_granted", ReadLoginReward },
    };

    private static long? Amount(JSONNode node) => node.Kind == JSONKind.Number || long.TryParse(node.Text, out _) ? node.Long : null;

    /// <summary>A configuration counts only together with its version.</summary>
    private static (string, JSONNode) Versioned(JSONNode node, string version) =>
        node.Has(version) && node.Has("config") ? (node[version].Text, node["config"]) : ("", JSONNode.None);

    internal static (string, JSONNode) VersionedObject(JSONNode node, string version) =>
        node[version].Kind == JSONKind.Text && node["config"].IsObject ? (node[version].Text, node["config"]) : ("", JSONNode.None);

    private static Dictionary<GameType, long> Counts(JSONNode node) => Maps.ByEnum<GameType, long>(node, count => count.Long);

    private static void ReadStarterPack(UserGetResponseData user, JSONNode node)
    {
        if (node.Has("pkg_id")) user.starterPack = new(node);
        else Log.Write("starterPack invalid data " + node);
    }

    /// <summary>The map goes before the plain list: it also knows who is blocked.</summary>
    private static void ReadSocialFriends(UserGetResponseData user, JSONNode node)
    {
        if (!node.IsObject) return;
        user.sn_friend_list_obj = Maps.Of(node, entry => FriendMapEntry.Decode(entry.Text));
        user.sn_friend_list = [.. user.sn_friend_list_obj.Where(friend => !friend.Value.blocked).Select(friend => friend.Key)];
    }

    private static void ReadCashOnAds(UserGetResponseData user, JSONNode node)
    {
        if (!node.Has("cooldownInDays") || !node.Has("delayCloseButton")) return;
        user.cashOnAdsCooldown = node["cooldownInDays"].Float;
    }

    private static void ReadLoginReward(UserGetResponseData user, JSONNode node)
    {
        if (node.Kind != JSONKind.Bool) return;
        user.canShowLoginAdoptionIncentive = true;
    }
}
