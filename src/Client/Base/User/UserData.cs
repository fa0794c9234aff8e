namespace Duzu;

/// <summary>
/// What the server keeps of a player. The public fields are stored on the device under their names;
/// those marked otherwise come with the next login.
/// </summary>
public sealed class UserData
{
    public string name = "";
    public string pid = "";
    public bool isDeleted;
    /// <summary>Balances by currency, "coins" and "cash".</summary>
    public StringLongDictionary currency = new() { [ItemTypes.Coins] = 0, [ItemTypes.Cash] = 0 };
    public long xp;
    [NonSerialized] public ProfileMeta profileMeta = new();
    public JailingData jailingData = new();
    public int snid;
    public string snuid = "";
    public int sn_avatar_id;
    public string code_verifier = "";
    public string country = "";
    public string countryCode = "";
    [NonSerialized] public Friends friends = new();
    public int level;
    /// <summary>Friends' keys for the lucky chest: sender, id, time, value and the sender's name, with bars between them.</summary>
    public List<string> inbox_virals = [];
    public string chest_name = "";
    public string promo_code = "";
    public string lucky_code = "";
    public long games_played;
    public PromoData popupData = new();
    public List<string> popupDataV2 = [];
    public bool ratingGivenStatus;
    public float totalPaidAmount;
    public bool chat_blocked;
    public long chat_blocked_till;
    public int locale;
    /// <summary>Bets by rule and game type, such as "1_3".</summary>
    public StringBetConfigDictionary betConfigs_ = [];
    public long piggyWallet_;
    public int piggyBreakCount_;
    public List<PiggyWalletConfig> piggyWalletConfig_ = [];
    [NonSerialized] public Dictionary<RuleType, Dictionary<GameType, long>> games_played_per_mode = [];
    public StringChestDictionary chestSlots = [];
    public InventoryAssetUsed questAssetUsed = new();
    [NonSerialized] public Dictionary<RuleType, RuleUIConfig> RuleUI = [];
    public bool showAds;
    public int daysSinceAccountCreated;
    public long lastLoginTimestamp;
    public int daysToDeleteAccount;
    public int maxBetThreshold;
    public int maxNBetSelectPerDay;
    public bool deleteAccountStarted;
    [NonSerialized] public Dictionary<string, long> MinBetMandateRakeConfig = [];
    public int reRollUnlockLevel;
    public int ftueGamesThreshold;
    public long loginCount;
}

public sealed class UserStats
{
    public long totalEarning, gamesWon, gamesPlayed, gamesPlayedParcheesi, pawnsCaptured;
    [NonSerialized] public Dictionary<GameType, long> GameWinsPerMode = [];
}
