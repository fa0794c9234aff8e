namespace Duzu;

/// <summary>Where a season stands now, by the server's clock. Times are milliseconds.</summary>
public static class LeaderboardTimes
{
    private static long Now => UserController.Instance.ServerNow;

    public static LeaderboardConfigState GetLeaderboardConfigState(this LeaderboardConfig config) => config.StateAt(Now);
    /// <summary>Milliseconds in which points still count; below 0 when that's over.</summary>
    public static long GetTimeLeftForCooldown(this LeaderboardConfig config) => config.End - Now;
    /// <summary>Milliseconds until the next season begins.</summary>
    public static long GetTimeLeftForEventEnd(this LeaderboardConfig config) => config.CooldownEnd - Now;
    public static bool IsLevelLocked(this LeaderboardConfig config) => UserController.GetCurrentUser()?.Level < config.EligiblePlayerLevel;

    /// <summary>Milliseconds until the season's state changes next; the largest number when nothing follows.</summary>
    public static long GetNextStateTime(this LeaderboardConfig config) =>
        new[] { config.StartTime, config.End, config.CooldownEnd }.Where(time => time > Now).Select(time => time - Now).FirstOrDefault(long.MaxValue);
}
