namespace Duzu;

public static partial class DuzuCache
{
    /// <summary>The game in which the player was asked why they leave; no other one asks again.</summary>
    public static string InstanceIdForGameExitSurveySeen { get => exitSurveySeen_.Value; set => exitSurveySeen_.Value = value; }
    private static readonly CacheValue<string> exitSurveySeen_ = Text(PerPlayer("tw:t:InstanceIdForGameExitSurveySeen", wasShared: true));
}
