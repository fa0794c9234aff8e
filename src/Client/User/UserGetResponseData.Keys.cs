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
        { "ageSignalData", (u, n) =>
            {
                u.ageSignalData = Maps.Typed<AgeSignalData>(n);
                UserGetResponse.LogKey("ageSignalData");
            }
        },
        { "experiments", (u, n) => u.experiments = Maps.Ints(n) },
        { "ruleUI", (u, n) => u.ruleUI = Maps.ByEnum<RuleType, RuleUIConfig>(n, RuleUIConfig.From) },
        { "notificationPermissionGap", (u, n) => u.notificationPermissionGap = n.Entries.Where(e => int.TryParse(e.Key, out _)).ToDictionary(e => int.Parse(e.Key), e => e.Value.Int) },
        { "amazonAds", (u, n) => u.amazonAdsConfig = Maps.Texts(n["android"]) },
        { "storeItemsConfig", (u, n) => (u.NewStoreConfigVersion, u.NewStoreConfig) = Versioned(n, "version") },
        { "leaderboardConfig", (u, n) => (u.LeaderboardConfigVersion, u.LeaderboardConfigs) = Versioned(n, "version") },
        { "questConfig", (u, n) => (u.QuestConfigVersion, u.QuestConfig) = VersionedObject(n, "tolviVersion") },
        { "achievementConfig", (u, n) => (u.AchievementConfigVersion, u.AchievementConfig) = VersionedObject(n, "version") },
        { "achievementData", (u, n) => u.AchievementData = u.achievementId.Length > 0 ? new(n, u.achievementId) : null },
        { "dailyChallengeData", (u, n) => u.dailyChallengeData = n.IsObject ? DailyChallengeData.DeserializeNewEntries(n) : null },
        { "starterPack", ReadStarterPack },
        { "ltvOffer", (u, n) => (u.LtvDiceConfig, u.LtvFrameConfig, u.FutureLtvDiceConfig, u.FutureLtvFrameConfig) =
            (Maps.Texts(n["ltvDicePack"]), Maps.Texts(n["ltvFramePack"]), Maps.Texts(n["futureLtvDicePack"]), Maps.Texts(n["futureLtvFramePack"])) },
        { "newltvOffer", (u, n) => u.NewLtvConfig = Maps.Typed<UserLTVConfig>(n)! },
        { "newltvAssetProgress", (u, n) => u.newltvAssetProgress = Maps.Typed<LTVProgressMeta>(n)! },
        { "storeDiscountConfig", (u, n) => u.storeDiscountConfig = new(n) },
        { "viewData", (u, n) => u.viewData = new(n) },
        { "storeTagsV2", (u, n) => (u.storeTagConfigVersion, u.storeTagConfig) = (n["version"].Text, n) },
        { "gameIap", (u, n) => u.gameIapPackages = new(n) },
        { "adAvatarTimer", (u, n) => u.ltvProfileAdTimer_ = Maps.Of(n, ms => DateTime.UnixEpoch.AddSeconds(ms.Long / 1000)) },
        { "storeItemViewMeta", (u, n) => u.itemPackViewMeta = Maps.Typed<Dictionary<string, Dictionary<string, ItemViewMeta>>>(n) },
        { "currentSaleItem", (u, n) => u.currentSaleMeta = Maps.Typed<CurrentSaleMeta>(n) },
        { "eventData", (u, n) => u.EventsData = DuzuEvent.Map(n) },
        { "questEventMeta", (u, n) => u.QuestEventMeta = QuestEventClientMeta.DeserializeMap(n) },
        { "questEarlyUnlock", (u, n) => u.QuestEarlyUnlockData = Maps.Typed<QuestEarlyUnlock>(n) },
        { "currentServerTime", (u, n) => u.CurrentServerTimeInUtc = DateTime.UnixEpoch.AddMilliseconds(n.Long) },
        { "questSkipObj", (u, n) => u.SkipConfig = Maps.Of(n, skips => new DuzuSkipConfig(skips)) },
        { "newQuestRewards", (u, n) => u.EventReward = EventRewardData.Map(n) },
        { "premiumRewards", (u, n) => u.EventPremiumReward = EventRewardData.PremiumMap(n) },
        { "eventPass", (u, n) => u.EventPassData = Maps.Typed<EventPassData>(n) },
        { "questEndResult", (u, n) => u.EventEndReward = Maps.Of(n, result => result.IsObject || result.IsArray ? result.ToString() : result.Text) },
        { "sn_friend_list", (u, n) => u.sn_friend_list = [.. n.IsArray ? n.Texts() : []] },
        { "sn_friend_list_obj", ReadSocialFriends },
        { "in_app_friend_list", (u, n) => u.in_app_friend_list = [.. n.IsArray ? n.Texts() : []] },
        { "in_app_friend_list_obj", (u, n) => u.in_app_friend_list_obj = Maps.Of(n, e => FriendMapEntry.Decode(e.Text)) },
        { "fallback_routers", (u, n) => u.fallback_routers = [.. n.IsArray ? n.Texts() : []] },
        { "gameServerMapping", (u, n) => u.gameServerMapping = GameServerMappingInfo.List(n) },
        { "games_played_per_mode", (u, n) => u.games_played_per_mode = Maps.ByEnum<RuleType, Dictionary<GameType, long>>(n, Counts) },
        { "gamesWonPerMode", (u, n) => u.gameWinsPerMode = Counts(n) },
        { "cashOnAdsSurfacing", ReadCashOnAds },
        { "firstGameData", (u, n) => u.FirstGameData = n },
        { "firstGameDataV2", (u, n) => u.FirstGameDataV2 = n },
        { "lobbyThemeConfig", (u, n) => u.LobbyTheme = n },
        { "referralMeta", (u, n) => u.referralRewardMap = ReferralRewards.Read(n["referralRewardMap"]) },
        { "inventoryAssetProgressLeft", (u, n) => u.inventoryProgressLeft = n },
        { "assetUpgradeConfig", (u, n) => (u.assetUpgradeConfig, u.maxLevelOrder, u.upgradeCostOrder) = (n, Maps.Texts(n["upgradeMaxLevelOrder"]), Maps.Texts(n["upgradeCostOrder"])) },
        { "ltvAssetProgressLeft", (u, n) => u.ltvProgressLeft = Maps.Ints(n) },
        { "reward_grant_data", (u, n) => u.rewardGrantMap = Maps.Ints(n) },
        { "timeLeftForStorePacks", (u, n) => u.StorePackExpiryTime = Maps.Of(n, left => left.Long + Utils.MillisecondsNow()) },
        { "piggy_wallet_config", (u, n) => (u.PiggyConfig, u.piggy_wallet_config) = (n, [.. n.Select(Records.Read<PiggyWalletConfig>)]) },
        { "piggy_wallet_config_version", (u, n) => u.PiggyConfigVersion = n.Text },
        { "isZuzaredEligible", (u, n) => u.isClientIsZuzaredEligible = n.Bool },
        { "adsShownCount", (u, n) => u.AdsShownCount = Maps.Ints(n) },
        { "maxAdsShowLimit", (u, n) => u.MaxAdsShowLimit = Maps.Ints(n) },
        { "days_since_account_create", (u, n) => u.daysSinceAccountCreated = n.Int },
        { "last_login_at", (u, n) => u.lastLoginTimestamp = n.Long },
        { "chest_config_version", (u, n) => u.ChestConfigVersion = n.Text },
        { "chest_config", (u, n) => u.ChestConfig = n },
        { "noAdsVersion", (u, n) => u.NoAdsConfigVersion = n.Text },
        { "noAdsConfig", (u, n) => u.NoAdsConfig = n },
        { "rentItemData", (u, n) => u.RentItemData = n },
        { "rentalableAssets", (u, n) => u.RentableData = n },
        // As JSON: a text keeps its quotation marks.
        { "rentConfigVersion", (u, n) => u.RentItemConfigVersion = n.ToString() },
        { "rentConfig", (u, n) => u.RentItemConfig = n },
        { "offerRoundingLogicConfigVersion", (u, n) => u.OfferRoundingLogicConfigVersion = n.Text },
        { "offerRoundingLogicConfig", (u, n) => u.OfferRoundingLogicConfig = n },
        { "playPointsConfig", (u, n) => (u.PlayPointConfigVersion, u.playPointsData) = (n["version"].Text, n) },
        { "bundleConfig", (u, n) => (u.BundleConfigVersion, u.BundleData) = (n["bundleConfig"]["bundleConfigVersion"].Text, n) },
        { "dynamicLqPageConfig", (u, n) => (u.DynamicLqPageConfigJson, u.DynamicLqPageConfig) = (n, Records.Read<DynamicLqPageConfig>(n)) },
        { "linkConfig", (u, n) => u.LinkConfigJson = n },
        { "loginAccountConfig", (u, n) => u.LoginAccountConfig = Maps.Typed<LoginAccountConfig>(n) },
        { "linkedProviders", (u, n) => u.linkedProviders = Providers(n) },
        { "rewardedProviders", (u, n) => u.rewardedProviders = Providers(n) },
        { "luckySpinner", (u, n) => (u.LuckySpinnerConfigVersion, u.LuckySpinnerConfig) = (n["version"].Text, n["config"]) },
        { "store_chest_meta", ReadStoreChests },
        { "fragment_on_store_meta", (u, n) => u.fragmentOnStoreConfig = n },
        { "snapPortData", (u, n) => u.SnapMigrationData = n },
        { "no_ads_data", (u, n) => u.NoAdsData = n },
        { "chestSlots", (u, n) => u.chestSlots = new(Maps.Of(n, chest => new Chest(chest))) },
        { "unlockChestQueueData", (u, n) => (u.unlockChestQueueData = new()).Deserialize(n) },
        { "emojiData", (u, n) => u.emojiData = n.Has("emojiDeck") ? EmojiData.From(n) : null },
        { "lapserNotifReward", (u, n) => u.LapserNotifReward = Maps.Typed<UserReward>(n) },
        { "voiceChatInfo", (u, n) => u.voiceChatInfo = new(n) },
        { "luckySpinnerUserData", (u, n) => u.LuckySpinnerUserData = new(n) },
        { "community_config_version", (u, n) => u.CommunityConfigVersion = n.Text },
        { "community_config", (u, n) => u.CommunityConfig = n },
        { "total_paid_amount", (u, n) => u.totalPaidAmountInUSD = n.Float },
        { "miniEventsData", (u, n) => u.miniEventsData = MiniEventsData.From(n) },
        { "miniEventsUncollectedRewards", (u, n) => u.miniEventsUncollectedRewards = MiniEventsUncollectedRewards.From(n) },
        { "tokkaraPassData", (u, n) => (u.tokkaraPassData = new()).Deserialize(n) },
        { "tokkaraPassUncollectedRewards", (u, n) => (u.tokkaraPassUncollectedRewards = new()).Deserialize(n) },
        { "profileMeta", (u, n) => u.profileMeta = new(n) },
        { "inventoryPackOverride", (u, n) => u.InventoryPackOverrideMapping = Maps.Of(n, Maps.Texts) },
        { "inventoryDefaultSelection", (u, n) => u.inventoryDefaultSelection = n.Int },
        { "rr_pop_cd", (u, n) => u.rerollPopupCooldown = n.Long },
        { "rrToggle", (u, n) => u.rerollToggleConfig = n },
        { "reconnectParams", (u, n) => (u.reconnectionParams = new()).Deserialise(n) },
        { "login_reward_granted", ReadLoginReward },
        { "frInbox", (u, n) => u.friendRequestInboxUI = n.Int },
        { "flimit", (u, n) => u.friendsLimit = n.Int },
        { "storePriorityOrder", (u, n) => u.storePriorityList = [.. n.Texts()] },
    };

    private static long? Amount(JSONNode node) => node.Kind == JSONKind.Number || long.TryParse(node.Text, out _) ? node.Long : null;

    /// <summary>A configuration counts only together with its version.</summary>
    private static (string, JSONNode) Versioned(JSONNode node, string version) =>
        node.Has(version) && node.Has("config") ? (node[version].Text, node["config"]) : ("", JSONNode.None);

    internal static (string, JSONNode) VersionedObject(JSONNode node, string version) =>
        node[version].Kind == JSONKind.Text && node["config"].IsObject ? (node[version].Text, node["config"]) : ("", JSONNode.None);

    private static Dictionary<GameType, long> Counts(JSONNode node) => Maps.ByEnum<GameType, long>(node, count => count.Long);
    private static string[] Providers(JSONNode node) => node.IsArray ? [.. node.Texts().Where(name => name.Length > 0)] : [];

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
        user.cashOnAdsCloseDelay = node["delayCloseButton"].Int;
    }

    private static void ReadLoginReward(UserGetResponseData user, JSONNode node)
    {
        if (node.Kind != JSONKind.Bool) return;
        user.loginRewardGranted = node.Bool;
        user.canShowLoginAdoptionIncentive = true;
    }

    private static void ReadStoreChests(UserGetResponseData user, JSONNode node)
    {
        user.StoreChestConfig = node["chestConfig"];
        user.StoreChestMetaString = Maps.Of(node["chestData"], chest =>
        {
            var meta = new Dictionary<string, long> { ["buyCountRemaining"] = chest["buyCountLeft"].Long };
            if (chest["timeLeft"].Exists) meta["timeLeft"] = chest["timeLeft"].Long;
            return meta;
        });
    }
}
