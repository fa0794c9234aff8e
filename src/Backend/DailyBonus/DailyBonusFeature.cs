using System.Text.Json;
using System.Text.Json.Serialization;
using Duzu.Backend.Api;
using Duzu.Backend.Players;
using Duzu.Backend.Store;
using Engine;

namespace Duzu.Backend.DailyBonus;

public sealed class BonusState : PlayerState
{
    /// <summary>Days since 1970, as in all of this folder.</summary>
    public long lastDay;
}

/// <summary>A present once a day. On the first one the new purse is present enough.</summary>
public sealed class DailyBonusFeature(PlayerStates states, Purses purses, Receipts receipts, ContentFiles content) : Feature
{
    private sealed record Bonus(long Coins) : IJsonOnDeserialized
    {
        public void OnDeserialized() { if (Coins <= 0) throw new JsonException("A bonus has coins"); }
    }

    private const long Day = 86_400_000;

    private readonly Content<Bonus> bonus_ = content.Open<Bonus>("dailyBonus");

    private static long Now => DateTimeOffset.UtcNow.ToUnixTimeMilliseconds();

    public override void Map(Routes routes) => routes.Change("/user/grantDailyBonus", Grant);

    public override void OnExtendedLogin(ApiCall call, JSONNode answer)
    {
        answer["pdbGrantEligible"] = IsThere(call, states.Read<BonusState>(call.Pid));
        answer["pdbMeta"] = Describe(false);
    }

    private static bool IsThere(ApiCall call, BonusState state) => Math.Max(state.lastDay, call.Player.CreatedAt / Day) < Now / Day;

    private JSONNode Grant(ApiCall call)
    {
        var state = states.Read<BonusState>(call.Pid);
        var isGranted = IsThere(call, state);
        if (isGranted)
        {
            state.lastDay = Now / Day;
            states.Save(state);
            purses.Add(call.Pid, "daily bonus", bonus_.Always.Coins);
        }
        var answer = JSONNode.Object();
        answer["pdbMeta"] = Describe(isGranted);
        answer["rcpt"] = receipts.Issue(call.Pid);
        return answer;
    }

    private JSONNode Describe(bool isGranted)
    {
        var (bonus, amounts) = (JSONNode.Object(), JSONNode.Object());
        amounts["coins"] = bonus_.Always.Coins;
        bonus["daily_bonus_granted"] = isGranted;
        bonus["bMeta"] = amounts;
        bonus["time_remaining_in_next_collect"] = (Day - Now % Day) / 1000;
        return bonus;
    }
}
