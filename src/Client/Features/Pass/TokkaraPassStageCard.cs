namespace Duzu;

/// <summary>One tier of the season: its number on the way, and its reward on every track.</summary>
public sealed class TokkaraPassStageCard : Component
{
    [Bound] private Picture Badge = null!;
    [Bound] private Label Number = null!;
    [Bound] private Frame tierComp = null!;
    [Bound] private SceneObject MilestoneBtn = null!, ShineOnActive = null!, finalRewardAnimation = null!;
    [Bound] private PassRewardCell freeUserCard = null!, paidUserCard = null!, diamondUserCard = null!;
    private int tier_;

    private static TokkaraPassController Pass => TokkaraPassController.Instance;

    /// <summary>The way goes to the right.</summary>
    public bool IsSideways { get; set; }

    /// <param name="place">How far the player is, in tiers: 7.6.</param>
    public void Init(TokkaraPassData season, int tier, float place)
    {
        tier_ = tier;
        Number.Text = $"{tier}";
        MilestoneBtn.SetActive(season.milestones.Contains(tier));
        finalRewardAnimation.SetActive(tier == season.LastTier);
        // The place beside it goes, too.
        diamondUserCard.Object.Parent!.Parent!.SetActive(season.isDiamondFeatureActive);
        setReward(freeUserCard, SEASONREWARDS.FREE, season, place, claimTokkaraPassFreeReward);
        setReward(paidUserCard, SEASONREWARDS.GOLD, season, place, claimTokkaraPassPaidReward);
        setReward(diamondUserCard, SEASONREWARDS.DIAMOND, season, place, claimDiamondPassPaidReward);
        tierActiveState(place);
        showActiveState(tier == (int)place);
    }

    /// <summary>The tier that the player stands on.</summary>
    private void showActiveState(bool show) => ShineOnActive.SetActive(show);

    private void setReward(PassRewardCell card, SEASONREWARDS track, TokkaraPassData season, float place, Func<Task> claim)
    {
        if (Pass.RewardOf(track, tier_) is not { } reward) return;
        card.Init(reward, season.IsReady(track, tier_) && tier_ <= place, season.Owns(track) && season.IsCollected(track, tier_), season.Owns(track));
        card.Pressed = () =>
        {
            if (Pass.TokkaraPassData!.IsReady(track, tier_)) Log.Watch(claim());
            else PassPreview.showRewardInfo(reward, track, tier_);
        };
    }

    private Task claimTokkaraPassFreeReward() => Pass.ClaimTokkaraPassFreeReward(tier_, freeUserCard.Button, freeUserCard.Icon.Frame);
    private Task claimTokkaraPassPaidReward() => Pass.ClaimTokkaraPassPaidReward(tier_, paidUserCard.Button, paidUserCard.Icon.Frame);
    private Task claimDiamondPassPaidReward() => Pass.ClaimTokkaraPassDiamondReward(tier_, diamondUserCard.Button, diamondUserCard.Icon.Frame);

    /// <summary>The way runs from the middle between two tiers to the next.</summary>
    private void tierActiveState(float place)
    {
        Badge.Art = tier_ > place ? "Art/tier-next" : tier_ > place - 1 ? "Art/tier-now" : "Art/tier-reached";
        var part = Math.Clamp(place - tier_ + .5f, 0, 1);
        tierComp.Object.SetActive(part > 0);
        if (IsSideways) tierComp.AnchorMax = tierComp.AnchorMax with { X = part };
        else tierComp.AnchorMin = tierComp.AnchorMin with { Y = 1 - part };
    }
}

/// <summary>One reward of a tier.</summary>
public sealed class PassRewardCell : Component
{
    [Bound] public Picture Icon = null!;
    [Bound] private Label Amount = null!;
    [Bound] private SceneObject Check = null!, Lock = null!;

    public Action? Pressed { get; set; }
    public Button Button => GetComponent<Button>()!;

    public void Init(TokkaraPassReward reward, bool isReady, bool isCollected, bool isOwned)
    {
        var look = RewardRendererHelper.GetRenderValues(reward);
        Icon.Art = look.Art;
        Amount.Text = look.Text;
        Amount.Object.SetActive(!isCollected && look.Text is not ("" or "x1"));
        Check.SetActive(isCollected);
        Lock.SetActive(!isOwned);
        var looks = GetComponent<Looks>()!;
        looks.Set("ready", isReady);
        looks.Set("collected", isCollected);
    }

    private void OnPressed() => Pressed?.Invoke();
}
