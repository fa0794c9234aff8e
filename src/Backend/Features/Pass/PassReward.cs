namespace Duzu.Backend.Pass;

/// <summary>A pass: { "track": "Gold" }</summary>
public sealed record PassToGive(string Track);

/// <summary>Gives a pass for the season that runs.</summary>
[RewardKey("seasonPass")]
public sealed class PassReward(Passes passes) : RewardKind<PassToGive>
{
    /// <summary>The cash for whoever has paid for a pass twice, on two devices.</summary>
    private const int CashForSecond = 300;

    internal static Reward Of(Track track) => Reward.Parse($$"""{ "seasonPass": { "track": "{{track}}" } }""");

    protected override void Give(Grant grant, PassToGive value)
    {
        if (passes.Own(grant.Pid, Enum.Parse<Track>(value.Track))) grant.Set("tokkaraPassData", Records.ToNode(passes.PassOf(grant.Pid)));
        else grant.Give(Reward.Of(cash: CashForSecond));
    }
}
