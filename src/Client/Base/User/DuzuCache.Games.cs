namespace Duzu;

public static partial class DuzuCache
{
    /// <summary>The Rush mode button shine was shown.</summary>
    public static bool IsRushButtonShine { get => isRushButtonShine_.Value; set => isRushButtonShine_.Value = value; }
    private static readonly CacheValue<bool> isRushButtonShine_ = Flag("tw:t:RushButtonShine");

    /// <summary>The Dash mode button shine was shown.</summary>
    public static bool IsDashButtonShine { get => isDashButtonShine_.Value; set => isDashButtonShine_.Value = value; }
    private static readonly CacheValue<bool> isDashButtonShine_ = Flag("tw:t:DashButtonShine");

    /// <summary>The Bolt mode button shine was shown.</summary>
    public static bool IsBoltButtonShine { get => isBoltButtonShine_.Value; set => isBoltButtonShine_.Value = value; }
    private static readonly CacheValue<bool> isBoltButtonShine_ = Flag("tw:t:BoltButtonShine");
}
