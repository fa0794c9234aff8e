/*
 * Claims the gift of a campaign link and keeps, per campaign, how often it has been granted. Login
 * data fills that map, and OnSocialLinkCode then drops quick repeats, refuses campaigns with a
 * count of 1 or more, and asks the server for the rest. A campaign missing from the map counts as
 * 0 and can be claimed.
 */
namespace Duzu;

/// <summary>Gifts that links of the game's makers promise, each once.</summary>
public sealed class RewardGrantController : AbstractController<RewardGrantController>
{
    /// <summary>Some systems open a link twice.</summary>
    private const long DUPLICATE_DISPATCH_WINDOW_MS = 2000;

    private Dictionary<string, int> rewardGrantMap_ = [];
    private (string Campaign, long At) last_ = ("", 0);

    internal void OnUserGetResponse(RewardLinksLogin links) => rewardGrantMap_ = links.reward_grant_data;

    public bool CanClaimRewardGrant(string campaign) => rewardGrantMap_.GetValueOrDefault(campaign) < 1;

    internal async Task OnSocialLinkCode(string campaign)
    {
        var now = Utils.MillisecondsNow();
        if (campaign == last_.Campaign && now - last_.At < DUPLICATE_DISPATCH_WINDOW_MS) return;
        // Set before the request is awaited, so a repeat during it is dropped too. Opened at 10000
        // ms, the same campaign is ignored at 11999 and looked at again at 12000.
        last_ = (campaign, now);
        if (!CanClaimRewardGrant(campaign))
        {
            Refuse("LINK_ALREADY_CLAIMED");
            return;
        }
        var answer = await PromoController.Receive<UserGrantRewardResponse>("/user/grantReward", new GrantReward { campaign_id = campaign }, gift => new(gift.title, gift.description));
        // Only a granted gift is marked, so a failed claim can be tried again.
        if (answer is { Success: true, Payload: { errorCode: "" } }) rewardGrantMap_[campaign] = 1;
        else if (answer is { Success: true, Payload: { } refused }) Refuse(refused.errorCode);
        else Claim.Explain(answer.ErrorCode, answer.ErrorMessage);
    }

    private static void Refuse(string reason) => Claim.Explain(NetworkController.RETURN_CODE_ERROR, reason.Trim());
}
