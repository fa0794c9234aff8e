namespace Duzu;

/// <summary>Knows by which accounts elsewhere the player is found again, and what linking another one brings.</summary>
public sealed partial class LoginAccountController : AbstractController<LoginAccountController>
{
    internal const string FacebookFriendsPermission = "user_friends";
    /// <summary>Where players are asked to sign in at the social network once more.</summary>
    public const string FB_RECONNECT_PLACEMENT_LOBBY_POPUP = "lobby_popup", FB_RECONNECT_PLACEMENT_FRIENDS_POPUP = "friendspopup",
        FB_RECONNECT_PLACEMENT_FRIENDS_ACTIONS = "friendsActions", FB_RECONNECT_PLACEMENT_LUCKY_KEYS = "luckyKeys",
        FB_RECONNECT_PLACEMENT_INVITE_LAYER = "inviteLayer";
    private const string RELOGIN_BLOCKER_NAME = "ReloginInputBlocker";
    private const float RELOGIN_BLOCKER_TIMEOUT_SECONDS = 15;

    internal static readonly string[] SupportedProviders = [LoginAccountProviders.Facebook, LoginAccountProviders.Google, LoginAccountProviders.Apple];

    private LoginAccountConfig? loginAccountConfig;
    private string[] linkedProviders = [], rewardedProviders = [];

    /// <summary>Told when links have come or gone.</summary>
    public News LinkedFacebookReconnectStateChanged { get; } = new();

    /// <summary>Whether the server offers to link accounts.</summary>
    public bool IsFeatureEnabled() => GetConfig() != null && IsExperimentEnabled();

    /// <summary>Whether accounts can be linked, known before the next login says so.</summary>
    public static bool IsExperimentEnabled() => DuzuCache.LoginAccountExperimentVariant > 1;

    public static void OpenLinkProgressPopup()
    {
        if (!Utils.CheckAndShowOfflinePopup()) ActionShowPopup.Create(POPUPS.LOGIN_ACCOUNT_LINK_POPUP).RunAction();
    }

    public bool HasAnyLinkedProviders() => linkedProviders.Length > 0;
    public bool HasLinkedGoogleOrApple() => IsProviderLinked(LoginAccountProviders.Google) || IsProviderLinked(LoginAccountProviders.Apple);
    public bool IsProviderLinked(string provider) => linkedProviders.Contains(provider);
    /// <summary>Whether the player has had the reward for linking this provider, which there is once.</summary>
    public bool IsProviderRewarded(string provider) => rewardedProviders.Contains(provider);

    /// <summary>Whether the player has ever linked the social network.</summary>
    public bool HasConnectedFacebookBefore() => IsProviderLinked(LoginAccountProviders.Facebook) || IsProviderRewarded(LoginAccountProviders.Facebook);

    /// <summary>The order of the providers' buttons. It's known before anybody is signed in, too.</summary>
    public static string[] GetProviderOrder() =>
        [.. (GetCachedProviderOrder() is { Length: > 0 } order ? order : SupportedProviders)
            .Where(provider => provider != LoginAccountProviders.Facebook || !IsFacebookLoginBypassed())];

    private static string[] GetCachedProviderOrder() => BuildProviderOrder(DuzuCache.LoginAccountProviderOrder.Split(','));

    private static void CacheProviderOrder(string[] order)
    {
        if (order.Length > 0) DuzuCache.LoginAccountProviderOrder = string.Join(',', order);
    }

    private static bool IsGoogleOrAppleProvider(string provider) => provider is LoginAccountProviders.Google or LoginAccountProviders.Apple;
    private static bool IsLastLoginProviderGoogleOrApple() => IsGoogleOrAppleProvider(DuzuCache.LastLoginProvider);

    /// <summary>Whether the server has switched the social network off.</summary>
    public static bool IsFacebookLoginBypassed() => !DuzuCache.FbLoginEnabled;

    private static string[] BuildProviderOrder(IEnumerable<string> order) => [.. order.Intersect(SupportedProviders)];

    /// <summary>Whether the server wants the player to be offered a link to the social network; it's offered once a login.</summary>
    public bool ShowFbPopup { get; set; }

    /// <summary>The name of the picture that came with a linked account; empty for none.</summary>
    public string OwnPicture => DuzuCache.OwnPicture;

    /// <summary>The values for texts about a provider.</summary>
    public static Dictionary<string, string> Named(string provider) => new() { ["PROVIDER"] = GetProviderDisplayName(provider) };

    public static string GetProviderDisplayName(string provider) => provider.Length == 0 ? "" : char.ToUpperInvariant(provider[0]) + provider[1..];

    /// <summary>The rewards that linking a provider still brings.</summary>
    internal List<TokkaraPassReward> RewardsOf(string provider) =>
        !IsFeatureEnabled() || IsProviderRewarded(provider) ? [] : LoginAccountRewardResolver.ResolveProviderRewards(GetConfig(), provider) ?? [];

    public void GetProviderRewardBreakdown(string provider, out long coins, out long cash)
    {
        var rewards = RewardsOf(provider);
        long Sum(TokkaraPassReward.RewardType type) => rewards.Where(reward => reward.type == type).Sum(reward => (long)reward.point);
        (coins, cash) = (Sum(TokkaraPassReward.RewardType.coins), Sum(TokkaraPassReward.RewardType.cash));
    }

    /// <summary>How many coins a provider brings, or the cash where there are none.</summary>
    public long GetProviderRewardAmount(string provider)
    {
        GetProviderRewardBreakdown(provider, out var coins, out var cash);
        return coins > 0 ? coins : cash;
    }

    public bool IsProviderRewardCash(string provider)
    {
        GetProviderRewardBreakdown(provider, out var coins, out var cash);
        return coins < 1 && cash > 0;
    }

    public void ApplyLoginAccountConfig(JSONNode document)
    {
        var config = Records.ReadTyped<LoginAccountConfig>(document)!;
        if (config.IsStructurallyValid(out var fault)) loginAccountConfig = config;
        else MarkLoginAccountConfigVersionStale(fault);
        CacheProviderOrder(BuildProviderOrder(GetConfig()?.providerOrder!.defaultOrder! ?? []));
        // Before a login nobody knows what the player has had.
        if (LoginController.Instance.IsLoggedIn) RememberRewards();
    }

    /// <summary>Has the next login ask for another configuration.</summary>
    private static void MarkLoginAccountConfigVersionStale(string reason)
    {
        TWLogger.Log("Linked accounts: " + reason);
        DuzuCache.ForgetConfigurationVersion(Document);
    }

    internal void OnUserLogin(UserGetResponseData user)
    {
        var links = user.Part<LoginAccountResponse>();
        if (!IsExperimentEnabled()) (loginAccountConfig, DuzuCache.LoginAccountProviderOrder) = (null, "");
        ReconcileStaleProviderIdentity(links.linkedProviders);
        Take(links);
        TryRestoreLinkedFacebookSession(user);
        Log.Watch(TryFetchLinkedFacebookPermissionsPostLogin());
    }

    /// <summary>Stores the player's linked accounts, as the server tells them.</summary>
    public void Take(LoginAccountResponse links)
    {
        linkedProviders = BuildProviderOrder(links.linkedProviders);
        if (links.rewardedProviders != null) rewardedProviders = BuildProviderOrder(links.rewardedProviders);
        DuzuCache.OwnPicture = links.accountPicture ?? OwnPicture;
        SyncPromoBlockedByPrimaryProviderState();
        DuzuCache.CanShowLoginAdoptionIncentive |= !HasAnyLinkedProviders();
        if (links.friendSync != null) FriendsSyncController.Instance.Take(links.friendSync);
        DuzuCache.LastLoginProvider = ResolvePreferredLastLoginProvider();
        RememberRewards();
        NotifyLinkedFacebookReconnectStateChanged();
    }

    /// <summary>The first provider that is linked, in the order in which they are offered.</summary>
    private string ResolvePreferredLastLoginProvider() => GetProviderOrder().FirstOrDefault(IsProviderLinked) ?? linkedProviders.FirstOrDefault("");

    /// <summary>Remembers the rewards for the sign-in screen, where nobody knows the player.</summary>
    private void RememberRewards() =>
        DuzuCache.LoginRewards = GetProviderOrder().Where(provider => GetProviderRewardAmount(provider) > 0)
            .ToDictionary(provider => provider, provider => $"{(IsProviderRewardCash(provider) ? "cash" : "coins")} {GetProviderRewardAmount(provider)}");
}

public sealed class LoginAccountFeature : Feature
{
    public override IEnumerable<object> Rows =>
    [
        new ServerDocument(LoginAccountController.Document, "loginAccountConfigVersion", "tw:t:LoginAccountConfigVersion")
        {
            IsNumbered = true, Document = "loginAccountConfig", Version = "loginAccountConfig.version",
            Take = document => LoginAccountController.Instance.ApplyLoginAccountConfig(document),
        },
        new Hears<LoginAccountResponse>(links => LoginAccountController.Instance.Take(links)),
    ];

    public override void OnOutOfDate() => LoginController.Instance.ReloadGame();

    public override void OnLogin(UserGetResponse answer)
    {
        if (answer.OfflineUser) return;
        DuzuCache.LoginAccountExperimentVariant = ExperimentController.Variant(ExperimentNames.TK_AUTH_LINK_SETUP);
        var told = answer.user.Part<LoginAccountLogin>();
        if (told.fbConnectReward.Exists) DuzuCache.SnConnectReward = told.fbConnectReward.ToString();
        if (told.loginRewardGranted is { } isGranted) DuzuCache.IsLoginAdoptionCoinRewardCollected = isGranted;
        LoginAccountController.Instance.ShowFbPopup = told.showFbPopup == true;
        LoginAccountController.Instance.OnUserLogin(answer.user);
        DuzuCache.CanShowLoginAdoptionIncentive = told.loginRewardGranted != null || !LoginAccountController.Instance.HasAnyLinkedProviders();
    }

    public override void OnExtendedLogin(UserGetExtendedResponse answer)
    {
        if (answer.Part<LoginAccountExtended>().isGuestEligibleForAutoLogin is { } isEligible) DuzuCache.IsGuestEligibleForAutoLogin = isEligible;
    }
}

public static partial class ExperimentNames
{
    /// <summary>The experiment with reminders to link accounts, which tell what that brings, above 1.</summary>
    public const string TK_AUTH_LINK_SETUP = "tk_auth_link_setup";
}
