namespace Duzu.Backend.Statistics;

public static class StatisticsRoutes
{
    public static void Map(IEndpointRouteBuilder routes) => routes.MapPost("/stats/s", async (HttpRequest request, StatisticsStore store) =>
    {
        var form = await request.ReadFormAsync();
        // Counters come as "player,os|row|row|...".
        var counters = form["p"].ToString().Split('|', StringSplitOptions.RemoveEmptyEntries);
        if (counters.Length > 1) store.Add("counter", counters[0], counters.Skip(1));
        // Opens have nothing between them, but each begins with its "device,os|".
        var opens = form["o"].ToString();
        var sender = opens[..(opens.IndexOf('|') + 1)];
        if (sender.Length > 0) store.Add("open", sender.TrimEnd('|'), opens.Split(sender, StringSplitOptions.RemoveEmptyEntries));
        return Results.Json(new { success = true });
    });
}
