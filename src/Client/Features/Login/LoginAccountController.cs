namespace Duzu;

/// <summary>By which accounts elsewhere the player is found again, and what linking another one brings.</summary>
public sealed class LoginAccountController : AbstractController<LoginAccountController>
{
    private static readonly string[] supportedProviders_ = ["google", "apple", "facebook"];

    private LoginAccountConfig? config_;
    private List<string> linked_ = [], rewarded_ = [];

    /// <summary>Links have come or gone.</summary>
    public event Action? Changed;

    public LoginAccountConfig? GetConfig() => config_;
    public bool HasAnyLinkedProviders() => linked_.Count > 0;
    public bool IsOnlyLink(string provider) => linked_ is [var only] && only == provider;
    public bool IsProviderLinked(string provider) => linked_.Contains(provider);

    /// <summary>Also known to who isn't signed in.</summary>
    public static string[] GetProviderOrder() => DuzuCache.LoginAccountProviderOrder is { Length: > 0 } order ? order.Split(',') : supportedProviders_;

    /// <summary>Whether friends at the social provider become friends here by themselves.</summary>
    public FriendSyncStatus FriendSync { get; private set; } = new();

    /// <summary>The name of the picture that came with a linked account; empty for none.</summary>
    public string OwnPicture { get; private set; } = "";

    /// <summary>What the first time brings, together with the link that it may take; null when that is nothing.</summary>
    public TokkaraPassReward? FriendSyncReward =>
        TokkaraPassReward.MergeRewards([.. TokkaraPassReward.DeserializeBulk(FriendSync.reward), .. RewardOf(FriendSync.provider) is { } linked ? [linked] : Array.Empty<TokkaraPassReward>()]).FirstOrDefault();

    /// <summary>For texts about it.</summary>
    public static Dictionary<string, string> Named(string provider) => new() { ["PROVIDER"] = NameOf(provider) };

    public static string NameOf(string provider) => provider.Length == 0 ? "" : char.ToUpperInvariant(provider[0]) + provider[1..];

    /// <summary>What linking it brings, coins before all else; null when that is nothing, or has been paid.</summary>
    public TokkaraPassReward? RewardOf(string provider) =>
        rewarded_.Contains(provider) ? null : LoginAccountRewardResolver.ResolveProviderRewards(config_, provider)?.MaxBy(reward => reward.type == TokkaraPassReward.RewardType.coins);

    public void Configure(JSONNode document)
    {
        var config = Records.ReadTyped<LoginAccountConfig>(document.ToString())!;
        if (config.IsStructurallyValid(out var fault)) config_ = config;
        else TWLogger.Log("Linked accounts: " + fault);
        if (config_?.providerOrder!.defaultOrder!.Intersect(supportedProviders_).ToArray() is { Length: > 0 } order) DuzuCache.LoginAccountProviderOrder = string.Join(',', order);
        RememberRewards();
    }

    /// <summary>How the server says they stand.</summary>
    public void Take(LoginAccountResponse links)
    {
        (linked_, rewarded_, FriendSync, OwnPicture) = (links.linkedProviders, links.rewardedProviders, links.friendSync, links.accountPicture);
        DuzuCache.LastLoginProvider = linked_.FirstOrDefault("");
        RememberRewards();
        Log.Tell(Changed);
    }

    /// <summary>For the sign-in screen, where nobody knows the player.</summary>
    private void RememberRewards() =>
        DuzuCache.LoginRewards = GetProviderOrder().Select(provider => (provider, reward: RewardOf(provider))).Where(row => row.reward != null).ToDictionary(row => row.provider, row => $"{row.reward!.type} {row.reward.point}");
}

public sealed class LoginAccountFeature : Feature
{
    public override IEnumerable<object> Rows =>
    [
        new ServerDocument("LoginAccountConfiguration", "loginAccountConfigVersion", "tw:t:LoginAccountConfigVersion")
        {
            IsNumbered = true, Document = "loginAccountConfig", Version = "loginAccountConfig.version", Take = document => LoginAccountController.Instance.Configure(document),
        },
    ];

    public override void OnLogin(UserGetResponse answer)
    {
        if (!answer.OfflineUser) LoginAccountController.Instance.Take(answer.user.Part<LoginAccountResponse>());
    }
}
