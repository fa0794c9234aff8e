namespace Duzu;

public sealed partial class ApplicationController
{
    private static readonly string[] conversionKeys_ = ["campaign", "media_source"];

    /// <summary>A link of the game's own kind, such as "tokkara://open?ft=coins": the one that started it, or one opened meanwhile.</summary>
    public void setAppLaunchURI(string uri) => handleQueryParams(Utils.ParseQueryParamsFromUrl(uri));

    public void handleQueryParams(IReadOnlyDictionary<string, string> link)
    {
        // What brought somebody to the game, the first login tells the server.
        if (DuzuCache.Pid.Length == 0 && conversionKeys_.Any(link.ContainsKey))
            (DuzuCache.AttributionConversionData, DuzuCache.UaType) = (Records.WriteTyped(link), "paid");
        LinkRoutes.Follow(link);
    }
}
