/*
 * Chooses how the player signs in and starts that login. startLoginProcess tries the ways in a
 * fixed order and ends in StartLogin, an automatic provider login or the buttons. StartLogin marks
 * the login as running, then goes offline, through the remembered record or online. The online
 * ways meet in LoginInternal, which asks the server, though a social-network login gets there only
 * through its success callback. IsLoginInProgress guards both entry points, so code that ends a
 * login must release it before another can start.
 */
namespace Duzu;

// How to sign in: the first way that fits.
public sealed partial class LoginController
{
    internal const string Facebook = "facebook", Google = "google", Apple = "apple";

    /// <summary>The running social-network login was started by the game.</summary>
    private bool pendingFacebookAutoProviderLogin;
    /// <summary>The scene must be loaded afresh when the answer arrives.</summary>
    private bool reloadCurScene;
    private long loginStartTime;

    private void startLoginProcess()
    {
        TWLogger.Log("LoginController::startLoginProcess");
        if (IsLoginInProgress) return;
        if (DuzuCache.IsAccountLocked)
        {
            AskForKey();
            return;
        }
        var linked = UsesLinkedAccounts;
        // The place of this gate depends on linked accounts. Without them it comes before the
        // network test and uses up the block, so the buttons appear even offline. With them an
        // offline start goes first, and the block stays until a login is chosen.
        if (!linked && HandleBlockedAutoGuestLoginGate(persistBlock: false)) return;
        if (Network.Reachability == Reachability.NotReachable)
        {
            StartLogin(LoginModes.LOGIN_OFFLINE);
            return;
        }
        if (linked && HandleBlockedAutoGuestLoginGate(persistBlock: true)) return;
        HideLoginButtons(true);
        SetSpinnerText("STATE_START_DESCR_TEXT");

        var hasPid = !string.IsNullOrWhiteSpace(DuzuCache.Pid);
        if (!hasPid) TW.StatsController.OpenV2("login_started_", 0);
        // && binds tighter than ||: either no pid is stored, or linked accounts, Facebook as last
        // provider and a token come together. Both cases skip the automatic provider logins below.
        if (!hasPid || linked && DuzuCache.LastLoginProvider == Facebook && DuzuCache.AccessToken != "")
        {
            StartLogin(LoginModes.LOGIN_ANONYMOUS);
            return;
        }
        if (LinkedAccounts?.TryProviderSessionLoginOnLaunch() == true || TryAutomaticSocialLogin()) return;
        // Works once: the flag is cleared as it is used, so the next start chooses normally.
        if (revokeAutoLogin)
        {
            revokeAutoLogin = false;
            StartLogin(LoginModes.LOGIN_ANONYMOUS);
        }
        else if (DuzuCache.Snid == SNUID.GUEST && (DuzuCache.IsGuestEligibleForAutoLogin || !HasOtherWays)) StartLogin(LoginModes.LOGIN_ANONYMOUS);
        else if (linked && HasProviderIdentityForAutoLogin())
        {
            TW.StatsController.CountV2("preloader", 1, "provider_autologin");
            StartLogin(LoginModes.LOGIN_ANONYMOUS);
        }
        else OfferLoginButtons();
    }

    /// <summary>Without them there is nothing to choose.</summary>
    private static bool HasOtherWays => SocialNetwork != null || LinkedAccounts != null;

    /// <summary>After a logout the player chooses how to go on, instead of being signed in again at once.</summary>
    private static bool HandleBlockedAutoGuestLoginGate(bool persistBlock)
    {
        // True means that the buttons are already on offer and the caller must stop.
        if (!DuzuCache.BlockAutoGuestLogin) return false;
        if (!persistBlock) DuzuCache.BlockAutoGuestLogin = false;
        OfferLoginButtons();
        return true;
    }

    private bool TryAutomaticSocialLogin()
    {
        if (SocialNetwork is not { } network || LinkedAccounts?.HasActiveGoogleOrAppleProviderSession == true || !WasSnLoggedIn()) return false;
        // The guard above has passed, so false here means that the last social session is too old.
        // The player then signs in at the network again, not from the cache.
        if (!CanAutoLogin())
        {
            // StartOnlineLogin doesn't set this itself, and StartLogin, which does, is bypassed
            // here.
            IsLoginInProgress = true;
            StartOnlineLogin(LoginModes.LOGIN_FACEBOOK);
        }
        else if (network.IsInitialized) checkAndStartAutologin(network);
        else network.OnInitCompleteListener = OnFBInitComplete;
        // True means handled, not signed in: the login may still wait for the network's start, or
        // the buttons may have been offered.
        return true;
    }

    private void OnFBInitComplete(bool initialized)
    {
        if (Network.Reachability == Reachability.NotReachable) return;
        if (initialized && SocialNetwork != null)
        {
            checkAndStartAutologin(SocialNetwork);
            return;
        }
        // With false not even a guest identity is kept, so the player starts from the buttons with
        // nothing remembered.
        clearCachedUser(false);
        OfferLoginButtons();
        TW.StatsController.OpenV2("fb_init_failed", (int)ApplicationController.Instance.TimeSinceResume);
    }

    private void checkAndStartAutologin(ISocialNetwork network)
    {
        if (ChecksSessionOnLaunch(Facebook) && !network.HasValidAccessToken)
        {
            StartOnlineLogin(LoginModes.LOGIN_FACEBOOK);
            return;
        }
        SetSpinnerText("STATE_LOGIN_DESCR_TEXT");
        // Set before StartLogin, because OnSnLoginComplete passes it on to tell an automatic login
        // from a pressed button.
        pendingFacebookAutoProviderLogin = canLoginFromCache(LoginModes.LOGIN_FACEBOOK);
        if (pendingFacebookAutoProviderLogin) StartLogin(LoginModes.LOGIN_FACEBOOK);
        else OfferLoginButtons();
    }

    private static bool ChecksSessionOnLaunch(string provider) => LinkedAccounts?.ShouldCheckSessionOnLaunch(provider) == true;

    private bool WasSnLoggedIn() =>
        DuzuCache.Snid != SNUID.GUEST && !string.IsNullOrWhiteSpace(DuzuCache.Snuid) && (!FBLoginEnabled || DuzuCache.LastSnSessionTime != default);

    public bool CanAutoLogin()
    {
        if (LinkedAccounts?.HasActiveGoogleOrAppleProviderSession == true || !WasSnLoggedIn()) return false;
        // The age of the session counts only where the linked accounts want it checked at launch.
        if (!FBLoginEnabled && DuzuCache.Snid == SNUID.SOCIAL_NETWORK || !ChecksSessionOnLaunch(Facebook)) return true;
        // Whole local days are compared, not hours: a session from day 1 gives day 8 as its limit,
        // so it holds through day 7 and fails from the start of day 8.
        return DuzuCache.LastSnSessionTime.Date.AddDays(SocialSessionDays) > Clock.UtcNow.ToLocalTime().Date;
    }

    private const int SocialSessionDays = 7;

    /// <summary>
    /// Needs a stored pid and an identity of the same kind as the mode; the offline mode never
    /// qualifies.
    /// </summary>
    private bool canLoginFromCache(LoginModes mode) => !string.IsNullOrWhiteSpace(DuzuCache.Pid) && mode switch
    {
        LoginModes.LOGIN_FACEBOOK => DuzuCache.Snid == SNUID.SOCIAL_NETWORK && CanAutoLogin(),
        LoginModes.LOGIN_ANONYMOUS => DuzuCache.Snid == SNUID.GUEST,
        _ => false,
    };

    /// <summary>
    /// A Google or Apple entry whose condition fails falls through to the last arm, so a remembered
    /// social identity can still count.
    /// </summary>
    private bool HasProviderIdentityForAutoLogin() => DuzuCache.LastLoginProvider switch
    {
        Google when DuzuCache.GoogleLoginUserKey != "" => true,
        Apple when DuzuCache.AppleLoginUserKey != "" || DuzuCache.AppleAuthenticatedPid == DuzuCache.Pid => true,
        _ => WasSnLoggedIn(),
    };

    public void StartLogin(LoginModes mode)
    {
        // Starting a login lifts the block set for a logout. An offline start with linked accounts
        // keeps it, so the player is still asked once the network is back.
        if (mode != LoginModes.LOGIN_OFFLINE || !UsesLinkedAccounts) DuzuCache.BlockAutoGuestLogin = false;
        TWLogger.Log($"LoginController::StartLogin {mode}");
        if (IsLoginInProgress) return;
        isPlayerChoosing_ = false;
        if (mode == LoginModes.LOGIN_FACEBOOK)
        {
            // Leaves before IsLoginInProgress is set, so a login that follows the linking isn't
            // ignored.
            if (LinkedAccounts?.ShouldUseFbLinkFlow == true)
            {
                LinkedAccounts.RequestLink(Facebook);
                return;
            }
            if (SocialNetwork == null && FBLoginEnabled) return;
        }
        PreloadController.Instance.DisablePreloading();
        IsLoginInProgress = true;
        AttemptedLoginMode = mode;
        if (mode == LoginModes.LOGIN_OFFLINE)
        {
            SetSpinnerText("STATE_LOGIN_DESCR_TEXT");
            SessionController.Instance.OfflineLoad = true;
            TW.StatsController.CountV2("debug", 1, "offline_login", "guest_login");
            InitiateOfflineLogin(mode);
            CheckNetwork(ServerCheck);
            return;
        }
        if (mode == LoginModes.LOGIN_ANONYMOUS) TW.StatsController.CountV2("preloader", 1, "guestlogin");
        if (canLoginFromCache(mode) && !UserController.Instance.IsUpgradeScenario()) LoginFromCache(mode);
        else
        {
            // True for an online login from the lobby, for example; false in the loading scene,
            // which moves on by itself, and false while the player is in offline.
            reloadCurScene = !SessionController.Instance.OfflineLoad && !SceneController.Instance.IsInLoading();
            StartOnlineLogin(mode);
        }
    }

    /// <summary>The remembered player comes in at once; the server's record follows.</summary>
    private void LoginFromCache(LoginModes mode)
    {
        SetSpinnerText("STATE_LOGIN_DESCR_TEXT");
        // A due first game rules this shortcut out, as do a missing offline record and any scene
        // but the loading one. The request to the server below is sent in either case.
        if (SceneController.Instance.IsInLoading() && CanLoadOfflineBlob() && !IsFirstGameDue)
        {
            SessionController.Instance.OnlineLoginInProgress = true;
            TW.StatsController.CountV2("debug", 1, "offline_login", "cache");
            InitiateOfflineLogin(mode);
        }
        TW.StatsController.CountV2("preloader", 1, "autologin");
        SessionController.Instance.UpdateInfo(DuzuCache.Pid, DuzuCache.Snid, DuzuCache.Snuid);
        IsLoginInProgress = true;
        LoginInternal();
    }

    private void StartOnlineLogin(LoginModes mode)
    {
        AttemptedLoginMode = mode;
        if (mode == LoginModes.LOGIN_FACEBOOK && FBLoginEnabled && SocialNetwork != null)
        {
            TWLogger.Log("LoginController::StartOnlineLogin Facebook");
            // LoginInternal isn't called here: OnSnLoginComplete goes on to the server, and
            // OnSnLoginFail returns to the buttons.
            SocialNetwork.StartFbLogin(OnSnLoginComplete, OnSnLoginFail, false);
            return;
        }
        TWLogger.Log("LoginController::StartOnlineLogin Guest");
        SetSpinnerText("STATE_LOGIN_DESCR_TEXT");
        LoginInternal();
    }

    /// <summary>Asks the server for the player.</summary>
    private void LoginInternal()
    {
        HideLoginButtons(true);
        loginStartTime = Utils.MillisecondsNow();
        TW.StatsController.OpenV2("login_completed", (int)ApplicationController.Instance.TimeSinceResume);
        if (SocialNetwork?.IsLoggedIn == true && FBLoginEnabled) TW.StatsController.OpenV2("fb_connect_success", (int)ApplicationController.Instance.TimeSinceResume);
        // Removes the timer of an earlier request, which could otherwise end this one too soon.
        Cancel(nameof(StopWaiting));
        Schedule(StopWaiting, LongestWait);
        UserController.Instance.StartUserGet(OnUserGetComplete);
    }
}
