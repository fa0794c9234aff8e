namespace Duzu;

/// <summary>A row of the season: a tier, or behind the last of them the lucky drop.</summary>
public sealed class PassCell : Component
{
    [Bound] private TokkaraPassStageCard Step = null!;
    [Bound] private LuckyDropCard Drop = null!;

    /// <param name="tier">The number of the tier; one more than there are for the lucky drop.</param>
    public void Init(TokkaraPassData season, int tier, float place)
    {
        var isTier = tier <= season.LastTier;
        Step.Object.SetActive(isTier);
        Drop.Object.SetActive(!isTier);
        if (isTier) Step.Init(season, tier, place);
        else Drop.UpdateUI(season);
    }
}

/// <summary>The card behind the last tier: whoever has reached that tier goes on collecting points, which bring further rewards.</summary>
public sealed class LuckyDropCard : Component
{
    [Bound] private Picture Icon = null!;
    [Bound] private Label pointsInfo = null!, progressPoints = null!, rewardClaimCount = null!;
    [Bound] private ProgressBar Bar = null!;
    [Bound] private Button claimButton = null!;
    [Bound] private SceneObject lockObject = null!, lockedInfoObject = null!, unlockedInfoObject = null!, pointsObject = null!, rewardClaimObject = null!;
    /// <summary>The number of drops that could be claimed when the card was drawn last.</summary>
    private int? shown_;

    public void UpdateUI(TokkaraPassData season)
    {
        if (season.luckyDrop is not { config: { rewards.Length: > 0 } config } drop) return;
        if (shown_ is { } before && drop.CanClaimLuckyDrop && before != drop.ClaimableRewardCount)
            TW.StatsController.CountV2("events", drop.ClaimableRewardCount, "tokkara_pass", "lucky_drop", season.eventId, "", "claimable");
        shown_ = drop.ClaimableRewardCount;
        if (TokkaraPassController.Instance.LuckyReward is { } reward) Icon.Art = RewardRendererHelper.GetRenderValues(reward).Art;
        pointsInfo.UpdateTokenAndRefresh(drop.Missing > 0 ? "LUCKY_DROP_EVERY" : "LUCKY_DROPS_GONE",
            ("NUM", $"{config.pointsRequiredPerDrop}"), ("LEFT", $"{drop.Missing}"));
        var ready = drop.ClaimableRewardCount;
        lockObject.SetActive(!drop.isUnlocked);
        lockedInfoObject.SetActive(!drop.isUnlocked);
        unlockedInfoObject.SetActive(drop.isUnlocked);
        claimButton.Object.SetActive(drop.CanClaimLuckyDrop);
        rewardClaimObject.SetActive(ready > 1);
        rewardClaimCount.Text = $"{ready}";
        pointsObject.SetActive(drop.isUnlocked && ready == 0 && drop.Missing > 0);
        (Bar.Max, Bar.Value) = (Math.Max(1, config.pointsRequiredPerDrop), drop.progressPoints);
        progressPoints.Text = $"{drop.progressPoints} / {config.pointsRequiredPerDrop}";
    }

    private Task OnClaimButtonClick() => TokkaraPassController.Instance.ClaimLuckyDropReward(claimButton);
}
