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
    public async Task<LinkAccount?> SignIn(string provider)
    {
        // Who isn't signed in counts as offline, and is here to change it.
        if (Network.Reachability == Reachability.NotReachable && Utils.CheckAndShowOfflinePopup()) return null;
        Cancel();
        using var wait = waiting_ = new();
        Schedule(GiveUp, AuthTimeoutSeconds);
        Count("provider_request", provider);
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
            var code = await browser.Receive(state, wait.Token) ?? throw new SignInException();
            Application.ComeForward();
            if (code.Length == 0) return null;
            var answer = await Ask<SignInTicket>("signIn", new SignInProof { provider = provider, code = code, code_verifier = verifier, redirect_uri = browser.Address, nonce = nonce });
            Count("provider_response", provider + "_success");
            return ProviderIdentity.Of<LinkAccount>(provider, answer);
        }
        catch (OperationCanceledException) { return null; }
        catch (SignInException)
        {
            Count("provider_response", provider + "_failure");
            TellOfFailure();
            return null;
        }
        finally
        {
            if (waiting_ == wait)
            {
                waiting_ = null;
                Cancel(nameof(GiveUp));
            }
        }
    }

    private void GiveUp()
    {
        Cancel();
        TellOfFailure();
    }

    private static void TellOfFailure() => ActionShowGenericPopup.Create("ERROR_POPUP_TITLE", "SIGN_IN_FAILED", primaryButtonText: "PRIVACY_OKAY").RunAction();

    private sealed class SignInException : Exception;

    /// <summary>Somebody who has closed the browser must have a way back.</summary>
    private sealed class WaitingMessage : IDisposable
    {
        private readonly ActionShowGenericPopup popup_;

        public WaitingMessage(string provider, Action cancel) =>
            (popup_ = ActionShowGenericPopup.Create("SIGN_IN_WAITING_TITLE", "SIGN_IN_WAITING_TEXT", cancel, cancel, "CANCEL_TOKEN", secondaryActionOnClose: true,
                bodyArgs: new() { ["PROVIDER"] = LoginAccountController.NameOf(provider) }, continueButtonColor: PopupButtonColor.Blue)).RunAction();

        public void Dispose() => popup_.Withdraw();
    }

    private static async Task<T> Ask<T>(string what, object request) where T : class, new() =>
        await Server.Call<T>("/user/loginAccount/" + what, request) is { Success: true, Payload: { } answer } ? answer : throw new SignInException();

    /// <summary>Tests are the browser themselves.</summary>
    internal static Func<string, bool> OpenPage { get; set; } = Application.OpenLink;

    private static void Open(string address)
    {
        if (!OpenPage(address)) throw new SignInException();
    }

    private static string Random() => Base64Url(RandomNumberGenerator.GetBytes(32));
    private static string Base64Url(byte[] bytes) => Convert.ToBase64String(bytes).TrimEnd('=').Replace('+', '-').Replace('/', '_');

    private static void Count(string what, string result) => TW.StatsController.CountV2("user_load_trigger", 1, "auth", what, result, "", DuzuCache.Duid);
}
