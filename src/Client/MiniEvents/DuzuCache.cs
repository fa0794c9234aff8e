namespace Duzu;

public static partial class DuzuCache
{
    /// <summary>Red dot on the mini events.</summary>
    public static bool miniEventsRedDot { get => miniEventsRedDot_.Value; set => miniEventsRedDot_.Value = value; }
    private static readonly CacheValue<bool> miniEventsRedDot_ = Flag("tw:t:miniEventsRedDot", true);
}
