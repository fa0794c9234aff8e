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

    /// <summary>Order of the login providers on the login screen.</summary>
    public static string LoginAccountProviderOrder { get => loginAccountProviderOrder_.Value; set => loginAccountProviderOrder_.Value = value; }
    private static readonly CacheValue<string> loginAccountProviderOrder_ = Text("tw:t:LoginAccountProviderOrder", when: When.Given);

    /// <summary>The account-login promotion is blocked by the primary provider.</summary>
    public static bool LoginAccountPromoBlockedByPrimaryProvider { get => loginAccountPromoBlockedByPrimaryProvider_.Value; set => loginAccountPromoBlockedByPrimaryProvider_.Value = value; }
    private static readonly CacheValue<bool> loginAccountPromoBlockedByPrimaryProvider_ = Flag(PerPlayer("tw:t:loginAccountPromoBlockedByPrimaryProvider"));

    /// <summary>The account-login adoption incentive may be shown.</summary>
    public static bool CanShowLoginAdoptionIncentive { get => canShowLoginAdoptionIncentive_.Value; set => canShowLoginAdoptionIncentive_.Value = value; }
    private static readonly CacheValue<bool> canShowLoginAdoptionIncentive_ = Flag(CacheKeys.CAN_SHOW_SN_ADOPTION_INCENTIVE, when: When.Changed);

    /// <summary>The account-login adoption coin reward was collected.</summary>
    public static bool IsLoginAdoptionCoinRewardCollected { get => isLoginAdoptionCoinRewardCollected_.Value; set => isLoginAdoptionCoinRewardCollected_.Value = value; }
    private static readonly CacheValue<bool> isLoginAdoptionCoinRewardCollected_ = Flag(CacheKeys.IS_LOGIN_ADOPTION_COIN_REWARD_COLLECTED, when: When.Changed);

    /// <summary>Guest may log in automatically.</summary>
    public static bool IsGuestEligibleForAutoLogin { get => isGuestEligibleForAutoLogin_.Value; set => isGuestEligibleForAutoLogin_.Value = value; }
    private static readonly CacheValue<bool> isGuestEligibleForAutoLogin_ = Flag(PerPlayer(CacheKeys.IS_GUEST_ELIGIBLE_FOR_AUTO_LOGIN + "_"), when: When.Changed);

    /// <summary>Automatic guest login switched off.</summary>
    public static bool BlockAutoGuestLogin { get => blockAutoGuestLogin_.Value; set => blockAutoGuestLogin_.Value = value; }
    private static readonly CacheValue<bool> blockAutoGuestLogin_ = Flag(CacheKeys.BLOCK_AUTO_GUEST_LOGIN, when: When.Changed);

    /// <summary>A social-network login was started and not finished.</summary>
    public static bool SnLoginInProgress { get => snLoginInProgress_.Value; set => snLoginInProgress_.Value = value; }
    private static readonly CacheValue<bool> snLoginInProgress_ = Flag("tw:t:snLoginInProgress");

    /// <summary>A friends-sync reward waits to be claimed.</summary>
    public static bool PendingSnSyncRewardClaim { get => pendingSnSyncRewardClaim_.Value; set => pendingSnSyncRewardClaim_.Value = value; }
    private static readonly CacheValue<bool> pendingSnSyncRewardClaim_ = Flag(PerPlayer("tw:t:pendingSnSyncRewardClaim"));

    /// <summary>Time text of the last invitable-friends fetch ("0" never).</summary>
    public static string LastInviteFriendFetch { get => lastInviteFriendFetch_.Value; set => lastInviteFriendFetch_.Value = value; }
    private static readonly CacheValue<string> lastInviteFriendFetch_ = Text("last_invite_friends_fetch", "0");

    /// <summary>Player id for which the invitable friends were last fetched.</summary>
    public static string LastInviteFriendFetchPid { get => lastInviteFriendFetchPid_.Value; set => lastInviteFriendFetchPid_.Value = value; }
    private static readonly CacheValue<string> lastInviteFriendFetchPid_ = Text("tw:t:last_invite_friend_fetch_sn_pid");
}
