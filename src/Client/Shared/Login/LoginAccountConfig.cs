using System.Globalization;
using System.Text.Json.Nodes;

namespace Duzu;

/// <summary>How the server wants accounts of other providers linked, and what for. Records that it sends as null are null.</summary>
public sealed class LoginAccountConfig
{
    public int version;
    public LoginAccountProviderOrder? providerOrder = new();
    public LoginAccountProviderSessionCheck? providerSessionCheckOnLaunch = new();
    public LoginAccountProviderSessionReauthTtl? providerSessionReauthTtlSeconds = new();
    public LoginAccountLinkReward? linkReward = new();
    public LoginAccountNudgeConfig? nudges = new();
    public LinkedFacebookReconnectNudgeConfig? linkedFacebookReconnectNudge = new();

    /// <param name="reason">What is wrong; empty when nothing is.</param>
    public bool IsStructurallyValid(out string reason)
    {
        reason = this switch
        {
            { version: < 1 } => "version_invalid",
            { providerOrder: null } => "provider_order_null",
            { providerOrder.defaultOrder: null } => "provider_order_default_null",
            { providerSessionCheckOnLaunch: null } => "provider_session_check_null",
            { providerSessionReauthTtlSeconds: null } => "provider_session_ttl_null",
            { linkReward: null } => "link_reward_null",
            _ => "",
        };
        return reason.Length == 0;
    }
}

public sealed class LoginAccountProviderOrder
{
    public List<string>? defaultOrder = [];
    public Dictionary<string, List<string>>? regions = [];
}

/// <summary>For each provider, whether players who come back by it sign in there again at every start of the game.</summary>
public sealed class LoginAccountProviderSessionCheck
{
    public bool facebook, google, apple;

    public bool IsEnabled(string provider) => provider switch
    {
        LoginAccountProviders.Facebook => facebook,
        LoginAccountProviders.Google => google,
        LoginAccountProviders.Apple => apple,
        _ => false,
    };
}

/// <summary>For each provider, the seconds after which players sign in there again; below 0 for never.</summary>
public sealed class LoginAccountProviderSessionReauthTtl
{
    public int facebook = -1, google = -1, apple = -1;

    public int GetTtlSeconds(string provider) => provider switch
    {
        LoginAccountProviders.Facebook => facebook,
        LoginAccountProviders.Google => google,
        LoginAccountProviders.Apple => apple,
        _ => -1,
    };
}

public sealed class LoginAccountLinkReward
{
    public bool rewardOncePerProvider = true;
    public Dictionary<string, LoginAccountRewardConfig>? providers = [];
    /// <summary>The rewards by id, each a group of them.</summary>
    public JsonObject? allRewards;
}

public sealed class LoginAccountRewardConfig
{
    public List<int>? rewardIds = [];
}

/// <summary>When players are reminded that they can link accounts: one rhythm up to a level, another from there on.</summary>
public sealed class LoginAccountNudgeConfig
{
    public int levelThreshold;
    public LoginAccountNudgeCadenceConfig? preLevel = new(), postLevel = new();
    public List<int>? rewardIds = [];
    /// <summary>The number of players who have linked accounts, as the reminder shows it; null to show none.</summary>
    public string? playerCount;
}

public sealed class LoginAccountNudgeCadenceConfig
{
    public int sessions, cooldownHours;
}

/// <summary>When players are reminded to sign in at the social provider again, without which new friends aren't found.</summary>
public sealed class LinkedFacebookReconnectNudgeConfig
{
    public bool enabled = true;
    /// <summary>The number of logins from one reminder to the next, and the most reminders for a player; -1 for any number.</summary>
    public int sessionGap = 3, maxShowsPerPid = -1;
    public int cooldownHours;
}

public static class LoginAccountRewardResolver
{
    /// <summary>The rewards for linking the provider; null when there are none.</summary>
    public static List<TokkaraPassReward>? ResolveProviderRewards(LoginAccountConfig? config, string provider)
    {
        if (config?.linkReward is not { allRewards: { } all, providers: { } providers } || providers.GetValueOrDefault(provider)?.rewardIds is not { } ids)
            return null;
        var rewards = ids.SelectMany(id => Read(all, id)).ToList();
        return rewards.Count > 0 ? TokkaraPassReward.MergeRewards(rewards) : null;
    }

    /// <summary>What the reminders promise: the first group that there is.</summary>
    public static TokkaraPassReward? ResolvePromoRewardData(LoginAccountConfig? config) => config is
    {
        linkReward.allRewards: { } all,
        nudges.rewardIds: { } ids
    }
        ? ids.Where(id => id > 0).Select(id => TokkaraPassReward.MergeRewards(Read(all, id)).FirstOrDefault()).FirstOrDefault(reward => reward != null) : null;

    private static List<TokkaraPassReward> Read(JsonObject all, int id) =>
        TokkaraPassReward.DeserializeBulk(JSONNode.Parse(all.ToJsonString()), id.ToString(CultureInfo.InvariantCulture));
}
