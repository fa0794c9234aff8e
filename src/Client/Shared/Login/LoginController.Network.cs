namespace Duzu;

// The network comes and goes; players leave and come back.
public sealed partial class LoginController
{
    /// <summary>Seconds between looks at whether the player can sign in: outside the lobby, and while the server is down.</summary>
    private const float NetworkCheck = 1, ServerCheck = 10;

    public void ProcessNetworkChange()
    {
        TWLogger.Log("LoginController::ProcessNetworkChange");
        var reachable = Network.Reachability != Reachability.NotReachable;
        var scenes = SceneController.Instance;
        if (IsLoading)
        {
            if (isFirstGameStarting)
            {
                // The join gets its time again.
                ShowNoInternet(!reachable);
                Cancel(nameof(onFirstGameJoinFailed));
                Schedule(onFirstGameJoinFailed, FirstGameTimeout);
            }
            else if (isWaiting_) return;
            else if (reachable) StartLogin(LoginModes.LOGIN_ANONYMOUS);
            else
            {
                TW.StatsController.CountV2("debug", 1, "offline_login", "offline_auto_login");
                StartLogin(LoginModes.LOGIN_OFFLINE);
            }
            return;
        }
        if (!scenes.IsInLobby() && !StartScreen.IsShown || UserController.Instance.userFetchInProgress_)
        {
            CheckNetwork(NetworkCheck);
            return;
        }
        Cancel(nameof(ProcessNetworkChange));
        if (reachable && (!IsLoggedIn || UserController.LanguageTold != DuzuCache.Language)) StartLogin(LoginModes.LOGIN_ANONYMOUS);
    }

    private void CheckNetwork(float seconds)
    {
        if (!IsScheduled(nameof(ProcessNetworkChange))) Schedule(ProcessNetworkChange, seconds, seconds);
    }

    /// <summary>Starts the session afresh. The scene change comes a frame later, so the new controllers are the ones that sign in.</summary>
    public void ReloadGame()
    {
        // A loading scene that has begun to sign in must begin again.
        SceneController.Instance.loadLoadingScene(force: SceneController.Instance.isCurrentSceneLoaded());
        ApplicationController.Instance.OnReload();
    }

    /// <summary>Signs the player out, and tells them when the server couldn't be told.</summary>
    public async Task SignOut()
    {
        var answer = await Server.Call<LoginAccountLogoutResponse>(LoginAccountService.LogoutRoute);
        OnLogout(answer.Payload ?? new());
        if (answer.ResponseCode != 200)
            ShowWhenPossible(ActionShowGenericPopup.Create("NOTE", "SIGNED_OUT_UNHEARD", primaryButtonText: "PRIVACY_OKAY"));
    }

    /// <summary>Makes this device forget the player. Guests, whom nobody would find again, stay behind the button for guests.</summary>
    /// <param name="told">What the server has said to it; null when it hasn't been told.</param>
    public void OnLogout(LoginAccountLogoutResponse? told = null)
    {
        // A login of somebody who wants to be deleted doesn't tell the links.
        var preserveGuestIdentity = told?.isGuest ?? UserController.GetCurrentUser() is { IsDeleted: false }
            && !LoginAccountController.Instance.HasAnyLinkedProviders() && DuzuCache.LastLoginProvider.Length == 0;
        UserController.Instance.ClearForceVcrLaunch();
        DuzuCache.BlockAutoGuestLogin = true;
        if (told == null) LogoutDevice();
        // The reload ends this controller, too: what follows doesn't touch its state.
        ApplicationController.Instance.OnReload();
        if (preserveGuestIdentity) DuzuCache.LastLoginProvider = "";
        else
        {
            clearCachedUser();
            // Nobody who plays here next is to come upon them at another server. Guests have no other way back.
            DuzuCache.WaitingPlayers = DuzuCache.WaitingPlayers.Where(waiting => IsGuest(waiting.Value)).ToDictionary();
            // Whoever signs in next may be one of them, who would lose what they have played.
            if (DuzuCache.WaitingPlayers.Keys.FirstOrDefault(token => MattersToSomebody(Remember(DuzuCache.WaitingPlayers[token], token))) is { } guest)
                Take(guest);
        }
        StoredSettings.Current.Flush();
        SceneController.Instance.DeleteQueuedActions(SceneController.LOADING_SCENE_NAME);
        SceneController.Instance.loadLoadingScene(force: true);
    }

    /// <summary>Ends this device's token. Without an answer it is merely forgotten here.</summary>
    private static void LogoutDevice() =>
        NetworkController.Instance.PostRequestAsync<LoginAccountLogoutResponse>(UserApiController.Instance.getActiveApiUrl() + LoginAccountService.LogoutRoute,
            UserController.Instance.getRequestParams());
}
