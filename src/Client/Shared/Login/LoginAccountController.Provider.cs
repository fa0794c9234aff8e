namespace Duzu;

// Who the player is at a provider, and signing in as the player to whom that account leads.
public sealed partial class LoginAccountController
{
    private bool providerLoginInProgress;

    /// <summary>Forgets the token that proves who the player is at a provider; the next sign-in brings a new one.</summary>
    internal static void ForgetIdentityToken(string provider)
    {
        if (provider == LoginAccountProviders.Google) DuzuCache.GoogleIdToken = DuzuCache.GoogleLoginUserKey = "";
        else if (provider == LoginAccountProviders.Apple) DuzuCache.AppleIdToken = DuzuCache.AppleLoginUserKey = "";
        else Social.ForgetAccessToken();
    }

    internal static void KeepIdentityToken(string provider, SignInTicket identity)
    {
        if (provider == LoginAccountProviders.Google) (DuzuCache.GoogleLoginUserKey, DuzuCache.GoogleIdToken) = (identity.id, identity.signInToken);
        else if (provider == LoginAccountProviders.Apple) (DuzuCache.AppleLoginUserKey, DuzuCache.AppleIdToken) = (identity.id, identity.signInToken);
        else Social.StartSession(identity);
    }

    /// <summary>Forgets the player's sign-in at a provider.</summary>
    internal static void ClearProviderCache(string provider)
    {
        if (provider == LoginAccountProviders.Facebook) Social.Logout();
        else ForgetIdentityToken(provider);
    }

    /// <summary>The request to link an account; null when nobody has signed in there just now.</summary>
    internal static LinkAccount? BuildLinkRequest(string provider)
    {
        var form = provider switch
        {
            LoginAccountProviders.Google => new LinkAccount { googleid = DuzuCache.GoogleLoginUserKey, google_id_token = DuzuCache.GoogleIdToken },
            LoginAccountProviders.Apple => new() { appleid = DuzuCache.AppleLoginUserKey, apple_identity_token = DuzuCache.AppleIdToken },
            _ => new() { snid = $"{SNUID.FACEBOOK}", snuid = Social.CurrentUserId, snat = Social.AccessToken },
        };
        form.provider = provider;
        return form.Proof.Length > 0 ? form : null;
    }

    private static Dictionary<string, string>? BuildProviderLoginRequest(string provider)
    {
        if (BuildLinkRequest(provider) is not { } identity) return null;
        var form = Records.ToNode(identity).Entries.ToDictionary(field => field.Key, field => field.Value.Text);
        // Nobody yet, whomever the device remembers.
        form["pid"] = form["access_token"] = "";
        UserController.AddDevice(form);
        return form;
    }

    /// <summary>Signs in as the player to whom the account at a provider leads. An unknown account begins a new player.</summary>
    /// <returns>False when nobody has signed in there.</returns>
    public bool StartProviderLogin(string provider)
    {
        if (providerLoginInProgress) return true;
        if (BuildProviderLoginRequest(provider) is not { } form) return false;
        providerLoginInProgress = true;
        LoginController.Instance.OnProviderLoginRequestStarted(provider);
        Log.Watch(LogInWith(provider, form));
        return true;
    }

    private async Task LogInWith(string provider, Dictionary<string, string> form)
    {
        ResponsePayload<ProviderLoginResponse> answer;
        try { answer = await Server.Call<ProviderLoginResponse>(LoginAccountService.LinkRoute, form); }
        finally { providerLoginInProgress = false; }
        ForgetIdentityToken(provider);
        if (answer is { Success: true, Payload: { pid.Length: > 0, access_token.Length: > 0 } player })
            LoginController.Instance.ApplyProviderLoginFromOAuth(player, provider);
        else LoginController.Instance.HandleProviderLoginFailureFromOAuth(provider, isAutoLogin: false);
    }

    /// <summary>Signs another player in on this device.</summary>
    internal static void ApplyProviderLogin(string pid, string token, string provider)
    {
        DuzuCache.BlockAutoGuestLogin = false;
        LoginController.KeepGuest();
        DuzuCache.SaveUserModel("");
        FriendController.OnLogout();
        RemindersFeature.OnLogout();
        DuzuCache.SaveUserInfo(pid, SNUID.GUEST, "", token);
        DuzuCache.LastLoginProvider = provider;
        StoredSettings.Current.Flush();
        Relogin();
    }

    /// <summary>Signs in anew. Taps are blocked meanwhile, as the screen still shows the player of the last login.</summary>
    private static void Relogin()
    {
        PopupController.Instance.ShowInputBlocker(RELOGIN_BLOCKER_NAME, CanvasType.BlockingCanvas, RELOGIN_BLOCKER_TIMEOUT_SECONDS);
        LoginController.Instance.ReloadGame();
    }

    /// <summary>Forgets links that the server doesn't know any more: they were ended elsewhere.</summary>
    private static void ReconcileStaleProviderIdentity(List<string> linked)
    {
        if (!IsLastLoginProviderGoogleOrApple() || linked.Contains(DuzuCache.LastLoginProvider)) return;
        TW.StatsController.CountV2("preloader", 1, "provider_identity_stale", DuzuCache.LastLoginProvider);
        ClearProviderCache(DuzuCache.LastLoginProvider);
    }
}
