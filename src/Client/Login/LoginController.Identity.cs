/*
 * Handles the end of a social-network login and forgets stored identities. A success goes on to
 * the server through the linked accounts or LoginInternal; a failure returns to the buttons. The
 * clearing methods differ in reach: clearCachedUser also drops provider data and logs out of the
 * network, ClearInvalidSessionIdentity resets the stored user and the session, and
 * ClearCachedProviderSession takes one provider. A locked account leads to AskForKey, and both of
 * its answers run startLoginProcess again.
 */
namespace Duzu;

// Results of logins with other identities, and forgetting them.
public sealed partial class LoginController
{
    private const int LongestReason = 50;

    /// <summary>A login that begins in the lobby, the settings or among friends.</summary>
    public void OnExternalFbLogin() => StartLogin(LoginModes.LOGIN_FACEBOOK);

    public void OnSnLoginComplete()
    {
        SetSpinnerText("STATE_LOGIN_DESCR_TEXT");
        TWLogger.Log("LoginController::OnSnLoginComplete ");
        // WasSnLoggedIn and CanAutoLogin read this time later to decide whether the player may
        // come in without signing in again.
        DuzuCache.LastSnSessionTime = Clock.UtcNow.ToLocalTime();
        if (!SceneController.Instance.IsInLoading()) TW.StatsController.CountV2("fb_connect", 1, "ingame_login_success");
        // Copied before it is cleared, so this login keeps its mark and the next one starts
        // without it.
        var automatic = pendingFacebookAutoProviderLogin;
        pendingFacebookAutoProviderLogin = false;
        // If the linked accounts send no request, LoginInternal sends one, so a successful sign-in
        // still reaches the server.
        if (!UsesLinkedAccounts || !LinkedAccounts!.StartProviderLogin(Facebook, automatic)) LoginInternal();
    }

    public void OnSnLoginFail(string error)
    {
        TWLogger.Log($"LoginController::OnSnLoginFail {error}");
        TW.StatsController.OpenV2((SceneController.Instance.IsInLoading() ? "fb_connect_cancel" : "fb_connect_ingame_cancel:") + SanitiseAndResize(error, '-', LongestReason), 0);
        pendingFacebookAutoProviderLogin = false;
        BackToButtons();
    }

    /// <summary>Makes a text fit the name of a statistic.</summary>
    internal static string SanitiseAndResize(string? val, char defReplaceChar, int size)
    {
        // Null becomes an empty text. With '-' and size 7, "a,b|cdefg" turns into "a-b-cdefg" and
        // is then cut to "a-b-cde".
        var text = string.Concat((val ?? "").Select(c => c is '\n' or '\r' or '|' or ',' or '"' ? defReplaceChar : c));
        return text.Length > size ? text[..size] : text;
    }

    private void BackToButtons()
    {
        // Released before the buttons appear, because StartLogin ignores a press while a login
        // counts as running.
        IsLoginInProgress = false;
        ShowLoginButtons();
    }

    private static void clearCachedUser(bool preserveGuestIdentity)
    {
        // Read before SaveUserInfo overwrites them. A guest is kept only with both pid and token;
        // with one of them empty, both are dropped.
        var (pid, token) = (DuzuCache.Pid, DuzuCache.AccessToken);
        var keepsGuest = preserveGuestIdentity && DuzuCache.Snid == SNUID.GUEST && pid != "" && token != "";
        DuzuCache.SaveUserModel("");
        DuzuCache.SaveUserInfo(keepsGuest ? pid : "", SNUID.GUEST, "", keepsGuest ? token : "");
        DuzuCache.AppleLoginUserKey = DuzuCache.AppleIdToken = DuzuCache.GoogleIdToken = "";
        DuzuCache.GoogleEmail = DuzuCache.GoogleLoginUserKey = DuzuCache.LastLoginProvider = "";
        SocialNetwork?.Logout();
        UserController.Instance.LoadCachedUser();
    }

    private static void ClearInvalidSessionIdentity()
    {
        DuzuCache.SaveUserModel("");
        DuzuCache.SaveUserInfo("", SNUID.GUEST, "", "");
        UserController.Instance.LoadCachedUser();
        SessionController.Instance.UpdateInfo("", SNUID.GUEST, "");
    }

    /// <summary>Signed in as somebody new, the player would have lost everything without a word.</summary>
    private void AskForKey()
    {
        isPlayerChoosing_ = true;
        ShowWhenPossible(ActionShowGenericPopup.Create("KEY_LOST_TITLE", "KEY_LOST_TEXT", TryKeyAgain, BeginAnew, "BTN_RETRY", "KEY_LOST_NEW", twoButtons: true, backButtonClose: false));
    }

    private void TryKeyAgain()
    {
        // The restart tests IsAccountLocked again, so the question comes back if the account is
        // still locked.
        Secrets.Forget();
        startLoginProcess();
    }

    private void BeginAnew()
    {
        DuzuCache.LeaveLockedAccount();
        ClearInvalidSessionIdentity();
        startLoginProcess();
    }

    private static void ClearCachedProviderSession(string provider)
    {
        if (LinkedAccounts != null) LinkedAccounts.ClearCachedProviderSession(provider);
        else if (provider == Facebook) SocialNetwork?.Logout();
        else if (provider == Google) DuzuCache.GoogleIdToken = DuzuCache.GoogleEmail = DuzuCache.GoogleLoginUserKey = DuzuCache.GoogleOAuthState = DuzuCache.GoogleOAuthVerifier = "";
        else if (provider == Apple) DuzuCache.AppleIdToken = DuzuCache.AppleLoginUserKey = DuzuCache.AppleOAuthState = DuzuCache.AppleAuthenticatedPid = "";
    }
}
