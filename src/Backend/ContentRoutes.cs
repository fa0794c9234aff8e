using Engine;

namespace Duzu.Backend;

/// <summary>
/// Configurations and bundles, as files below "content" in the back end's folder. To publish a newer configuration put it
/// there and name its version in "versions.json" beside it: players fetch it with their next login.
/// </summary>
public static class ContentRoutes
{
    /// <summary>The configurations that clients should have; those that ship with the game need no mention.</summary>
    public static JSONNode Versions(BackendOptions options)
    {
        var published = Path.Combine(options.Folder, "content", "versions.json");
        return File.Exists(published) && JSONNode.ParseOrNone(File.ReadAllText(published)) is { IsObject: true } versions ? versions : JSONNode.Object();
    }

    public static void Map(IEndpointRouteBuilder routes) => routes.MapGet("/content/{**path}", (string path, BackendOptions options) =>
    {
        try
        {
            var file = AppFolder.Inside(Path.Combine(options.Folder, "content"), path.Split('/'));
            return File.Exists(file) ? Results.File(file, "application/octet-stream") : Results.NotFound();
        }
        catch (UnauthorizedAccessException) { return Results.NotFound(); }
    });
}
