namespace Duzu;

/// <summary>Linked accounts and the ways to sign in.</summary>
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
}
