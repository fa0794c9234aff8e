/*
 * Builds the offer for one pass, gold or diamond as _isDiamond says. OnPopupInitialize draws the
 * rewards, the price with any discount and the player's name, and keeps the cards; Arrange lays
 * those out then and again whenever the rect changes. Track ties the rest together: it decides
 * which rewards are listed, what is bought and which ownership closes the popup.
 */
using System.Numerics;

namespace Duzu;

/// <summary>Shows all that one pass brings in the season, and its price.</summary>
public sealed class TokkaraPassPurchasePopup : PassPurchasePopup
{
    [Bound] private Label PassName = null!, AtOnce = null!, CutPriceText = null!;
    [Bound] private NameInGold GoldPassName = null!;
    [Bound] private SceneObject DiscountLayer = null!;
    [Bound] private SeasonPassDiscountLayer OfferPercent = null!;
    [Bound] private SceneObject Rewards = null!, Reward = null!;
    [Bound] private Button BuyButton = null!;
    /// <summary>
    /// Starts empty and not null, so that Arrange can count the cards even if the rect changes
    /// before they are made.
    /// </summary>
    private GenericRewardIconCard[] cards_ = [];

    protected override Button[] BuyButtons => [BuyButton];
    private SEASONREWARDS Track => _isDiamond ? SEASONREWARDS.DIAMOND : SEASONREWARDS.GOLD;

    public override void OnPopupInitialize()
    {
        base.OnPopupInitialize();
        var (season, tracks) = (Pass.TokkaraPassData!, TracksOf(Track));
        PassName.UpdateTokenAndRefresh(_isDiamond ? "PASS_DIAMOND_NAME" : "PASS_GOLD_NAME");

        foreach (var old in Rewards.Children.Where(child => child != Reward).ToArray()) old.Destroy();
        var rewards = RewardsOf(tracks);
        cards_ = [.. rewards.Select((_, i) => AddReward(Reward, Rewards, rewards, i))];
        Arrange();
        AtOnce.Object.SetActive(season.CurrentMilestone > 0);
        // Counts one reward on each opened track for every tier already reached: two tracks at
        // tier 7 give 14.
        AtOnce.UpdateTokenAndRefresh("PASS_AT_ONCE", ("NUM", $"{tracks.Length * season.CurrentMilestone}"));
        var (price, before, percent) = _isDiamond ? Pass.GetPriceForDiamondPass() : Pass.GetPriceForTokkaraPass();
        BuyButton.Label!.UpdateTextAndRefresh(price);
        // An empty earlier price means that there is no discount to show.
        DiscountLayer.SetActive(before.Length > 0);
        CutPriceText.Text = before;
        OfferPercent.Init(percent);
        // As everybody sees it from then on.
        GoldPassName.Activate(Utils.TruncateString(UserController.GetCurrentUser()?.Name ?? "", 13), _isDiamond ? "diamond" : "gold");
    }

    protected override void OnRectChanged() => Arrange();

    /// <summary>
    /// Up to five cards share one row of large cells, with as many columns as cards. From six on, a
    /// broad window takes eight columns of small cells, while an upright one keeps five large
    /// columns and wraps: 7 cards give rows of 5 and 2.
    /// </summary>
    private void Arrange()
    {
        // A broad window has less height: more than one row of them is smaller there.
        var isSmall = cards_.Length > 5 && PopupLayer.IsBroad(Frame.Size);
        var grid = Rewards.GetComponent<Grid>()!;
        (grid.Columns, grid.Cell) = isSmall ? (8, new Vector2(0, 144)) : (Math.Min(5, cards_.Length), new(0, 256));
        foreach (var card in cards_) card.Frame.Scale = new(isSmall ? .36f : .68f);
    }

    protected override void UpdateTimerEverySecond() =>
        TimerText.UpdateTokenAndRefresh(TracksOf(Track).Length > 1 ? "PASS_OPENS_BOTH" : "PASS_OPENS_TRACK", TimeLeft);

    /// <summary>Closes when the player has the pass: whoever has just got the smaller one may still want the other.</summary>
    protected override void OnTokkaraPassActivated(TokkaraPassData season)
    {
        if (season.Owns(Track)) Hide();
    }

    private void OnBuyClicked() => Buy(Track, BuyButton, _isDiamond ? "diamond" : "gold", "tokkaraPassPurchasePopup");
}
