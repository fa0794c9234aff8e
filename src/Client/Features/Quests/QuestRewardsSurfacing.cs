/*
 * Builds the offer anew at each Init: one icon per promoted reward, copied from a template, then
 * the buy button from the quest's pass pack and the discount from its price.
 */
namespace Duzu;

/// <summary>Advertises a quest's pass, with its price and the button that buys it.</summary>
public sealed class QuestRewardsSurfacing : Component
{
    [Bound] private SceneObject Rewards = null!, Reward = null!, DiscountLayer = null!;
    [Bound] private Label CutPriceText = null!, OfferPercent = null!;
    [Bound] private OfferButton buyButton = null!;

    private static QuestController Quest => QuestController.Instance;

    /// <param name="buttonStats">The place where the player sees it, for statistics.</param>
    public void Init(string buttonStats)
    {
        // The template Reward is itself a child of Rewards, so it is spared; the array keeps the
        // list fixed while the children are destroyed.
        foreach (var old in Rewards.Children.Where(child => child != Reward).ToArray()) old.Destroy();
        var rewardsToShow = Quest.getEventPassPromoRewards();
        // Three rewards make three columns, eight still make five.
        Rewards.GetComponent<Grid>()!.Columns = Math.Min(5, rewardsToShow.Count);
        foreach (var reward in rewardsToShow)
        {
            var place = Reward.Copy(Rewards);
            place.SetActive(true);
            place.GetComponentInChildren<GenericRewardIconCard>(true)!.SetReward(reward);
        }
        // Without a pack the method ends here, with the rewards already laid out and the button
        // untouched.
        if (Quest.GetEventData().PassIAPPack is not { } pack) return;
        buyButton.Set(pack.pkgId, pack.amount, buttonStats);
        buyButton.Pressed = () => TW.StatsController.CountV2("button", 1, "event_pass_purchase", buttonStats, Quest.GetEventId());
        Quest.GetPriceForEventPass(out _, out var cutPrice, out var percent);
        DiscountLayer.SetActive(cutPrice.Length > 0);
        (CutPriceText.Text, OfferPercent.Text) = ($"<s>{cutPrice}</s>", $"−{percent}");
    }
}
