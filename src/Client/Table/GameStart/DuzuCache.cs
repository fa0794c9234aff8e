namespace Duzu;

public static partial class DuzuCache
{
    /// <summary>Version of the bet selection interface configuration.</summary>
    public static string BetSelectionUIConfigVersion { get => betSelectionUIConfigVersion_.Value; set => betSelectionUIConfigVersion_.Value = value; }
    private static readonly CacheValue<string> betSelectionUIConfigVersion_ = Of("BetSelectionUIConfiguration", Text("tw:t:BetSelectionUIConfigVersion"));

    /// <summary>Times the four-player tab was selected after a nudge.</summary>
    public static int Nudge4pTabSelectedCount { get => nudge4pTabSelectedCount_.Value; set => nudge4pTabSelectedCount_.Value = value; }
    private static readonly CacheValue<int> nudge4pTabSelectedCount_ = Number(PerPlayer("tw:t:Nudge4pTabSelectedCount_"));

    /// <summary>Cool-down of the n-plus matchmaking bucket.</summary>
    public static int nPlusBucketCooldown { get => nPlusBucketCooldown_.Value; set => nPlusBucketCooldown_.Value = value; }
    private static readonly CacheValue<int> nPlusBucketCooldown_ = Number(PerPlayer("tw:t:nPlusBucketCooldown"));

    /// <summary>Time the maximum-bet tooltip was last shown.</summary>
    public static DateTime LastMaxBetUiShown { get => lastMaxBetUiShown_.Value; set => lastMaxBetUiShown_.Value = value; }
    private static readonly CacheValue<DateTime> lastMaxBetUiShown_ = Moment(PerPlayer("tw:t:last_max_bet_shown"), when: When.Changed);

    /// <summary>Number of times the maximum-bet tooltip was shown.</summary>
    public static int MAxBetUiCount { get => mAxBetUiCount_.Value; set => mAxBetUiCount_.Value = value; }
    private static readonly CacheValue<int> mAxBetUiCount_ = Number(PerPlayer("tw:t:maxBetUiCount"), when: When.Changed);

    /// <summary>Names of the computer players in offline games.</summary>
    public static List<string>? GetOfflineClassicNamesList() => Store.GetStringListFromCache("tw:offlineClassicNamesList");
    public static void SaveOfflineClassicNamesList(List<string>? list) => Store.SaveStringListToCache("tw:offlineClassicNamesList", list);

    /// <summary>Whose board is played on is drawn and named, and can be had.</summary>
    public static bool BoardShowOffFeatureToggleOn { get => boardShowOffFeatureToggleOn_.Value; set => boardShowOffFeatureToggleOn_.Value = value; }
    private static readonly CacheValue<bool> boardShowOffFeatureToggleOn_ = Flag(PerPlayer(CacheKeys.BOARD_SHOW_OFF_FEATURE_TOGGLE_ON), true);

    /// <summary>Private-table code taken from a link.</summary>
    public static string PrivateRoomCode { get; set; } = "";
}
