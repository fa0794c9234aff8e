namespace Duzu;

public static partial class DuzuCache
{
    /// <summary>The coin-seize popup was shown.</summary>
    public static bool IsCoinSeizePopupShown { get => isCoinSeizePopupShown_.Value; set => isCoinSeizePopupShown_.Value = value; }
    private static readonly CacheValue<bool> isCoinSeizePopupShown_ = Flag("tw:t:isCoinSeizePopupShown");

    /// <summary>Coins seized from a penalised player.</summary>
    public static float CurrentSeizedCoins { get => currentSeizedCoins_.Value; set => currentSeizedCoins_.Value = value; }
    private static readonly CacheValue<float> currentSeizedCoins_ = Decimal("tw:t:currentSeizedCoins");
}
