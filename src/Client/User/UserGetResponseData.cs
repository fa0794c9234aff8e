namespace Duzu;

/// <summary>
/// The player as a login answers them. Public fields are filled from the keys of the same name, the rest by the readers in
/// "UserGetResponseData.Keys.cs". What belongs to a feature that is not built yet stays the JSON it came as.
/// </summary>
public sealed partial class UserGetResponseData
{
    // Who
    public string pid = "", access_token = "", rcpt = "";
    public string sn_avatar_name = "", snuid = "", code_verifier = "", country = "", countryCode = "";
    public int sn_avatar_id, snid, level, locale;
    public bool ratingGivenStatus;
    public string promo_code = "", lucky_code = "";
    public ProfileMeta profileMeta = new();
    public JailingData jailingData = new();

    // What they own
    public long chips_paid;
    /// <summary>Null when the answer doesn't say.</summary>
    [NonSerialized] public long? chips_free, gems, xp;

    // The account
    public int daysToDeleteAccount, daysSinceAccountCreated;
    public bool deleteAccountStarted, forceVcrLaunch;
    public long lastLoginTimestamp, loginCount;
    /// <summary>Experiment and variant.</summary>
    public Dictionary<string, int> experiments = [];
    public Dictionary<int, int> notificationPermissionGap = [];
    public JSONNode tolvi_config_versions = JSONNode.None;
    public List<string> inbox_virals = [];

    internal static IEnumerable<string> ReadKeys => keys_.Keys;

    /// <summary>The record as it came, from which features read their own keys; none when this device made it.</summary>
    [NonSerialized] public JSONNode Node = JSONNode.None;

    public void Deserialize(JSONNode node)
    {
        Node = node;
        maxBetThreshold = node["maxBetThreshold"].Int;
        keys_.Read(this, node);
    }

    /// <summary>The offline login: what this device remembers, as if the server had said it.</summary>
    public void FillData(UserModel model)
    {
        var data = model.userData_;
        chest_name = data.chest_name;
        downloadManagerLimit = model.downloadManagerLimit;
        iosAttConfig = model.iosAttConfig;
        lucky_code = data.lucky_code;
        pawnsCaptured = model.PawnCaptured;
        foreach (var type in new[] { GameType.TYPE_1v1, GameType.TYPE_2v2, GameType.TYPE_4p, GameType.TYPE_PRIVATE }) gameWinsPerMode[type] = 0;
        totalEarnings = model.TotalEarning;
        games_won = (int)Math.Min(model.GamesWon, int.MaxValue);
        experiments["aa"] = 1;
        promo_code = data.promo_code;
        games_played = data.games_played;
        sn_avatar_name = data.name;
        duzuBets = data.betConfigs_;
        pid = data.pid;
        chips_free = model.Coins;
        gems = model.Cash;
        (country, countryCode, snid, snuid) = (data.country, data.countryCode, data.snid, data.snuid);
        xp = data.xp;
        (profileMeta, sn_avatar_id, code_verifier, level) = (data.profileMeta, data.sn_avatar_id, data.code_verifier, data.level);
        ratingGivenStatus = data.ratingGivenStatus;
        locale = (int)DuzuCache.Language;
        access_token = model.accessToken.Length > 0 ? model.accessToken : DuzuCache.AccessToken;
    }
}
