using Duzu;

namespace TW;

/// <summary>Sends counters: true when the server took them.</summary>
public static class HttpCounterStatsUtil
{
    public static async Task<bool> HttpPostCounterStatsAsync(string serializedCounterStats)
    {
        var heartbeat = HeartBeatStat.GenerateHeartBeatStat(serializedCounterStats.Split('|').Length, "counter");
        return await StatsPost.Send("p", $"{serializedCounterStats}|{heartbeat}");
    }
}

/// <summary>Sends opens: true when the server took them.</summary>
public static class HttpOpenStatsUtil
{
    public static Task<bool> HttpPostOpenStats(string serializedOpenStats) => StatsPost.Send("o", serializedOpenStats);
}

internal static class StatsPost
{
    public static async Task<bool> Send(string field, string rows)
    {
        var url = GlobalVariables.STATS_SERVER_URL;
        // As if they had arrived: so whatever still waits, on disk as well, is dropped.
        if (ConsentManagementController.HasDeclined) return true;
        if (url.Length == 0) return false;
        try
        {
            using var request = WebRequest.Post(url, [new(field, rows)]);
            await request;
            if (!request.IsNetworkError && JSONNode.ParseOrNone(request.Text)["success"].Bool) return true;
            TWLogger.error("Stats", $"Http Post Request to Stats server failed, dataLength: {rows.Length} {request.Error}");
        }
        catch (Exception exception) { TWLogger.error("Stats", $"StatsDebug:HttpPostCounterStatsAsync Exception: {exception}, dataLength: {rows.Length}"); }
        return false;
    }
}
