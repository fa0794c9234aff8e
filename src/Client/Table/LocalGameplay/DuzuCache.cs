namespace Duzu;

public static partial class DuzuCache
{
    /// <summary>Number of games against computer opponents.</summary>
    public static int BotGamesPlayed { get => botGamesPlayed_.Value; set => botGamesPlayed_.Value = value; }
    private static readonly CacheValue<int> botGamesPlayed_ = Number("tw:t:botGamesPlayed", when: When.Changed);

    /// <summary>Win streak in games against computer opponents.</summary>
    public static int BotGamesWinStreak { get => botGamesWinStreak_.Value; set => botGamesWinStreak_.Value = value; }
    private static readonly CacheValue<int> botGamesWinStreak_ = Number("tw:t:botGamesWinStreak", when: When.Changed);
}
