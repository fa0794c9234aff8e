namespace Duzu;

public static partial class DuzuCache
{
    /// <summary>The version of the seasons that are on this device.</summary>
    internal static readonly CacheValue<string> LeaderboardConfigVersion = Text("tw:t:LeaderboardConfigVersion");
}
