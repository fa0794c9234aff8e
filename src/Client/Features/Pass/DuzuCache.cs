namespace Duzu;

public static partial class DuzuCache
{
    /// <summary>Version of the pass configuration.</summary>
    internal static readonly CacheValue<string> TokkaraPassConfigVersion = Of("TokkaraPassConfiguration",
        Text("tw:t:TokkaraPassConfigVersion", "0", When.Filled));

    /// <summary>Whether the player has seen how points are earned.</summary>
    public static bool TokkaraPassFirstVist { get => tokkaraPassFirstVist_.Value; set => tokkaraPassFirstVist_.Value = value; }
    private static readonly CacheValue<bool> tokkaraPassFirstVist_ = Flag(PerPlayer("tw:t:firstTokkaraPassVisit", wasShared: true));

    /// <summary>The season that the server has told of last.</summary>
    public static string GoldPassEventId { get => goldPassEventId_.Value; set => goldPassEventId_.Value = value; }
    private static readonly CacheValue<string> goldPassEventId_ = Text("tw:t:gold_pass_season_id");

    private static CacheKey PerSeason(string key) => new(key, static () => $"{Pid}_{GoldPassEventId}");

    /// <summary>When the player was last told what a pass would have brought, in seconds since 1970.</summary>
    public static long GoldPassValuePopUpLastShown { get => goldPassValuePopUpLastShown_.Value; set => goldPassValuePopUpLastShown_.Value = value; }
    private static readonly CacheValue<long> goldPassValuePopUpLastShown_ = Long(PerSeason("tw:goldPassValuePopUpLastShown_"));

    public static long GoldPassNewSeasonPopupLastShown { get => goldPassNewSeasonPopupLastShown_.Value; set => goldPassNewSeasonPopupLastShown_.Value = value; }
    private static readonly CacheValue<long> goldPassNewSeasonPopupLastShown_ = Long(PerSeason("tw:goldPassNewSeasonPopupLastShown"));

    public static int GoldPassNewSeasonPopupCount { get => goldPassNewSeasonPopupCount_.Value; set => goldPassNewSeasonPopupCount_.Value = value; }
    private static readonly CacheValue<int> goldPassNewSeasonPopupCount_ = Number(PerSeason("tw:goldPassNewSeasonPopupCount"));
}
