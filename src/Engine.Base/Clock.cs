namespace Engine;

/// <summary>
/// The one clock. Only the stage moves it, so tests can step it.
/// Game time follows <see cref="Scale"/>, real time doesn't.
/// </summary>
public static class Clock
{
    /// <summary>DUZU_AHEAD gives the seconds by which the program and its local back end run ahead of the device: tests all live on one day.</summary>
    private static readonly TimeSpan ahead_ = TimeSpan.FromSeconds(
        long.TryParse(Environment.GetEnvironmentVariable("DUZU_AHEAD"), out var seconds) ? seconds : 0);

    /// <summary>The device's wall clock, from which all other times are worked out.</summary>
#pragma warning disable RS0030 // All others ask here.
    public static DateTime DeviceNow => DateTime.UtcNow + ahead_;
#pragma warning restore RS0030

    private static DateTime start_ = DeviceNow;

    /// <summary>Length of this frame in game seconds.</summary>
    public static float Delta { get; private set; }
    public static float RealDelta { get; private set; }
    /// <summary>Game seconds since the start.</summary>
    public static double Time { get; private set; }
    public static double RealTime { get; private set; }
    public static long Frame { get; private set; }
    public static float Scale { get; set; } = 1;

    /// <summary>
    /// For tests that play whole games: DUZU_SPEED=8 runs the program and the local back end, with all their animations, waits
    /// and turn times, that many times as fast as life.
    /// </summary>
    public static int Pace { get; } = int.TryParse(Environment.GetEnvironmentVariable("DUZU_SPEED"), out var pace) ? Math.Clamp(pace, 1, 100) : 1;

    /// <summary>Wall-clock time follows the device, through sleep and corrections of its clock too. Not so in tests.</summary>
    public static bool FollowsDevice { get; set; }

    /// <summary>Wall-clock time.</summary>
    public static DateTime UtcNow => FollowsDevice ? DeviceNow : Steady;
    /// <summary>Wall-clock time at the start, and what has passed since: it goes on evenly when somebody sets the device's clock.</summary>
    public static DateTime Steady => start_.AddSeconds(RealTime);

    /// <summary>
    /// The moment until which something has to wait, as it was stored. One that is more than <paramref name="longest"/> away was stored while the
    /// clock was ahead: then the wait ends now. All three numbers are in seconds, or all in milliseconds.
    /// </summary>
    public static long Until(long moment, long longest, long now) => moment - now > longest ? now : moment;

    internal static void Reset(DateTime? start = null)
    {
        start_ = start ?? DeviceNow;
        FollowsDevice = false;
        (Time, RealTime, Frame, Delta, RealDelta, Scale) = (0, 0, 0, 0, 0, 1);
    }

    /// <summary>The machine slept: the wall clock went on, the game didn't.</summary>
    internal static void Slept(double seconds) => RealTime += seconds;

    internal static void Advance(double seconds)
    {
        RealDelta = (float)seconds;
        Delta = RealDelta * Scale;
        RealTime += seconds;
        Time += seconds * Scale;
        Frame++;
    }
}
