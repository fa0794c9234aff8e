using Duzu.Backend.Inbox;

namespace Duzu.Backend.Referral;

public sealed class RewardLinkState : PlayerState
{
    /// <summary>How often the player has had each gift.</summary>
    public Dictionary<string, int> claimed = [];
}

/// <summary>Gives what is behind links to a gift, as the makers of the game share them.</summary>
public sealed class RewardLinksFeature(PlayerStates states, Letters letters, Grants grants, ContentFiles content) : Feature
{
    private sealed record Link(DateTimeOffset Until, string Title, string Text, Reward Gift);

    private readonly Content<Dictionary<string, Link>> links_ = content.Open<Dictionary<string, Link>>("rewardLinks");

    public override void Map(Routes routes) => routes.Change("/user/grantReward", call =>
    {
        var name = call.Read<GrantReward>().campaign_id;
        if (links_.Always.GetValueOrDefault(name) is not { } link || link.Until < ServerTime.Now)
            return new UserGrantRewardResponse { errorCode = "GIFT_LINK_OVER" };
        var state = states.Read<RewardLinkState>(call.Pid);
        // Earlier versions sent these gifts as letters.
        if (state.claimed.ContainsKey(name) || letters.WasSent(call.Pid, "link " + name))
            return new UserGrantRewardResponse { errorCode = "LINK_ALREADY_CLAIMED" };
        state.claimed[name] = 1;
        states.Save(state);
        grants.Give(call, "link " + name, link.Gift);
        return new UserGrantRewardResponse { title = link.Title, description = link.Text };
    });

    public override void OnLogin(ApiCall call, JSONNode user) =>
        user.AddPart(new RewardLinksLogin { reward_grant_data = states.Read<RewardLinkState>(call.Pid).claimed });
}
