namespace Duzu;

// Whether who comes back by an account elsewhere has to sign in there again.
public sealed partial class LoginAccountController
{
    internal const string Document = "LoginAccountConfiguration";

    /// <summary>
    /// Stored in place of the time of the last sign-in once the player was asked for another: they aren't asked again until they have signed in.
    /// </summary>
    private const long Declined = -1;

    private bool configLoaded;

    /// <summary>Whether there was a login since the program's start: only the first asks for another sign-in at a provider.</summary>
    internal static bool HasLaunched { get; set; }

    /// <summary>The configuration; before a login it's the one that the device keeps.</summary>
    public LoginAccountConfig? GetConfig()
    {
        if (loginAccountConfig == null && !configLoaded) LoadLoginAccountConfigFromCache();
        return loginAccountConfig;
    }

    private void LoadLoginAccountConfigFromCache()
    {
        configLoaded = true;
        if (DuzuCache.LoginAccountConfigVersion > 0)
            ConfigurationController.Instance.LoadConfigurationAsJson(Document, $"{DuzuCache.LoginAccountConfigVersion}",
                kept => { if (kept.Exists) ApplyLoginAccountConfig(kept); });
    }

    /// <summary>Whether players who have signed out are asked at each start how to sign in, until they have chosen.</summary>
    internal bool ShouldUseAuthFlow() => IsFeatureEnabled();

    /// <summary>Whether to sign in at the provider again: at each start, or when the last time is too long ago, as the server wants it.</summary>
    private bool ShouldCheckSessionOnLaunch(string provider)
    {
        if (!IsExperimentEnabled() || GetConfig() is not { } config) return false;
        if (DuzuCache.ProviderSignInTime == Declined) return false;
        // Linked on another device, or before this one kept the time: it begins now.
        if (DuzuCache.ProviderSignInTime == 0)
        {
            DuzuCache.ProviderSignInTime = Utils.SecondsNow();
            return false;
        }
        var seconds = config.providerSessionReauthTtlSeconds!.GetTtlSeconds(provider);
        return seconds < 0 ? config.providerSessionCheckOnLaunch!.IsEnabled(provider) : Utils.SecondsNow() - DuzuCache.ProviderSignInTime >= seconds;
    }

    /// <summary>
    /// Asks the player, after the program's start, to sign in at their provider again if it's time. The social provider is only asked for friends.
    /// </summary>
    /// <returns>Whether the player is being asked.</returns>
    internal bool TryProviderSessionLoginOnLaunch()
    {
        var (isLaunch, provider) = (!HasLaunched, DuzuCache.LastLoginProvider);
        HasLaunched = true;
        if (!isLaunch || DuzuCache.Pid.Length == 0 || !IsGoogleOrAppleProvider(provider) || !ShouldCheckSessionOnLaunch(provider)) return false;
        // What proves who they are there isn't stored.
        DuzuCache.ProviderSignInTime = Declined;
        LoginController.Instance.HandleProviderLoginFailureFromOAuth(provider, isAutoLogin: true);
        return true;
    }
}
