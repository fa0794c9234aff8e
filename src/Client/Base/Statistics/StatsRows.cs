using Duzu;

namespace TW;

public static class GlobalVariables
{
    public const char STATS_FIELD_SEPARATOR = ',';
    public const int STATS_COUNTER_COLUMN_LENGTH = 50;
    /// <summary>Where rows are sent; empty until the controller is told.</summary>
    public static volatile string STATS_SERVER_URL = "";
    /// <summary>Signs that would break a row apart.</summary>
    public static readonly char[] INVALID_STATS_CHARS = ['\n', '\r', '|', ',', '"'];

    internal static string Sanitize(string? value)
    {
        if (value == null || value.AsSpan().IndexOfAny(INVALID_STATS_CHARS) < 0) return value ?? "";
        return string.Concat(value.Split(INVALID_STATS_CHARS));
    }

    internal static string Cut(string? value) =>
        value == null ? "" : value.Length <= STATS_COUNTER_COLUMN_LENGTH ? value : value[..STATS_COUNTER_COLUMN_LENGTH];
}

/// <summary>A row of the statistics, with the second at which it was made.</summary>
public abstract class StatsBase
{
    public long timestamp = Utils.SecondsNow();
    public abstract string serialize();
}

public sealed class StatsCounter : StatsBase
{
    public string counter = "", kingdom = "", phylum = "", classs = "", family = "", genus = "", clientversion = "", sessionid = "", country = "",
        city = "", isp = "";
    public int count;

    public override string serialize() => string.Join(GlobalVariables.STATS_FIELD_SEPARATOR,
        counter, count, kingdom, phylum, classs, family, genus, timestamp, country, city, isp, clientversion, sessionid);
}

/// <summary>An open made before there was a controller.</summary>
public sealed record StatsOpen(string eevent, int duration, int shortDuration, bool sample);

/// <summary>The row that ends each upload and tells the server what it should have got so far.</summary>
public static class HeartBeatStat
{
    private static readonly Lock lock_ = new();
    private static int heartBeatCounterSeqNo, totalSessionCounterStatCount, heartBeatOpenSeqNo, totalSessionOpenStatCount;

    /// <summary>Uploads of counters so far.</summary>
    internal static int Count => heartBeatCounterSeqNo;

    public static string GenerateHeartBeatStat(int lastHeartBeatStatCount, string kingdom)
    {
        int number, total;
        lock (lock_)
        {
            (number, total) = kingdom == "counter"
                ? (++heartBeatCounterSeqNo, totalSessionCounterStatCount += lastHeartBeatStatCount)
                : (++heartBeatOpenSeqNo, totalSessionOpenStatCount += lastHeartBeatStatCount);
        }
        var start = $"heartbeat,{number},{kingdom},{total},{lastHeartBeatStatCount},Foreground,,{Utils.SecondsNow()},";
        return StatsController.GetInstance() is { } c
            ? start + string.Join(GlobalVariables.STATS_FIELD_SEPARATOR, c.GetCountry(), c.GetCity(), c.GetIsp(), c.GetClientVersion(), c.GetSessoinId())
            : start + "'','','','',''";
    }

    internal static void Forget() => heartBeatCounterSeqNo = totalSessionCounterStatCount = heartBeatOpenSeqNo = totalSessionOpenStatCount = 0;
}
