namespace Duzu;

public static partial class DuzuCache
{
    /// <summary>When the player was last asked how they like the game, in seconds.</summary>
    public static long FeedbackAskedAt { get => feedbackAskedAt_.Value; set => feedbackAskedAt_.Value = value; }
    private static readonly CacheValue<long> feedbackAskedAt_ = Long(PerPlayer("tw:t:feedbackAskedAt_"));
}
