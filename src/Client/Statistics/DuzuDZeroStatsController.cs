/*
 * Reports a new player's early steps to the server, one request for each. LogEvent looks in
 * DuzuCache whether the given step is already marked, hands the counter to LogEventInternal and
 * then sets the mark. LogEventInternal builds the form fields from the user, the session and the
 * device and posts them; what it catches is logged and reported, not passed to the caller.
 */
namespace Duzu;

/// <summary>
/// The member's name is the key of its mark: FirstDiceRoll is kept as "FirstDiceRoll", so a renamed
/// member counts as not yet sent.
/// </summary>
public enum DZeroStatEvent
{
    AppInit, AppLaunch, AppLaunchException, UserLoadInit, UserLoadParsed, UserLoadFailed, LanguageSelectionScreen, LanguageSelected, NoticeScreen,
    GameSceneLoad, FirstDiceRoll, FirstTokenMove, FirstTokenHome, FirstTokenKill, FtueGameExited, FtueGameStart, FtueGameEnd, FtueGameReconnected, NewGame, Lobby,
}

/// <summary>
/// The steps of a new player from the first launch to the end of the first game. Each goes out on its own, so that it
/// arrives even when the player leaves soon.
/// </summary>
public static class DuzuDZeroStatsController
{
    private const string endPoint = "/user/DZeroStats/LogStats";

    private static UserModel? Player => UserController.GetCurrentUser();

    /// <param name="step">Sent once per installation; without one, every time.</param>
    public static void LogEvent(string counter, string family = "", string genus = "", DZeroStatEvent? step = null)
    {
        if (step != null && DuzuCache.IsDZeroStatEventTriggered($"{step}")) return;
        LogEventInternal(counter, family, genus);
        // Marked once the attempt is over, whether or not a request went out.
        if (step != null) DuzuCache.SetDZeroStatEventTriggered($"{step}");
    }

    private static void LogEventInternal(string counter, string family, string genus)
    {
        try
        {
            // Without a user the comparison with null is false, so the event goes out. It also
            // does at 0 or 1 games; from 2 on nothing is sent.
            if (Player?.GamesPLayed > 1) return;
            var session = TW.StatsController.GetInstance()?.GetSessoinId() ?? "";
            var fields = new Dictionary<string, string>
            {
                ["pid"] = Player?.Pid ?? "",
                ["count"] = $"{ApplicationController.NullableInstance?.TimeSinceAppLoad ?? 1}",
                ["kingdom"] = "first_launch",
                ["phylum"] = session.Length > 0 ? $"{Network.Reachability}_{session}" : "unknown",
                ["clazz"] = DuzuCache.Duid,
                ["installOs"] = Environment.OSVersion.VersionString,
                ["timestamp"] = $"{Utils.MillisecondsNow()}",
                ["counter"] = counter,
                ["sessionid"] = session,
            };
            if (genus.Length > 0) fields["genus"] = genus;
            if (family.Length > 0) fields["family"] = family;
            // Not awaited: the catch below sees only what the call itself throws.
            NetworkController.Instance.PostRequestAsync<EmptyResponse>(UserApiController.Instance.getActiveApiUrl() + endPoint, fields);
        }
        catch (Exception exception)
        {
            TWLogger.LogException(new Exception($"Can't send out any stats from dzero controller{exception.Message}", exception));
            ApplicationController.ReportFailure($"{exception.StackTrace}||{exception.Message}", "loading_exception1", "exception_debug1",
                $"[DuzuDZeroStatsController Debug] statistics: {TW.StatsController.GetInstance() != null}, application: {ApplicationController.NullableInstance != null}");
        }
    }
}
