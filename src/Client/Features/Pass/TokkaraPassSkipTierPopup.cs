/*
 * Offers the tier after the player's current one for cash. Refresh sets next_ and price_ and draws
 * the rewards, on opening and again at each points update; the purchase sends just these two
 * values, so the player pays for what was shown. isConfirmed_ tells OnPopupDisable whether to
 * count the closing as a cancellation.
 */
namespace Duzu;

/// <summary>Sells the next tier for cash, with what it brings this player.</summary>
public sealed class TokkaraPassSkipTierPopup : SeasonPopup
{
    [Bound] private Label Explanation = null!, CashText = null!;
    [Bound] private SceneObject Rewards = null!;
    [Bound] private GenericRewardIconCard Reward = null!;
    [Bound] private Button SkipTierButton = null!;
    /// <summary>The tier and its price, as the player sees them.</summary>
    private int next_, price_;
    private bool isConfirmed_;

    private static TokkaraPassData Season => Pass.TokkaraPassData!;

    public override void OnPopupEnable()
    {
        base.OnPopupEnable();
        TW.StatsController.CountV2("popup", 1, "tokkara_pass", "show", "tier_skip", Season.eventId);
        Follow(Pass.OnProgressPointsUpdate, Refresh);
        // A true left over from an earlier opening would keep this one's cancellation from being
        // counted.
        isConfirmed_ = false;
        Refresh();
    }

    public override void OnPopupDisable()
    {
        base.OnPopupDisable();
        if (!isConfirmed_) TW.StatsController.CountV2("button", 1, "tokkara_pass", "tier_skip_cancelled", Season.eventId, "", $"{next_}");
        TW.StatsController.CountV2("popup", 1, "tokkara_pass", "hide", "tier_skip", Season.eventId);
    }

    /// <summary>Shows the tier and its price anew: a game that has ended meanwhile may have reached it.</summary>
    private void Refresh()
    {
        next_ = Season.CurrentMilestone + 1;
        // Behind the last tier there is nothing to sell: if the tiers end at 30, next_ is 31 and
        // the popup hides.
        if (!Season.tiers.TryGetValue(next_, out var tier))
        {
            Hide();
            return;
        }
        price_ = tier.tierSkipPurchaseAmount;
        Explanation.UpdateTokenAndRefresh("PASS_SKIP_EXPLAINED", ("TIER", $"{next_}"));
        CashText.Text = Utils.GetLocaleNumber(price_);
        foreach (var old in Rewards.Children.Where(child => child != Reward.Object).ToArray()) old.Destroy();
        // Tracks the player doesn't own are left out, as are those without a reward on this tier.
        foreach (var track in Enum.GetValues<SEASONREWARDS>().Where(Season.Owns))
            if (Pass.RewardOf(track, next_) is { } reward) Views.Copy(Reward, Rewards).SetReward(reward);
    }

    private async Task OnSkipTierClicked()
    {
        if (!PurchaseConfirmation.CanPay(ItemTypes.Cash, price_, "tokkara_pass_skip_tier") || !Pass.IsTokkaraPassRunning()) return;
        TW.StatsController.CountV2("button", 1, "tokkara_pass", "tier_skip_confirmed", Season.eventId, "", $"{next_}");
        // Set before the await, because the popup may close while the purchase runs.
        isConfirmed_ = true;
        await Pass.skipTier(SkipTierButton, next_, price_);
    }
}
