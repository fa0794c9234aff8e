using Engine;

namespace Duzu.Backend;

/// <summary>Configurations and bundles, as files below "content" in the back end's folder.</summary>
public static class ContentRoutes
{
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
