/*
 * Registers, only when the options are for developers, a POST route that copies the "file" part of
 * a form to uploads/toolName/file name. A request without a form or that part gets a 400.
 */
namespace Duzu.Backend.Uploads;

/// <summary>Keeps files that developers' tools send, in "uploads" in the back end's folder. Players' back ends take none.</summary>
public sealed class UploadsFeature(BackendOptions options) : Feature
{
    public override void Map(Routes routes)
    {
        if (!options.IsForDevelopers) return;
        routes.Endpoints.MapPost("/admin/upload-file", async (HttpRequest request) =>
        {
            if (!request.HasFormContentType || (await request.ReadFormAsync()) is not { } form || form.Files["file"] is not { } file)
                return Results.BadRequest();
            string path;
            // GetFileName drops folders from the sender's file name. A path refused with either
            // exception is answered with a 400 before anything is created.
            try { path = AppFolder.Inside(Path.Combine(options.Folder, "uploads"), [$"{form["toolName"]}", Path.GetFileName(file.FileName)]); }
            catch (Exception exception) when (exception is UnauthorizedAccessException or ArgumentException) { return Results.BadRequest(); }
            Directory.CreateDirectory(Path.GetDirectoryName(path)!);
            // An earlier upload with the same tool and name is overwritten.
            await using var copy = File.Create(path);
            await file.CopyToAsync(copy);
            return Results.Ok();
        });
    }
}
