/*
 * Shows what a season pass unlocks and leads to buying it. Show makes the popup, has Init fill it
 * for one track, and only then passes it to the popup controller. Init keeps the price, and the
 * buy button hands that price's package id to PaymentController without waiting for an outcome.
 * Success is noticed through the pass controller's progress event, which the popup follows between
 * enable and disable, closing once the season data shows the pass as owned.
 */
using System.Numerics;

namespace Duzu;

/// <summary>All that a pass brings in the season, and its price.</summary>
public sealed class TokkaraPassPurchasePopup : PopupBase, IPopupEnable, IPopupDisable
{
    [Bound] private Label PassName = null!, Promise = null!, AtOnce = null!, CutPriceText = null!, GoldPassName = null!;
    [Bound] private SceneObject DiscountLayer = null!;
    [Bound] private SeasonPassDiscountLayer OfferPercent = null!;
    [Bound] private SceneObject Rewards = null!, Reward = null!;
    [Bound] private Button BuyButton = null!;
    /// <summary>
    /// Set by Init and used for both the shown price and the package that is bought, so the two
    /// can't differ.
    /// </summary>
    private TokkaraPassPriceInfo price_ = new();
    private bool isGold_;

    private static TokkaraPassController Pass => TokkaraPassController.Instance;

    public static void Show(SEASONREWARDS track)
    {
        if (Pass.TokkaraPassData is not { } season || PopupController.Instance.CreateAndGetPopup(POPUPS.TOKKARA_PASS_PURCHASE_POPUP) is not { } popup) return;
        popup.GetComponent<TokkaraPassPurchasePopup>()!.Init(season, track);
        PopupController.Instance.ShowPopup(popup);
    }

    public void Init(TokkaraPassData season, SEASONREWARDS track)
    {
        (price_, isGold_) = (season.PriceOf(track), track == SEASONREWARDS.GOLD);
        TW.StatsController.CountV2("button", 1, "tokkara_pass", "purchase_popup", $"{track}", season.eventId);
        // The diamond pass opens the gold track, too.
        var tracks = track == SEASONREWARDS.DIAMOND && !season.isPaidUser ? new[] { SEASONREWARDS.GOLD, SEASONREWARDS.DIAMOND } : [track];
        PassName.UpdateTokenAndRefresh(track == SEASONREWARDS.GOLD ? "PASS_GOLD_NAME" : "PASS_DIAMOND_NAME");
        // The time left is worked out once here; it doesn't count down while the popup stands
        // open.
        Promise.UpdateTokenAndRefresh(tracks.Length > 1 ? "PASS_OPENS_BOTH" : "PASS_OPENS_TRACK", new Dictionary<string, string> { ["TIME"] = LobbyCard.TimeText((long)(season.endTime - Clock.UtcNow).TotalSeconds) });

        // The template is a child of the same node and has to survive, as the loop below copies
        // it. ToArray fixes the list before Destroy changes it.
        foreach (var old in Rewards.Children.Where(child => child != Reward).ToArray()) old.Destroy();
        // Entry 0 of the tiers is left out: 31 entries give tiers 1 to 30. There must be at least
        // one entry, since Range refuses a negative count.
        var all = from pass in tracks from tier in Enumerable.Range(1, season.tiers.Length - 1) select season.RewardOf(pass, tier);
        // OfType drops tiers without a reward. False sorts before true, so money, chests and
        // fragments come last; the sort is stable and keeps the merged order within both groups.
        TokkaraPassReward[] rewards = [.. TokkaraPassReward.MergeRewards(all.OfType<TokkaraPassReward>()).OrderBy(reward => reward.IsMoney || reward.type is TokkaraPassReward.RewardType.chest or TokkaraPassReward.RewardType.fragments)];
        // A broad window has less height: more than one row of them is smaller there.
        var isSmall = rewards.Length > 5 && PopupLayer.IsBroad(Frame.Size);
        // Six rewards in a broad window get 7 columns and cells 160 high; otherwise three rewards
        // get 3 columns, and eight get 5, with cells 256 high.
        var grid = Rewards.GetComponent<Grid>()!;
        (grid.Columns, grid.Cell) = isSmall ? (7, new Vector2(0, 160)) : (Math.Min(5, rewards.Length), new(0, 256));
        foreach (var reward in rewards)
        {
            var place = Reward.Copy(Rewards);
            place.SetActive(true);
            var card = place.GetComponentInChildren<GenericRewardIconCard>(true)!;
            card.Frame.Scale = new(isSmall ? .41f : .68f);
            card.SetReward(reward);
        }
        AtOnce.Object.SetActive(season.CurrentMilestone > 0);
        // Tiers already reached count once per track: two tracks at milestone 7 give 14.
        AtOnce.UpdateTokenAndRefresh("PASS_AT_ONCE", new Dictionary<string, string> { ["NUM"] = $"{tracks.Length * season.CurrentMilestone}" });
        BuyButton.Label!.UpdateTextAndRefresh(price_.Text);
        DiscountLayer.SetActive(price_.offerPercent > 0);
        CutPriceText.Text = season.FullPriceOf(track).Text;
        OfferPercent.Init(price_.offerPercent);
        // As everybody sees it from then on.
        GoldPassName.Text = Utils.TruncateString(UserController.GetCurrentUser()?.Name ?? "", 13);
        GoldPassName.GetComponent<Looks>()!.Set("diamond", track == SEASONREWARDS.DIAMOND);
    }

    public void OnPopupEnable() => Pass.OnProgressPointsUpdate += CloseWhenBought;

    public void OnPopupDisable()
    {
        // The controller may be gone before the popup is, so this doesn't insist on an instance.
        if (TokkaraPassController.NullableInstance is { } pass) pass.OnProgressPointsUpdate -= CloseWhenBought;
    }

    private void OnBuyClicked() => PaymentController.Instance.Purchase(price_.pkgId, "tokkaraPassPurchasePopup");

    private void CloseWhenBought()
    {
        // The event also comes for mere points, so ownership is checked. Owning gold closes only
        // the gold offer; a gold owner looking at the diamond pass keeps it open.
        if (Pass.TokkaraPassData is not { } season || season.isDiamondUser || season.isPaidUser && isGold_) Hide();
    }
}
