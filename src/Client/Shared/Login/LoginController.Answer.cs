using System.Collections;

namespace Duzu;

// What the server says to a login.
public sealed partial class LoginController
{
    private const int maxRetries = 3;
    private const long autoRetryTimeout_ = 30_000;
    /// <summary>Seconds of real time, however fast the game runs. The first retry comes soon: a server on this machine may just be starting.</summary>
    private const float FirstRetryDelay = 1, RetryDelay = 5;
    /// <summary>Seconds of real time after which a player on the loading screen goes on without a silent server.</summary>
    private const float LongestWait = 15;
    private const int NoAnswer = -1;

    private int numRetries { get; set => SessionController.Instance.IsServerSilent = (field = value) > 1; }
    /// <summary>Whether the player has been told that the login failed: the server is asked again and again, but they are told only once.</summary>
    private bool hasToldOfFailure;
    private ActionShowGenericPopup? failure_;

    /// <summary>
    /// Handles the login's answer. Whatever it says, the player doesn't stay on the loading screen: at worst there is a message with a way on.
    /// </summary>
    public Task OnUserGetComplete(ResponsePayload<UserGetResponse> data)
    {
        loginInProgress = false;
        if (data.Payload is not { OfflineUser: true }) UserController.Instance.UpdateUserFetchInProgress(false);
        ActionHideLobbySpinner.Create().RunAction();
        try
        {
            if (data is { Success: true, Payload: { } answer }) OnPlayer(answer);
            else OnFailure(data);
        }
        catch (Exception exception)
        {
            TWLogger.LogException(exception);
            ShowRetryPopup();
        }
        return Task.CompletedTask;
    }

    private void OnPlayer(UserGetResponse answer)
    {
        SetSpinnerText("STATE_PLAYER_LOAD_DESCR_TEXT");
        numRetries = 0;
        if (!answer.OfflineUser)
        {
            hasToldOfFailure = false;
            failure_?.Withdraw();
            EndWait();
            IsLoggedIn = true;
            SessionController.Instance.OnlineLoginInProgress = false;
            // The lobby of who wanted to be deleted has nothing but the way back, which they may have gone by now.
            reloadCurScene |= !SceneController.Instance.IsInLoading() && !answer.user.deleteAccountStarted
                && UserController.GetCurrentUser() is { DeleteAccountStarted: true };
        }
        if (reloadCurScene)
        {
            reloadCurScene = false;
            ApplicationController.Instance.OnReload();
            UpdateValuesOnUserGet(answer);
            Instance.ReloadGame();
            return;
        }
        UpdateValuesOnUserGet(answer);
        loadNextScene(answer);
    }

    private void OnFailure(ResponsePayload<UserGetResponse> data)
    {
        if (IsMissingPidUserGetError(data))
        {
            // This device has been signed out elsewhere.
            hasSessionEnded_ = DuzuCache.LastLoginProvider.Length > 0 && !data.IsPlayerUnknown;
            if (hasSessionEnded_) AskToSignInAgain();
            else FindPlayer();
            return;
        }
        if (data.Payload is { isDeleted: true } deleted)
        {
            UpdateValuesOnUserGet(deleted);
            LeaveLoadingScene();
        }
        else if (MachineFault.Server == null && numRetries < maxRetries && Utils.MillisecondsNow() - loginStartTime < autoRetryTimeout_)
        {
            numRetries++;
            loginInProgress = true;
            StartRoutine(retryUserGet());
            return;
        }
        else GiveUp(data is { IsLost: false, ResponseCode: 200 } ? data.ErrorCode : NoAnswer);
        DuzuDZeroStatsController.LogEvent("visit", "user_failed", "", DZeroStatEvent.UserLoadFailed);
    }

    private void GiveUp(int code)
    {
        SessionController.Instance.OnlineLoginInProgress = false;
        if (IsLoading)
        {
            SessionController.Instance.OfflineLoad = false;
            GoOnAlone(code);
            return;
        }
        // Who has come further with the remembered record is offline from now on, and isn't disturbed for a server that is merely down.
        SessionController.Instance.OfflineLoad = !IsLoggedIn;
        CheckNetwork(ServerCheck);
        var isNews = MachineFault.Server is { } fault
            // The lobby tells it itself when it comes.
            ? !fault.IsTold && SceneController.Instance.IsLobbyLoaded()
            : !hasToldOfFailure && code != NoAnswer;
        if (isNews) ShowRetryPopup();
    }

    /// <summary>
    /// Whether the server doesn't know the player whom the device remembers. Only its own word counts: a gateway that fails must not cost anybody a guest
    /// account.
    /// </summary>
    private static bool IsMissingPidUserGetError(ResponsePayload<UserGetResponse> data) =>
        data.IsPlayerUnknown || data is { ErrorCode: 1, ResponseCode: 200 } && DuzuCache.Pid != "";

    private IEnumerator retryUserGet()
    {
        yield return Wait.Seconds((numRetries == 1 ? FirstRetryDelay : RetryDelay) * Clock.Pace);
        UserController.Instance.StartUserGet(OnUserGetComplete);
    }

    private void StopWaiting()
    {
        if (loginInProgress && IsLoading) GoOnAlone(NoAnswer);
    }

    /// <summary>Goes on without a server: whom the device knows comes to the lobby without a question. What a server has refused is said first.</summary>
    private void GoOnAlone(int code)
    {
        hasToldOfFailure = true;
        if (code == NoAnswer && CanLoadOfflineBlob()) RetryLogin();
        else ShowRetryPopup();
    }

    private void ShowRetryPopup()
    {
        hasToldOfFailure = true;
        failure_ = ActionShowGenericPopup.Create("ERROR_POPUP_TITLE", "SERVER_BAD_USER_MESSAGE", RetryLogin,
            primaryButtonText: "PRIVACY_OKAY", showClose: true, secondary: RetryLogin, secondaryActionOnClose: true, trackingData: "login_failed_popup");
        failure_.Say(MachineFault.Server);
        ShowWhenPossible(failure_);
    }

    private static void ShowWhenPossible(AbstractAction popup) => ActionController.Instance.RunActionOnCondition(popup, () => PopupPool.instance != null, .1f);

    /// <summary>Lets the player go on without the server.</summary>
    internal static void RetryLogin()
    {
        // The answer came just before the tap: the lobby is on its way.
        if (Instance.IsLoggedIn && !IsLoading) return;
        TW.StatsController.CountV2("debug", 1, "offline_login", "online_fail");
        // An answer may still come; then the player is online from there on.
        Instance.loginInProgress = false;
        Instance.StartLogin(LoginModes.LOGIN_OFFLINE);
    }
}
