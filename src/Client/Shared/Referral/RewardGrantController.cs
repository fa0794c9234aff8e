namespace Duzu;

/// <summary>Brings gifts that links of the game's makers promise, each once.</summary>
public sealed class RewardGrantController : AbstractController<RewardGrantController>
{
    /// <summary>A link that is opened again within this many milliseconds is passed over: some systems open each one twice.</summary>
    private const long DUPLICATE_DISPATCH_WINDOW_MS = 2000;
    private const string REWARD_GRANT_ALREADY_CLAIMED_BODY_TOKEN = "LINK_ALREADY_CLAIMED";

    private Dictionary<string, int> rewardGrantMap_ = [];
    private string lastDispatchedCampaignId_ = "";
    private long lastDispatchedAtMs_;
    /// <summary>Campaigns whose gifts are on the way.</summary>
    private readonly HashSet<string> claiming_ = [];

    internal void OnUserGetResponse(RewardLinksLogin links) => rewardGrantMap_ = links.reward_grant_data;

    public bool CanClaimRewardGrant(string campaignId) => rewardGrantMap_.GetValueOrDefault(campaignId) < 1;

    /// <summary>Asks for the gift of a link that has been opened; the player is in the lobby.</summary>
    internal async Task OnSocialLinkCode(string campaignId)
    {
        var now = Utils.SteadyNow();
        if (campaignId == lastDispatchedCampaignId_ && now - lastDispatchedAtMs_ < DUPLICATE_DISPATCH_WINDOW_MS) return;
        (lastDispatchedCampaignId_, lastDispatchedAtMs_) = (campaignId, now);
        if (!CanClaimRewardGrant(campaignId)) ShowAlreadyClaimedPopup();
        else if (claiming_.Add(campaignId))
        {
            try { await ClaimRewardGrant(campaignId); }
            finally { claiming_.Remove(campaignId); }
        }
    }

    private async Task ClaimRewardGrant(string campaignId)
    {
        var answer = await PromoController.Receive<UserGrantRewardResponse>("/user/grantReward", new GrantReward { campaign_id = campaignId },
            gift => new(gift.title, gift.description), new("events", 1, campaignId, "", "claimReward", "", ""),
            () => TW.StatsController.CountV2("button", 1, "social_reward", "collectedAll", campaignId));
        if (answer is not { Success: true, Payload: { } payload })
        {
            TW.StatsController.CountV2("debug", 1, "reward_debug", "reward_claim_fail");
            Claim.Explain(answer);
        }
        else if (payload.HasError())
        {
            TW.StatsController.CountV2("debug", 1, "reward_grant", "business_error", payload.errorCode);
            Claim.Explain(answer, (_, _) => ShowGrantRewardFailurePopup(payload.errorCode));
        }
        else
        {
            rewardGrantMap_[campaignId] = 1;
            TW.StatsController.CountV2("popup", 1, "social_reward", "show", campaignId);
        }
    }

    private static void ShowAlreadyClaimedPopup() => ShowGrantRewardFailurePopup(REWARD_GRANT_ALREADY_CLAIMED_BODY_TOKEN);
    private static void ShowGrantRewardFailurePopup(string errorCode) => Claim.Explain(NetworkController.RETURN_CODE_ERROR, errorCode.Trim());
}
