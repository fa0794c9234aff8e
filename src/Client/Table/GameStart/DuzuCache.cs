namespace Duzu;

public static partial class DuzuCache
{
    /// <summary>Time the maximum-bet tooltip was last shown.</summary>
    public static DateTime LastMaxBetUiShown { get => lastMaxBetUiShown_.Value; set => lastMaxBetUiShown_.Value = value; }
    private static readonly CacheValue<DateTime> lastMaxBetUiShown_ = Moment(PerPlayer("tw:t:last_max_bet_shown"), when: When.Changed);

    /// <summary>Number of times the maximum-bet tooltip was shown.</summary>
    public static int MAxBetUiCount { get => mAxBetUiCount_.Value; set => mAxBetUiCount_.Value = value; }
    private static readonly CacheValue<int> mAxBetUiCount_ = Number(PerPlayer("tw:t:maxBetUiCount"), when: When.Changed);

    /// <summary>The names of the people who last shared this device in a game. People without a name of their own have an empty one.</summary>
    public static List<string>? GetOfflineClassicNamesList() => Store.GetStringListFromCache("tw:offlineClassicNamesList");
    public static void SaveOfflineClassicNamesList(List<string>? list) => Store.SaveStringListToCache("tw:offlineClassicNamesList", list);
}
