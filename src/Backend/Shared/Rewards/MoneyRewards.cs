/*
 * Credits coins, cash or experience to the player's purse under the grant's reason, then adds the
 * amount to what the client is told, so that several rewards in one grant sum up.
 */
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
        // Only the part above the base: 100 xp at factor 3 makes 200 extra, told apart as
        // boosterXp.
        var extra = xp * (features.XpFactorFor(grant.Pid) - 1);
        // Must be read before the purse changes: rising from level 4 to 6 pays LevelUpCoins twice.
        var before = LevelOf(grant.Pid);
        purses.Add(grant.Pid, grant.Reason, xp: xp + extra);
        // As after a game; clients celebrate both alike.
        if (LevelOf(grant.Pid) is var level && level > before) purses.Add(grant.Pid, $"level {level}", coins: features.LevelUpCoins * (level - before));
        grant.Count(xp, "xp");
        if (extra > 0) grant.Count(extra, "boosterXp");
    }

    private int LevelOf(string pid) => PlayerLevelsConfig.Shipped.GetLevelForXp(purses.BalancesOf(pid)!.xp);
}
