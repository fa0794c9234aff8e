namespace Duzu;

/// <summary>Small things that the lobby remembers.</summary>
public static partial class DuzuCache
{
    /// <summary>Time the voice-room notifier was last shown (-1 never).</summary>
    public static long VCRNotifierLastShown { get => vCRNotifierLastShown_.Value; set => vCRNotifierLastShown_.Value = value; }
    private static readonly CacheValue<long> vCRNotifierLastShown_ = Long("tw:vcrNotifierLastShown", -1);

    /// <summary>Last bet chosen in the dice jackpot ("500" default).</summary>
    public static string DiceJackpotCacheBet { get => diceJackpotCacheBet_.Value; set => diceJackpotCacheBet_.Value = value; }
    private static readonly CacheValue<string> diceJackpotCacheBet_ = Text("tw:t:dicejackpotcachebet", "500", When.Changed);

    /// <summary>Popular assets list.</summary>
    public static string PopularAssets { get => popularAssets_.Value; set => popularAssets_.Value = value; }
    private static readonly CacheValue<string> popularAssets_ = Text("tw:t:popularAssets");
}
