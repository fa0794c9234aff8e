namespace Duzu;

public static partial class DuzuCache
{
    /// <summary>The coin-seize popup was shown.</summary>
    public static bool IsCoinSeizePopupShown { get => isCoinSeizePopupShown_.Value; set => isCoinSeizePopupShown_.Value = value; }
    private static readonly CacheValue<bool> isCoinSeizePopupShown_ = Flag("tw:t:isCoinSeizePopupShown");

    /// <summary>A guest has been asked once what they would like to be called.</summary>
    public static bool GuestNameAsked { get => guestNameAsked_.Value; set => guestNameAsked_.Value = value; }
    private static readonly CacheValue<bool> guestNameAsked_ = Flag(PerPlayer("tw:t:guestNameChangePopupLastShown_"));

    /// <summary>When the pictures of players were last thrown away, in seconds.</summary>
    public static long ProfilePicDelTime { get => profilePicDelTime_.Value; set => profilePicDelTime_.Value = value; }
    private static readonly CacheValue<long> profilePicDelTime_ = Long("tw:t:profilePicDelTime");

    /// <summary>Coins seized from a penalised player.</summary>
    public static float CurrentSeizedCoins { get => currentSeizedCoins_.Value; set => currentSeizedCoins_.Value = value; }
    private static readonly CacheValue<float> currentSeizedCoins_ = Decimal("tw:t:currentSeizedCoins");
}
