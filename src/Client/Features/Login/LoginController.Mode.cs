/*
 * Decides how the player gets in, then starts that login. startLoginProcess goes through its
 * checks in order, and the first that applies ends it; an anonymous login is what remains.
 * StartLogin raises IsLoginInProgress, on which both methods turn back, and either stays offline
 * or asks the server through LoginInternal. A remembered player may be let in from the cache
 * before that request goes out.
 */
namespace Duzu;

// How to sign in: the first way that fits.
public sealed partial class LoginController
{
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
        if (HandleBlockedAutoGuestLoginGate()) return;
        if (Network.Reachability == Reachability.NotReachable)
        {
            StartLogin(LoginModes.LOGIN_OFFLINE);
            return;
        }
        // Read before the call below, so that the guest check further down goes by the value from
        // before it.
        var isLaunch = !LoginAccountController.HasLaunched;
        if (LoginAccountController.Instance.TryProviderSessionLoginOnLaunch())
        {
            AskToSignInAgain();
            return;
        }
        // Only a remembered guest is stopped here, and only at launch. With an empty Pid, or on a
        // later run, the anonymous login follows.
        if (isLaunch && DuzuCache.Pid != "" && DuzuCache.LastLoginProvider == "" && !DuzuCache.IsGuestEligibleForAutoLogin)
        {
            OfferLoginButtons();
            return;
        }
        HideLoginButtons(true);
        SetSpinnerText("STATE_START_DESCR_TEXT");
        if (DuzuCache.Pid == "") TW.StatsController.OpenV2("login_started_", 0);
        StartLogin(LoginModes.LOGIN_ANONYMOUS);
    }

    /// <summary>Who has signed out chooses how to go on, instead of being signed in again at once.</summary>
    private static bool HandleBlockedAutoGuestLoginGate()
    {
        if (DuzuCache.BlockAutoGuestLogin) OfferLoginButtons();
        // True stops the caller. The flag stays up until a login other than offline is begun or a
        // provider's account is applied.
        return DuzuCache.BlockAutoGuestLogin;
    }

    public void StartLogin(LoginModes mode)
    {
        // Stands before the progress check, so even a call that is then refused lifts the block.
        // An offline login leaves it.
        if (mode != LoginModes.LOGIN_OFFLINE) DuzuCache.BlockAutoGuestLogin = false;
        TWLogger.Log($"LoginController::StartLogin {mode}");
        if (IsLoginInProgress) return;
        isPlayerChoosing_ = false;
        PreloadController.Instance.DisablePreloading();
        IsLoginInProgress = true;
        if (mode == LoginModes.LOGIN_OFFLINE)
        {
            SetSpinnerText("STATE_LOGIN_DESCR_TEXT");
            SessionController.Instance.OfflineLoad = true;
            beganOffline_ |= DuzuCache.Pid == "";
            TW.StatsController.CountV2("debug", 1, "offline_login", "guest_login");
            InitiateOfflineLogin(mode);
            CheckNetwork(ServerCheck);
            return;
        }
        TW.StatsController.CountV2("preloader", 1, "guestlogin");
        SetSpinnerText("STATE_LOGIN_DESCR_TEXT");
        // Without a usable cached player the scene is marked for reloading, unless the game was
        // loaded offline or is still in loading.
        if (DuzuCache.Pid != "" && !UserController.Instance.IsUpgradeScenario()) LoginFromCache(mode);
        else reloadCurScene = !SessionController.Instance.OfflineLoad && !SceneController.Instance.IsInLoading();
        LoginInternal();
    }

    /// <summary>
    /// The remembered player comes in at once; the server's record follows. Who has never played waits for it: only it tells of
    /// the first game.
    /// </summary>
    private void LoginFromCache(LoginModes mode)
    {
        if (SceneController.Instance.IsInLoading() && (DuzuCache.FirstGameLoadDone || UserController.GetCurrentUser()?.GamesPLayed > 0))
        {
            SessionController.Instance.OnlineLoginInProgress = true;
            TW.StatsController.CountV2("debug", 1, "offline_login", "cache");
            InitiateOfflineLogin(mode);
        }
        TW.StatsController.CountV2("preloader", 1, "autologin");
        // Raised again after the offline login, because the server has yet to be asked.
        IsLoginInProgress = true;
    }

    /// <summary>Asks the server for the player.</summary>
    private void LoginInternal()
    {
        HideLoginButtons(true);
        loginStartTime = Utils.MillisecondsNow();
        TW.StatsController.OpenV2("login_completed", (int)ApplicationController.Instance.TimeSinceResume);
        // A timer left from an earlier request would otherwise cut this one's wait short.
        Cancel(nameof(StopWaiting));
        Schedule(StopWaiting, LongestWait);
        UserController.Instance.StartUserGet(OnUserGetComplete);
    }
}
