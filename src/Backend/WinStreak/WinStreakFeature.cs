using Duzu.Backend.Api;
using Duzu.Backend.Games;
using Duzu.Backend.Players;
using Engine;

namespace Duzu.Backend.WinStreak;

/// <summary>An event for some days: wins in a row pay. The streak of good moves within a game is another thing.</summary>
public sealed class WinStreakFeature(WinStreaks streaks) : Feature
{
    public override void Map(Routes routes)
    {
        routes.Change("/vantor/streak", Tell);
        routes.Change("/vantor/streak/action", call =>
        {
            streaks.Decide(call.Pid, call.Read<StreakAction>());
            return Tell(call);
        });
        routes.Change("/vantor/streak/grantReward", call =>
        {
            streaks.Collect(call, call.Read<CollectStreakReward>());
            return Tell(call);
        });
        routes.Change("/vantor/streak/grantLeft", call =>
        {
            streaks.CollectLeft(call);
            return Tell(call);
        });
    }

    private StreakAnswer Tell(ApiCall call) => new() { streak = streaks.Tell(call.Pid) };

    public override void OnLogin(ApiCall call, JSONNode user) => user["winStreak"] = Records.ToNode(streaks.Tell(call.Pid));
    public override void OnReceipt(ApiCall call, JSONNode receipt) => receipt["winStreak"] = Records.ToNode(streaks.Tell(call.Pid));

    public override TableFeature? JoinTable(TableKind kind) => streaks.GameConfigs.GetStreakPointsForRuleGameAndBet(kind.Rule, kind.Type, kind.Bet) > 0 ? new TableWinStreaks(streaks) : null;

    public override void OnGameFinished(GameResult result)
    {
        // Whoever left has lost there and then.
        if (result.HasLeft || streaks.GameConfigs.GetStreakPointsForRuleGameAndBet(result.Rule, result.Type, result.Bet) is not (> 0 and var points)) return;
        if (result.Won) streaks.Win(result.Pid, points);
        // A place that pays is no defeat.
        else if (result.Prize == 0) streaks.Lose(result.Pid);
    }
}
