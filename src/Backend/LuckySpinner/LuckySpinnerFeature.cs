/*
 * Connects the wheel in LuckySpinners to routes, logins, receipts, finished games and the shop. A
 * spin only draws and stores the prize; a second request takes it out and gives it through Grants.
 */
using Duzu.Backend.Api;
using Duzu.Backend.Players;
using Duzu.Backend.Rewards;
using Engine;

namespace Duzu.Backend.LuckySpinner;

/// <summary>A wheel with prizes: a turn each day, more for games, clips and money.</summary>
public sealed class LuckySpinnerFeature(LuckySpinners spinners, Grants grants, Features features) : Feature
{
    public override void Map(Routes routes)
    {
        routes.Read("/user/luckySpinner", call => spinners.Tell(call.Pid));
        routes.Change("/user/onLuckySpinner", call =>
        {
            var field = spinners.Spin(call.Pid, call.Read<UseSpinner>().spinnerType);
            features.Tell(feature => feature.OnDeed(call.Pid, QuestDeed.Spin));
            // Tell runs after the spin, so the answer already shows the used turn and the waiting
            // prize.
            return new LuckySpinnerResponse { spinWinIndex = field, luckySpinnerUserData = spinners.Tell(call.Pid) };
        });
        routes.Change("/user/onCollectLuckySpinnerReward", call =>
        {
            // Collect runs before Give and throws when nothing waits, so nothing is given then.
            grants.Give(call, "lucky spinner", spinners.Collect(call.Pid, call.Read<UseSpinner>().spinnerType));
            return spinners.Tell(call.Pid);
        });
    }

    public override void OnLogin(ApiCall call, JSONNode user) => user["luckySpinnerUserData"] = Records.ToNode(spinners.Tell(call.Pid));
    public override void OnReceipt(ApiCall call, JSONNode receipt) => receipt["luckySpinnerUserData"] = Records.ToNode(spinners.Tell(call.Pid));
    public override void OnGameFinished(GameResult result)
    {
        // A game that the player left doesn't count towards the extra turn.
        if (!result.HasLeft) spinners.CountGame(result.Pid);
    }


    /// <summary>
    /// Null leaves other packs to other features.
    /// </summary>
    public override Reward? FindPack(string id) => id == spinners.Rules.Gold.Id ? Reward.Parse("""{ "goldSpinner": 1 }""") : null;
}
