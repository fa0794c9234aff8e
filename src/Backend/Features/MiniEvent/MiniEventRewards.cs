namespace Duzu.Backend.MiniEvent;

/// <summary>Gives keys for the mini event that runs.</summary>
[RewardKey("miniEventKeys")]
public sealed class MiniEventKeysReward(MiniEvents events) : RewardKind<uint>
{
    /// <summary>Coins for each key that the player has no use for.</summary>
    private const int CoinsInstead = 10;

    protected override void Give(Grant grant, uint keys)
    {
        var used = events.GiveKeys(grant.Pid, (int)keys);
        if (used > 0) grant.Count(used, "miniEventKeys");
        if (used < keys) grant.Give(Reward.Of(coins: CoinsInstead * (keys - used)));
    }
}
