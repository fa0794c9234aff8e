namespace Duzu;

// The social network beside the account: never a login of its own here, only the way to friends.
public sealed partial class LoginAccountController
{
    private readonly LinkedFacebookReconnectState linkedFacebookReconnect = new();

    private static FacebookManager Social => FacebookManager.Instance;

    /// <summary>Goes on with the session at the social network if it's this player's, and ends it if it's somebody else's.</summary>
    private void TryRestoreLinkedFacebookSession(UserGetResponseData user)
    {
        linkedFacebookReconnect.PendingSnuid = user.snid == SNUID.FACEBOOK && IsProviderLinked(LoginAccountProviders.Facebook) ? user.snuid : "";
        linkedFacebookReconnect.ReconnectRequiredByTokenExpiry = user.isFbAccessTokenExpired;
        if (!IsProviderLinked(LoginAccountProviders.Facebook) || !Social.CanFetchFacebookFriends(linkedFacebookReconnect.PendingSnuid)) Social.Logout();
    }

    private async Task TryFetchLinkedFacebookPermissionsPostLogin()
    {
        if (!IsProviderLinked(LoginAccountProviders.Facebook) || !Social.IsLoggedIn) return;
        var isAllowed = await Social.HasFacebookFriendsPermission();
        if (!this.Exists()) return;
        linkedFacebookReconnect.ReconnectRequiredByPermissionCheck = Social.IsLoggedIn && !isAllowed;
        NotifyLinkedFacebookReconnectStateChanged();
    }

    /// <summary>Whether the social network can't be asked for the player's friends.</summary>
    public bool IsFacebookFriendsPermissionUnavailable() => !Social.IsLoggedIn || linkedFacebookReconnect.ReconnectRequiredByPermissionCheck;

    private void NotifyLinkedFacebookReconnectStateChanged() => LinkedFacebookReconnectStateChanged.Tell();

    /// <summary>Whether to offer another sign-in at the social network: friends who have come since can't be found without it.</summary>
    public bool ShouldShowLinkedFacebookReconnectUi() =>
        !IsFacebookLoginBypassed() && IsProviderLinked(LoginAccountProviders.Facebook) && IsLinkedFacebookReconnectRequiredForUserAction();

    /// <summary>Whether another sign-in is needed for what the player wants. Players who don't want to be found aren't asked.</summary>
    private bool IsLinkedFacebookReconnectRequiredForUserAction() => linkedFacebookReconnect.ReconnectRequiredByTokenExpiry
        || FriendsSyncController.Instance.BannerModel is { IsSyncOn: true } sync
            && (sync.CurrentState == FbSyncState.ReconnectRequired || linkedFacebookReconnect.ReconnectRequiredByPermissionCheck);
}
