using System.Diagnostics;
using System.Runtime.InteropServices;

namespace Engine;

/// <summary>A clock that nobody sets, and that goes on while the machine sleeps; a stopwatch does so on Windows only.</summary>
internal static partial class Uptime
{
    private const int LinuxBootTime = 7, MacMonotonic = 6;

    private struct Time
    {
        public nint Seconds, Nanoseconds;
    }

    public static double Seconds =>
        !OperatingSystem.IsWindows() && GetTime(OperatingSystem.IsMacOS() ? MacMonotonic : LinuxBootTime, out var time) == 0
            ? time.Seconds + time.Nanoseconds * 1e-9 : (double)Stopwatch.GetTimestamp() / Stopwatch.Frequency;

    [LibraryImport("libc", EntryPoint = "clock_gettime")]
    private static partial int GetTime(int clock, out Time time);
}
