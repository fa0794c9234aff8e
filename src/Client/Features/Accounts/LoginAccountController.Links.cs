namespace Duzu;

// Linking, unlinking and signing out, from any of their buttons.
public sealed partial class LoginAccountController
{
    /// <summary>Links an account at the provider; one that is linked already tells anew what has changed there.</summary>
    /// <param name="provider">Where the player signs in.</param>
    /// <param name="button">Waits meanwhile.</param>
    /// <param name="from">Where the picture of the reward is.</param>
    /// <returns>False when it hasn't come to that, or the player has to choose between two accounts first.</returns>
    public async Task<bool> RequestLink(string provider, Button button, Frame from)
    {
        if (await LoginAccountOAuthController.Instance.StartProviderLogin(provider) is not { } identity || !button.Exists()) return false;
        var answer = await Claim.Take<LoginAccountResponse>(button, "/user/loginAccount/link", identity, from, closes: false);
        if (answer is { status: LoginAccountStatus.Conflict })
        {
            LinkProgressConflictPopup.Open(identity, answer);
            return false;
        }
        if (answer != null) Take(answer);
        return answer != null;
    }

    /// <summary>Asks first: behind the last link there is only this device.</summary>
    public void RequestUnlink(string provider, Button button)
    {
        void Unlink() => Log.Watch(ExecuteUnlinkRequest(provider, button));
        if (linkedProviders is [var only] && only == provider)
            ShowStatusPopup("attention_2", "LOGIN_ACCOUNT_LAST_UNLINK_WARNING_BODY", ("LOGOUT", "logout", ExecuteLogoutRequest, PopupButtonColor.Yellow), ("LOGIN_ACCOUNT_UNLINK_BUTTON", "unlink", Unlink, PopupButtonColor.Red));
        else
            ShowStatusPopup("attention_1", "LOGIN_ACCOUNT_UNLINK_WARNING_BODY", ("CANCEL_TOKEN", "cancel", null, PopupButtonColor.Green), ("LOGIN_ACCOUNT_UNLINK_BUTTON", "unlink", Unlink, PopupButtonColor.Red), Named(provider));
    }

    private async Task ExecuteUnlinkRequest(string provider, Button button)
    {
        if (await Claim.Take<LoginAccountResponse>(button, "/user/loginAccount/unlink", new UnlinkAccount { provider = provider }, closes: false) is { } links) Take(links);
    }

    /// <summary>Who has no link hears what they would rely on.</summary>
    public void RequestLogout()
    {
        if (Utils.CheckAndShowOfflinePopup()) return;
        ShowStatusPopup("attention_3", HasAnyLinkedProviders() ? "LOGIN_ACCOUNT_LOGOUT_WARNING_BODY" : "LOGIN_ACCOUNT_LAST_UNLINK_WARNING_BODY",
            ("CANCEL_TOKEN", "cancel", null, PopupButtonColor.Green), ("LOGOUT", "logout", ExecuteLogoutRequest, PopupButtonColor.Red));
    }

    private static void ExecuteLogoutRequest()
    {
        TW.StatsController.GetInstance()?.setPid("");
        PopupController.Instance.HideAllActivePopups();
        LoginController.Instance.OnLogout();
    }
}
