namespace Duzu;

/// <summary>The answer to a login: the player, and what else a client has to know at its start.</summary>
public sealed class UserGetResponse : SharedAnswer
{
    public UserGetResponseData user = new();
    public bool chat_enabled, chat_blocked;
    /// <summary>Until when the player can't chat, in milliseconds since 1970.</summary>
    public long chat_blocked_till;
    /// <summary>Where the login came from.</summary>
    public string country = "";
    /// <summary>Whether the account is deleted: nothing else counts then.</summary>
    public bool isDeleted;
    public bool forceVcrLaunch;
    /// <summary>A table the player was invited to, and one whose game they left.</summary>
    [Key("roomInfo")] public UserGetRoomInfo? RoomInfo;
    [Key("oldRoomInfo")] public UserGetRoomInfo? OldRoomInfo;
    /// <summary>Whether the answer was made on this device, from what it remembers.</summary>
    [NonSerialized] public bool OfflineUser;

    public override void Deserialize(JSONNode node)
    {
        base.Deserialize(node);
        user.Deserialize(node["user"]);
    }
}

/// <summary>Why the server refuses a player: it doesn't know them, or has signed out their device.</summary>
public static class Refusals
{
    public const string UnknownPlayer = "No such user exists with pid", SignedOut = "This device has been signed out";
}

/// <summary>The kind of account behind a player.</summary>
public static class SNUID
{
    public const int GUEST = 0;
    public const int FACEBOOK = 1;
}

/// <summary>The player. What belongs to one feature is its <see cref="SharedAnswer.Part"/>.</summary>
public sealed class UserGetResponseData : SharedAnswer
{
    // Who
    public string pid = "", access_token = "", rcpt = "";
    public bool isNew;
    public string sn_avatar_name = "", snuid = "", code_verifier = "", country = "", countryCode = "";
    public int sn_avatar_id, snid, level, locale;
    public bool ratingGivenStatus;
    public string promo_code = "", lucky_code = "";
    public ProfileMeta profileMeta = new();
    public JailingData jailingData = new();

    // What they own; null when the answer doesn't say
    public long? chips_free, gems, xp;
    public long chips_paid;

    // The account
    /// <summary>When the account was created, in seconds since 1970.</summary>
    public string created_at = "";
    public bool isAPayer, deleteAccountStarted, forceVcrLaunch;
    /// <summary>Whether the social network no longer tells who the player's friends are, as its token has expired.</summary>
    [Key("fb_access_token_expired")] public bool isFbAccessTokenExpired;
    public int daysToDeleteAccount;
    [Key("days_since_account_create")] public int daysSinceAccountCreated;
    /// <summary>When the player logged in last, in seconds since 1970.</summary>
    [Key("last_login_at")] public long lastLoginTimestamp;
    /// <summary>The server's time, in milliseconds since 1970.</summary>
    public long currentServerTime;
    public long loginCount;
    public float total_paid_amount;
    /// <summary>The player's variants of experiments, by the experiment's name.</summary>
    public Dictionary<string, int> experiments = [];
    public Dictionary<int, int> notificationPermissionGap = [];
    public ProfilePicInvalidateData? profilePicInvalidate;
    public JSONNode tolvi_config_versions = JSONNode.None;

    // Games
    public OfferedBets? duzuBets;
    public int maxBetThreshold, maxNBetSelectPerDay;
    public Dictionary<string, long> minBetMandateRakeConfig = [];
    public Dictionary<RuleType, RuleUIConfig> ruleUI = [];
    public bool additionalTiersExpOn;
    public int reRollUnlockLevel = 5;
    public int ftueGamesThreshold;
    [Key("firstGameData")] public FirstGameDataResponse? FirstGameData;
    [Key("firstGameDataV2")] public List<FirstGameDataResponse> FirstGameDataV2 = [];
    public long games_played, totalEarnings, pawnsCaptured;
    public int games_won;
    public Dictionary<RuleType, Dictionary<GameType, long>> games_played_per_mode = [];
    [Key("gamesWonPerMode")] public Dictionary<GameType, long> gameWinsPerMode = [];
    public string liveServerAddress = "", sslLiveServerAddress = "", newLibCheckAddress = "", fallbackGS = "";
    public List<GameServerMappingInfo> gameServerMapping = [];
    [Key("reconnectParams")] public ReconnectionUSControlledParams? reconnectionParams;
    /// <summary>The router's address: host and port.</summary>
    public string newDefaultRouter = "";
    public List<string> fallback_routers = [];

    // What the player's record on the device also keeps
    public bool showAds, blockOpenStats, blockCountStats, enableInGameDownload;
    public string pacWinnerName = "", chest_name = "";
    public PromoData? popupData;
    public List<string> popupDataV2 = [], inbox_virals = [];
    public int maxPopUpLobby = -1;
    public int piggy_wallet, downloadManagerLimit;
    /// <summary>The piggy banks of all levels; null when the device has them already. An empty list would take their place there.</summary>
    public List<PiggyWalletConfig>? piggy_wallet_config;
    public InventoryAssetUsed questAssetUsed = new();
    public List<int> lobbyBtnOrder = [];
    public long levelUpCoins;
}

/// <summary>A table, as a login names it.</summary>
public class UserGetRoomInfo
{
    private const int PrivateOfOldServers = 999;

    [Key("betAmount")] public long BetAmount;
    [Key("inviteLiveServerAddress")] public string LiveServerAddress = "";
    [Key("sslServerAddress")] public string SslLiveServerAddress = "";
    [Key("roomId")] public string RoomId = "";
    [Key("ruleType")] public RuleType RType;
    public int gameType;

    public GameType GType => gameType switch
    {
        PrivateOfOldServers => GameType.TYPE_PRIVATE,
        > (int)GameType.MAX => GameType.NONE,
        _ => (GameType)gameType,
    };
}

/// <summary>What a profile tells about somebody's games.</summary>
public sealed class ProfileMeta
{
    public int winStreak, maxWinStreak, gamesPlayed;
    public long gamesWon;

    public long GamesWon => gamesWon;
    /// <summary>The percentage of the player's games that were won.</summary>
    public string WinRate => gamesPlayed == 0 ? "0" : ((long)((float)gamesWon * 100 / gamesPlayed)).ToString(System.Globalization.CultureInfo.InvariantCulture);
}

/// <summary>The game that a new player starts with.</summary>
public sealed class FirstGameDataResponse
{
    [Key("gameRule")] public RuleType GameRule;
    [Key("gameType")] public GameType GameType;
    [Key("betAmount")] public long BetAmount;
}

/// <summary>Tells the device that the pictures of players that it has kept are outdated. Each version says so once.</summary>
public sealed class ProfilePicInvalidateData
{
    public bool isProfilePicInvalidate;
    public string version = "";
}

/// <summary>The cosmetic items in use, by id.</summary>
public sealed class InventoryAssetUsed
{
    public string dice = "", frame = "", board = "", pawn = "", trail = "";
}
