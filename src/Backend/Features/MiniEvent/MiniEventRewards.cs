namespace Duzu.Backend.MiniEvent;

/// <summary>Keys for the mini event that runs.</summary>
[RewardKey("miniEventKeys")]
public sealed class MiniEventKeysReward(MiniEvents events) : RewardKind<uint>
{
    /// <summary>For whoever has no use for a key any more.</summary>
    private const int CoinsInstead = 10;

    protected override void Give(Grant grant, uint keys)
    {
        if (events.GiveKeys(grant.Pid, (int)keys)) grant.Count(keys, "miniEventKeys");
        else grant.Give(Reward.Of(coins: CoinsInstead * keys));
    }
}
