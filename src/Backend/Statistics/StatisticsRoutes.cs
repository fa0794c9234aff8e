namespace Duzu.Backend.Statistics;

public static class StatisticsRoutes
{
    public static void Map(IEndpointRouteBuilder routes) => routes.MapPost("/stats/s", async (HttpRequest request, StatisticsStore store) =>
    {
        var form = await request.ReadFormAsync();
        // Counters come as "player,os|row|row|..."; opens as lines of their own.
        var counters = form["p"].ToString().Split('|', StringSplitOptions.RemoveEmptyEntries);
        if (counters.Length > 1) store.Add("counter", counters[0], counters.Skip(1));
        if (form["o"].ToString() is { Length: > 0 } opens) store.Add("open", "", [opens]);
        return Results.Json(new { success = true });
    });
}
