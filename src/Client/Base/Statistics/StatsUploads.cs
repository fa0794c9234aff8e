using Duzu;

namespace TW;

/// <summary>Sends counters: true when the server took them.</summary>
public sealed class HttpCounterStatsUtil
{
    public async Task<bool> HttpPostCounterStatsAsync(string serializedCounterStats)
    {
        var heartbeat = HeartBeatStat.GenerateHeartBeatStat(serializedCounterStats.Split('|').Length, "counter");
        return await StatsPost.Send(GlobalVariables.STATS_SERVER_URL, "p", $"{serializedCounterStats}|{heartbeat}");
    }
}

/// <summary>Sends opens: true when the server took them, or there was nothing to send.</summary>
public sealed class HttpOpenStatsUtil
{
    public async Task<bool> HttpPostOpenStats(string url, string serializedOpenStats) =>
        serializedOpenStats.Length == 0 || await StatsPost.Send(url, "o", serializedOpenStats);
}

internal static class StatsPost
{
    public static async Task<bool> Send(string url, string field, string rows)
    {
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
