namespace Duzu;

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
    private const string endPoint = "/user/DZeroStats/LogStats", reportEndPoint = "/user/logMismatch";

    private static UserModel? Player => UserController.GetCurrentUser();

    /// <param name="eventName">Sent once per installation; without a name, every time.</param>
    public static void LogEvent(string counter, string family = "", string genus = "", string eventName = "")
    {
        if (eventName.Length > 0 && DuzuCache.IsDZeroStatEventTriggered(eventName)) return;
        LogEventInternal(counter, family, genus);
        if (eventName.Length > 0) DuzuCache.SetDZeroStatEventTriggered(eventName);
    }

    public static void LogEvent(string counter, string family, string genus, DZeroStatEvent step) => LogEvent(counter, family, genus, step.ToString());

    private static void LogEventInternal(string counter, string family, string genus)
    {
        try
        {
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
            NetworkController.Instance.PostRequestAsync<EmptyResponse>(UserApiController.Instance.getActiveApiUrl() + endPoint, fields);
        }
        catch (Exception exception) { Report(exception); }
    }

    private static void Report(Exception exception)
    {
        TWLogger.LogException(new Exception($"Can't send out any stats from dzero controller{exception.Message}", exception));
        NetworkController.Instance.PostRequestAsync<EmptyResponse>(ConstantsDuzu.serverAddress + reportEndPoint, new()
        {
            ["access_token"] = Player?.AccessToken ?? "",
            ["pid"] = Player?.Pid ?? "",
            ["client_version"] = $"{DuzuCache.ClientVersion}",
            ["mismatchType"] = $"{exception.Message}  {exception.StackTrace}",
            ["InstanceId"] = "-1",
            ["simulatedInfo"] = "loading_exception1",
            ["recivedInfo"] = "exception_debug1",
            ["extraInfo"] = $"statistics: {TW.StatsController.GetInstance() != null}, application: {ApplicationController.NullableInstance != null}",
        });
    }
}
