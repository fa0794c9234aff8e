namespace Duzu;

/// <summary>What the player has seen of the running events.</summary>
public static partial class DuzuCache
{
    /// <summary>Red dot on the daily challenge.</summary>
    public static bool dailyChallengeRedDot { get => dailyChallengeRedDot_.Value; set => dailyChallengeRedDot_.Value = value; }
    private static readonly CacheValue<bool> dailyChallengeRedDot_ = Flag("tw:t:dailyChallengeRedDot");

    /// <summary>Red dot on the mini events.</summary>
    public static bool miniEventsRedDot { get => miniEventsRedDot_.Value; set => miniEventsRedDot_.Value = value; }
    private static readonly CacheValue<bool> miniEventsRedDot_ = Flag("tw:t:miniEventsRedDot", true);
}
