namespace Duzu;

// Whom the device remembers, and forgetting them.
public sealed partial class LoginController
{
    private const string RELOGIN_BLOCKER_NAME = "ReloginInputBlocker";

    /// <summary>The next choice of ways to sign in says why there is one. Outlives the controllers.</summary>
    private static bool hasSessionEnded_;

    /// <summary>A guest on this device takes the account as theirs; nobody would find them again behind another player.</summary>
    public void StartProviderLogin(LinkAccount identity)
    {
        if (DuzuCache.Pid.Length > 0 && DuzuCache.AccessToken.Length > 0 && DuzuCache.LastLoginProvider.Length == 0) Log.Watch(LinkGuest(identity));
        else ProviderLogin(identity);
    }

    private async Task LinkGuest(LinkAccount identity)
    {
        var answer = await Server.Call<LoginAccountResponse>(LoginAccountService.LinkRoute, identity);
        if (!this.Exists()) return;
        // Only the server's own word counts: a failing network must not cost anybody a guest account.
        if (answer.ResponseCode != 200)
        {
            TellSignInFailed();
            return;
        }
        // Who has only looked in has nothing to choose between.
        if (answer is not { Success: true, Payload: { } links } || links.status == LoginAccountStatus.Conflict && UserController.GetCurrentUser() is not { GamesPLayed: > 0 }) ProviderLogin(identity);
        else if (!LoginAccountController.ApplyTargetLogin(links) && LoginAccountController.Instance.OnLinkResponse(links, identity)) StartLogin(LoginModes.LOGIN_ANONYMOUS);
    }

    /// <summary>Goes on as the player whom an account at a provider leads to. An account that nobody knows begins a new one.</summary>
    private void ProviderLogin(LinkAccount identity)
    {
        var form = Records.ToNode(identity).Entries.ToDictionary(field => field.Key, field => field.Value.Text);
        UserController.AddDevice(form);
        NetworkController.Instance.PostRequestAsync<ProviderLoginResponse>(UserApiController.Instance.getActiveApiUrl() + LoginAccountService.LinkRoute, form, answer =>
        {
            if (answer is { Success: true, Payload: { pid.Length: > 0 } player }) ApplyProviderLogin(player.pid, player.access_token);
            else TellSignInFailed();
        });
    }

    private static void TellSignInFailed() => ActionShowGenericPopup.Create("ERROR_POPUP_TITLE", "SIGN_IN_FAILED", primaryButtonText: "PRIVACY_OKAY").RunAction();

    /// <summary>From now on this device is another player's.</summary>
    public void ApplyProviderLogin(string pid, string token)
    {
        DuzuCache.BlockAutoGuestLogin = false;
        DuzuCache.SaveUserModel("");
        FriendController.OnLogout();
        DuzuCache.SaveUserInfo(pid, SNUID.GUEST, "", token);
        StoredSettings.Current.Flush();
        // What is still in sight belongs to the player before.
        PopupController.Instance.ShowInputBlocker(RELOGIN_BLOCKER_NAME, CanvasType.BlockingCanvas, 15);
        ReloadGame();
    }

    /// <summary>This device has been signed out elsewhere. Whoever has a way back isn't made a guest without a word.</summary>
    private void AskToSignInAgain()
    {
        hasSessionEnded_ = true;
        AskHowToSignIn();
        clearCachedUser();
        if (SceneController.Instance.IsInLoading()) OfferLoginButtons();
        else ReloadGame();
    }

    private static void clearCachedUser()
    {
        FacebookManager.Instance.Logout();
        FriendController.OnLogout();
        DuzuCache.SaveUserModel("");
        DuzuCache.SaveUserInfo("", SNUID.GUEST, "", "");
        UserController.Instance.LoadCachedUser();
    }

    /// <summary>Signed in as somebody new, the player would have lost everything without a word.</summary>
    private void AskForKey()
    {
        isPlayerChoosing_ = true;
        ShowWhenPossible(ActionShowGenericPopup.Create("KEY_LOST_TITLE", "KEY_LOST_TEXT", TryKeyAgain, BeginAnew, "BTN_RETRY", "KEY_LOST_NEW", twoButtons: true, backButtonClose: false));
    }

    private void TryKeyAgain()
    {
        Secrets.Forget();
        startLoginProcess();
    }

    private void BeginAnew()
    {
        DuzuCache.LeaveLockedAccount();
        clearCachedUser();
        startLoginProcess();
    }
}
