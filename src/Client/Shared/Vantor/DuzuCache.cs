namespace Duzu;

public static partial class DuzuCache
{
    /// <summary>How far the server's clock was ahead of the device's, when it last told the time.</summary>
    internal static long ServerSecondsAhead
    {
        get => serverSecondsAhead_.Value;
        set => serverSecondsAhead_.Value = (int)Math.Clamp(value, int.MinValue, int.MaxValue);
    }
    private static readonly CacheValue<int> serverSecondsAhead_ = Number("tw:t:serverSecondsAhead");
}
