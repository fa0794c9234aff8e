namespace Duzu;

public static partial class DuzuCache
{
    /// <summary>The quest that the player has last looked at.</summary>
    public static string QuestEventId { get => questEventId_.Value; set => questEventId_.Value = value; }
    private static readonly CacheValue<string> questEventId_ = Text(PerPlayer("tw:quest_event_id"));
}
