namespace Duzu;

public static partial class DuzuCache
{
    /// <summary>The rules of the daily challenge show themselves once.</summary>
    public static bool dailyChallengeInfoShown { get => dailyChallengeInfoShown_.Value; set => dailyChallengeInfoShown_.Value = value; }
    private static readonly CacheValue<bool> dailyChallengeInfoShown_ = Flag(PerPlayer("tw:t:dailyChallengeInfoShown"));
}
