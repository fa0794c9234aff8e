namespace Duzu.Backend.Statistics;

/// <summary>Stores the statistics that clients send, also clients where nobody has signed in.</summary>
public sealed class StatisticsFeature(BackendOptions options, Database database) : Feature, IDisposable
{
    /// <summary>The most rows of one request. What a client sends beyond it is dropped: refused, it would be sent again and again.</summary>
    private const int MostRows = 5000;

    // Clients wait for each other here, and hold no thread that somebody's game needs.
    private readonly SemaphoreSlim turn_ = new(1);

    public StatisticsStore Store { get; } = new(Path.Combine(options.Folder, "statistics.db"), database);

    public void Dispose() => Store.Dispose();

    public override void Map(Routes routes)
    {
        routes.Endpoints.MapPost("/stats/s", Take);
        routes.Endpoints.MapPost("/userEngagement", TakeEngagement);
        // The steps of a new player come one by one, and so do failures that a client had while it started.
        routes.Read("/user/DZeroStats/LogStats",
            call => Keep(call, "firstDay", "counter", "count", "kingdom", "phylum", "clazz", "family", "genus", "timestamp"));
        routes.Read("/user/unity_logmismatch", call => Keep(call, "failure", "client_version", "simulatedInfo", "recivedInfo", "mismatchType", "extraInfo"));
    }

    public override void OnAccountDeleted(string pid) => Store.Forget(pid);

    private JSONNode Keep(ApiCall call, string kind, params string[] fields)
    {
        Store.Add(kind, $"{call["pid"]},{call["duid"]}", [string.Join(',', fields.Select(field => call[field]))]);
        return JSONNode.Object();
    }

    /// <summary>Stores the events of players who have agreed to that, without naming them: "event~properties|event~properties".</summary>
    private async Task<IResult> TakeEngagement(HttpRequest request)
    {
        using var reader = new StreamReader(request.Body);
        var events = JSONNode.ParseOrNone(await reader.ReadToEndAsync(request.HttpContext.RequestAborted))["payload"].Text.Split('|',
            StringSplitOptions.RemoveEmptyEntries);
        await turn_.WaitAsync(request.HttpContext.RequestAborted);
        try { Store.Add("engagement", "", events.Take(MostRows)); }
        finally { turn_.Release(); }
        return Results.Json(new { status = true });
    }

    private async Task<IResult> Take(HttpRequest request)
    {
        if (!request.HasFormContentType) return Results.BadRequest();
        var form = await Answers.ReadForm(request);
        await turn_.WaitAsync(request.HttpContext.RequestAborted);
        try
        {
            // Counters come as "player,os|row|row|...".
            var counters = form["p"].ToString().Split('|', StringSplitOptions.RemoveEmptyEntries);
            if (counters.Length > 1) Store.Add("counter", counters[0], counters.Skip(1).Take(MostRows));
            // Opens have nothing between them, but each begins with its "device,os|".
            var opens = form["o"].ToString();
            var sender = opens[..(opens.IndexOf('|') + 1)];
            if (sender.Length > 0) Store.Add("open", sender.TrimEnd('|'), opens.Split(sender, StringSplitOptions.RemoveEmptyEntries).Take(MostRows));
        }
        finally { turn_.Release(); }
        return Results.Json(new { success = true });
    }
}
