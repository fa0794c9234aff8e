namespace Duzu;

/// <summary>The card of a reward that waits to be collected. It also says how long a lent thing stays, and what a modifier does to points.</summary>
public sealed class TokkaraPassUncollectedRewardCard : GenericRewardIconCard
{
    [Bound] private SceneObject timerGo = null!, newTagImage = null!;
    [Bound] private Label timeLanguageSupport = null!, yellowRewardText = null!;

    public override void SetReward(TokkaraPassReward reward, string art = "")
    {
        base.SetReward(reward, art);
        var isTrail = reward.type == TokkaraPassReward.RewardType.trail;
        newTagImage.SetActive(isTrail);
        // The name has the whole line then.
        if (reward.rentedAsset != null) ShowName(RewardRendererHelper.GetRenderValues(reward).Token);
        timerGo.SetActive(reward.rentedAsset != null);
        timeLanguageSupport.UpdateTextAndRefresh(reward.rentedAsset is { } rented ? Utils.FormatDurationDaysHoursMinutes(rented.rentDur / 1000) : "");
        yellowRewardText.UpdateTextAndRefresh(reward.cePointsModifierMeta is { } modifier ? Utils.GetRewardStringForPointsModifier(modifier) : "");
    }
}
