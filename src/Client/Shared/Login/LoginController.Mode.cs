namespace Duzu;

// How to sign in: the first way that fits.
public sealed partial class LoginController
{
    /// <summary>Whether the scene must be loaded afresh when the answer arrives.</summary>
    private bool reloadCurScene;
    private long loginStartTime;

    private void startLoginProcess()
    {
        TWLogger.Log("LoginController::startLoginProcess");
        if (loginInProgress) return;
        if (DuzuCache.IsAccountLocked)
        {
            AskForKey();
            return;
        }
        // The last server, which didn't know them, has asked how to sign in. This one may be theirs.
        if (DuzuCache.Pid == "" && IsAccountWaiting) DuzuCache.BlockAutoGuestLogin = false;
        var isAuthFlow = LoginAccountController.Instance.ShouldUseAuthFlow();
        if (!isAuthFlow && HandleBlockedAutoGuestLoginGate(persistBlock: false)) return;
        if (Network.Reachability == Reachability.NotReachable)
        {
            StartLogin(LoginModes.LOGIN_OFFLINE);
            return;
        }
        if (isAuthFlow && HandleBlockedAutoGuestLoginGate(persistBlock: true)) return;
        var isLaunch = !LoginAccountController.HasLaunched;
        if (LoginAccountController.Instance.TryProviderSessionLoginOnLaunch()) return;
        if (isLaunch && DuzuCache.Pid != "" && DuzuCache.LastLoginProvider == "" && !DuzuCache.IsGuestEligibleForAutoLogin)
        {
            OfferLoginButtons();
            return;
        }
        HideLoginButtons(true);
        SetSpinnerText("STATE_START_DESCR_TEXT");
        if (DuzuCache.Pid == "") TW.StatsController.OpenV2("login_started_" + DuzuCache.Duid, 0);
        StartLogin(LoginModes.LOGIN_ANONYMOUS);
    }

    /// <summary>Offers players who have signed out the ways to sign in, instead of signing them in again at once.</summary>
    /// <param name="persistBlock">Whether the next start asks again: there are accounts to choose from.</param>
    private static bool HandleBlockedAutoGuestLoginGate(bool persistBlock)
    {
        if (!DuzuCache.BlockAutoGuestLogin) return false;
        DuzuCache.BlockAutoGuestLogin = persistBlock;
        OfferLoginButtons();
        return true;
    }

    public void StartLogin(LoginModes mode)
    {
        // Whoever leaves the social network's page still has the choice.
        if (mode == LoginModes.LOGIN_ANONYMOUS) DuzuCache.BlockAutoGuestLogin = false;
        TWLogger.Log($"LoginController::StartLogin {mode}");
        if (loginInProgress) return;
        PreloadController.Instance.DisablePreloading();
        Cancel(nameof(StopWaiting));
        loginInProgress = true;
        if (mode != LoginModes.LOGIN_FACEBOOK)
        {
            isWaiting_ = false;
            SetSpinnerText("STATE_LOGIN_DESCR_TEXT");
        }
        if (mode == LoginModes.LOGIN_OFFLINE)
        {
            SessionController.Instance.OfflineLoad = true;
            // Nobody who is merely answered late: a slow server would take them out of the lobby again and again.
            beganOffline_ |= DuzuCache.Pid == "" || Network.Reachability == Reachability.NotReachable;
            TW.StatsController.CountV2("debug", 1, "offline_login", "guest_login");
            InitiateOfflineLogin(mode);
            CheckNetwork(ServerCheck);
            return;
        }
        if (mode == LoginModes.LOGIN_ANONYMOUS)
        {
            TW.StatsController.CountV2("preloader", 1, "guestlogin");
            if (CanLoadOfflineBlob() && !UserController.Instance.IsUpgradeScenario()) LoginFromCache(mode);
            else reloadCurScene = !SessionController.Instance.OfflineLoad && !SceneController.Instance.IsInLoading();
        }
        Log.Watch(StartOnlineLogin(mode));
    }

    private async Task StartOnlineLogin(LoginModes mode)
    {
        TWLogger.Log("LoginController::StartOnlineLogin " + (mode == LoginModes.LOGIN_FACEBOOK ? "Facebook" : "Guest"));
        if (mode == LoginModes.LOGIN_ANONYMOUS)
        {
            LoginInternal();
            return;
        }
        var error = await FacebookManager.StartFbLogin();
        if (!this.Exists()) return;
        if (error == null) OnSnLoginComplete();
        else OnSnLoginFail(error);
    }

    /// <summary>
    /// Lets the remembered player in at once; the server's record follows. Players who have never played wait for that record, as only it tells of the
    /// first game. So do players who wanted to be deleted: they may have changed their mind.
    /// </summary>
    private void LoginFromCache(LoginModes mode)
    {
        var player = UserController.GetCurrentUser();
        if (IsLoading && player is not { DeleteAccountStarted: true } && (DuzuCache.FirstGameLoadDone || player?.GamesPLayed > 0))
        {
            SessionController.Instance.OnlineLoginInProgress = true;
            TW.StatsController.CountV2("debug", 1, "offline_login", "cache");
            InitiateOfflineLogin(mode);
        }
        TW.StatsController.CountV2("preloader", 1, "autologin");
        loginInProgress = true;
    }

    private static void logLoginComplete()
    {
        var seconds = (int)ApplicationController.Instance.TimeSinceResume;
        TW.StatsController.OpenV2("login_completed", seconds);
        if (FacebookManager.Instance.IsLoggedIn && !LoginAccountController.IsFacebookLoginBypassed()) TW.StatsController.OpenV2("fb_connect_success", seconds);
    }

    /// <summary>Asks the server for the player.</summary>
    private void LoginInternal()
    {
        HideLoginButtons(true);
        loginStartTime = Utils.MillisecondsNow();
        logLoginComplete();
        if (DuzuCache.Pid == "") TakeWaiting();
        Cancel(nameof(StopWaiting));
        Schedule(StopWaiting, LongestWait * Clock.Pace);
        UserController.Instance.StartUserGet(OnUserGetComplete);
    }
}
