namespace Duzu;

public static partial class DuzuCache
{
    /// <summary>Number of games against computer opponents.</summary>
    public static int BotGamesPlayed { get => botGamesPlayed_.Value; set => botGamesPlayed_.Value = value; }
    private static readonly CacheValue<int> botGamesPlayed_ = Number(PerPlayer("tw:t:botGamesPlayed", wasShared: true), when: When.Changed);

    /// <summary>The number of games won against the computer, less the number of those that weren't won.</summary>
    public static int BotGamesWinStreak { get => botGamesWinStreak_.Value; set => botGamesWinStreak_.Value = value; }
    private static readonly CacheValue<int> botGamesWinStreak_ = Number(PerPlayer("tw:t:botGamesWinStreak", wasShared: true), when: When.Changed);
}
