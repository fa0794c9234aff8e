namespace Duzu;

/// <summary>What the features around the game are told at login.</summary>
public sealed partial class UserGetResponseData
{
    // Ads
    public bool showAds, blockRewarded, blockInterstitial, blockBanner, blockOpenStats, blockCountStats;
    public int maxLimit, hasMaxLimit, ads_reward, chestAdsWatchedToday;
    public string apsBannerSlot = "", apsInterstitialSlot = "", apsRewardedSlot = "";
    public string alternativeAdsUrl = "", alternativeAdsCloseUrl = "", alternativeAdsBotCloseUrl = "", alternativeAdsBotCloseTimer = "", alternativeAdsBotUrl = "";
    public long cashOnAdsReward, ltvAdProfileGrantDuration;
    public float cashOnAdsCooldown;
    public int cashOnAdsCloseDelay;
    public Dictionary<string, int> AdsShownCount = [], MaxAdsShowLimit = [];
    public Dictionary<string, string> amazonAdsConfig = [];
    [NonSerialized] public Dictionary<string, DateTime> ltvProfileAdTimer_ = [];
    public JSONNode offerwallData = JSONNode.None, NoAdsData = JSONNode.None, adRevenueMeta = JSONNode.None;

    // Promotion and referral
    public string promoPopupVersion = "", pacWinnerName = "";
    public JSONNode promoPopupConfig = JSONNode.None, popupData = JSONNode.None, friendRefCodeData = JSONNode.None, referralMeta = JSONNode.None;
    public List<string> popupDataV2 = [];
    public int maxPopUpLobby = -1, xPromoCoolDown = -1;
    public bool xPromoEnabled;
    public UserPromoData promo_data = new();
    public Dictionary<PromotionType, int> promotionCountMap => new()
    {
        [PromotionType.FB] = promo_data.fb, [PromotionType.RateMe] = promo_data.rate_me,
        [PromotionType.WhatsApp] = promo_data.whatsapp, [PromotionType.WhatsAppAsFriend] = promo_data.whatsapp_as_friend,
    };
    public Dictionary<ReferralRewardType, long> referralRewardMap = [];
    public Dictionary<string, int> rewardGrantMap = [];
    public long refGrant, fbConnectRewardCoin;
    public JSONNode fbConnectReward = JSONNode.None, LapserNotifReward = JSONNode.None;

    // Economy around the game
    public JSONNode bMeta = JSONNode.None;
    public bool daily_bonus_granted;
    public long time_remaining_in_next_collect, dlb_off;
    public JSONNode luckyUserMeta = JSONNode.None;
    public List<int> luckyCards = [];
    public string chest_name = "";
    public int piggy_wallet, piggy_break_count, max_piggy_break_count, piggy_timer_level;
    public bool piggy_turned_on;
    public long piggy_reset_timer, piggy_time_full;
    public JSONNode PiggyConfig = JSONNode.None;
    public string PiggyConfigVersion = "";
    public long jackpot_default_betamount;
    public bool jackpotCashTurn;
    public string jackpotCashBetFormula = "";
    [NonSerialized] public JSONNode starterPack = JSONNode.None;
    public bool canShowStarterPackPopup;
    public long startPackTimeLeft;
    public JSONNode purchaseNotifyData = JSONNode.None;
    public IosAttConfig iosAttConfig = new();

    // Configurations, each with the version under which it is kept
    public string NewStoreConfigVersion = "", LeaderboardConfigVersion = "", QuestConfigVersion = "", AchievementConfigVersion = "", ChestConfigVersion = "",
        NoAdsConfigVersion = "", RentItemConfigVersion = "", VCRPacksConfigVersion = "", OfferRoundingLogicConfigVersion = "", PlayPointConfigVersion = "",
        BundleConfigVersion = "", LuckySpinnerConfigVersion = "", CommunityConfigVersion = "", storeTagConfigVersion = "";
    public JSONNode NewStoreConfig = JSONNode.None, LeaderboardConfigs = JSONNode.None, QuestConfig = JSONNode.None, AchievementConfig = JSONNode.None,
        ChestConfig = JSONNode.None, NoAdsConfig = JSONNode.None, RentItemConfig = JSONNode.None, VCRPacksConfig = JSONNode.None,
        OfferRoundingLogicConfig = JSONNode.None, playPointsData = JSONNode.None, BundleData = JSONNode.None, LuckySpinnerConfig = JSONNode.None,
        CommunityConfig = JSONNode.None, storeTagConfig = JSONNode.None;
    public JSONNode DynamicLqPageConfigJson = JSONNode.None, LinkConfigJson = JSONNode.None, LoginAccountConfig = JSONNode.None;

    // Events, quests, achievements
    public JSONNode StarterQuest = JSONNode.None, EventsData = JSONNode.None, QuestEventMeta = JSONNode.None, QuestEarlyUnlockData = JSONNode.None,
        SkipConfig = JSONNode.None, EventReward = JSONNode.None, EventPremiumReward = JSONNode.None, EventPassData = JSONNode.None;
    public Dictionary<string, string> EventEndReward = [];
    public int questUnlockLevel;
    public List<string> futureEventIds = [];
    public string unlockedForEventId = "";
    public long serverTimeForQuest, currentServerTime, buffertime;
    [NonSerialized] public JSONNode AchievementData = JSONNode.None;
    public string achievementId = "";
    public bool wasAssignedAchievement;
    public float[] achievementNotifValues = [];
    [NonSerialized] public JSONNode dailyChallengeData = JSONNode.None, miniEventsData = JSONNode.None;
    public JSONNode miniEventsUncollectedRewards = JSONNode.None, tokkaraPassData = JSONNode.None, tokkaraPassUncollectedRewards = JSONNode.None,
        LuckySpinnerUserData = JSONNode.None;
    public bool isLuckySpinnerAvailable;

    // Inventory
    public JSONNode inventoryOrdering = JSONNode.None, ltvAssetUsed = JSONNode.None, NewLtvConfig = JSONNode.None,
        questInventory = JSONNode.None, ltvRent = JSONNode.None, inventoryProgressLeft = JSONNode.None, newltvAssetProgress = JSONNode.None,
        assetUpgradeConfig = JSONNode.None, fragmentAssetProgress = JSONNode.None, RentItemData = JSONNode.None, RentableData = JSONNode.None;
    public InventoryAssetUsed questAssetUsed = new();
    public Dictionary<string, int> ltvProgressLeft = [];
    public Dictionary<string, string> LtvDiceConfig = [], LtvFrameConfig = [], FutureLtvDiceConfig = [], FutureLtvFrameConfig = [];
    public Dictionary<string, string> maxLevelOrder = [], upgradeCostOrder = [];
    public Dictionary<string, Dictionary<string, string>> InventoryPackOverrideMapping = [];
    public int inventoryDefaultSelection;
    public string emojiPopupArrangement = "";

    // Store and chests
    public List<string> storeItems = [], storePriorityList = [];
    public JSONNode storeDiscountConfig = JSONNode.None, viewData = JSONNode.None, gameIapPackages = JSONNode.None, itemPackViewMeta = JSONNode.None,
        currentSaleMeta = JSONNode.None, store_chest_meta = JSONNode.None, fragmentOnStoreConfig = JSONNode.None, unlockChestQueueData = JSONNode.None;
    /// <summary>When store packs run out, in milliseconds since 1970.</summary>
    [NonSerialized] public Dictionary<string, long> StorePackExpiryTime = [];
    public JSONNode StoreChestConfig = JSONNode.None;
    /// <summary>By chest: how many may still be bought, and for how long.</summary>
    public Dictionary<string, Dictionary<string, long>> StoreChestMetaString = [];
    public Dictionary<string, JSONNode> chestSlots = [];
    public bool chestFTUEEnabled;

    // Voice, emojis and the rest
    public JSONNode voiceChatInfo = JSONNode.None, emojiData = JSONNode.None, SnapMigrationData = JSONNode.None;
    public string vcrURLVersion = "";
    public int vcrNotifCoolDownTime, vcrGuestLevel, downloadManagerLimit;
    public List<int> lobbyBtnOrder = [];
    public bool enableInGameDownload, shouldEnableAppsFlyerEvent_v1;
}
