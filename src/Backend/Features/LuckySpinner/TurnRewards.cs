namespace Duzu.Backend.LuckySpinner;

/// <summary>Gives turns of the golden wheel.</summary>
[RewardKey("goldSpinner")]
public sealed class GoldTurnReward(LuckySpinners spinners) : RewardKind<uint>
{
    protected override void Give(Grant grant, uint turns)
    {
        spinners.AddTurns(grant.Pid, SpinnerType.goldSpinner, (int)turns);
        grant.Count(turns, "goldSpinner");
        grant.Set("luckySpinnerUserData", Records.ToNode(spinners.TurnsOf(grant.Pid)));
    }
}

/// <summary>Gives turns of the wheel that is free. They come from its own popup, which shows them.</summary>
[RewardKey("freeSpinner")]
public sealed class FreeTurnReward(LuckySpinners spinners) : RewardKind<uint>
{
    protected override void Give(Grant grant, uint turns)
    {
        spinners.AddTurns(grant.Pid, SpinnerType.normalSpinner, (int)turns);
        grant.Set("luckySpinnerUserData", Records.ToNode(spinners.TurnsOf(grant.Pid)));
    }
}
