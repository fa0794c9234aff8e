namespace Duzu;

public static partial class DuzuCache
{
    /// <summary>Last bet chosen in the dice jackpot ("500" default).</summary>
    public static string DiceJackpotCacheBet { get => diceJackpotCacheBet_.Value; set => diceJackpotCacheBet_.Value = value; }
    private static readonly CacheValue<string> diceJackpotCacheBet_ = Text("tw:t:dicejackpotcachebet", "500", When.Changed);
}
