namespace Duzu;

/// <summary>What the features around the game are told at login.</summary>
public sealed partial class UserGetResponseData
{
    // Ads
    public bool showAds, blockRewarded, blockInterstitial, blockBanner, blockOpenStats, blockCountStats;
    public int maxLimit, hasMaxLimit, ads_reward;
    public string apsBannerSlot = "", apsInterstitialSlot = "", apsRewardedSlot = "";
    public string alternativeAdsUrl = "", alternativeAdsCloseUrl = "", alternativeAdsBotCloseUrl = "", alternativeAdsBotCloseTimer = "", alternativeAdsBotUrl = "";
    public long cashOnAdsReward, ltvAdProfileGrantDuration;
    public float cashOnAdsCooldown;
    public RewardedVideoData offerwallData = new();
    public JSONNode adRevenueMeta = JSONNode.None;

    // Promotion and referral
    public string promoPopupVersion = "", pacWinnerName = "";
    public JSONNode promoPopupConfig = JSONNode.None, referralMeta = JSONNode.None;
    public PromoData popupData = new();
    public RefFriendData friendRefCodeData = new();
    public List<string> popupDataV2 = [];
    public int maxPopUpLobby = -1, xPromoCoolDown = -1;
    public bool xPromoEnabled;
    public UserPromoData promo_data = new();
    public Dictionary<ReferralRewardType, long> referralRewardMap = [];
    public long refGrant, fbConnectRewardCoin;
    public JSONNode fbConnectReward = JSONNode.None;

    // Economy around the game
    public DailyBonusMeta bMeta = new();
    public bool daily_bonus_granted;
    public long time_remaining_in_next_collect, dlb_off;
    public LuckyUserMeta luckyUserMeta = new();
    public List<int> luckyCards = [];
    public string chest_name = "";
    public int piggy_wallet, piggy_break_count, max_piggy_break_count, piggy_timer_level;
    public bool piggy_turned_on;
    public long piggy_reset_timer, piggy_time_full;
    [NonSerialized] public List<PiggyWalletConfig> piggy_wallet_config = [];
    public JSONNode PiggyConfig = JSONNode.None;
    public string PiggyConfigVersion = "";
    public long jackpot_default_betamount;
    public bool jackpotCashTurn;
    public string jackpotCashBetFormula = "";
    [NonSerialized] public StarterPack? starterPack;
    public bool canShowStarterPackPopup;
    public long startPackTimeLeft;
    public PurchaseMeta[] purchaseNotifyData = [];
    public IosAttConfig iosAttConfig = new();

    // Configurations, each with the version under which it is kept
    public string NewStoreConfigVersion = "", LeaderboardConfigVersion = "", QuestConfigVersion = "", AchievementConfigVersion = "", ChestConfigVersion = "",
        NoAdsConfigVersion = "", RentItemConfigVersion = "", VCRPacksConfigVersion = "", PlayPointConfigVersion = "",
        BundleConfigVersion = "", LuckySpinnerConfigVersion = "", CommunityConfigVersion = "", storeTagConfigVersion = "";
    public JSONNode NewStoreConfig = JSONNode.None, LeaderboardConfigs = JSONNode.None, QuestConfig = JSONNode.None, AchievementConfig = JSONNode.None,
        ChestConfig = JSONNode.None, NoAdsConfig = JSONNode.None, RentItemConfig = JSONNode.None, VCRPacksConfig = JSONNode.None, playPointsData = JSONNode.None, BundleData = JSONNode.None, LuckySpinnerConfig = JSONNode.None,
        CommunityConfig = JSONNode.None, storeTagConfig = JSONNode.None;
    public JSONNode DynamicLqPageConfigJson = JSONNode.None, LinkConfigJson = JSONNode.None;
    [NonSerialized] public DynamicLqPageConfig? DynamicLqPageConfig;
    [NonSerialized] public LoginAccountConfig? LoginAccountConfig;

    // Events, quests, achievements
    [NonSerialized] public StarterQuestStatus StarterQuest = new();
    [NonSerialized] public Dictionary<string, DuzuEvent> EventsData = [];
    [NonSerialized] public Dictionary<string, DuzuSkipConfig> SkipConfig = [];
    [NonSerialized] public Dictionary<string, EventRewardData> EventReward = [];
    public int questUnlockLevel;
    public List<string> futureEventIds = [];
    public string unlockedForEventId = "";
    public long serverTimeForQuest, currentServerTime, buffertime;
    [NonSerialized] public Achievement? AchievementData;
    public string achievementId = "";
    public bool wasAssignedAchievement;
    public float[] achievementNotifValues = [];
    [NonSerialized] public DailyChallengeData? dailyChallengeData;
    [NonSerialized] public MiniEventsData? miniEventsData;
    [NonSerialized] public MiniEventsUncollectedRewards? miniEventsUncollectedRewards;
    [NonSerialized] public TokkaraPassData? tokkaraPassData;
    [NonSerialized] public List<TokkaraPassReward> tokkaraPassUncollectedRewards = [];
    [NonSerialized] public LuckySpinnerUserData? LuckySpinnerUserData;
    public bool isLuckySpinnerAvailable;

    // Inventory
    public JSONNode questInventory = JSONNode.None,
        assetUpgradeConfig = JSONNode.None, fragmentAssetProgress = JSONNode.None;
    public InventoryAssetUsed questAssetUsed = new();
    public Dictionary<string, Dictionary<string, string>> InventoryPackOverrideMapping = [];

    // Store
    public List<string> storeItems = [];

    // Voice, emojis and the rest
    [NonSerialized] public VoiceChatInfo? voiceChatInfo;
    public string vcrURLVersion = "";
    public int vcrNotifCoolDownTime, vcrGuestLevel, downloadManagerLimit;
    public List<int> lobbyBtnOrder = [];
    public long levelUpCoins;
    public bool enableInGameDownload, shouldEnableAppsFlyerEvent_v1;
}
