namespace Duzu;

/// <summary>Which popups were shown, and when.</summary>
public static partial class DuzuCache
{
    /// <summary>The highest level that the player has been congratulated on; 0 before the first login.</summary>
    public static int CelebratedLevel { get => celebratedLevel_.Value; set => celebratedLevel_.Value = value; }
    private static readonly CacheValue<int> celebratedLevel_ = Number(PerPlayer("tw:t:celebratedLevel_"));

    /// <summary>Time the maximum-bet tooltip was last shown.</summary>
    public static DateTime LastMaxBetUiShown { get => lastMaxBetUiShown_.Value; set => lastMaxBetUiShown_.Value = value; }
    private static readonly CacheValue<DateTime> lastMaxBetUiShown_ = Moment(PerPlayer("tw:t:last_max_bet_shown"), when: When.Changed);

    /// <summary>Number of times the maximum-bet tooltip was shown.</summary>
    public static int MAxBetUiCount { get => mAxBetUiCount_.Value; set => mAxBetUiCount_.Value = value; }
    private static readonly CacheValue<int> mAxBetUiCount_ = Number(PerPlayer("tw:t:maxBetUiCount"), when: When.Changed);

    /// <summary>The coin-seize popup was shown.</summary>
    public static bool IsCoinSeizePopupShown { get => isCoinSeizePopupShown_.Value; set => isCoinSeizePopupShown_.Value = value; }
    private static readonly CacheValue<bool> isCoinSeizePopupShown_ = Flag("tw:t:isCoinSeizePopupShown");

    /// <summary>Coins seized from a penalised player.</summary>
    public static float CurrentSeizedCoins { get => currentSeizedCoins_.Value; set => currentSeizedCoins_.Value = value; }
    private static readonly CacheValue<float> currentSeizedCoins_ = Decimal("tw:t:currentSeizedCoins");

    /// <summary>Eligible for the lighter popup scene.</summary>
    public static bool IsEligibleForPopupSceneLight { get => isEligibleForPopupSceneLight_.Value; set => isEligibleForPopupSceneLight_.Value = value; }
    private static readonly CacheValue<bool> isEligibleForPopupSceneLight_ = Flag("tw:t:IsEligibleForPopupSceneLight");
}
