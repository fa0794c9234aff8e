namespace Duzu;

/// <summary>What linked accounts bring about, from any of their buttons.</summary>
public static class AccountLink
{
    private static LoginAccountController Accounts => LoginAccountController.Instance;

    /// <summary>Links an account at the provider; one that is linked already tells anew what has changed there.</summary>
    /// <param name="provider">Where the player signs in.</param>
    /// <param name="button">Waits meanwhile.</param>
    /// <param name="from">Where the picture of the reward is.</param>
    /// <returns>False when it hasn't come to that, or the player has to choose between two accounts first.</returns>
    public static async Task<bool> Link(string provider, Button button, Frame from)
    {
        if (await LoginAccountOAuthController.Instance.SignIn(provider) is not { } identity || !button.Exists()) return false;
        var answer = await Claim.Take<LoginAccountResponse>(button, "/user/loginAccount/link", identity, from, closes: false);
        if (answer is { status: LoginAccountResponse.Conflict, currentAccount: { } here, conflicts: [{ existingAccount: { } saved }, ..] })
        {
            LinkProgressConflictPopup.Ask(identity, here, saved);
            return false;
        }
        if (answer != null) Accounts.Take(answer);
        return answer != null;
    }

    /// <summary>Whether friends at the social provider become friends here by themselves. Where that takes a sign-in first, there is one.</summary>
    public static async Task<bool> SyncFriends(bool isOn, Button button, Frame from)
    {
        bool IsToldFriends() => Accounts.FriendSync.state is FbSyncState.ConnectedNeedsSync or FbSyncState.Hidden;
        var provider = Accounts.FriendSync.provider;
        if (isOn && !IsToldFriends())
        {
            if (!await Link(provider, button, from)) return false;
            if (!IsToldFriends())
            {
                ActionShowGenericPopup.Create("NOTE", "FB_RESTRICTED_ACCESS", primaryButtonText: "PRIVACY_OKAY", bodyArgs: LoginAccountController.Named(provider)).RunAction();
                return false;
            }
        }
        if (await Claim.Take<LoginAccountResponse>(button, "/user/friends/sync", new SyncFriends { enabled = isOn }, from, closes: false) is not { } links) return false;
        TW.StatsController.CountV2("friend_list", 1, "friend_sync_write", isOn ? "success_on" : "success_off");
        Accounts.Take(links);
        if (isOn) await FriendController.Instance.Refresh();
        return true;
    }
}
