namespace Duzu;

public static partial class DuzuCache
{
    /// <summary>The version of the seasons that are on this device.</summary>
    public static string LeaderboardConfigVersion { get => leaderboardConfigVersion_.Value; set => leaderboardConfigVersion_.Value = value; }
    private static readonly CacheValue<string> leaderboardConfigVersion_ = Text("tw:t:LeaderboardConfigVersion");
}
