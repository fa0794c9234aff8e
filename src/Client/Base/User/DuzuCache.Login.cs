namespace Duzu;

public static partial class DuzuCache
{
    /// <summary>Whether the player has signed out: then the game asks how to go on, instead of signing in a guest by itself.</summary>
    public static bool BlockAutoGuestLogin { get => blockAutoGuestLogin_.Value; set => blockAutoGuestLogin_.Value = value; }
    private static readonly CacheValue<bool> blockAutoGuestLogin_ = Flag(CacheKeys.BLOCK_AUTO_GUEST_LOGIN, when: When.Changed);

    /// <summary>When the invitable friends were last fetched, as text; "0" for never.</summary>
    public static string LastInviteFriendFetch { get => lastInviteFriendFetch_.Value; set => lastInviteFriendFetch_.Value = value; }
    private static readonly CacheValue<string> lastInviteFriendFetch_ = Text("last_invite_friends_fetch", "0");
    /// <summary>The player whose invitable friends were fetched last, by their id at the provider.</summary>
    public static string LastInviteFriendFetchPid { get => lastInviteFriendFetchPid_.Value; set => lastInviteFriendFetchPid_.Value = value; }
    private static readonly CacheValue<string> lastInviteFriendFetchPid_ = Text("tw:t:last_invite_friend_fetch_fb_pid");

    /// <summary>Where players can sign in, as the server last said, with commas between them.</summary>
    public static string LoginAccountProviderOrder { get => loginAccountProviderOrder_.Value; set => loginAccountProviderOrder_.Value = value; }
    private static readonly CacheValue<string> loginAccountProviderOrder_ = Text("tw:t:LoginAccountProviderOrder", when: When.Changed);

    /// <summary>What signing in at each provider would bring a player who isn't signed in: "coins 2500".</summary>
    public static Dictionary<string, string> LoginRewards { get => loginRewards_.Value ?? []; set => loginRewards_.Value = value; }
    private static readonly CacheValue<Dictionary<string, string>?> loginRewards_ = Record<Dictionary<string, string>>("tw:t:loginRewards");

    /// <summary>The provider of the account by which the player can be found again; empty for guests.</summary>
    public static string LastLoginProvider { get => lastLoginProvider_.Value; set => lastLoginProvider_.Value = value; }
    private static readonly CacheValue<string> lastLoginProvider_ = Text("tw:t:lastLoginProvider", when: When.Changed);

    /// <summary>The kind of account with which the player has signed in: one of <see cref="SNUID"/>.</summary>
    public static int Snid { get => snid_.Value; set => snid_.Value = value; }
    private static readonly CacheValue<int> snid_ = Number("tw:t:user_configuration_snid", when: When.Changed);

    /// <summary>The player's id at the provider of their account.</summary>
    public static string Snuid { get => snuid_.Value; set => snuid_.Value = value; }
    private static readonly CacheValue<string> snuid_ = Text("tw:t:user_configuration_snuid", when: When.Changed);

    /// <summary>Session token from login.</summary>
    public static string AccessToken { get => accessToken_.Value; set => accessToken_.Value = value; }
    private static readonly CacheValue<string> accessToken_ = Secret(TokenKey, when: When.Changed);
    private const string TokenKey = "tw:t:user_access_token";

    /// <summary>
    /// The other players of this device, by their tokens: servers at the present address didn't know them. The value is the player's id, "70415523"; one
    /// with an account elsewhere has its provider, too, "70415523 google".
    /// </summary>
    public static Dictionary<string, string> WaitingPlayers
    {
        get => waitingPlayers_.Value is { Length: > 0 } text ? Records.Read<Dictionary<string, string>>(text) : [];
        set => waitingPlayers_.Value = value.Count > 0 ? Records.Write(value) : "";
    }
    private static readonly CacheValue<string> waitingPlayers_ = Secret(WaitingKey, when: When.Changed);
    private const string WaitingKey = "tw:t:waitingPlayers";

    /// <summary>Whether there is a stored token that can't be decrypted, as its key is lost or damaged.</summary>
    public static bool IsAccountLocked => IsLocked(Store.GetStringFromCache(TokenKey).Length > 0 ? TokenKey : WaitingKey);
    private static bool IsLocked(string key) => Secrets.Decrypt(Store.GetStringFromCache(key)) == null;

    /// <summary>Leaves the account whose token can't be read. The token stays on the disk, for whoever finds the key.</summary>
    public static void LeaveLockedAccount()
    {
        accessToken_.Clear();
        if (IsLocked(WaitingKey)) waitingPlayers_.Clear();
    }

    /// <summary>Whether this is the first launch; true until a caller clears it.</summary>
    public static bool FirstLaunch { get; set; } = true;

    /// <summary>Whether the first launch after installation still has to be handled.</summary>
    public static bool IsAppFirstLaunchAfterInstall { get => isAppFirstLaunchAfterInstall_.Value; set => isAppFirstLaunchAfterInstall_.Value = value; }
    private static readonly CacheValue<bool> isAppFirstLaunchAfterInstall_ = Flag("duzu:isAppFirstLaunchAfterInstall", true);

    /// <summary>Whether the player has had their first game.</summary>
    public static bool FirstGameLoadDone { get => firstGameLoadDone_.Value; set => firstGameLoadDone_.Value = value; }
    private static readonly CacheValue<bool> firstGameLoadDone_ = Flag(PerPlayer("tw:t:firstGameLoadDone", wasShared: true));

    /// <summary>Whether the player has started at least one game.</summary>
    public static bool HasStartedAnyGame { get => hasStartedAnyGame_.Value; set => hasStartedAnyGame_.Value = value; }
    private static readonly CacheValue<bool> hasStartedAnyGame_ = Flag(PerPlayer("tw:t:has_started_any_game", wasShared: true));

    /// <summary>Push-messaging token.</summary>
    public static string PushToken { get => pushToken_.Value; set => pushToken_.Value = value; }
    private static readonly CacheValue<string> pushToken_ = Text("tw:t:user_push_token", when: When.Changed);

    /// <summary>The attribution service's conversion data.</summary>
    public static string AttributionConversionData { get => attributionConversionData_.Value; set => attributionConversionData_.Value = value; }
    private static readonly CacheValue<string> attributionConversionData_ = Text(CacheKeys.ATTRIBUTION_CONVERSION_DATA);

    /// <summary>How the player found the game: by themselves, or by a campaign.</summary>
    public static string UaType { get => uaType_.Value; set => uaType_.Value = value; }
    private static readonly CacheValue<string> uaType_ = Text(CacheKeys.UA_TYPE, "organic");

    /// <summary>The name of somebody to congratulate on the loading screen.</summary>
    public static string PacWinnerName { get => pacWinnerName_.Value; set => pacWinnerName_.Value = value; }
    private static readonly CacheValue<string> pacWinnerName_ = Text("tw:t:pacWinnerName");

    /// <summary>The ids of the scheduled notifications by their names, as JSON.</summary>
    public static string LnInfo { get => lnInfo_.Value; set => lnInfo_.Value = value; }
    private static readonly CacheValue<string> lnInfo_ = Text("tw:t:ln_info");
}
