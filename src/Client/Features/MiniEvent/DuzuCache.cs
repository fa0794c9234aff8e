namespace Duzu;

public static partial class DuzuCache
{
    /// <summary>The last event that has shown itself.</summary>
    public static string MiniEventId { get => miniEventId_.Value; set => miniEventId_.Value = value; }
    private static readonly CacheValue<string> miniEventId_ = Text(PerPlayer("tw:mini_event_id"));
}
