namespace Duzu;

/// <summary>The social network as the login needs it. Without one, its buttons and its logins don't exist.</summary>
public interface ISocialNetwork
{
    bool IsInitialized { get; }
    /// <summary>Called once, with whether the network can be used.</summary>
    Action<bool>? OnInitCompleteListener { set; }
    bool IsLoggedIn { get; }
    bool HasValidAccessToken { get; }
    string CurrentUserId { get; }
    string AccessToken { get; }
    void StartFbLogin(Action success, Action<string> fail, bool forceReauth);
    void Logout();
    /// <summary>What a guest gets for connecting.</summary>
    (bool IsCash, long Amount) ConnectReward { get; }
}

/// <summary>Accounts of several providers linked to one player, as the login needs them.</summary>
public interface ILinkedAccounts
{
    /// <summary>Logins go through the linked accounts.</summary>
    bool ShouldUseAuthFlow { get; }
    bool ShouldUseFbLinkFlow { get; }
    bool HasActiveGoogleOrAppleProviderSession { get; }
    bool IsLastLoginProviderGoogleOrApple();
    bool ShouldCheckSessionOnLaunch(string provider);
    /// <summary>True when a login with the last provider has been started.</summary>
    bool TryProviderSessionLoginOnLaunch();
    void RequestLink(string provider);
    /// <summary>True when the login request was sent.</summary>
    bool StartProviderLogin(string provider, bool isAutoLogin);
    void ClearCachedProviderSession(string provider);
    void LogoutDeviceSilent();
    /// <summary>The providers that the server lists, for the login buttons; null while the feature is off.</summary>
    IReadOnlyList<string>? ProviderOrder { get; }
}
