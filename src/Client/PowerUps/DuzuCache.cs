namespace Duzu;

public static partial class DuzuCache
{
    /// <summary>The player has thrown with one that was explained.</summary>
    public static bool KnowsPowerups { get => knowsPowerups_.Value; set => knowsPowerups_.Value = value; }
    private static readonly CacheValue<bool> knowsPowerups_ = Flag(PerPlayer("tw:t:knowsPowerups"));

    public static int PowerupKillPathFtueShownCount { get => killPathShown_.Value; set => killPathShown_.Value = value; }
    private static readonly CacheValue<int> killPathShown_ = Number(PerPlayer("tw:t:powerupKillPathFtueShownCount"));

    /// <summary>The day on which the player last looked at power play in a game.</summary>
    public static long PowerPlaySeenOn { get => powerPlaySeenOn_.Value; set => powerPlaySeenOn_.Value = value; }
    private static readonly CacheValue<long> powerPlaySeenOn_ = Long(PerPlayer("tw:power_play_gamereddot"));

    public static PowerPlayNudges PowerPlayNudges { get => powerPlayNudges_.Value ?? new(); set => powerPlayNudges_.Value = value; }
    private static readonly CacheValue<PowerPlayNudges?> powerPlayNudges_ = Record<PowerPlayNudges>(PerPlayer("tw:t:powerplay_freePowerUp"));

    /// <summary>How many games the player had played when they last got a power-up as a present.</summary>
    public static long LastFreePowerupSeenGamePlay { get => lastGift_.Value; set => lastGift_.Value = value; }
    private static readonly CacheValue<long> lastGift_ = Long(PerPlayer("tw:t:lastFreePowerupSeenGamePlayCount"), -1);
}
