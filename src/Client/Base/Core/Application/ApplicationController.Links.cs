namespace Duzu;

public sealed partial class ApplicationController
{
    private static readonly string[] conversionKeys_ = ["af_status", "campaign", "media_source"];
    private static readonly (string Key, string Statistic)[] sources_ = [("media_source", "media_source"), ("pid", "pid_info"), ("campaign_id", "campaign_id")];

    /// <summary>The parameters of the campaign link that brought the player, until they have got what it promises; null without one.</summary>
    public IReadOnlyDictionary<string, string>? ConversionData { get; set; }

    /// <summary>
    /// Follows a link of the game's own kind, such as "tokkara://open?ft=coins": the one that started the game, or one opened while it runs.
    /// </summary>
    public void setAppLaunchURI(string uri) => handleQueryParams(Utils.ParseQueryParamsFromUrl(uri));

    public void handleQueryParams(IReadOnlyDictionary<string, string> link)
    {
        // What brought somebody to the game, the first login tells the server.
        if (DuzuCache.Pid.Length == 0 && conversionKeys_.Any(link.ContainsKey))
        {
            DuzuCache.AttributionConversionData = Records.WriteTyped(link);
            if (link.GetValueOrDefault("campaign", "").Length > 0) ConversionData = link;
            CacheUaTypeFromConversionData(link);
            foreach (var (key, name) in sources_)
                if (link.GetValueOrDefault(key) is { Length: > 0 } source) TW.StatsController.OpenV2($"{name} : {source}", 1);
        }
        LinkRoutes.Follow(link);
    }

    /// <summary>Notes whether an advertisement brought the player: what the link says itself counts before its campaign.</summary>
    private static void CacheUaTypeFromConversionData(IReadOnlyDictionary<string, string> data) =>
        DuzuCache.UaType = data.GetValueOrDefault("af_status") is { Length: > 0 } status
            ? status.Equals("Organic", StringComparison.OrdinalIgnoreCase) ? "organic" : "paid"
            : data.GetValueOrDefault("campaign") is { Length: > 0 } || data.GetValueOrDefault("media_source") is { Length: > 0 } ? "paid" : "organic";
}
