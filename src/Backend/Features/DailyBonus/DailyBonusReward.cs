namespace Duzu.Backend.DailyBonus;

/// <summary>Gives the money of the last bonus once more, to whoever has had it: { "dailyBonus": true }.</summary>
[RewardKey("dailyBonus")]
public sealed class DailyBonusReward(DailyBonuses bonuses) : RewardKind<bool>
{
    protected override void Give(Grant grant, bool value) => grant.Give(bonuses.Double(grant.Pid));
}
