/*
 * Adds the league's step to those shown after a game. The step is registered as the static field
 * is initialised, and is left out offline, in a cooldown or without leagues. ShowLeague then waits
 * a limited time for the points.
 */
using System.Collections;

namespace Duzu;

public static partial class ResultSteps
{
    private const float UntilLeagueIsTold = 4;

    /// <summary>Points for the league, and how many places they have brought.</summary>
    public static readonly bool League = Add(game => LeagueController.Instance is { IsInCooldown: false } league && league.IsLeagueEnabled() && !GameController.Instance.IsOffline() ? ShowLeague(game, league) : null, order: 1);

    private static IEnumerator ShowLeague(FinishedGame game, LeagueController league)
    {
        var until = Clock.Time + UntilLeagueIsTold;
        yield return Wait.Until(() => league.AddedByGame.Points > 0 || Clock.Time > until);
        // After a timeout the points are still zero, and nothing is shown.
        if (league.AddedByGame is (> 0 and var points, var places))
            yield return game.Bring(LeagueController.BadgeOf(league.GetCurrentLeagueDef()), $"+{Utils.GetLocaleNumber(points)}" + (places > 0 ? $" ↑{places}" : ""));
    }
}
