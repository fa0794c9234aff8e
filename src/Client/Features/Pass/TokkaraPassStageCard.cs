/*
 * Draws one tier of the season and handles clicks on its three rewards. Init does the drawing and
 * may run again on the same card, so it switches most states off as well as on. Its place, the
 * player's progress in tiers with a fraction, decides the look of the number, the filled part of
 * the way and which rewards light up. IsSideways has to be set before Init, which reads it to
 * choose the direction of the filling. Clicks go by tier_ and ask the controller anew, either
 * claiming the reward or showing what it is.
 */
namespace Duzu;

/// <summary>One tier of the season: its number on the way, and its reward on every track.</summary>
public sealed class TokkaraPassStageCard : Component
{
    [Bound] private Picture SilverTierButton = null!;
    [Bound] private SceneObject GoldTierButton = null!, DiamondTierButton = null!;
    [Bound] private Label Number = null!;
    [Bound] private Frame tierComp = null!;
    [Bound] private SceneObject MilestoneBtn = null!, ShineOnActive = null!, finalRewardAnimation = null!;
    [Bound] private Button freeUserCard = null!, paidUserCard = null!, diamondUserCard = null!;
    [Bound] private Picture FreeReward = null!, PaidReward = null!, DiamondReward = null!;
    [Bound] private Label FreeRewardText = null!, PaidRewardText = null!, DiamondRewardText = null!;
    [Bound] private SceneObject FreeTierOpenedReward = null!, PaidTierOpenedReward = null!, DiamondTierOpenedReward = null!;
    [Bound] private SceneObject paidUserLock = null!, diamondUserLock = null!;
    [Bound] private NameInGold GoldPassName = null!, DiamondPassName = null!;
    private int tier_;

    private static TokkaraPassController Pass => TokkaraPassController.Instance;

    /// <summary>Whether the tiers go to the right, as in a broad window.</summary>
    public bool IsSideways { get; set; }

    /// <param name="place">How far the player is, in tiers: 7.6.</param>
    public void Init(TokkaraPassData season, int tier, float place)
    {
        // Comes first, because Promises and tierActiveState read the field and not the parameter.
        tier_ = tier;
        Number.Text = $"{tier}";
        MilestoneBtn.SetActive(season.milestones.Contains(tier));
        finalRewardAnimation.SetActive(tier == season.LastTier);
        // Hides the diamond track's whole place, and not only the card.
        diamondUserCard.Object.Parent!.Parent!.SetActive(season.isDiamondFeatureActive);
        setReward(SEASONREWARDS.FREE, freeUserCard, FreeReward, FreeRewardText, FreeTierOpenedReward);
        setReward(SEASONREWARDS.GOLD, paidUserCard, PaidReward, PaidRewardText, PaidTierOpenedReward);
        setReward(SEASONREWARDS.DIAMOND, diamondUserCard, DiamondReward, DiamondRewardText, DiamondTierOpenedReward);
        paidUserLock.SetActive(!season.Owns(SEASONREWARDS.GOLD));
        diamondUserLock.SetActive(!season.Owns(SEASONREWARDS.DIAMOND));
        GoldPassName.Activate(MyName, Promises(SEASONREWARDS.GOLD, TokkaraPassReward.RewardType.name_in_gold) ? "gold" : "");
        DiamondPassName.Activate(MyName, Promises(SEASONREWARDS.DIAMOND, TokkaraPassReward.RewardType.name_in_diamond) ? "diamond" : "");
        tierActiveState(season, place);
        showActiveState(tier == (int)place);

        void setReward(SEASONREWARDS track, Button card, Picture image, Label text, SceneObject opened)
        {
            if (Pass.RewardOf(track, tier) is not { } reward) return;
            // Collected counts only on a track that the player owns.
            var (look, isCollected) = (RewardRendererHelper.GetRenderValues(reward), season.Owns(track) && season.IsCollected(track, tier));
            image.Art = look.Art;
            text.Text = look.Number;
            // A single item needs no number, so "x1" is hidden like an empty text, and so is the
            // number of a collected reward.
            text.Object.SetActive(!isCollected && look.Text is not ("" or "x1"));
            opened.SetActive(isCollected);
            var looks = card.GetComponent<Looks>()!;
            // The place follows the points shown, which lag behind the player's own while the bar
            // fills. The second condition holds a card back until the bar gets there: at place
            // 6.4, tier 7 stays dark even if IsReady is already true.
            var isReady = season.IsReady(track, tier) && tier <= place;
            looks.Set("ready", isReady);
            looks.Set("collected", isCollected);
            AnimateClaimButton(card.GetComponent<Animator>()!, isReady);
        }
    }

    /// <summary>The player's name, which a tier may promise to let shine.</summary>
    private static string MyName => Utils.TruncateString(UserController.GetCurrentUser()?.Name ?? "", 13);
    /// <summary>
    /// False once the reward is collected on an owned track, and also where the track has no reward
    /// on this tier, since null equals no type.
    /// </summary>
    private bool Promises(SEASONREWARDS track, TokkaraPassReward.RewardType type) =>
        Pass.RewardOf(track, tier_)?.type == type && !(Pass.TokkaraPassData!.Owns(track) && Pass.TokkaraPassData.IsCollected(track, tier_));

    /// <summary>Lets the card of a reward move while the reward can be collected.</summary>
    private static void AnimateClaimButton(Animator card, bool isReady)
    {
        var state = isReady ? "AnimateClaimButton" : "Rest";
        // Cards are drawn anew often while the bar fills, so one that is already in the wanted
        // state isn't told to play it again.
        if (card.State != state) card.Play(state);
    }

    // What is ready is taken, everything else looked at.
    private void onClickFreeRewardInfo() => OnClick(SEASONREWARDS.FREE, claimTokkaraPassFreeReward);
    private void onClickPaidRewardInfo() => OnClick(SEASONREWARDS.GOLD, claimTokkaraPassPaidReward);
    private void onClickDiamondRewardInfo() => OnClick(SEASONREWARDS.DIAMOND, claimDiamondPassPaidReward);

    /// <summary>
    /// Readiness is asked at the click and not taken from the drawn look, which may be older. A
    /// tier that has neither a ready reward nor any reward on the track does nothing.
    /// </summary>
    private void OnClick(SEASONREWARDS track, Func<Task> claim)
    {
        if (Pass.TokkaraPassData!.IsReady(track, tier_)) Log.Watch(claim());
        else if (Pass.RewardOf(track, tier_) is { } reward) PassPreview.showRewardInfo(reward, track, tier_);
    }

    private Task claimTokkaraPassFreeReward() => Pass.ClaimTokkaraPassFreeReward(tier_, freeUserCard, FreeReward.Frame);
    private Task claimTokkaraPassPaidReward() => Pass.ClaimTokkaraPassPaidReward(tier_, paidUserCard, PaidReward.Frame);
    private Task claimDiamondPassPaidReward() => Pass.ClaimTokkaraPassDiamondReward(tier_, diamondUserCard, DiamondReward.Frame);

    /// <summary>Marks the tier that the player stands on.</summary>
    private void showActiveState(bool show) => ShineOnActive.SetActive(show);

    /// <summary>Draws the tier's part of the way, which begins and ends halfway to its neighbours.</summary>
    private void tierActiveState(TokkaraPassData season, float place)
    {
        // At place 7.6, tier 6 is reached (6 <= 6.6), tier 7 is the current one and tier 8 is
        // still to come. At exactly 8, tier 7 becomes reached and tier 8 current.
        var isReached = tier_ <= place - 1;
        var isNow = tier_ <= place && !isReached;
        SilverTierButton.Art = tier_ > place ? "Art/tier-next" : isNow ? "Art/tier-now" : "Art/tier-reached";
        Views.Set(Number.Object, "color", isNow ? "ink" : "#FFFFFF");
        // These two exclude each other: an owner of both passes sees only the diamond one. Neither
        // shows on the current tier, only on those behind it.
        GoldTierButton.SetActive(isReached && season.isPaidUser && !season.isDiamondUser);
        DiamondTierButton.SetActive(isReached && season.isDiamondUser);
        // Shifted by half a tier, so that the filling meets the neighbour's halfway. At place 7.6,
        // tier 7 gives 1.1, cut to 1; tier 8 gives .1; tier 9 gives -.9, cut to 0 and hidden.
        var part = Math.Clamp(place - tier_ + .5f, 0, 1);
        tierComp.Object.SetActive(part > 0);
        // Only one anchor moves, so the strip grows from a fixed edge: a part of .1 sets
        // AnchorMax.X to .1 sideways, but AnchorMin.Y to .9 upright.
        if (IsSideways) tierComp.AnchorMax = tierComp.AnchorMax with { X = part };
        else tierComp.AnchorMin = tierComp.AnchorMin with { Y = 1 - part };
    }
}
