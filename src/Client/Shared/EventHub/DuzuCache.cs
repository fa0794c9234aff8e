namespace Duzu;

public static partial class DuzuCache
{
    /// <summary>What the event hub remembers for the player.</summary>
    public static JSONNode GetEventHubCache() => Node(eventHub_.Text);
    public static void SetEventHubCache(JSONNode data) => Store.SaveStringToCache(eventHub_.Text, data.ToString());
    public static void ResetEventHubCache() => SetEventHubCache(JSONNode.Object());
    private static readonly CacheKey eventHub_ = PerPlayer("tw:t:eventhub");

    /// <summary>Whether the player has been shown the way to the hub. Each login tells it to the server, which otherwise has the way shown again.</summary>
    public static bool HasSeenEventHubFtue { get => hasSeenEventHubFtue_.Value; set => hasSeenEventHubFtue_.Value = value; }
    private static readonly CacheValue<bool> hasSeenEventHubFtue_ = Flag(PerPlayer("tw:t:eventHubFtueSeen"));

    /// <summary>Whether the chest in the hub has been pointed out.</summary>
    public static bool HasSeenEventHub { get => hasSeenEventHub_.Value; set => hasSeenEventHub_.Value = value; }
    private static readonly CacheValue<bool> hasSeenEventHub_ = Flag(eventHub_);
}
