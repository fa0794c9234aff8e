namespace Duzu;

/// <summary>
/// Signs in at a provider in the player's browser. The browser brings a code back to this game, and only this game can exchange it for who the player is:
/// no password and no token ever stands in an address.
/// </summary>
public sealed class LoginAccountOAuthController : AbstractController<LoginAccountOAuthController>
{
    private const float AuthTimeoutSeconds = 600;
    internal const string Cancelled = "cancelled", Offline = "offline";

    private IOAuthBrowserHandler oauthPlatform = null!;
    private CancellationTokenSource? attempt_;
    private string activeProvider = "", state_ = "", failure_ = "";
    private Dictionary<string, string> answer_ = [];

    protected override void Initialize() => oauthPlatform = OAuthPlatformFactory.Create(this);

    public bool IsAuthInProgress() => attempt_ != null;

    /// <summary>Gives up a sign-in: the player has thought better of it, or closed the browser.</summary>
    private void Cancel()
    {
        var attempt = attempt_;
        (attempt_, state_) = (null, "");
        attempt?.Cancel();
    }

    protected override void OnDestroyed()
    {
        Cancel();
        base.OnDestroyed();
    }

    /// <summary>Signs in at a provider. Another sign-in that still waits is given up: the player may have closed its page.</summary>
    /// <returns>Null when they have signed in there; else why not. On the sign-in screen they are told.</returns>
    public async Task<string?> StartProviderLogin(string provider)
    {
        // Who isn't signed in counts as offline, and is here to change it.
        if (Network.Reachability == Reachability.NotReachable && Utils.CheckAndShowOfflinePopup()) return Offline;
        Cancel();
        using var attempt = attempt_ = new();
        (activeProvider, failure_) = (provider, Cancelled);
        LoginAccountController.ForgetIdentityToken(provider);
        Schedule(() => { if (attempt_ == attempt) FailAuthFromPlatform(provider, "auth_timeout"); }, AuthTimeoutSeconds);
        try
        {
            var identity = await Authorise(provider, attempt.Token);
            TrackProviderResponse(provider, "success", "none");
            DuzuCache.ProviderSignInTime = Utils.SecondsNow();
            LoginAccountController.KeepIdentityToken(provider, identity);
            return null;
        }
        catch (OperationCanceledException) { return failure_; }
        catch (SignInException failure)
        {
            if (attempt_ == attempt) FailAuthFromPlatform(provider, failure.Message);
            return failure.Message;
        }
        finally
        {
            if (attempt_ == attempt) attempt_ = null;
        }
    }

    private async Task<SignInTicket> Authorise(string provider, CancellationToken end)
    {
        var page = await Ask<SignInPage>("page", new { provider });
        end.ThrowIfCancellationRequested();
        using var browser = new BrowserAnswer();
        var (verifier, nonce) = (Utils.GenerateRandomBase64Url(32), Utils.GenerateRandomBase64Url(16));
        state_ = Utils.GenerateRandomBase64Url(16);
        using var message = new WaitingMessage(provider, Cancel);
        TrackProviderRequest(provider);
        oauthPlatform.Open(CreateOAuthUrl(page.url, "code", page.clientId, browser.Address, page.scope, state_, "query", nonce, "select_account",
            Utils.GenerateCodeChallenge(verifier), "S256"));
        // A player who gives up can try again at once: the door takes its time to close.
        await browser.Receive(HandleOAuthUrl, end).WaitAsync(end);
        Application.ComeForward();
        if (answer_.GetValueOrDefault("error") is { Length: > 0 } error) throw new SignInException(error);
        return await Ask<SignInTicket>("signIn", new SignInProof
        {
            provider = provider, code = answer_.GetValueOrDefault("code", ""), code_verifier = verifier, redirect_uri = browser.Address,
            nonce = nonce,
        });
    }

    internal static string CreateOAuthUrl(string authEndpoint, string responseType, string clientId, string redirectUri, string scope, string state,
        string responseMode, string nonce, string prompt, string codeChallenge, string codeChallengeMethod)
    {
        (string Name, string Value)[] query =
        [
            ("response_type", responseType), ("client_id", clientId), ("redirect_uri", redirectUri), ("scope", scope), ("state", state),
            ("nonce", nonce), ("prompt", prompt),
            ("code_challenge", codeChallenge), ("code_challenge_method", codeChallengeMethod), ("response_mode", responseMode),
        ];
        return $"{authEndpoint}?{string.Join('&', query.Select(part => $"{part.Name}={Uri.EscapeDataString(part.Value)}"))}";
    }

    /// <returns>False for what isn't the answer to this attempt, or comes a second time.</returns>
    private bool HandleOAuthUrl(string url)
    {
        var answer = Utils.ParseParams(url);
        if (state_.Length == 0 || answer.GetValueOrDefault("state") != state_) return false;
        (state_, answer_) = ("", answer);
        return true;
    }

    internal void OnAuthCallbackError(string message) => FailAuthFromPlatform(activeProvider, message);

    private void FailAuthFromPlatform(string provider, string reason)
    {
        if (!IsAuthInProgress() || provider != activeProvider) return;
        failure_ = reason;
        Cancel();
        TrackProviderResponse(provider, "failure", reason);
        if (SceneController.Instance.IsInLoading()) ShowError("LOGIN_ACCOUNT_PROVIDER_LINK_ERROR_BODY", provider);
    }

    private static void ShowError(string token, string provider) =>
        ActionShowGenericPopup.Create("LOGIN_ACCOUNT_UHOH_TITLE", token, showClose: true, trackingData: "login_oauth_error",
            bodyArgs: LoginAccountController.Named(provider))
            .RunAction();

    private sealed class SignInException(string reason) : Exception(reason);

    /// <summary>A message while the browser is open: somebody who has closed it must have a way back.</summary>
    private sealed class WaitingMessage : IDisposable
    {
        private readonly ActionShowGenericPopup popup_;

        public WaitingMessage(string provider, Action cancel) =>
            (popup_ = ActionShowGenericPopup.Create("SIGN_IN_WAITING_TITLE", "SIGN_IN_WAITING_TEXT", cancel, cancel, "CANCEL_TOKEN",
                secondaryActionOnClose: true,
                bodyArgs: LoginAccountController.Named(provider), continueButtonColor: PopupButtonColor.Blue)).RunAction();

        public void Dispose() => popup_.Withdraw();
    }

    private static async Task<T> Ask<T>(string what, object request) where T : class, new() =>
        await Server.Call<T>("/user/loginAccount/" + what, request) is { Success: true, Payload: { } answer } ? answer : throw new SignInException("no_answer");

    private static void TrackProviderRequest(string provider) => Count("provider_request", provider);

    private static void TrackProviderResponse(string provider, string status, string errorCode) =>
        Count("provider_response",
            $"{provider}_{status}_{string.Concat(errorCode.ToLowerInvariant().Select(c => char.IsLetterOrDigit(c) ? c : '_')).Trim('_')}");

    private static void Count(string what, string result) => TW.StatsController.CountV2("user_load_trigger", 1, "auth", what, result, "", DuzuCache.Duid);
}
