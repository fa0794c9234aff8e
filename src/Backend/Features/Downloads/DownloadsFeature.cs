using System.Collections.Concurrent;

namespace Duzu.Backend.Downloads;

/// <summary>
/// What clients fetch: configurations and bundles, as files in the folders below "content" in the back end's folder. To publish a
/// newer configuration put it there and name its version in "versions.json" beside them: players fetch it with their next login.
/// </summary>
public sealed class DownloadsFeature(BackendOptions options, ContentFiles content, Items items, ILogger<DownloadsFeature> log) : Feature
{
    private const int MostNamed = 100;
    private readonly ConcurrentDictionary<string, bool> missing_ = [];
    private readonly Content<JSONNode> popular_ = content.Open<JSONNode>("popularAssets");

    /// <summary>Names the configurations that clients should have; those that ship with the game need no mention.</summary>
    public override void OnLogin(ApiCall call, JSONNode user) => user["tolvi_config_versions"] = items.Prices.Tell(call.Pid);

    /// <summary>Names popular things, so that clients fetch their art before players meet it; only to clients that know older lists of them.</summary>
    public override void OnExtendedLogin(ApiCall call, JSONNode answer)
    {
        var popular = popular_.Always.Copy();
        var known = JSONNode.ParseOrNone(call["featureAssetsVersions"]);
        if (popular["versions"].Entries.All(list => known[list.Key].Int >= list.Value.Int)) popular.Remove("assets");
        answer["popularAssets"] = popular;
    }

    public override void Map(Routes routes) => routes.Endpoints.MapGet("/content/{**path}", (string path) =>
    {
        // Files directly in "content" are the back end's own: from them players would learn of offers before their time.
        if (path.Split('/') is not { Length: > 1 } steps) return Results.NotFound();
        try
        {
            var file = AppFolder.Inside(Path.Combine(options.Folder, "content"), steps);
            if (File.Exists(file)) return Results.File(file, "application/octet-stream");
            if (steps is not ["assets", "bundles", _, var type, _, var name]) return Results.NotFound();
            if (ShippedBundles.Make(type, name) is { } bundle) return Results.File(bundle, "application/octet-stream");
            // Without it players see the plain look, and nobody knows why.
            if (missing_.Count < MostNamed && missing_.TryAdd(path, true))
                log.LogWarning("There is no bundle content/{Path}: is a theme misspelt?", path);
            return Results.NotFound();
        }
        catch (UnauthorizedAccessException) { return Results.NotFound(); }
    });
}
