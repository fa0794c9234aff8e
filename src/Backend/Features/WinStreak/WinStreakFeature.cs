namespace Duzu.Backend.WinStreak;

/// <summary>An event for some days: wins in a row pay. The streak of good moves within a game is another thing.</summary>
public sealed class WinStreakFeature(WinStreaks streaks) : Feature
{
    public override void Map(Routes routes) => routes.Change(FeatureApiRoutes.Action(streaks.Name), call =>
    {
        var asked = call.Read<GameAction>();
        return new VantorResponse
        {
            FUR = streaks.Uri, UR = asked.Uri, FID = asked.fid, PID = call.Pid,
            PD = Records.ToNode(new VantorActionResponse { Success = true, RewardResultsJson = streaks.Decide(call, asked) }),
        };
    });

    public override void OnGameFinished(GameResult result)
    {
        if (streaks.GameConfigs.GetStreakPointsForRuleGameAndBet(result.Rule, result.Type, result.Bet) is not (> 0 and var points)) return;
        if (result.Won) streaks.Win(result, points);
        // A place that pays is no defeat.
        else if (result.Prize == 0) streaks.Lose(result.Pid);
    }
}
