namespace Duzu;

public static partial class DuzuCache
{
    /// <summary>Provider of the last account login.</summary>
    public static string LastLoginProvider { get => lastLoginProvider_.Value; set => lastLoginProvider_.Value = value; }
    private static readonly CacheValue<string> lastLoginProvider_ = Text("tw:t:lastLoginProvider");

    /// <summary>User id of the linked Apple account.</summary>
    public static string AppleLoginUserKey { get => appleLoginUserKey_.Value; set => appleLoginUserKey_.Value = value; }
    private static readonly CacheValue<string> appleLoginUserKey_ = Text("tw:t:appleAccountUserId");

    /// <summary>User id of the linked Google account.</summary>
    public static string GoogleLoginUserKey { get => googleLoginUserKey_.Value; set => googleLoginUserKey_.Value = value; }
    private static readonly CacheValue<string> googleLoginUserKey_ = Text("tw:t:googleAccountUserId");

    /// <summary>Player id authenticated through Apple.</summary>
    public static string AppleAuthenticatedPid { get => appleAuthenticatedPid_.Value; set => appleAuthenticatedPid_.Value = value; }
    private static readonly CacheValue<string> appleAuthenticatedPid_ = Text(CacheKeys.APPLE_AUTHENTICATED_PID);

    /// <summary>E-mail address of the linked Google account.</summary>
    public static string GoogleEmail { get => googleEmail_.Value; set => googleEmail_.Value = value; }
    private static readonly CacheValue<string> googleEmail_ = Text("tw:t:googleAccountEmail");

    /// <summary>State value of the browser sign-in with Google.</summary>
    public static string GoogleOAuthState { get => googleOAuthState_.Value; set => googleOAuthState_.Value = value; }
    private static readonly CacheValue<string> googleOAuthState_ = Text("tw:t:googleOAuthState");

    /// <summary>Code verifier of the browser sign-in with Google.</summary>
    public static string GoogleOAuthVerifier { get => googleOAuthVerifier_.Value; set => googleOAuthVerifier_.Value = value; }
    private static readonly CacheValue<string> googleOAuthVerifier_ = Secret("tw:t:googleOAuthVerifier");

    /// <summary>State value of the browser sign-in with Apple.</summary>
    public static string AppleOAuthState { get => appleOAuthState_.Value; set => appleOAuthState_.Value = value; }
    private static readonly CacheValue<string> appleOAuthState_ = Text("tw:t:appleOAuthState");

    /// <summary>Sign-in token from Apple.</summary>
    public static string AppleIdToken { get; set; } = "";

    /// <summary>Sign-in token from Google.</summary>
    public static string GoogleIdToken { get; set; } = "";

    /// <summary>Guest may log in automatically.</summary>
    public static bool IsGuestEligibleForAutoLogin { get => isGuestEligibleForAutoLogin_.Value; set => isGuestEligibleForAutoLogin_.Value = value; }
    private static readonly CacheValue<bool> isGuestEligibleForAutoLogin_ = Flag(PerPlayer(CacheKeys.IS_GUEST_ELIGIBLE_FOR_AUTO_LOGIN + "_"), when: When.Changed);

    /// <summary>Automatic guest login switched off.</summary>
    public static bool BlockAutoGuestLogin { get => blockAutoGuestLogin_.Value; set => blockAutoGuestLogin_.Value = value; }
    private static readonly CacheValue<bool> blockAutoGuestLogin_ = Flag(CacheKeys.BLOCK_AUTO_GUEST_LOGIN, when: When.Changed);

    /// <summary>Time text of the last invitable-friends fetch ("0" never).</summary>
    public static string LastInviteFriendFetch { get => lastInviteFriendFetch_.Value; set => lastInviteFriendFetch_.Value = value; }
    private static readonly CacheValue<string> lastInviteFriendFetch_ = Text("last_invite_friends_fetch", "0");

    /// <summary>Variant of the account-login experiment.</summary>
    public static int LoginAccountExperimentVariant { get => loginAccountExperimentVariant_.Value; set => loginAccountExperimentVariant_.Value = value; }
    private static readonly CacheValue<int> loginAccountExperimentVariant_ = Number("tw:t:LoginAccountExperimentVariant");

    /// <summary>Social-network identifier kind of the login.</summary>
    public static int Snid { get => snid_.Value; set => snid_.Value = value; }
    private static readonly CacheValue<int> snid_ = Number("tw:t:user_configuration_snid", when: When.Changed);

    /// <summary>Social-network user id.</summary>
    public static string Snuid { get => snuid_.Value; set => snuid_.Value = value; }
    private static readonly CacheValue<string> snuid_ = Text("tw:t:user_configuration_snuid", when: When.Changed);

    /// <summary>Session token from login.</summary>
    public static string AccessToken { get => accessToken_.Value; set => accessToken_.Value = value; }
    private static readonly CacheValue<string> accessToken_ = Secret(TokenKey, when: When.Changed);
    private const string TokenKey = "tw:t:user_access_token";

    /// <summary>There is a token, but the key to it is lost or damaged.</summary>
    public static bool IsAccountLocked => Secrets.Decrypt(Store.GetStringFromCache(TokenKey)) == null;

    /// <summary>Its token stays on the disk, for whoever finds the key.</summary>
    public static void LeaveLockedAccount() => accessToken_.Clear();

    /// <summary>True until a caller clears it.</summary>
    public static bool FirstLaunch { get; set; } = true;

    /// <summary>True until the first launch after installation has been handled.</summary>
    public static bool IsAppFirstLaunchAfterInstall { get => isAppFirstLaunchAfterInstall_.Value; set => isAppFirstLaunchAfterInstall_.Value = value; }
    private static readonly CacheValue<bool> isAppFirstLaunchAfterInstall_ = Flag("duzu:isAppFirstLaunchAfterInstall", true);

    /// <summary>The first game scene has been loaded once.</summary>
    public static bool FirstGameLoadDone { get => firstGameLoadDone_.Value; set => firstGameLoadDone_.Value = value; }
    private static readonly CacheValue<bool> firstGameLoadDone_ = Flag("tw:t:firstGameLoadDone");

    /// <summary>The player has started at least one game.</summary>
    public static bool HasStartedAnyGame { get => hasStartedAnyGame_.Value; set => hasStartedAnyGame_.Value = value; }
    private static readonly CacheValue<bool> hasStartedAnyGame_ = Flag("tw:t:has_started_any_game");

    /// <summary>Push-messaging token.</summary>
    public static string PushToken { get => pushToken_.Value; set => pushToken_.Value = value; }
    private static readonly CacheValue<string> pushToken_ = Text("tw:t:user_push_token", when: When.Changed);

    /// <summary>The attribution service's conversion data.</summary>
    public static string AttributionConversionData { get => attributionConversionData_.Value; set => attributionConversionData_.Value = value; }
    private static readonly CacheValue<string> attributionConversionData_ = Text(CacheKeys.ATTRIBUTION_CONVERSION_DATA);

    /// <summary>Somebody to congratulate on the loading screen.</summary>
    public static string PacWinnerName { get => pacWinnerName_.Value; set => pacWinnerName_.Value = value; }
    private static readonly CacheValue<string> pacWinnerName_ = Text("tw:t:pacWinnerName");

    /// <summary>Last local-notification information.</summary>
    public static string LnInfo { get => lnInfo_.Value; set => lnInfo_.Value = value; }
    private static readonly CacheValue<string> lnInfo_ = Text("tw:t:ln_info");
}
