namespace Duzu;

// What a sign-in at a provider ends with.
public sealed partial class LoginController
{
    public void OnExternalFbLogin() => StartLogin(LoginModes.LOGIN_FACEBOOK);

    private void OnSnLoginComplete()
    {
        TWLogger.Log("LoginController::OnSnLoginComplete ");
        loginInProgress = false;
        ContinueWith(LoginAccountProviders.Facebook);
    }

    private void OnSnLoginFail(string error)
    {
        TWLogger.Log("LoginController::OnSnLoginFail " + error);
        TW.StatsController.OpenV2("fb_connect_cancel" + SanitiseAndResize(error, '-', 50), 0);
        loginInProgress = false;
        OfferLoginButtons();
    }

    /// <summary>A text fit for the name of a statistic.</summary>
    internal static string SanitiseAndResize(string text, char replacement, int size) =>
        string.Concat(text.Select(letter => letter is '\n' or '\r' or '|' or ',' or '"' ? replacement : letter).Take(size));

    public void OnGoogleLoginSuccess() => ContinueWith(LoginAccountProviders.Google);
    public void OnAppleLoginSuccessFromOAuth() => ContinueWith(LoginAccountProviders.Apple);

    /// <summary>Goes on with the account at a provider: links it to the device's guest, or signs in with it when there is none.</summary>
    private void ContinueWith(string provider)
    {
        if (!IsGuestHere || LoginAccountController.BuildLinkRequest(provider) is not { } identity) LogInWith(provider);
        else Log.Watch(Link(identity));
    }

    /// <summary>Links an account to the device's guest. If the guest has played, the player is asked first whether that was them.</summary>
    private Task Link(LinkAccount identity) =>
        IsGuestHere && UserController.GetCurrentUser() is { } guest && MattersToSomebody(guest)
            ? AskWhoPlays(guest, identity)
            : LinkGuest(identity);

    /// <summary>Whether a guest has played, or wants to be deleted.</summary>
    private static bool MattersToSomebody(UserModel guest) => guest.GamesPLayed > 0 || guest.DeleteAccountStarted;

    private async Task AskWhoPlays(UserModel guest, LinkAccount identity)
    {
        bool? isGuest = null;
        await LoginAccountController.ShowStatusPopup("LOGIN_GUEST_TITLE", "LOGIN_GUEST_BODY",
            new("LOGIN_GUEST_YES", "guest", PopupButtonColor.Green, () => isGuest = true),
            new("LOGIN_GUEST_NO", "other", PopupButtonColor.Blue, () => isGuest = false), "guest_found", trackCloseAction: true,
            bodyArgs: new(LoginAccountController.Named(identity.provider)) { ["NAME"] = Label.Quote(guest.Name) });
        if (!this.Exists()) return;
        if (isGuest == true) await LinkGuest(identity);
        else if (isGuest == false) LogInWith(identity.provider);
        else
        {
            LoginAccountController.ClearProviderCache(identity.provider);
            OfferLoginButtons();
        }
    }

    private void LogInWith(string provider)
    {
        if (!LoginAccountController.Instance.StartProviderLogin(provider)) HandleProviderLoginFailureFromOAuth(provider, isAutoLogin: false);
    }

    /// <summary>Links an account to the device's guest, and signs in. When the server doesn't know the guest, the account alone is used.</summary>
    internal async Task LinkGuest(LinkAccount identity)
    {
        OnProviderLoginRequestStarted(identity.provider);
        var answer = await Server.Call<LoginAccountResponse>(LoginAccountService.LinkRoute, identity);
        if (!this.Exists()) return;
        loginInProgress = false;
        // Only the server's own word counts: a failing network must not cost anybody a guest account.
        if (answer.ResponseCode != 200) HandleProviderLoginFailureFromOAuth(identity.provider, isAutoLogin: false);
        else if (answer is not { Success: true, Payload: { } links })
        {
            if (answer.IsPlayerUnknown) SetAside();
            if (answer.IsPlayerUnknown && TakeWaiting()) await Link(identity);
            else LogInWith(identity.provider);
        }
        else if (LoginAccountController.ApplyTargetLogin(links, identity.provider)) return;
        else if (LoginAccountController.Instance.OnLinkResponse(links, identity)) StartLogin(LoginModes.LOGIN_ANONYMOUS);
        // Whoever can't choose between the two accounts can still choose another way in.
        else OfferLoginButtons();
    }

    public void OnProviderLoginRequestStarted(string provider)
    {
        TWLogger.Log("LoginController::OnProviderLoginRequestStarted " + provider);
        Cancel(nameof(StopWaiting));
        loginInProgress = true;
        HideLoginButtons(true);
        SetSpinnerText("STATE_LOGIN_DESCR_TEXT");
    }

    public void ApplyProviderLoginFromOAuth(ProviderLoginResponse payload, string provider)
    {
        loginInProgress = false;
        LoginAccountController.ApplyProviderLogin(payload.pid, payload.access_token, provider);
    }

    /// <param name="provider">Where the player should have been signed in.</param>
    /// <param name="isAutoLogin">Whether they haven't asked for it.</param>
    public void HandleProviderLoginFailureFromOAuth(string provider, bool isAutoLogin)
    {
        loginInProgress = false;
        if (isAutoLogin)
        {
            // The device's own token holds until another sign-in has worked: who knows no way back there goes on as before.
            LoginAccountController.ClearProviderCache(provider);
            hasSessionEnded_ = true;
            AskHowToSignIn();
            OfferLoginButtons();
            return;
        }
        OfferLoginButtons();
        ShowWhenPossible(ActionShowGenericPopup.Create("ERROR_POPUP_TITLE", "SERVER_BAD_USER_MESSAGE", primaryButtonText: "PRIVACY_OKAY", showClose: true));
    }
}
