using System.Collections;
using System.Globalization;

namespace Duzu;

/// <summary>Helpers that every feature shares, one file a subject.</summary>
public static partial class Utils
{
    public static readonly DateTime EpochUTC = DateTime.UnixEpoch;

    /// <summary>Epoch milliseconds by the device's clock, which all times of the server are compared with.</summary>
    public static long MillisecondsNow() => GetEpochTime(Clock.UtcNow);
    public static long SecondsNow() => MillisecondsNow() / 1000;
    /// <summary>Milliseconds by a clock that nobody can set, for measuring how long something takes or lasts. Compare them only with each other.</summary>
    public static long SteadyNow() => GetEpochTime(Clock.Steady);
    /// <summary>Days since 1970.</summary>
    public static long Today() => SecondsNow() / TIME_IN_SECONDS.DAY;

    /// <summary>Epoch milliseconds of a date as it reads, whatever its time zone.</summary>
    public static long GetEpochTime(DateTime dateTime) => (dateTime - EpochUTC).Ticks / TimeSpan.TicksPerMillisecond;
    public static long ConvertDateTimeToMsUtc(DateTime dateTime) => GetEpochTime(dateTime);
    /// <summary>Milliseconds until a moment; less than 0 afterwards.</summary>
    public static long GetTimeRemaining(long millisecs) => millisecs - MillisecondsNow();
    public static DateTime ConvertTimestampToDate(double timestamp) => EpochUTC.AddSeconds(timestamp);
    public static DateTime ConvertMsTimestampToDate(double timestamp) => EpochUTC.AddMilliseconds(timestamp);
    public static bool HasTimeElasped(long millis) => millis < MillisecondsNow();

    /// <summary>Epoch seconds, rounded down. A date without a time zone is local.</summary>
    public static long ConvertToUnixTimestamp(DateTime date) => (long)Math.Floor((date.ToUniversalTime() - EpochUTC).TotalSeconds);

    public static long RoundMs(double inMs, int roundTo = 5) => (long)(Math.Ceiling(inMs / roundTo) * roundTo);

    /// <summary>Whether something has happened too recently to happen again.</summary>
    public static bool IsPausing(DateTime since, long seconds) => Clock.Until(GetEpochTime(since) / 1000 + seconds, seconds, SecondsNow()) > SecondsNow();

    /// <param name="lastTimestamp">The time before, in seconds since 1970.</param>
    public static bool IsOneDayElapsed(long lastTimestamp) => SecondsNow() - lastTimestamp >= TIME_IN_SECONDS.DAY;

    /// <summary>The age group of an account.</summary>
    /// <param name="createdAtEpoch">The time, in seconds since 1970.</param>
    public static string GetTimeBucket(string? createdAtEpoch)
    {
        if (string.IsNullOrEmpty(createdAtEpoch)) return "";
        if (!long.TryParse(createdAtEpoch, NumberStyles.Integer, CultureInfo.InvariantCulture, out var seconds))
            throw new ArgumentException("Invalid created_at epoch format");
        return (Clock.UtcNow - ConvertTimestampToDate(seconds)).Days switch
        {
            < 31 => "D0-D30",
            < 366 => "D31-D365",
            _ => "D365+",
        };
    }

    public static string GetPayerType(bool isPayer) => isPayer ? "payer" : "nonpayer";

    public static string GetUserSegmentLabel(string? createdAtEpoch, bool isPayer)
    {
        try
        {
            var bucket = GetTimeBucket(createdAtEpoch);
            return bucket == "" ? "" : $"{GetPayerType(isPayer)}_{bucket}";
        }
        catch (ArgumentException)
        {
            TW.StatsController.CountV2("debug", 1, "engagement_error", "invalid_created_at", "GetUserSegmentLabel");
            return "";
        }
    }

    /// <summary>Asks again and again until the condition holds, then acts; gives up after the timeout.</summary>
    public static IEnumerator CheckEachSecond(Func<bool> condition, Action validate, float timeout = 30, float waitTime = 1)
    {
        var start = Clock.RealTime;
        while (!condition())
        {
            if (Clock.RealTime - start > timeout) yield break;
            yield return Wait.Seconds(waitTime);
        }
        validate();
    }
}
