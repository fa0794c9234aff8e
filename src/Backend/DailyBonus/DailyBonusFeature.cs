using Duzu.Backend.Api;
using Duzu.Backend.Players;
using Duzu.Backend.Rewards;
using Duzu.Backend.Store;
using Engine;

namespace Duzu.Backend.DailyBonus;

public sealed class BonusState : PlayerState
{
    /// <summary>Days since 1970, as in all of this folder.</summary>
    public long lastDay;
}

/// <summary>A present once a day. On the first one the new purse is present enough.</summary>
public sealed class DailyBonusFeature(PlayerStates states, Grants grants, Receipts receipts, ContentFiles content) : Feature
{
    private const long Day = 86_400_000;

    private readonly Content<Reward> bonus_ = content.Open<Reward>("dailyBonus");

    private static long Now => ServerTime.Now.ToUnixTimeMilliseconds();

    public override void Map(Routes routes) => routes.Change("/user/grantDailyBonus", Grant);

    public override void OnExtendedLogin(ApiCall call, JSONNode answer)
    {
        answer["pdbGrantEligible"] = IsThere(call, states.Read<BonusState>(call.Pid));
        answer["pdbMeta"] = Describe(false);
    }

    /// <summary>A day to come was noted while the clock was wrong, and counts for nothing.</summary>
    private static bool IsThere(ApiCall call, BonusState state) => state.lastDay != Now / Day && call.Player.CreatedAt / Day != Now / Day;

    private JSONNode Grant(ApiCall call)
    {
        var state = states.Read<BonusState>(call.Pid);
        var isGranted = IsThere(call, state);
        if (isGranted)
        {
            state.lastDay = Now / Day;
            states.Save(state);
            grants.Give(call, "daily bonus", bonus_.Always);
        }
        var answer = JSONNode.Object();
        answer["pdbMeta"] = Describe(isGranted);
        answer["rcpt"] = receipts.Issue(call.Pid);
        return answer;
    }

    private JSONNode Describe(bool isGranted)
    {
        var bonus = JSONNode.Object();
        bonus["daily_bonus_granted"] = isGranted;
        bonus["bMeta"] = bonus_.Always.ToNode();
        bonus["time_remaining_in_next_collect"] = (Day - Now % Day) / 1000;
        return bonus;
    }
}
