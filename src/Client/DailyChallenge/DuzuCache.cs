/*
 * Keeps a yes-or-no flag for the daily challenge under a fixed key, reached through a static
 * property.
 */
namespace Duzu;

public static partial class DuzuCache
{
    /// <summary>Red dot on the daily challenge.</summary>
    public static bool dailyChallengeRedDot { get => dailyChallengeRedDot_.Value; set => dailyChallengeRedDot_.Value = value; }
    private static readonly CacheValue<bool> dailyChallengeRedDot_ = Flag("tw:t:dailyChallengeRedDot");
}
