namespace Duzu;

public static partial class DuzuCache
{
    private const string MultiRollNews = CacheKeys.IS_MULTIROLL_FEATURE_NEW;

    /// <summary>The number of games that began while the two dice to choose from were new.</summary>
    public static int GamesPlayedWithMultirollOn { get => multiRollGames_.Value; set => multiRollGames_.Value = value; }
    private static readonly CacheValue<int> multiRollGames_ = Number(PerPlayer(CacheKeys.GAMES_PLAYED_MULTIROLL));
    public static bool IsMultiRollUsed { get => isMultiRollUsed_.Value; set => isMultiRollUsed_.Value = value; }
    private static readonly CacheValue<bool> isMultiRollUsed_ = Flag(PerPlayer(CacheKeys.IS_MULTIROLL_USED));
    public static bool IsMultiRollFeatureNew { get => isMultiRollNew_.Value; set => isMultiRollNew_.Value = value; }
    private static readonly CacheValue<bool> isMultiRollNew_ = Flag(PerPlayer(MultiRollNews));
    internal static bool HasMultiRollNews => Store.HasBoolInCache(getPidBasedKey(MultiRollNews));

    /// <summary>Whether the player has rolled with a power-up that was explained.</summary>
    public static bool KnowsPowerups { get => knowsPowerups_.Value; set => knowsPowerups_.Value = value; }
    private static readonly CacheValue<bool> knowsPowerups_ = Flag(PerPlayer("tw:t:knowsPowerups"));

    public static int PowerupKillPathFtueShownCount { get => killPathShown_.Value; set => killPathShown_.Value = value; }
    private static readonly CacheValue<int> killPathShown_ = Number(PerPlayer(CacheKeys.POWERUP_KILL_PATH_FTUE_SHOWN_COUNT));

    /// <summary>How often the player has heard of power play at tables, on the day in <see cref="GamePowerplayDate"/>.</summary>
    public static int GetTodayGamePowerplayCount(string key) => PowerPlayCount(key).Value;
    public static void SetTodayGamePowerplayCount(string key, int value) => PowerPlayCount(key).Value = value;
    private static CacheValue<int> PowerPlayCount(string key) => Number(PerPlayer("tw:t:powerplay_" + key, wasShared: true));
    public static string GamePowerplayDate { get => powerPlayDate_.Value; set => powerPlayDate_.Value = value; }
    private static readonly CacheValue<string> powerPlayDate_ = Text(PerPlayer("tw:t:powerplay_date_"));

    /// <summary>How often the lobby has told the player of re-rolls.</summary>
    public static int RerollIntroPopupCount { get => rerollIntros_.Value; set => rerollIntros_.Value = value; }
    private static readonly CacheValue<int> rerollIntros_ = Number(PerPlayer("tw:t:reroll_pc", wasShared: true));
    public static DateTime GetLastReRollIntroPopupOpened { get => rerollIntroOpened_.Value; set => rerollIntroOpened_.Value = value; }
    private static readonly CacheValue<DateTime> rerollIntroOpened_ = Minute(PerPlayer("tw:t:reroll_promo_last_open", wasShared: true));

    /// <summary>The number of games that the player had played when they last got a power-up as a present.</summary>
    public static long LastFreePowerupSeenGamePlay { get => lastGift_.Value; set => lastGift_.Value = value; }
    private static readonly CacheValue<long> lastGift_ = Long(PerPlayer(CacheKeys.LAST_FREE_POWERUP_SEEN_GAMEPLAY_COUNT, wasShared: true), -1);

    /// <summary>The ids of the power-ups that the player has used, and needn't be told of any more; "reroll" for re-rolls.</summary>
    public static PowerupsSeen PowerupsSeen { get => powerupsSeen_.Value ?? new(); set => powerupsSeen_.Value = value; }
    private static readonly CacheValue<PowerupsSeen?> powerupsSeen_ = Record<PowerupsSeen>(PerPlayer("tw:t:powerupsSeen"));
}

public sealed class PowerupsSeen
{
    public List<string> used = [];

    /// <summary>Notes that the player knows a power-up.</summary>
    /// <param name="id">The power-up's id; empty for a re-roll. The two dice have an id each, but count as one power-up.</param>
    public static void Know(string id)
    {
        var (seen, name) = (DuzuCache.PowerupsSeen, id.Length == 0 ? "reroll" : id == Powers.MULTIROLL2.Id() ? Powers.MULTIROLL1.Id() : id);
        if (!seen.used.Contains(name)) seen.used.Add(name);
        DuzuCache.PowerupsSeen = seen;
    }
}
