namespace Duzu;

/// <summary>First-time introductions, and counters of games.</summary>
public static partial class DuzuCache
{
    /// <summary>The Rush mode button shine was shown.</summary>
    public static bool IsRushButtonShine { get => isRushButtonShine_.Value; set => isRushButtonShine_.Value = value; }
    private static readonly CacheValue<bool> isRushButtonShine_ = Flag("tw:t:RushButtonShine");

    /// <summary>The Dash mode button shine was shown.</summary>
    public static bool IsDashButtonShine { get => isDashButtonShine_.Value; set => isDashButtonShine_.Value = value; }
    private static readonly CacheValue<bool> isDashButtonShine_ = Flag("tw:t:DashButtonShine");

    /// <summary>The Bolt mode button shine was shown.</summary>
    public static bool IsBoltButtonShine { get => isBoltButtonShine_.Value; set => isBoltButtonShine_.Value = value; }
    private static readonly CacheValue<bool> isBoltButtonShine_ = Flag("tw:t:BoltButtonShine");

    /// <summary>The two-against-two button shine was shown.</summary>
    public static bool Is2v2ButtonShine { get => is2v2ButtonShine_.Value; set => is2v2ButtonShine_.Value = value; }
    private static readonly CacheValue<bool> is2v2ButtonShine_ = Flag("tw:t:2v2ButtonShine");

    /// <summary>Times the four-player tab was selected after a nudge.</summary>
    public static int Nudge4pTabSelectedCount { get => nudge4pTabSelectedCount_.Value; set => nudge4pTabSelectedCount_.Value = value; }
    private static readonly CacheValue<int> nudge4pTabSelectedCount_ = Number(PerPlayer("tw:t:Nudge4pTabSelectedCount_"));

    /// <summary>Pawn colour chosen before a game.</summary>
    public static string SelectedPawnColor { get => selectedPawnColor_.Value; set => selectedPawnColor_.Value = value; }
    private static readonly CacheValue<string> selectedPawnColor_ = Text("tw:t:selected_pawn_color");

    /// <summary>Number of games against computer opponents.</summary>
    public static int BotGamesPlayed { get => botGamesPlayed_.Value; set => botGamesPlayed_.Value = value; }
    private static readonly CacheValue<int> botGamesPlayed_ = Number("tw:t:botGamesPlayed", when: When.Changed);

    /// <summary>Win streak in games against computer opponents.</summary>
    public static int BotGamesWinStreak { get => botGamesWinStreak_.Value; set => botGamesWinStreak_.Value = value; }
    private static readonly CacheValue<int> botGamesWinStreak_ = Number("tw:t:botGamesWinStreak", when: When.Changed);

    /// <summary>Cool-down of the n-plus matchmaking bucket.</summary>
    public static int nPlusBucketCooldown { get => nPlusBucketCooldown_.Value; set => nPlusBucketCooldown_.Value = value; }
    private static readonly CacheValue<int> nPlusBucketCooldown_ = Number(PerPlayer("tw:t:nPlusBucketCooldown"));

    /// <summary>A game-data dump was uploaded.</summary>
    public static bool GameDataDump { get => gameDataDump_.Value; set => gameDataDump_.Value = value; }
    private static readonly CacheValue<bool> gameDataDump_ = Flag(PerPlayer("tw:t:game_data_dump_v4_"));

    /// <summary>Time (seconds) of the first login of the day, second form.</summary>
    public static long FirstLoginOfDayNew { get => firstLoginOfDayNew_.Value; set => firstLoginOfDayNew_.Value = value; }
    private static readonly CacheValue<long> firstLoginOfDayNew_ = Long(PerPlayer("tw:t:firstLoginOfDayNew"));
}
