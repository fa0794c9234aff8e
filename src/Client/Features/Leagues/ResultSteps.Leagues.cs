using System.Collections;

namespace Duzu;

public static partial class ResultSteps
{
    private const float UntilLeagueIsTold = 4;

    /// <summary>Points for the league, and how many places they have brought.</summary>
    public static readonly bool League = Add(game => LeagueController.Instance.Stage is LeagueStage.Unplaced or LeagueStage.Running && !GameController.Instance.IsOffline() ? ShowLeague(game, LeagueController.Instance.Leagues) : null, order: 1);

    private static IEnumerator ShowLeague(FinishedGame game, UserGetLeagueObject before)
    {
        var until = Clock.Time + UntilLeagueIsTold;
        yield return Wait.Until(() => LeagueController.Instance.Leagues != before || Clock.Time > until);
        if (LeagueController.Instance.AddedByGame is (> 0 and var points, var places))
            yield return game.Bring(LeagueController.BadgeOf(LeagueController.Instance.MyDef), $"+{Utils.GetLocaleNumber(points)}" + (places > 0 ? $" ↑{places}" : ""));
    }
}
