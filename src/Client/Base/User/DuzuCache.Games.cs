namespace Duzu;

public static partial class DuzuCache
{
    /// <summary>The Rush mode button shine was shown.</summary>
    public static bool IsRushButtonShine { get => isRushButtonShine_.Value; set => isRushButtonShine_.Value = value; }
    private static readonly CacheValue<bool> isRushButtonShine_ = Flag(PerPlayer("tw:t:RushButtonShine", wasShared: true));

    /// <summary>The Dash mode button shine was shown.</summary>
    public static bool IsDashButtonShine { get => isDashButtonShine_.Value; set => isDashButtonShine_.Value = value; }
    private static readonly CacheValue<bool> isDashButtonShine_ = Flag(PerPlayer("tw:t:DashButtonShine", wasShared: true));

    /// <summary>The Bolt mode button shine was shown.</summary>
    public static bool IsBoltButtonShine { get => isBoltButtonShine_.Value; set => isBoltButtonShine_.Value = value; }
    private static readonly CacheValue<bool> isBoltButtonShine_ = Flag(PerPlayer("tw:t:BoltButtonShine", wasShared: true));
}
