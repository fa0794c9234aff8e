namespace Duzu;

public static partial class DuzuCache
{
    /// <summary>When the player was last reminded of linking an account, in epoch milliseconds.</summary>
    public static long LoginAccountPromoLastShown { get => loginAccountPromoLastShown_.Value; set => loginAccountPromoLastShown_.Value = value; }
    private static readonly CacheValue<long> loginAccountPromoLastShown_ = Long(PerPlayer("tw:t:loginAccountPromoLastShown"));

    /// <summary>Whether the player has linked an account by which they are always found again: then no reminder is needed.</summary>
    public static bool LoginAccountPromoBlockedByPrimaryProvider
    {
        get => loginAccountPromoBlockedByPrimaryProvider_.Value;
        set => loginAccountPromoBlockedByPrimaryProvider_.Value = value;
    }
    private static readonly CacheValue<bool> loginAccountPromoBlockedByPrimaryProvider_ = Flag(
        PerPlayer("tw:t:loginAccountPromoBlockedByPrimaryProvider"), when: When.Changed);
}
