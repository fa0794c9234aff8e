namespace Duzu;

public static partial class Utils
{
    /// <summary>The two largest units: "1d 1h ", "2h 1m ", "2m 5s", "45s".</summary>
    /// <param name="seconds">The time that remains.</param>
    /// <param name="forceSeconds">Seconds after hours and minutes, too.</param>
    public static string FormatTwoTime(long seconds, bool forceSeconds = false)
    {
        var (days, hours, minutes, rest) = Split(seconds);
        var text = days > 0 ? $"{days}d {hours}h " : hours > 0 ? $"{hours}h {minutes}m " : minutes > 0 ? $"{minutes}m " : "";
        return forceSeconds || days == 0 && hours == 0 ? $"{text}{rest}s" : text;
    }

    /// <summary>The largest unit.</summary>
    public static string FormatOneTime(long seconds)
    {
        var (days, hours, minutes, rest) = Split(seconds);
        return days > 0 ? $"{days}d" : hours > 0 ? $"{hours}h" : minutes > 0 ? $"{minutes}m" : $"{rest}s";
    }

    /// <summary>"1d 1h 1m", without what is zero.</summary>
    public static string FormatDurationDaysHoursMinutes(long totalSeconds)
    {
        if (totalSeconds < 1) return "0m";
        var (days, hours, minutes, _) = Split(totalSeconds);
        var parts = new List<string>();
        if (days > 0) parts.Add($"{days}d");
        if (hours > 0) parts.Add($"{hours}h");
        if (minutes > 0 || parts.Count == 0) parts.Add($"{minutes}m");
        return string.Join(' ', parts);
    }

    private static (int Days, int Hours, int Minutes, int Seconds) Split(long seconds)
    {
        var time = unchecked((int)seconds);
        return (time / 86400, time % 86400 / 3600, time % 3600 / 60, time % 60);
    }
}
