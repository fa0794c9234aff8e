namespace Duzu;

public static partial class DuzuCache
{
    /// <summary>The highest level that the player has been congratulated on; 0 before the first login.</summary>
    public static int CelebratedLevel { get => celebratedLevel_.Value; set => celebratedLevel_.Value = value; }
    private static readonly CacheValue<int> celebratedLevel_ = Number(PerPlayer("tw:t:celebratedLevel_"));

    /// <summary>The kinds of games that new levels have opened, as the lobby is still to tell.</summary>
    internal static List<RuleType> OpenedGames { get => openedGames_.Value ?? []; set => openedGames_.Value = value; }
    private static readonly CacheValue<List<RuleType>?> openedGames_ = Record<List<RuleType>>(PerPlayer("tw:t:openedGames"));

    /// <summary>How often the player had changed devices when they were last here.</summary>
    public static int DeviceMoves { get => deviceMoves_.Value; set => deviceMoves_.Value = value; }
    private static readonly CacheValue<int> deviceMoves_ = Number(PerPlayer("tw:t:deviceMoves"), when: When.Changed);
}
