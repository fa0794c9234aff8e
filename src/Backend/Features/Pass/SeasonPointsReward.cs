namespace Duzu.Backend.Pass;

/// <summary>Gives season points, which lead to the next tier.</summary>
[RewardKey("seasonPoints")]
public sealed class SeasonPointsReward(Passes passes) : RewardKind<uint>
{
    protected override void Give(Grant grant, uint points)
    {
        passes.Give(grant.Pid, (int)points);
        grant.Count(points, "seasonPoints");
    }
}
