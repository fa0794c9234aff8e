namespace Duzu;

/// <summary>First-time introductions, and counters of games.</summary>
public static partial class DuzuCache
{
    /// <summary>The pawn-trail toggle introduction was seen.</summary>
    public static bool trailToggleFtueSeen { get => trailToggleFtueSeen_.Value; set => trailToggleFtueSeen_.Value = value; }
    private static readonly CacheValue<bool> trailToggleFtueSeen_ = Flag(PerPlayer("tw:t:trailToggleFtueSeen"));

    /// <summary>Times the power-up kill-path introduction was shown.</summary>
    public static int PowerupKillPathFtueShownCount { get => powerupKillPathFtueShownCount_.Value; set => powerupKillPathFtueShownCount_.Value = value; }
    private static readonly CacheValue<int> powerupKillPathFtueShownCount_ = Number(PerPlayer(CacheKeys.POWERUP_KILL_PATH_FTUE_SHOWN_COUNT), when: When.Changed);

    /// <summary>Times the starter quest's new tag was shown on the result screen.</summary>
    public static int StarterQuestResultNewTagShownCount { get => starterQuestResultNewTagShownCount_.Value; set => starterQuestResultNewTagShownCount_.Value = value; }
    private static readonly CacheValue<int> starterQuestResultNewTagShownCount_ = Number(PerPlayer(CacheKeys.STARTER_QUEST_RESULT_NEW_TAG_SHOWN_COUNT));

    /// <summary>Achievement shimmer state.</summary>
    public static int ShowAchievementShimmer { get => showAchievementShimmer_.Value; set => showAchievementShimmer_.Value = value; }
    private static readonly CacheValue<int> showAchievementShimmer_ = Number("tw:t:showAchievementShimmer_", when: When.Changed);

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

    /// <summary>Game count when the free power-up was last seen.</summary>
    public static long LastFreePowerupSeenGamePlay { get => lastFreePowerupSeenGamePlay_.Value; set => lastFreePowerupSeenGamePlay_.Value = value; }
    private static readonly CacheValue<long> lastFreePowerupSeenGamePlay_ = Long(CacheKeys.LAST_FREE_POWERUP_SEEN_GAMEPLAY_COUNT);

    /// <summary>Preference of the computer-opponent game popup.</summary>
    public static int BotAdsFtueShown { get => botAdsFtueShown_.Value; set => botAdsFtueShown_.Value = value; }
    private static readonly CacheValue<int> botAdsFtueShown_ = Number("tw:t:botGamePopupPreference", 1, When.Changed);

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

    /// <summary>Time (seconds) of the first login of the day.</summary>
    public static int FirstLoginOfDay { get => firstLoginOfDay_.Value; set => firstLoginOfDay_.Value = value; }
    private static readonly CacheValue<int> firstLoginOfDay_ = Number(PerPlayer("tw:t:firstLoginOfDay"));

    /// <summary>Time (seconds) of the first login of the day, second form.</summary>
    public static long FirstLoginOfDayNew { get => firstLoginOfDayNew_.Value; set => firstLoginOfDayNew_.Value = value; }
    private static readonly CacheValue<long> firstLoginOfDayNew_ = Long(PerPlayer("tw:t:firstLoginOfDayNew"));
}
