namespace Duzu;

public static partial class DuzuCache
{
    /// <summary>The hub has been explained.</summary>
    public static bool HasSeenEventHub { get => hasSeenEventHub_.Value; set => hasSeenEventHub_.Value = value; }
    private static readonly CacheValue<bool> hasSeenEventHub_ = Flag(PerPlayer("tw:t:eventhub"));
    /// <summary>Where all events are has been shown.</summary>
    public static bool HasSeenEventHubFtue { get => hasSeenEventHubFtue_.Value; set => hasSeenEventHubFtue_.Value = value; }
    private static readonly CacheValue<bool> hasSeenEventHubFtue_ = Flag(PerPlayer("tw:t:eventHubFtue"));
}
