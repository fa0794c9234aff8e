/*
 * Holds one player's identity, balances, statistics, store state and cosmetics. Most members are
 * thin windows onto userData_ and stats_, so a setter changes the shared record at once and the
 * other members see it. Some values are worked out on reading: the level from XP, and the receipt,
 * the starter pack timer and the custom picture expiries against the clock, so they can change
 * without any setter being called. An offline login is built from the same state, when
 * GenerateFakeUserResponse passes the model to FillData. The setters here don't call Flush, so a
 * change reaches the device's store only once something saves the model.
 */
namespace Duzu;

/// <summary>
/// The signed-in player as the client knows them. The server owns these values; the client only repeats what it has been told.
/// Every login makes a new one: reach it through <see cref="UserController"/> and don't keep it.
/// </summary>
public sealed partial class UserModel
{
    /// <summary>
    /// In seconds, the unit of Utils.SecondsNow, as Receipt compares it with the difference of two
    /// such readings.
    /// </summary>
    private const int ReceiptLifetime = 480;
    internal const string GameIap = "game_iap";

    // Public fields make up the stored form, under these names.
    public UserData userData_ = new();
    /// <summary>
    /// TotalEarning, GamesWon and PawnCaptured read from here, and FillData copies those three into
    /// an offline login.
    /// </summary>
    public UserStats stats_ = new();
    /// <summary>
    /// FillData prefers this token and falls back to the one in DuzuCache when it is empty.
    /// </summary>
    public string accessToken = "";
    public string firebaseDeviceToken = "";
    public int downloadManagerLimit;
    public IosAttConfig iosAttConfig = new();
    public bool isFbAccessTokenExpired;
    public StarterPack? starterPack;
    public bool canShowStarterPackPopup;
    public StoreDiscountConfig? storeDiscountConfig;
    public List<string> storePriorityList = [];
    public List<int> LobbyButtonOrder = [];
    public List<string> CurrentLiveServerAddresses = [];
    public int LastServerConnectedIndex;
    public bool lobbyThemeEnabled;
    public int FreePowerupCooldown;

    /// <summary>
    /// Read it through Receipt, which checks its age; the field itself keeps the text after it has
    /// gone stale.
    /// </summary>
    private string receipt_ = "";
    private long receiptTimestamp_;
    /// <summary>
    /// Separate from userData_.country, which SetCountry writes. The currency symbol depends on
    /// this one, and GenerateFakeUserResponse puts it over the country that FillData has copied.
    /// </summary>
    private string country_ = "";
    /// <summary>
    /// Start of the countdown in StarterPackTimer: with 600 seconds left at this moment, the timer
    /// gives 500 after 100 seconds and -100 after 700.
    /// </summary>
    private DateTime starterPackUserGetTime_;
    private TkPiggyContriMulResponse? tkPiggyContriMul_;
    private Dictionary<string, DateTime> ltvProfileAdTimer_ = [];

    // Who
    public string Pid => userData_.pid;
    public string Name => userData_.name;
    public void SetName(string name) => userData_.name = name;
    public string Snuid => userData_.snuid;
    public int Snid => userData_.snid;
    /// <summary>
    /// Snid 1 is a social network account and 0 a guest; for any other number both this and IsGuest
    /// are false.
    /// </summary>
    public bool IsFB() => Snid == SNUID.SOCIAL_NETWORK;
    public bool IsGuest() => Snid == SNUID.GUEST;
    public int SnAvatarId => userData_.sn_avatar_id;
    public void SetSnAvatarId(int id) => userData_.sn_avatar_id = id;
    public string AccessToken => accessToken;
    public string Country => userData_.country;
    public string CountryCode => userData_.countryCode;
    public void SetCountry(string country) => userData_.country = country;
    public void SetEmail(string mail) => userData_.email = mail;
    public int Locale => userData_.locale;
    public string code_verifier => userData_.code_verifier;
    public PVIDConfig PvidConfig => userData_.pvid_config;
    public string PromoCode => userData_.promo_code;
    public string GetLuckyRefCode() => userData_.lucky_code;
    public Friends MyFriends => userData_.friends;
    public List<string> InAppFriendsList => userData_.in_app_friend_list;
    public List<string> SnFriendsList => userData_.sn_friend_list;

    // The account
    public bool IsNew => userData_.isNew;
    public bool IsDeleted => userData_.isDeleted;
    public bool IsPayer => userData_.isAPayer;
    public string CreatedAt => userData_.created_at;
    public bool DeleteAccountStarted { get => userData_.deleteAccountStarted; set => userData_.deleteAccountStarted = value; }
    public int DaysToDeleteAccount => userData_.daysToDeleteAccount;
    public int DaysSinceAccountCreated => userData_.daysSinceAccountCreated;
    public long LastLoginTimestamp => userData_.lastLoginTimestamp;
    public long GetLoginCount() => userData_.loginCount;
    public bool IsOnlineLoggedIn { get; private set; }
    public void SetOnlineLogin(bool value) => IsOnlineLoggedIn = value;
    public bool IsFirstLoginOfTheDay { get; set; }
    public bool IsChatBlocked() => userData_.chat_blocked;
    public long GetChatBlockedTill() => userData_.chat_blocked_till;
    public bool RatingGiven { get => userData_.ratingGivenStatus; set => userData_.ratingGivenStatus = value; }
    public bool ShowFbPopup { get => userData_.showFbPopup; set => userData_.showFbPopup = value; }
    public Dictionary<int, int> NotificationPermissionGap => userData_.notificationPermissionGap;

    // What they own and have done
    public long Coins { get => userData_.currency.GetValueOrDefault(ItemTypes.Coins); set => userData_.currency[ItemTypes.Coins] = value; }
    /// <summary>
    /// Like Coins, reads 0 when the currency has no entry yet, and setting it adds the entry or
    /// overwrites it. No lower bound is enforced.
    /// </summary>
    public long Cash { get => userData_.currency.GetValueOrDefault(ItemTypes.Cash); set => userData_.currency[ItemTypes.Cash] = value; }
    public long Xp { get => userData_.xp; set => userData_.xp = value; }
    public void IncrementXp(long amount) => userData_.xp += amount;
    /// <summary>
    /// Worked out from Xp on each read, so IncrementXp is enough to raise it. It doesn't look at
    /// userData_.level, which is what FillData copies into an offline login.
    /// </summary>
    public int Level => PlayerLevelsConfig.Shipped.GetLevelForXp(Xp);
    /// <summary>
    /// Goes from Xp to a level and from that level back to its threshold, so the result changes
    /// only when Level does.
    /// </summary>
    public long GetMinXpForCurrentLevel() => PlayerLevelsConfig.Shipped.GetMinXpForLevel(Level);
    public ProfileMeta ProfileMeta { get => userData_.profileMeta; set => userData_.profileMeta = value; }
    public JailingData JailingData { get => userData_.jailingData; set => userData_.jailingData = value; }
    public long TotalEarning { get => stats_.totalEarning; set => stats_.totalEarning = value; }
    /// <summary>
    /// Held as a long; FillData caps it at int.MaxValue when it fills the games_won of an offline
    /// login.
    /// </summary>
    public long GamesWon { get => stats_.gamesWon; set => stats_.gamesWon = value; }
    public long GamesPLayed { get => stats_.gamesPlayed; set => stats_.gamesPlayed = value; }
    public long GamesPlayedParcheesi { get => stats_.gamesPlayedParcheesi; set => stats_.gamesPlayedParcheesi = value; }
    public long PawnCaptured { get => stats_.pawnsCaptured; set => stats_.pawnsCaptured = value; }
    public Dictionary<GameType, long> GameWonPerMode => stats_.GameWinsPerMode;
    public int MaxLimite => stats_.MaxLimit;

    /// <summary>The server's word for a player's balances, needed to join a game. It goes stale after eight minutes.</summary>
    public string Receipt
    {
        // A receipt set at second 1000 is returned up to second 1479; from 1480 on the difference
        // is no longer below 480 and the answer is empty. Callers must therefore be ready for an
        // empty text at any time.
        get => Utils.SecondsNow() - receiptTimestamp_ < ReceiptLifetime ? receipt_ : "";
        set
        {
            receipt_ = value;
            // Only a real receipt starts the clock anew. Clearing leaves the old time, which does
            // no harm because the text is then empty whatever its age.
            if (value.Length > 0) receiptTimestamp_ = Utils.SecondsNow();
        }
    }

    /// <summary>The three-letter code of the country that the machine is set to.</summary>
    public static string GetLocale() => CountriesConfiguration.Shipped.GetCountryById(Utils.GetDeviceCountryCode()).id2;
    /// <summary>
    /// Ignores case, so "in" and "IN" both give the rupee sign. Everything else gives the dollar,
    /// including a country_ that is still empty.
    /// </summary>
    public string GetLocaleCurrencySymbol() => country_.Equals("in", StringComparison.OrdinalIgnoreCase) ? "₹" : "$";

    // Ads and promotions
    public int InterstitialAdCount => userData_.interstitialAdsCount;
    public long AdsReward => userData_.adsReward;
    public bool ShowAds { get => userData_.showAds; set => userData_.showAds = value; }
    public bool ShouldEnableAppsFlyerEvent_v1 => userData_.shouldEnableAppsFlyerEvent_v1;
    public float TotalPaidAmount => userData_.totalPaidAmount;
    public PromoData GetPopupData() => userData_.popupData;
    /// <summary>
    /// Replaces the whole object, with no merging of old and new popup data.
    /// </summary>
    public void SetPopupData(PromoData data) => userData_.popupData = data;
    public List<string> GetPopupDataV2() => userData_.popupDataV2;
    public void SetPopupDataV2(List<string> data) => userData_.popupDataV2 = data;
    public EligibleOfferMeta? EligibleOfferMeta => userData_.EligibleOfferMetaData;
    public void SetEligibleFeatureOfferMeta(EligibleOfferMeta? meta) => userData_.EligibleOfferMetaData = meta;
    public int xPromoCoolDown { get => userData_.xPromoCoolDown; set => userData_.xPromoCoolDown = value; }
    public bool XPromoEnabled { get; set; }
    public int MaxPopUpPerLobbyVisit { get; set; }

    // Store
    public List<string> StoreShowItems { get => userData_.StoreItems; set => userData_.StoreItems = value; }
    public string NewStoreConfigVersion => userData_.NewStoreConfigVersion;
    public Dictionary<string, long> StorePackExpiryTime => userData_.storePackExpiryTime_;
    public List<string> GetStorePriorityList() => storePriorityList;
    public IapPackages? GetViewData() => userData_.viewData;
    public void SetViewData(IapPackages? data) => userData_.viewData = data;
    public IapPackages? GetGameIapPackages() => userData_.gameIapPackages;
    public void SetGameIapPackages(IapPackages? packages)
    {
        userData_.gameIapPackages = packages;
        // Comes after the assignment, so code that reads GetGameIapPackages during the fetch finds
        // the new packages. A null is passed on as well, and GameIap tells the controller which
        // set this is.
        ConfigurationController.Instance.FetchIAPPack(packages, GameIap);
    }
    public bool ShowStarterPack { get; set; }
    /// <summary>Seconds the starter pack is still offered; below 0 once it has run out.</summary>
    public long StarterPackTimer => userData_.StartPackTimeLeft - (long)(Clock.UtcNow - starterPackUserGetTime_).TotalSeconds;

    // Piggy bank
    public long PiggyWallet => userData_.piggyWallet_;
    public void SetPiggyWallet(long wallet) => userData_.piggyWallet_ = wallet;
    public int PiggyBreakCount => userData_.piggyBreakCount_;
    public void SetPiggyBreakCount(int count) => userData_.piggyBreakCount_ = count;
    /// <summary>
    /// Stays 2 unless code of this class sets another limit; callers outside can only read it.
    /// </summary>
    public int MaxPiggyBreakCount { get; private set; } = 2;
    public bool PiggyBankTurnedOn { get => userData_.piggyBankTurnedOn_; set => userData_.piggyBankTurnedOn_ = value; }
    public TkPiggyContriMulResponse TkPiggyContriMultipliers
    {
        // The defaults, 1.5 for normal and 3 for mandated, are created on the first read and kept,
        // so later reads return the same object until the setter replaces it.
        get => tkPiggyContriMul_ ??= new() { NormalTkPiggyContri = 1.5f, MandatedTkPiggyContri = 3 };
        set => tkPiggyContriMul_ = value;
    }

    // Cosmetics
    public bool IsDiceOwned(string id) => userData_.questAssetUsed.dice == id;
    /// <summary>
    /// Compares with the one board in use, so at most one id is true at a time. IsDiceOwned works
    /// the same way.
    /// </summary>
    public bool IsBoardEquipped(string id) => userData_.questAssetUsed.board == id;
    /// <summary>
    /// True for the frame in use; an id that isn't in use gives false, whatever else the player
    /// holds.
    /// </summary>
    public bool IsFrameOwned(string id) => userData_.questAssetUsed.frame == id;
    public bool IsEmojiOwned(string _) => false;
    public int InventoryDefaultFilter => userData_.inventoryDefaultFilter;
    public long LtvAdProfileGrantDuration { get; private set; }

    /// <summary>When the custom profile pictures earned by an ad run out, by avatar.</summary>
    public Dictionary<string, DateTime> GetCustomProfileTimer() => ltvProfileAdTimer_;
    /// <summary>
    /// A second call for the same avatar replaces its end time; the two periods aren't added up.
    /// </summary>
    public void SetCustomProfileTimer(string avatarId, DateTime time) => ltvProfileAdTimer_[avatarId] = time;
    /// <summary>
    /// An avatar without a timer counts as expired, and so does one whose end is exactly now. An
    /// entry that has run out stays in the map.
    /// </summary>
    public bool CheckCustomProfileTimerExpired(string avatarIdKey) => !ltvProfileAdTimer_.TryGetValue(avatarIdKey, out var end) || end <= Clock.UtcNow;

    // Power-ups and help
    public int PowerupHelpStart { get; private set; }
    public int PowerupHelpInterval { get; private set; }
    public bool eligibleForPowerupAdoption_ { get; set; }
    public bool IsFirstWeekFreePowerUp { get; set; }
    public int ReRollUnlockLevel { get => userData_.reRollUnlockLevel; set => userData_.reRollUnlockLevel = value; }
    public long RerollPopupCooldown => userData_.rerollPopupCooldown;
    public int FtuePointerGamesPlayedThreshold => userData_.ftueGamesThreshold;
    public string VoiceRoomURLVersion => userData_.voiceRoomURLVersion;
}
