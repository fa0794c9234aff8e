/*
 * Sells the season's next tier for cash. OnPopupEnable shows the tier's number, price and rewards;
 * a tap checks the player's cash, then asks the server. The pass controller gets the season data
 * from the answer, or fetches it anew when there is none.
 */
namespace Duzu;

/// <summary>The next tier for cash, with what it brings this player.</summary>
public sealed class TokkaraPassSkipTierPopup : PopupBase, IPopupEnable
{
    [Bound] private Label Explanation = null!, CashText = null!;
    [Bound] private SceneObject Rewards = null!;
    [Bound] private GenericRewardIconCard Reward = null!;
    [Bound] private Button SkipTierButton = null!;

    /// <summary>
    /// Read afresh at each use, as are Next and Price, so they follow the controller's data. Season
    /// data must be there before the popup is enabled.
    /// </summary>
    private static TokkaraPassData Season => TokkaraPassController.Instance.TokkaraPassData!;
    private static int Next => Season.CurrentMilestone + 1;
    /// <summary>
    /// Needs a tier after the current one: at milestone 4 this reads entry 5.
    /// </summary>
    private static int Price => Season.tiers[Next]!.tierSkipPurchaseAmount;

    public void OnPopupEnable()
    {
        TW.StatsController.CountV2("popup", 1, "tokkara_pass", "show", "tier_skip", Season.eventId);
        Explanation.UpdateTokenAndRefresh("PASS_SKIP_EXPLAINED", new Dictionary<string, string> { ["TIER"] = $"{Next}" });
        CashText.Text = Utils.GetLocaleNumber(Price);
        foreach (var old in Rewards.Children.Where(child => child != Reward.Object).ToArray()) old.Destroy();
        // Only tracks the player owns count, and a tier without a reward on a track gets no card.
        foreach (var track in Enum.GetValues<SEASONREWARDS>().Where(Season.Owns))
            if (Season.RewardOf(track, Next) is { } reward) Views.Copy(Reward, Rewards).SetReward(reward);
    }

    private async Task OnSkipTierClicked()
    {
        // Too little cash ends here, before anything is sent.
        if (UserController.Instance.IsInsufficientCurrency("cash", Price))
        {
            ActionShowInsufficientFundsPopup.Create("cash", Price, false, "tokkara_pass_skip_tier").RunAction();
            return;
        }
        TW.StatsController.CountV2("button", 1, "tokkara_pass", "tier_skip_confirmed", Season.eventId, "", $"{Next}");
        if (await Claim.Take<PassAnswer>(SkipTierButton, "/user/tokkarapass/skipTier", new SkipTier { season = Season.eventId, tier = Next, cash = Price }) is { } answer) TokkaraPassController.Instance.SetTokkaraPassData(answer.tokkaraPassData);
        else await TokkaraPassController.Instance.RefreshTokkaraPassData();
    }
}
