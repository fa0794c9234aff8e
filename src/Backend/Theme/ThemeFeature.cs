/*
 * Tells clients at the extended login which theme is on, and serves theme bundles as zip archives.
 * The season comes from the content, the files of a bundle from the resources within the assembly.
 * Each request packs its archive anew in memory.
 */
using System.IO.Compression;
using Duzu.Backend.Api;
using Duzu.Backend.Store;
using Engine;

namespace Duzu.Backend.Theme;

/// <summary>Names the theme of the season, and hands out those that ship as bundles.</summary>
public sealed class ThemeFeature(ContentFiles content) : Feature
{
    private sealed record Season(string Name, uint Version);

    private readonly Content<Season> theme_ = content.Open<Season>("theme");

    public override void OnExtendedLogin(ApiCall call, JSONNode answer)
    {
        var theme = answer["themeData"] = JSONNode.Object();
        // Without a season, `themeData` stays an empty object.
        if (theme_.Now is { } season) (theme["Enabled"], theme["ThemeBundleName"], theme["ThemeVersion"]) = (true, season.Name, season.Version);
    }

    public override void Map(Routes routes) => routes.Endpoints.MapGet("/content/assets/bundles/Android/themeBundle/{version}/{name}", (string name) =>
    {
        // The slash at the end keeps "snow" from also matching the files of "snowfall", and is cut
        // off with the folder in the names of the entries.
        var folder = $"theme/{name}/";
        var files = typeof(ThemeFeature).Assembly.GetManifestResourceNames().Where(file => file.StartsWith(folder, StringComparison.Ordinal)).ToArray();
        if (files.Length == 0) return Results.NotFound();
        var zip = new MemoryStream();
        // Disposing the archive writes its directory of entries, so the bytes are taken only after
        // this block; `leaveOpen` keeps the stream usable until then.
        using (var archive = new ZipArchive(zip, ZipArchiveMode.Create, leaveOpen: true))
            foreach (var file in files)
            {
                using var part = archive.CreateEntry(file[folder.Length..]).Open();
                using var resource = typeof(ThemeFeature).Assembly.GetManifestResourceStream(file)!;
                resource.CopyTo(part);
            }
        return Results.File(zip.ToArray(), "application/octet-stream");
    });
}
