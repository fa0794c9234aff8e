namespace Duzu;

public static partial class DuzuCache
{
    /// <summary>Whether the button of Rush has been seen to shine.</summary>
    public static bool IsRushButtonShine { get => isRushButtonShine_.Value; set => isRushButtonShine_.Value = value; }
    private static readonly CacheValue<bool> isRushButtonShine_ = Flag(PerPlayer("tw:t:RushButtonShine", wasShared: true));

    /// <summary>Whether the button of Dash has been seen to shine.</summary>
    public static bool IsDashButtonShine { get => isDashButtonShine_.Value; set => isDashButtonShine_.Value = value; }
    private static readonly CacheValue<bool> isDashButtonShine_ = Flag(PerPlayer("tw:t:DashButtonShine", wasShared: true));

    /// <summary>Whether the button of Bolt has been seen to shine.</summary>
    public static bool IsBoltButtonShine { get => isBoltButtonShine_.Value; set => isBoltButtonShine_.Value = value; }
    private static readonly CacheValue<bool> isBoltButtonShine_ = Flag(PerPlayer("tw:t:BoltButtonShine", wasShared: true));
}
