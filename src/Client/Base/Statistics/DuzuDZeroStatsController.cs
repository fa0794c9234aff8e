/*
 * Posts the first steps of a new player to an endpoint of their own, apart from the batched
 * counters. LogEvent skips a step that DuzuCache has marked, hands the rest to LogEventInternal
 * and marks the step afterwards. Describe builds the fields, which TW.DZeroStatsController also
 * uses for its analytics event and counter. An exception while sending is logged and reported with
 * the state of the controllers, and doesn't reach the caller.
 */
namespace Duzu;

/// <summary>
/// A member's name is the key under which its step is marked as sent, so a renamed member counts as
/// a new step on existing installations.
/// </summary>
public enum DZeroStatEvent
{
    AppInit, AppLaunch, AppLaunchException, UserLoadInit, UserLoadParsed, UserLoadFailed, LanguageSelectionScreen, LanguageSelected, NoticeScreen,
    GameSceneLoad, FirstDiceRoll, FirstTokenMove, FirstTokenHome, FirstTokenKill, FtueGameExited, FtueGameStart, FtueGameEnd, FtueGameReconnected,
    NewGame, Lobby,
}

/// <summary>
/// The steps of a new player from the first launch to the end of the first game. Each goes out on its own, so that it
/// arrives even when the player leaves soon.
/// </summary>
public static class DuzuDZeroStatsController
{
    private const string endPoint = "/user/DZeroStats/LogStats";

    private static UserModel? Player => UserController.GetCurrentUser();
    /// <summary>
    /// False while no player is loaded, since null &gt; 1 is false: the steps before sign-in still
    /// go out. One game played is still new, two are not.
    /// </summary>
    internal static bool IsOldHand => Player?.GamesPLayed > 1;

    /// <param name="step">The step, which is sent once per installation; without one, it's sent every time.</param>
    public static void LogEvent(string counter, string family = "", string genus = "", DZeroStatEvent? step = null)
    {
        if (step != null && DuzuCache.IsDZeroStatEventTriggered($"{step}")) return;
        LogEventInternal(counter, family, genus);
        // Marked whatever came of the attempt: also when LogEventInternal left early or caught an
        // exception.
        if (step != null) DuzuCache.SetDZeroStatEventTriggered($"{step}");
    }

    private static void LogEventInternal(string counter, string family, string genus)
    {
        // Declared outside the try so that the report can show it; empty there means the failure
        // came before the address was known.
        var url = "";
        try
        {
            if (IsOldHand || ConsentManagementController.HasDeclined) return;
            url = UserApiController.Instance.getActiveApiUrl();
            NetworkController.Instance.PostRequestAsync<EmptyResponse>(url + endPoint, Describe(counter, family, genus));
        }
        catch (Exception exception)
        {
            static string State(bool isThere) => isThere ? "OK" : "NULL";
            var extraInfo = $"""
                [DuzuDZeroStatsController Debug] Exception caught:
                UserController.Instance: {State(UserController.NullableInstance != null)}
                DeviceInfoController.Instance: {State(DeviceInfoController.NullableInstance != null)}
                StatsController: {State(TW.StatsController.GetInstance() != null)}
                ApplicationController.Instance: {State(ApplicationController.NullableInstance != null)}
                Duid: {State(DuzuCache.Duid.Length > 0)}
                OperatingSystem: {State(Environment.OSVersion.VersionString.Length > 0)}
                ActiveApiUrl: {url}

                """;
            TWLogger.Log($"extraInfo for DZeroStatsController exception: {extraInfo}");
            TWLogger.LogException(new Exception($"Can't send out any stats from dzero controller{exception.Message}", exception));
            ApplicationController.ReportFailure($"{exception.Message}  {exception.StackTrace}", "loading_exception1", "exception_debug1", extraInfo);
        }
    }

    /// <summary>
    /// DZeroStatsController parses "count" as an integer and reads "phylum" and "clazz" by key, so
    /// these must stay present whatever the state of the game.
    /// </summary>
    internal static Dictionary<string, string> Describe(string counter, string family, string genus)
    {
        var session = TW.StatsController.GetInstance()?.GetSessoinId() ?? "";
        var fields = new Dictionary<string, string>
        {
            ["pid"] = Player?.Pid ?? "",
            ["count"] = $"{ApplicationController.NullableInstance?.TimeSinceAppLoad ?? 1}",
            ["kingdom"] = "first_launch",
            ["phylum"] = session.Length > 0 ? $"{DeviceInfoController.Instance.GetNetworkType()}_{session}" : "unknown",
            ["clazz"] = DuzuCache.Duid,
            ["installOs"] = Environment.OSVersion.VersionString,
            ["timestamp"] = $"{Utils.MillisecondsNow()}",
            ["counter"] = counter,
            ["sessionid"] = session,
        };
        if (genus.Length > 0) fields["genus"] = genus;
        if (family.Length > 0) fields["family"] = family;
        return fields;
    }
}
