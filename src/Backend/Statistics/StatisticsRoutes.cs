using Duzu.Backend.Api;
using Engine;

namespace Duzu.Backend.Statistics;

public static class StatisticsRoutes
{
    public static void Map(IEndpointRouteBuilder routes)
    {
        routes.MapPost("/stats/s", Take);
        // The steps of a new player come one by one, and so do failures that a client had while it started.
        routes.Post("/user/DZeroStats/LogStats", call => Keep(call, "firstDay", "counter", "count", "kingdom", "phylum", "clazz", "family", "genus", "timestamp"));
        routes.Post("/user/logMismatch", call => Keep(call, "failure", "client_version", "simulatedInfo", "recivedInfo", "mismatchType", "extraInfo"));
    }

    private static JSONNode Keep(ApiCall call, string kind, params string[] fields)
    {
        call.Service<StatisticsStore>().Add(kind, $"{call["pid"]},{call["duid"]}", [string.Join(',', fields.Select(field => call[field]))]);
        return JSONNode.Object();
    }

    private static async Task<IResult> Take(HttpRequest request, StatisticsStore store)
    {
        if (!request.HasFormContentType) return Results.BadRequest();
        var form = await Answers.ReadForm(request);
        // Counters come as "player,os|row|row|...".
        var counters = form["p"].ToString().Split('|', StringSplitOptions.RemoveEmptyEntries);
        if (counters.Length > 1) store.Add("counter", counters[0], counters.Skip(1));
        // Opens have nothing between them, but each begins with its "device,os|".
        var opens = form["o"].ToString();
        var sender = opens[..(opens.IndexOf('|') + 1)];
        if (sender.Length > 0) store.Add("open", sender.TrimEnd('|'), opens.Split(sender, StringSplitOptions.RemoveEmptyEntries));
        return Results.Json(new { success = true });
    }
}
