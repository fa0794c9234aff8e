namespace Duzu;

/// <summary>Offers both passes beside each other, to whoever has none yet.</summary>
public sealed class DiamondPassPurchasePopup : PassPurchasePopup
{
    [Bound] private PassOfferCard GoldUI = null!, DiamondUI = null!;

    protected override Button[] BuyButtons => [GoldUI.BuyButton, DiamondUI.BuyButton];

    public override void OnPopupInitialize()
    {
        base.OnPopupInitialize();
        GoldUI.Init("gold", Pass.GetPriceForTokkaraPass(), RewardsOf(TracksOf(SEASONREWARDS.GOLD)));
        DiamondUI.Init("diamond", Pass.GetPriceForDiamondPass(), RewardsOf(TracksOf(SEASONREWARDS.DIAMOND)));
    }

    protected override void UpdateTimerEverySecond() => TimerText.UpdateTokenAndRefresh("SEASON_TIME_LEFT", TimeLeft);
    protected override void OnTokkaraPassActivated(TokkaraPassData season) => Hide();

    private void OnGoldBuyClicked() => Buy(SEASONREWARDS.GOLD, GoldUI.BuyButton, "gold", "diamondPassPurchasePopup");
    private void OnDiamondBuyClicked() => Buy(SEASONREWARDS.DIAMOND, DiamondUI.BuyButton, "diamond", "diamondPassPurchasePopup");
}

/// <summary>The card of one pass, with the best of what it brings.</summary>
public sealed class PassOfferCard : Component
{
    private const int Most = 6;

    [Bound] private NameInGold GoldPassName = null!;
    [Bound] private Label CutPriceText = null!;
    [Bound] private SceneObject DiscountLayer = null!, Rewards = null!, Reward = null!;
    [Bound] private SeasonPassDiscountLayer OfferPercent = null!;
    [Bound] public Button BuyButton = null!;

    /// <param name="look">The colour in which the player's name shines with it.</param>
    /// <param name="price">The pass's price, the price before the discount, and the discount.</param>
    /// <param name="rewards">All that it brings.</param>
    public void Init(string look, (string Price, string Before, string OfferPercent) price, TokkaraPassReward[] rewards)
    {
        GoldPassName.Activate(Utils.TruncateString(UserController.GetCurrentUser()?.Name ?? "", 13), look);
        foreach (var old in Rewards.Children.Where(child => child != Reward).ToArray()) old.Destroy();
        for (var i = 0; i < Math.Min(Most, rewards.Length); i++) PassPurchasePopup.AddReward(Reward, Rewards, rewards, i);
        BuyButton.Label!.UpdateTextAndRefresh(price.Price);
        DiscountLayer.SetActive(price.Before.Length > 0);
        CutPriceText.Text = price.Before;
        OfferPercent.Init(price.OfferPercent);
    }
}
