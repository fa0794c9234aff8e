namespace Duzu;

public static partial class DuzuCache
{
    /// <summary>The player has thrown with one that was explained.</summary>
    public static bool KnowsPowerups { get => knowsPowerups_.Value; set => knowsPowerups_.Value = value; }
    private static readonly CacheValue<bool> knowsPowerups_ = Flag(PerPlayer("tw:t:knowsPowerups"));

    public static int PowerupKillPathFtueShownCount { get => killPathShown_.Value; set => killPathShown_.Value = value; }
    private static readonly CacheValue<int> killPathShown_ = Number(PerPlayer("tw:t:powerupKillPathFtueShownCount"));

    /// <summary>How often the player has heard of power play at tables, and on which day.</summary>
    public static int TodayGamePowerplayCount { get => powerPlayNudges_.Value; set => powerPlayNudges_.Value = value; }
    private static readonly CacheValue<int> powerPlayNudges_ = Number("tw:t:powerplay_freePowerUp");
    public static string GamePowerplayDate { get => powerPlayDate_.Value; set => powerPlayDate_.Value = value; }
    private static readonly CacheValue<string> powerPlayDate_ = Text(PerPlayer("tw:t:powerplay_date_"));

    /// <summary>How many games the player had played when they last got a power-up as a present.</summary>
    public static long LastFreePowerupSeenGamePlay { get => lastGift_.Value; set => lastGift_.Value = value; }
    private static readonly CacheValue<long> lastGift_ = Long(PerPlayer("tw:t:lastFreePowerupSeenGamePlayCount"), -1);
}
