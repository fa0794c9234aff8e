namespace Duzu.Backend;

/// <summary>What time it is for the back end, by which it gives, sells and ends things.</summary>
public static class ServerTime
{
    /// <summary>For simulations: days pass without waiting for them.</summary>
    public static TimeSpan Ahead { get; set; }
    public static DateTimeOffset Now => DateTimeOffset.UtcNow + Ahead;
}
