/*
 * Grants the daily bonus once more, but only while the player's saved lastDay is still today; on
 * any other day it ends in an error.
 */
using Duzu.Backend.Api;
using Duzu.Backend.Players;
using Duzu.Backend.Rewards;
using Duzu.Backend.Store;

namespace Duzu.Backend.DailyBonus;

/// <summary>Today's bonus once more, for whoever has had it: { "dailyBonus": true }.</summary>
[RewardKey("dailyBonus")]
public sealed class DailyBonusReward(PlayerStates states, ContentFiles content) : RewardKind<bool>
{
    private readonly Content<Reward> bonus_ = content.Open<Reward>("dailyBonus");

    protected override void Give(Grant grant, bool value)
    {
        // Days are whole UTC days since 1970: second 172,800 begins day 2.
        if (states.Read<BonusState>(grant.Pid).lastDay != ServerTime.Now.ToUnixTimeSeconds() / 86_400) throw new ApiException(ReturnCode.Error, "COLLECTED_ALREADY");
        grant.Give(bonus_.Always);
    }
}
