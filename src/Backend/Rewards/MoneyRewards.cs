/*
 * Pays coins, cash and XP into the player's purse and counts them in the grant. Grants finds each
 * class by its reward key and calls its Give with the part's number.
 */
using Duzu.Backend.Players;

namespace Duzu.Backend.Rewards;

[RewardKey("coins")]
public sealed class CoinReward(Purses purses) : RewardKind<uint>
{
    protected override void Give(Grant grant, uint coins)
    {
        purses.Add(grant.Pid, grant.Reason, coins: coins);
        grant.Count(coins, "coins");
    }
}

[RewardKey("cash")]
public sealed class CashReward(Purses purses) : RewardKind<uint>
{
    protected override void Give(Grant grant, uint cash)
    {
        purses.Add(grant.Pid, grant.Reason, cash: cash);
        grant.Count(cash, "cash");
    }
}

[RewardKey("xp")]
public sealed class XpReward(Purses purses, Features features) : RewardKind<uint>
{
    protected override void Give(Grant grant, uint xp)
    {
        // With a factor of 2, 50 XP bring 50 extra: the purse gets 100, while the grant counts
        // "xp" 50 and "boosterXp" 50.
        var extra = xp * (features.XpFactorFor(grant.Pid) - 1);
        purses.Add(grant.Pid, grant.Reason, xp: xp + extra);
        grant.Count(xp, "xp");
        if (extra > 0) grant.Count(extra, "boosterXp");
    }
}
