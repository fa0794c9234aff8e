using System.Security.Cryptography;
using System.Text;

namespace Duzu;

/// <summary>
/// Signs in at a provider in the player's browser. The browser brings back a code to this game, which only this game can
/// change for a word on who it was: no password and no token ever stands in an address.
/// </summary>
public sealed class LoginAccountOAuthController : AbstractController<LoginAccountOAuthController>
{
    private const float AuthTimeoutSeconds = 600;
    private CancellationTokenSource? waiting_;

    /// <summary>The player has thought better of it, or closed the browser.</summary>
    public void Cancel() => waiting_?.Cancel();

    protected override void OnDestroyed()
    {
        Cancel();
        base.OnDestroyed();
    }

    /// <summary>Another that still waits is given up: the player may have closed its page.</summary>
    /// <returns>Who the player is there. Null when they left it; of a failure they are told.</returns>
    public async Task<LinkAccount?> StartProviderLogin(string provider)
    {
        // Who isn't signed in counts as offline, and is here to change it.
        if (Network.Reachability == Reachability.NotReachable && Utils.CheckAndShowOfflinePopup()) return null;
        Cancel();
        using var wait = waiting_ = new();
        var isLate = false;
        var limit = this.RunAfterDelay(AuthTimeoutSeconds, () =>
        {
            isLate = true;
            wait.Cancel();
        });
        TrackProviderRequest(provider);
        try
        {
            var page = await Ask<SignInPage>("page", new { provider });
            using var browser = new BrowserAnswer();
            var (state, verifier, nonce) = (Random(), Random(), Random());
            var query = new Dictionary<string, string>
            {
                ["response_type"] = "code", ["client_id"] = page.clientId, ["redirect_uri"] = browser.Address, ["scope"] = page.scope, ["state"] = state, ["nonce"] = nonce,
                ["prompt"] = "select_account", ["code_challenge"] = Base64Url(SHA256.HashData(Encoding.UTF8.GetBytes(verifier))), ["code_challenge_method"] = "S256",
            };
            using var message = new WaitingMessage(provider, Cancel);
            Open($"{page.url}?{string.Join('&', query.Select(part => $"{part.Key}={Uri.EscapeDataString(part.Value)}"))}");
            var (code, error) = await browser.Receive(state, wait.Token);
            Application.ComeForward();
            if (error.Length > 0) throw new SignInException(error);
            if (code.Length == 0)
            {
                TrackProviderResponse(provider, "failure", "access_denied");
                return null;
            }
            var answer = await Ask<SignInTicket>("signIn", new SignInProof { provider = provider, code = code, code_verifier = verifier, redirect_uri = browser.Address, nonce = nonce });
            TrackProviderResponse(provider, "success", "none");
            DuzuCache.ProviderSignInTime = Utils.SecondsNow();
            if (answer.friendsToken.Length > 0) FacebookManager.Instance.StartSession(answer);
            return ProviderIdentity.Of<LinkAccount>(provider, answer);
        }
        catch (OperationCanceledException)
        {
            if (isLate) Fail(provider, "auth_timeout");
            return null;
        }
        catch (SignInException failure)
        {
            Fail(provider, failure.Message);
            return null;
        }
        finally
        {
            limit?.Stop();
            if (waiting_ == wait) waiting_ = null;
        }
    }

    private static void Fail(string provider, string reason)
    {
        TrackProviderResponse(provider, "failure", reason);
        ActionShowGenericPopup.Create("LOGIN_ACCOUNT_UHOH_TITLE", "LOGIN_ACCOUNT_PROVIDER_LINK_ERROR_BODY", primaryButtonText: "PRIVACY_OKAY", showClose: true, trackingData: "login_oauth_error", bodyArgs: LoginAccountController.Named(provider)).RunAction();
    }

    private sealed class SignInException(string reason) : Exception(reason);

    /// <summary>Somebody who has closed the browser must have a way back.</summary>
    private sealed class WaitingMessage : IDisposable
    {
        private readonly ActionShowGenericPopup popup_;

        public WaitingMessage(string provider, Action cancel) =>
            (popup_ = ActionShowGenericPopup.Create("SIGN_IN_WAITING_TITLE", "SIGN_IN_WAITING_TEXT", cancel, cancel, "CANCEL_TOKEN", secondaryActionOnClose: true,
                bodyArgs: new() { ["PROVIDER"] = LoginAccountController.GetProviderDisplayName(provider) }, continueButtonColor: PopupButtonColor.Blue)).RunAction();

        public void Dispose() => popup_.Withdraw();
    }

    private static async Task<T> Ask<T>(string what, object request) where T : class, new() =>
        await Server.Call<T>("/user/loginAccount/" + what, request) is { Success: true, Payload: { } answer } ? answer : throw new SignInException("no_answer");

    /// <summary>Tests are the browser themselves.</summary>
    internal static Func<string, bool> OpenPage { get; set; } = Application.OpenLink;

    private static void Open(string address)
    {
        if (!OpenPage(address)) throw new SignInException("auth_open_failed");
    }

    private static string Random() => Base64Url(RandomNumberGenerator.GetBytes(32));
    private static string Base64Url(byte[] bytes) => Convert.ToBase64String(bytes).TrimEnd('=').Replace('+', '-').Replace('/', '_');

    private static void TrackProviderRequest(string provider) => Count("provider_request", provider);

    private static void TrackProviderResponse(string provider, string status, string errorCode) =>
        Count("provider_response", $"{provider}_{status}_{string.Concat(errorCode.ToLowerInvariant().Select(c => char.IsLetterOrDigit(c) ? c : '_')).Trim('_')}");

    private static void Count(string what, string result) => TW.StatsController.CountV2("user_load_trigger", 1, "auth", what, result, "", DuzuCache.Duid);
}
