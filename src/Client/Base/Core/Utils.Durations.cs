namespace Duzu;

public static partial class Utils
{
    /// <summary>A duration in its two largest units: "1d 1h ", "2h 1m ", "2m 5s", "45s".</summary>
    /// <param name="seconds">The time that remains.</param>
    /// <param name="forceSeconds">Seconds after hours and minutes, too.</param>
    public static string FormatTwoTime(long seconds, bool forceSeconds = false)
    {
        var (days, hours, minutes, rest) = Split(seconds);
        var text = days > 0 ? $"{Days(days)} {Hours(hours)} " : hours > 0 ? $"{Hours(hours)} {Minutes(minutes)} " : minutes > 0 ? $"{Minutes(minutes)} " : "";
        return Whole(forceSeconds || days == 0 && hours == 0 ? text + Seconds(rest) : text);
    }

    /// <summary>A duration in its largest unit.</summary>
    public static string FormatOneTime(long seconds)
    {
        var (days, hours, minutes, rest) = Split(seconds);
        return Whole(days > 0 ? Days(days) : hours > 0 ? Hours(hours) : minutes > 0 ? Minutes(minutes) : Seconds(rest));
    }

    /// <summary>A duration as "1d 1h 1m", without what is zero.</summary>
    public static string FormatDurationDaysHoursMinutes(long totalSeconds)
    {
        if (totalSeconds < 1) return Whole(Minutes(0));
        var (days, hours, minutes, _) = Split(totalSeconds);
        var parts = new List<string>();
        if (days > 0) parts.Add(Days(days));
        if (hours > 0) parts.Add(Hours(hours));
        if (minutes > 0 || parts.Count == 0) parts.Add(Minutes(minutes));
        return Whole(string.Join(' ', parts));
    }

    /// <summary>Keeps a duration together: in Arabic and Urdu it runs from right to left, whatever stands around it.</summary>
    private static string Whole(string duration) => Texts.RunsLeft(duration) ? $"\u2067{duration.TrimEnd()}\u2069" : duration;

    private static string Days(int count) => count + LanguageManager.Instance.GetText("DAYS_SHORT");
    private static string Hours(int count) => count + LanguageManager.Instance.GetText("HOURS_SHORT");
    private static string Minutes(int count) => count + LanguageManager.Instance.GetText("MINUTES_SHORT");
    private static string Seconds(int count) => count + LanguageManager.Instance.GetText("SECONDS_SHORT");

    private static (int Days, int Hours, int Minutes, int Seconds) Split(long seconds)
    {
        var time = unchecked((int)seconds);
        return (time / 86400, time % 86400 / 3600, time % 3600 / 60, time % 60);
    }
}
