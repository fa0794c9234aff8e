namespace Duzu.Backend;

/// <summary>What time it is for the back end, by which it gives, sells and ends things.</summary>
public static class ServerTime
{
    /// <summary>How far the clock runs ahead, for simulations: days pass without waiting for them.</summary>
    public static TimeSpan Ahead { get; set; }
    public static DateTimeOffset Now => new DateTimeOffset(Engine.Clock.DeviceNow) + Ahead;

    /// <summary>Milliseconds of an hour and of a day.</summary>
    public const long Hour = 3_600_000, Day = 24 * Hour;
    /// <summary>The day, counted from 1970: it begins for everybody at midnight in Greenwich.</summary>
    public static long Today => Now.ToUnixTimeMilliseconds() / Day;
    public static long LeftToday => Day - Now.ToUnixTimeMilliseconds() % Day;
}
