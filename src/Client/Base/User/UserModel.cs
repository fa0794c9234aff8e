namespace Duzu;

/// <summary>
/// The signed-in player as the client knows them. The server owns these values; the client only repeats what it has been told.
/// Every login makes a new one: reach it through <see cref="UserController"/> and don't keep it.
/// </summary>
public sealed partial class UserModel
{
    private const int ReceiptLifetime = 480;

    // Public fields make up the stored form, under these names.
    public UserData userData_ = new();
    public UserStats stats_ = new();
    public string accessToken = "";
    public int downloadManagerLimit;
    public List<int> LobbyButtonOrder = [];
    public long LevelUpCoins;
    public List<string> CurrentLiveServerAddresses = [];
    public int LastServerConnectedIndex;

    private string receipt_ = "";
    private long receiptTimestamp_;
    private string country_ = "";

    // Who
    public string Pid => userData_.pid;
    public string Name => userData_.name;
    public void SetName(string name) => userData_.name = name;
    public string Snuid => userData_.snuid;
    public int Snid => userData_.snid;
    public int SnAvatarId => userData_.sn_avatar_id;
    public void SetSnAvatarId(int id) => userData_.sn_avatar_id = id;
    public string AccessToken => accessToken;
    public string Country => userData_.country;
    public void SetCountry(string country) => userData_.country = country;
    /// <summary>The two-letter code of the player's country, "IN", also where <see cref="Country"/> is a name, "India".</summary>
    public string CountryCode => userData_.countryCode.Length > 0 ? userData_.countryCode : userData_.country;
    public int Locale => userData_.locale;
    public string PromoCode => userData_.promo_code;
    public Friends MyFriends => userData_.friends;
    public bool IsDeleted => userData_.isDeleted;
    public bool DeleteAccountStarted { get => userData_.deleteAccountStarted; set => userData_.deleteAccountStarted = value; }
    public int DaysToDeleteAccount => userData_.daysToDeleteAccount;
    public int DaysSinceAccountCreated => userData_.daysSinceAccountCreated;
    /// <summary>Whether this is the first visit to the lobby today.</summary>
    public bool IsFirstLoginOfTheDay { get; set; }
    public long LastLoginTimestamp => userData_.lastLoginTimestamp;
    public long GetLoginCount() => userData_.loginCount;
    public bool IsOnlineLoggedIn { get; private set; }
    public void SetOnlineLogin(bool value) => IsOnlineLoggedIn = value;
    public bool IsChatBlocked() => userData_.chat_blocked;
    public long GetChatBlockedTill() => userData_.chat_blocked_till;
    public void BlockChat(long until) => (userData_.chat_blocked, userData_.chat_blocked_till) = (true, until);

    // What they own and have done
    public long Coins { get => userData_.currency.GetValueOrDefault(ItemTypes.Coins); set => userData_.currency[ItemTypes.Coins] = value; }
    public long Cash { get => userData_.currency.GetValueOrDefault(ItemTypes.Cash); set => userData_.currency[ItemTypes.Cash] = value; }
    public long Xp { get => userData_.xp; set => userData_.xp = value; }
    public int Level => PlayerLevelsConfig.Shipped.GetLevelForXp(Xp);
    public ProfileMeta ProfileMeta { get => userData_.profileMeta; set => userData_.profileMeta = value; }
    public JailingData JailingData { get => userData_.jailingData; set => userData_.jailingData = value; }
    public long TotalEarning { get => stats_.totalEarning; set => stats_.totalEarning = value; }
    public long GamesWon { get => stats_.gamesWon; set => stats_.gamesWon = value; }
    public long GamesPLayed { get => stats_.gamesPlayed; set => stats_.gamesPlayed = value; }
    public long GamesPlayedParcheesi { get => stats_.gamesPlayedParcheesi; set => stats_.gamesPlayedParcheesi = value; }
    public long PawnCaptured { get => stats_.pawnsCaptured; set => stats_.pawnsCaptured = value; }
    public Dictionary<GameType, long> GameWonPerMode => stats_.GameWinsPerMode;

    /// <summary>The server's word for a player's balances, needed to join a game. It goes stale after eight minutes.</summary>
    public string Receipt
    {
        get => Utils.SteadyNow() / 1000 - receiptTimestamp_ < ReceiptLifetime ? receipt_ : "";
        set
        {
            receipt_ = value;
            if (value.Length > 0) receiptTimestamp_ = Utils.SteadyNow() / 1000;
        }
    }

    /// <summary>The three-letter code of the country that the machine is set to.</summary>
    public static string GetLocale() => CountriesConfiguration.Shipped.GetCountryById(Utils.GetDeviceCountryCode()).id2;
    public string GetLocaleCurrencySymbol() => country_.Equals("in", StringComparison.OrdinalIgnoreCase) ? "₹" : "$";
    public bool ShowAds { get => userData_.showAds; set => userData_.showAds = value; }
    /// <summary>A sale of coins or cash, with the time of its end; null when there has been none.</summary>
    public EligibleOfferMeta? EligibleOfferMeta { get; private set; }
    /// <param name="meta">Null changes nothing.</param>
    public void SetEligibleFeatureOfferMeta(EligibleOfferMeta? meta)
    {
        if (meta == null) return;
        if (meta.offerEndTime > 0) meta.offerEndTime += Utils.MillisecondsNow();
        EligibleOfferMeta = meta;
    }

    public PromoData GetPopupData() => userData_.popupData;
    public void SetPopupData(PromoData data) => userData_.popupData = data;
    public List<string> GetPopupDataV2() => userData_.popupDataV2;
    public void SetPopupDataV2(List<string> data) => userData_.popupDataV2 = data;
    public int MaxPopUpPerLobbyVisit { get; set; }
    public bool RatingGiven { get => userData_.ratingGivenStatus; set => userData_.ratingGivenStatus = value; }
    /// <summary>What the player has paid in all, in dollars.</summary>
    public float TotalPaidAmount => userData_.totalPaidAmount;
    /// <summary>Whether the player has ever paid for something.</summary>
    public bool IsPayer { get; set; }

    // Piggy bank
    public long PiggyWallet => userData_.piggyWallet_;
    public void SetPiggyWallet(long wallet) => userData_.piggyWallet_ = wallet;

    // Cosmetics
    public bool IsDiceOwned(string id) => userData_.questAssetUsed.dice == id;
    public bool IsBoardEquipped(string id) => userData_.questAssetUsed.board == id;
    public bool IsFrameOwned(string id) => userData_.questAssetUsed.frame == id;
    public int ReRollUnlockLevel { get => userData_.reRollUnlockLevel; set => userData_.reRollUnlockLevel = value; }
    public int FtuePointerGamesPlayedThreshold => userData_.ftueGamesThreshold;
}
