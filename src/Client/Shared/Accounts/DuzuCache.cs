namespace Duzu;

public static partial class DuzuCache
{
    /// <summary>When the player was last reminded of linking an account, in epoch milliseconds.</summary>
    public static long LoginAccountPromoLastShown { get => loginAccountPromoLastShown_.Value; set => loginAccountPromoLastShown_.Value = value; }
    private static readonly CacheValue<long> loginAccountPromoLastShown_ = Long(PerPlayer("tw:t:loginAccountPromoLastShown"));

    /// <summary>Whether the player is found again by an account that needs no reminder.</summary>
    public static bool LoginAccountPromoBlockedByPrimaryProvider
    {
        get => loginAccountPromoBlockedByPrimaryProvider_.Value;
        set => loginAccountPromoBlockedByPrimaryProvider_.Value = value;
    }
    private static readonly CacheValue<bool> loginAccountPromoBlockedByPrimaryProvider_ = Flag(
        PerPlayer("tw:t:loginAccountPromoBlockedByPrimaryProvider"), when: When.Changed);
}
